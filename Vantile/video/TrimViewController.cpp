#include "Vantile/video/TrimViewController.h"

#include "PellamComponents/AVPlayerView.h"
#include "PellamComponents/NonKeyboardHostingController.h"
#include "PellamComponents/NumberInputAlert.h"
#include "PellamComponents/SliderTitleView.h"
#include "PellamComponents/TutorialView.h"
#include "PellamFoundation/Rects.h"
#include "PellamFoundation/TimeText.h"
#include "PellamFoundation/media/Assets.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/NumberTexts.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/media/AVAsset.h"
#include "platform/media/AVPlayer.h"
#include "platform/ui/KeyboardFocus.h"
#include "platform/ui/UIBarButtonItem.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UINavigationBar.h"
#include "platform/ui/UIWindow.h"
#include "platform/ui/columnsFor.h"

#include <algorithm>
#include <cmath>
#include <set>

using namespace Qt::StringLiterals;

namespace {

constexpr double margin = 16, pictureTop = 58, pictureRadius = 16;
// Of the picture and of the title above the strip.
constexpr double pictureGap = 194, titleTop = 181, titleHeight = 44;
constexpr double longestClip = 300;
constexpr qint32 timescale = 600;
const QString tutorialKey = u"tutorialMaxDurationShowed"_s;

} // namespace

TrimViewController::TrimViewController(const QUrl& url, const std::optional<CMTimeRange>& initialRange)
    : url(url)
    , asset(make<AVURLAsset>(url))
    , initialRange(initialRange)
    , playerView(make<AVPlayerView>())
    , videoTrimView(make<VideoTrimView>())
    , sliderTitleModel(make<SliderTitleModel>(u"viewer.selected_duration"_s, durationText(longestClip))) {
    setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
}

TrimViewController::~TrimViewController() = default;

void TrimViewController::viewDidLoad() {
    view()->setAccessibilityLabel(localized("viewer.trim_asset"));
    view()->setBackgroundColor(UIColor::named(u"editorVCBackgroundColor"_s));
    setTitle(localized("viewer.trim_asset"));
    navigationItem().setLeftBarButtonItem(UIBarButtonItem::close(weakly(this, [](auto& self) { self.dismiss(true); })));
    navigationItem().setRightBarButtonItem(make<UIBarButtonItem>(localized("common.done_button"),
                                                                 UIBarButtonItem::Style::done,
                                                                 weakly(this, [](auto& self) { self.saveTrim(); })));

    const auto bar = make<UINavigationBar>();
    bar->setFrame({0, 0, view()->bounds().width(), UINavigationBar::height});
    bar->setAutoresizingMask(UIViewAutoresizing::flexibleWidth);
    bar->show(navigationItem(), false, false);
    view()->addSubview(bar);

    playerView->setVideoGravity(AVLayerVideoGravity::resizeAspect);
    playerView->setClipsToBounds(true);
    playerView->layer()->setCornerRadius(pictureRadius);
    // A cut is heard as much as it is seen.
    playerView->setMuted(false);
    playerView->showAsset(asset);
    view()->addSubview(playerView);

    titleHost = make<NonKeyboardHostingController>(
        SliderTitleView{sliderTitleModel, weakly(this, [](auto& self) { self.presentDurationEntry(); }),
                        weakly(this, [](auto& self) { self.toggleTrimLock(); })});
    addChild(titleHost);
    titleHost->view()->setBackgroundColor(UIColor::clear());
    view()->addSubview(titleHost->view());
    titleHost->didMoveToParent(this);

    videoTrimView->delegate = this;
    videoTrimView->setPlayer(playerView->player());
    videoTrimView->setAsset(asset);
    if (initialRange) videoTrimView->setRange(*initialRange);
    view()->addSubview(videoTrimView);
}

void TrimViewController::viewDidLayoutSubviews() {
    const CGSize room = view()->bounds().size;
    const double stripTop = room.height - VideoTrimView::height;
    videoTrimView->setFrame({margin, stripTop, room.width - 2 * margin, VideoTrimView::height});
    titleHost->view()->setFrame({margin, room.height - titleTop, room.width - 2 * margin, titleHeight});
    const CGRect place(margin, pictureTop, room.width - 2 * margin, room.height - pictureGap - pictureTop);
    const double ratio = videoNaturalRatio(*asset);
    CGRect picture = fittedInto(place, ratio);
    if (const auto tutorial = tutorialView.lock(); tutorial && tutorial->superview()) {
        CGRect card = tutorial->frame();
        card.origin.y = titleHost->view()->frame().minY() - margin - card.height();
        tutorial->setFrame(card);
        if (isWideRoom(room.width) && picture.minX() < card.maxX() + margin) {
            // Beside the card or above it, where the picture is larger.
            const CGRect beside = fittedInto(
                             CGRect::fromEdges(card.maxX() + margin, place.minY(), place.maxX(), place.maxY()), ratio),
                         above = fittedInto(
                             CGRect::fromEdges(place.minX(), place.minY(), place.maxX(), card.minY() - margin), ratio);
            picture = beside.width() > above.width() ? beside : above;
        }
    }
    playerView->setFrame(picture);
}

void TrimViewController::viewDidAppear(bool) {
    if (!UserDefaults::standard().bool_(tutorialKey)) showMaxDurationTutorial();
}

void TrimViewController::viewWillDisappear(bool) {
    videoTrimView->stop();
    if (const auto tutorial = tutorialView.lock()) tutorial->hide();
}

void TrimViewController::showMaxDurationTutorial() {
    if (tutorialView.lock()) return;
    const auto tutorial = make<TutorialView>();
    tutorial->setTitle(localized("viewer.max_duration_tutorial_title") + durationText(longestClip));
    tutorial->setMessage(localized("viewer.max_duration_tutorial_subtitle"));
    tutorial->setDismisTimer(0);
    // It comes back until somebody closes it by its button.
    tutorial->setCancelHandlerBlock([] { UserDefaults::standard().set(Value(true), tutorialKey); });
    tutorialView = tutorial;
    // Below the question for a length.
    view()->addSubview(tutorial);
    tutorial->showNotification();
}

// The chosen part

CMTimeRange TrimViewController::range() const {
    return {videoTrimView->startTime(), videoTrimView->endTime() - videoTrimView->startTime()};
}

void TrimViewController::updateDurationTitle() {
    sliderTitleModel->numberText = timeText(range().duration.seconds());
}

void TrimViewController::toggleTrimLock() {
    videoTrimView->setLockTrimming(!videoTrimView->lockTrimming());
}

void TrimViewController::presentDurationEntry() {
    videoTrimView->stop();
    const double present = range().duration.seconds();
    ::present(NumberInputAlert{.title = localized("viewer.selected_duration"),
                               .quickValues = quickDurationValues(int(std::lround(present))),
                               .minValue = 1,
                               .maxValue = videoDuration(*asset).seconds(),
                               .initialValue = present,
                               .onConfirm = weakly(this, [](TrimViewController& self, double seconds) {
                                   self.applyEnteredDuration(seconds);
                               })});
}

std::vector<double> TrimViewController::quickDurationValues(int seconds) {
    struct Row {
        int upTo;
        std::vector<int> values;
    };
    static const std::vector<Row> table{
        {15, {5, 10}},
        {30, {5, 10, 15, 20}},
        {60, {10, 20, 30, 45}},
        {300, {30, 60, 120}},
        {600, {60, 120, 180, 300}},
        {1800, {300, 600, 900, 1200}},
        {3600, {600, 1200, 1800, 2700}},
    };
    if (seconds <= 0) return {};
    const auto row = std::ranges::find_if(table, [&](const Row& each) { return seconds <= each.upTo; });
    const std::vector<int> candidates = row == table.end() ? std::vector{900, 1800, 2700, 3600} : row->values;
    std::set<double> found;
    for (const int value : candidates)
        if (value < seconds) found.insert(value);
    if (found.empty() && seconds > 1) found.insert(std::min(seconds - 1, seconds / 2));
    for (const int value : {1, 2, 3, 5, 10, 15, 20, 30})
        if (found.size() < 2 && value < seconds) found.insert(value);
    return {found.begin(), found.end()};
}

// From where the part begins, or up to the end of the film when that is too close.
void TrimViewController::applyEnteredDuration(double seconds) {
    const CMTime length = CMTime::fromSeconds(seconds, timescale), whole = videoDuration(*asset);
    const CMTime start = videoTrimView->startTime();
    videoTrimView->setRange({start + length < whole ? start : whole - length, length});
}

void TrimViewController::saveTrim() {
    if (saveHandler) saveHandler(url, range());
}

bool TrimViewController::keyPressed(const UIKey& key) {
    // On a button of the bar, arrows are about buttons.
    const auto focused = as<UIView>(view()->window()->firstResponder());
    const bool isInBar = focused && hasKeyboardFocus(*focused) && !focused->isDescendantOf(*videoTrimView);
    if (key.code == UIKey::Code::escape) {
        dismiss(true);
    } else if (!isInBar && videoTrimView->takeKey(key)) {
        return true;
    } else if (key.code == UIKey::Code::enter) {
        saveTrim();
    } else if (key.code == UIKey::Code::character && key.characters == " ") {
        videoTrimView->playOrPause();
    } else {
        return UIViewController::keyPressed(key);
    }
    return true;
}
