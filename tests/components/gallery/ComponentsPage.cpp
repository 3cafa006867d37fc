/*
 * Fills a gallery page with cards on which interface components can be tried by hand. addCards()
 * runs the steps one after the other; a step makes its card, sets up its components and hands them
 * to add() with a height. The class has no fields, so the handlers hold what they need themselves.
 * Most of that is captured by value as strong references, while a control used inside its own
 * handler is captured as Weak.
 */
#include "tests/components/gallery/ComponentsPage.h"

#include "OrvaneKit/StyleObject.h"
#include "PellamComponents/AVPlayerView.h"
#include "PellamComponents/BigSlider.h"
#include "PellamComponents/BlinkingView.h"
#include "PellamComponents/BlurEffectView.h"
#include "PellamComponents/CameraButton.h"
#include "PellamComponents/CircularProgressView.h"
#include "PellamComponents/FadingView.h"
#include "PellamComponents/NonKeyboardHostingController.h"
#include "PellamComponents/PageControlFlat.h"
#include "PellamComponents/SliderTitleView.h"
#include "PellamComponents/SmallSlider.h"
#include "PellamComponents/ToastView.h"
#include "PellamComponents/TutorialCardView.h"
#include "PellamComponents/TutorialView.h"
#include "platform/foundation/Bundle.h"
#include "platform/media/AVPlayer.h"
#include "platform/ui/UIWindow.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double sliderHeight = 84;

// The fraction is cut off, not rounded: 0.456 becomes 45.6 and then "45%".
QString percent(double value) {
    return QString::number(int(value * 100)) + QLatin1Char('%');
}

// The slider itself holds a fraction; only its text is turned into a percentage, so a value of
// 0.64 reads "64%".
Ref<BigSlider> percentSlider(const char* title, double value) {
    const auto slider = make<BigSlider>();
    slider->title = QString::fromUtf8(title);
    slider->valueMultiplier = 100;
    slider->valueDescription = percent;
    slider->value = value;
    return slider;
}

// A wide row of colours.
Ref<UIView> rainbow(double height) {
    const auto row = make<UIView>();
    constexpr double width = 80;
    for (int i = 0; i < 12; ++i) {
        const auto tile = make<UIView>(CGRect(i * width, 0, width, height));
        // Hues go up in twelfths and stop at 11/12, because a hue of 1 would be the red of the
        // first tile again.
        tile->setBackgroundColor(UIColor::hsb(i / 12.0, 0.5, 0.9));
        row->addSubview(tile);
    }
    row->setFrame({0, 0, 12 * width, height});
    return row;
}

// The toast is not handed back, so a caller can't change it once it is up. Everything must
// therefore be set before showNotification().
void showToast(const char* title, const char* message, const Ref<UIImage>& image, double delay) {
    const auto toast = make<ToastView>();
    toast->setTitle(QString::fromUtf8(title));
    toast->setMessage(QString::fromUtf8(message));
    toast->setImage(image);
    toast->setDismisTimer(delay);
    toast->showNotification();
}

// Tells the dots where the pages are.
class Pages final : public UIScrollView, public UIScrollViewDelegate {
public:
    explicit Pages(const Ref<PageControlFlat>& dots)
        : dots(dots) {
        // The view is its own delegate, so the link to the dots needs no further object that
        // somebody would have to keep alive.
        UIScrollView::delegate = this;
        isPagingEnabled = true;
    }
    void scrollViewDidScroll(UIScrollView&) override { dots->scrollViewDidScroll(*this); }

private:
    // A strong reference, so the dots exist for as long as the pages can scroll.
    const Ref<PageControlFlat> dots;
};

} // namespace

ComponentsPage::ComponentsPage() {
    setTitle(u"Components"_s);
}

// The order of these calls is the order in which the cards are added.
void ComponentsPage::addCards() {
    addSliders();
    addToasts();
    addHints();
    addProgress();
    addShutter();
    addPages();
    addGlass();
    addFilm();
}

void ComponentsPage::addSliders() {
    const auto card = addCard("Sliders");
    const auto size = percentSlider("Size", 0.64);
    size->minValue = 0.05;
    size->additionalPoints = std::vector{0.5};
    size->quickValues = {0.1, 0.25, 0.5, 1};
    add(*card, size, sliderHeight);
    const auto flow = percentSlider("Without effect", 0.2);
    flow->isIgnored = true;
    add(*card, flow, sliderHeight);
    const auto blur = percentSlider("Blur", 0.2);
    blur->setEnabled(false);
    add(*card, blur, sliderHeight);
    add(*card, make<SmallSlider>(), 56);

    // One model is shared by the view and both handlers. The first handler moves the number from
    // 05:00 to 05:01, the second switches the active state to and fro, and the view has to follow
    // both.
    const auto length = make<SliderTitleModel>(u"viewer.selected_duration"_s, u"05:00"_s);
    const auto line = make<NonKeyboardHostingController>(SliderTitleView{
        length, [length] { length->numberText = u"05:01"_s; }, [length] { length->isActive = !length->isActive; }});
    style(line->view()).backgroundColor(UIColor::clear());
    // Only the controller's view goes into the card, so the controller itself is tied to the page
    // here.
    addChild(line);
    add(*card, line->view(), 24);
}

void ComponentsPage::addToasts() {
    // Loaded once and captured by value, so every press of "Saved" shows the same image.
    // "Downloading" passes a null image and a delay of 0 instead.
    const auto picture = UIImage::named(u"blendmodeImage"_s);
    addButtons(*addCard("Toasts"), {{"Saved", [=] { showToast("Saved", "Your video is in Photos.", picture, 3); }},
                                    {"Downloading", [] { showToast("Downloading template", "48%", nullptr, 0); }}});
}

void ComponentsPage::addHints() {
    // The card is presented in the page's view, so this handler needs the page. The banner below
    // goes into the key window and captures nothing.
    const auto showCard = weakly(this, [](ComponentsPage& self) {
        make<TutorialCardView>(u"Draw over what you want to change. The rest of the photo stays as it is."_s,
                               u"hand.draw.fill"_s, true)
            ->presentIn(*self.view(), 16, nullptr, 16);
    });
    const auto showBanner = [] {
        const auto banner = make<TutorialView>();
        banner->setTitle(u"Only 60 seconds fit on a page"_s);
        banner->setMessage(u"Drag the yellow frame to the part that you like best."_s);
        // Only the height on the screen is changed; the horizontal centre stays where the banner
        // put it.
        banner->setCenter({banner->center().x, 600});
        UIWindow::key()->addSubview(banner);
        banner->showNotification();
    };
    addButtons(*addCard("Hints"), {{"Card", showCard}, {"Banner", showBanner}});
}

void ComponentsPage::addProgress() {
    const auto card = addCard("Progress");
    const auto waiting = make<CircularProgressView>(), onPicture = make<CircularProgressView>(),
               mainTask = make<CircularProgressView>();
    waiting->setProgress(0);
    onPicture->setProgress(0.45);
    mainTask->setProgress(0.62);
    mainTask->setProgressLineColor(color("systemYellow"));
    mainTask->setProgressLineWidth(8);
    const auto row = make<UIView>();
    double x = 0;
    // Each ring is centred in a row 96 high, so one of 44 starts at (96 - 44) / 2 = 26. With gaps
    // of 32, the rings begin at x = 0, 76 and 152, which leaves x at 280 for the caret.
    for (const auto& [ring, side] : {std::pair{waiting, 44.0}, std::pair{onPicture, 44.0}, std::pair{mainTask, 96.0}}) {
        ring->setFrame({x, (96 - side) / 2, side, side});
        row->addSubview(ring);
        x += side + 32;
    }
    // 32 high with 32 above it, so it stands in the middle of the row of 96.
    const auto caret = make<BlinkingView>(CGRect(x, 32, 3, 32));
    caret->setColor(color("textIndicatorColor"));
    row->addSubview(caret);
    add(*card, row, 96);
    const auto slider = make<SmallSlider>();
    // The slider owns this handler, so a strong reference to the slider in here would form a cycle
    // and keep it alive. The name is captured anew as Weak for that reason, while the rings are
    // held strongly.
    slider->on(UIControlEvents::valueChanged, [=, slider = Weak<SmallSlider>(slider)] {
        for (const auto& ring : {waiting, onPicture, mainTask})
            ring->setProgress(slider.lock()->value);
    });
    add(*card, slider, 56);
}

void ComponentsPage::addShutter() {
    const auto card = addCard("Shutter");
    const auto shutter = make<CameraButton>();
    const auto row = make<UIView>();
    shutter->pin(Anchor::centerX);
    shutter->pin(Anchor::centerY);
    row->addSubview(shutter);
    add(*card, row, 66);
    // Shared by the three handlers below. The first belongs to the shutter itself and must not own
    // it.
    const Weak<CameraButton> button(shutter);
    shutter->on(UIControlEvents::touchUpInside, [button] {
        const auto pressed = button.lock();
        // A press starts or stops only in video mode; in photo mode this handler changes nothing.
        if (pressed->isVideoCapturing()) pressed->setInProgress(!pressed->isInProgress());
    });
    addButtons(*card, {{"Photo", [button] { button.lock()->setVideoCapturing(false); }},
                       {"Video", [button] { button.lock()->setVideoCapturing(true); }}});
}

void ComponentsPage::addPages() {
    const auto card = addCard("Pages that fade at their ends");
    const auto dots = make<PageControlFlat>(CGRect(0, 0, 326, 10));
    dots->createView(3, 0, UIColor::white(), {});
    const auto pages = make<Pages>(dots);
    pages->addSubview(rainbow(120));
    // Three pages of 326, the same width and count that the dots were made with. Change them
    // together.
    pages->setContentSize({3 * 326, 120});
    const auto fade = make<components::FadingView>();
    fade->setLeftToRight(true);
    pages->pinToEdges();
    fade->addSubview(pages);
    // The pages lie inside the fading view, the dots in a row of their own, so the dots don't fade
    // with the ends.
    add(*card, fade, 120);
    add(*card, dots, 10);
}

void ComponentsPage::addGlass() {
    const auto card = addCard("Glass of any strength");
    const auto room = make<UIView>();
    // The coloured row is 960 wide, and clipping keeps it from showing outside the card's row.
    room->setClipsToBounds(true);
    room->addSubview(rainbow(120));
    const auto glass = make<BlurEffectView>();
    // The insets leave a rim of the colours uncovered, so that blurred and sharp can be compared
    // side by side.
    glass->pinToEdges({20, 40, 20, 40});
    room->addSubview(glass);
    add(*card, room, 120);
    const auto slider = make<SmallSlider>();
    slider->on(UIControlEvents::valueChanged,
               [=, slider = Weak<SmallSlider>(slider)] { glass->radius = slider.lock()->value.get(); });
    add(*card, slider, 56);
}

void ComponentsPage::addFilm() {
    const auto card = addCard("Film");
    const auto film = make<AVPlayerView>();
    style(Ref<UIView>(film)).cornerRadius(16).clipsToBounds(true);
    // When the bundle has no such clip, the player view is still added below at its full height,
    // but with nothing to play.
    if (const auto file = Bundle::main().url(u"evening.mov"_s, {}, u"clips"_s)) {
        film->showPlayerItem(make<AVPlayerItem>(*file));
        film->player()->play();
        film->autoloop();
    }
    add(*card, film, 400);
}
