/*
 * Asks the store whether a newer version runs on this system, and if so covers the presenter with
 * a screen that leads there. The person can put it off a limited number of times. These skips are
 * counted by version in the user defaults, which are read afresh at each step: loading the view
 * enters the version, the buttons show the count, and a skip lowers it.
 */
#include "OrvaneKit/UpdateReminder.h"

#include "OrvaneKit/AttributedLabel.h"
#include "OrvaneKit/Haptics.h"
#include "OrvaneKit/KitResources.h"
#include "OrvaneKit/OrvaneAlert.h"
#include "OrvaneKit/StyleObject.h"
#include "OrvaneKit/Texts.h"
#include "PellamFoundation/Setting.h"
#include "platform/animations/AnimationView.h"
#include "platform/foundation/JSON.h"
#include "platform/foundation/ProcessInfo.h"
#include "platform/foundation/URL.h"
#include "platform/foundation/UserDefaults.h"

using namespace Qt::StringLiterals;

namespace {

// For each version anew: the button offers 2, then 1, and after that it is left out.
constexpr int skipsAvailable = 2;
const QString skipsKey = u"GlobalUpdateScreenWithVersion"_s;

// By version.
std::map<QString, int> remainingSkips() {
    return UserDefaults::standard().value<std::map<QString, int>>(skipsKey).value_or(std::map<QString, int>());
}

UIFont rounded(double size, UIFont::Weight weight) {
    return UIFont::system(size, weight, UIFont::Design::rounded);
}

QString currentVersion() {
    return Bundle::main().info(u"CFBundleShortVersionString"_s).value_or(QString());
}

// Both must hold: the store's version is higher than ours, and the system is not below the minimum
// it names. With ours at 1.2, the store's at 1.3, a minimum of 17.0 and a system 18.5.0 the answer
// is yes. A reply that cannot be read, or lacks one of the two texts, counts as no update.
bool offersUpdate(const QByteArray& reply, const QString& version) {
    try {
        const Value answer = readJSON(reply);
        const auto results = answer["results"].entries();
        if (results.empty()) return false;
        const auto newest = results.front()["version"].text(), system = results.front()["minimumOsVersion"].text();
        return newest && system && isVersionLower(version, *newest) &&
               !isVersionLower(versionString(ProcessInfo::processInfo().operatingSystemVersion), *system);
    } catch (const Error&) {
        return false;
    }
}

} // namespace

// Compares part by part as numbers, and the first difference decides: 1.9 is lower than 1.10,
// though not as text. A missing part counts as 0, so 1.2 and 1.2.0 are equal and neither is lower.
// A part that is no number is 0 too.
bool isVersionLower(const QString& version, const QString& than) {
    const QStringList own = version.split(u'.', Qt::SkipEmptyParts), other = than.split(u'.', Qt::SkipEmptyParts);
    for (qsizetype i = 0; i < std::max(own.size(), other.size()); ++i) {
        const int difference = own.value(i).toInt() - other.value(i).toInt();
        if (difference != 0) return difference < 0;
    }
    return false;
}

// Does nothing without a store address, an identifier or a version of its own, and stays silent
// when the request fails. The reply is handled on the main queue, because it may present a screen.
// Until then the closure keeps the presenter alive.
void UpdateReminder::checkForUpdate(const Ref<UIViewController>& presenter, const QString& appID,
                                    const QString& imageName, const Ref<URLSession>& session) {
    const auto store = urlFromText(setting("VANTILE_STORE"));
    const auto identifier = Bundle::main().info(u"CFBundleIdentifier"_s);
    const QString version = currentVersion();
    const auto address = store ? joined(*store, {}, u"lookup"_s) : std::nullopt;
    if (!address || !identifier || version.isEmpty()) return;
    URLRequest request(withQuery(*address, {{u"bundleId"_s, identifier}}));
    request.ignoresCaches = true;
    session->dataTask(request, DispatchQueue::main(), [=](const URLReply& reply, const std::optional<URLError>& error) {
        // A presenter that is itself a reminder gets no second one on top.
        if (error || !offersUpdate(reply.data, version) || as<UpdateReminder>(presenter)) return;
        presenter->present(make<UpdateReminder>(appID, imageName), true);
    });
}

UpdateReminder::UpdateReminder(const QString& appID, const QString& imageName)
    : appID(appID)
    , imageName(imageName)
    , version(currentVersion()) {
    setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
}

void UpdateReminder::viewDidLoad() {
    view()->setBackgroundColor(backgorundMy());
    auto skips = remainingSkips();
    // Must come before the buttons: they read the stored count, and a version without an entry
    // would read as 0 and get no skip button. An existing entry is left alone, so that loading the
    // screen again doesn't renew the skips.
    if (skips.try_emplace(version, skipsAvailable).second) UserDefaults::standard().set(skips, skipsKey);
    addPicturesAndTexts();
    addButtons();
}

// A column from the top down. Each view after the icon hangs on the bottom of the one before, so a
// reason that needs more lines pushes down what follows. That also fixes the order in which they
// are made.
void UpdateReminder::addPicturesAndTexts() {
    const auto icon = make<UIImageView>();
    // A picture of that name goes first; failing that, the name is taken as one of the system's.
    const auto picture = UIImage::named(imageName);
    style(icon).image(picture ? picture : UIImage::system(imageName)).cornerRadius(16).clipsToBounds(true);
    icon->pin(Anchor::width, 100);
    icon->pin(Anchor::height, 100);
    icon->pin(Anchor::top, view()->safeAreaInsets().top + 60);
    icon->pin(Anchor::centerX);
    view()->addSubview(icon);

    const auto title = make<UILabel>();
    style(title)
        .text(u"needUpdate.oldVersion"_s)
        .font(rounded(25, UIFont::Weight::bold))
        .textColor(textMy())
        .textAlignment(NSTextAlignment::center)
        .numberOfLines(2)
        .adjustsFontSizeToFitWidth(true);
    title->pin(Anchor::top, *icon, Anchor::bottom, 40);
    title->pin(Anchor::left, 24);
    title->pin(Anchor::right, -24);
    view()->addSubview(title);

    const auto reason =
        make<kit::AttributedLabel>(kit::AttributedLabelLook{.boldColor = UIColor::named(u"systemPink"_s),
                                                            .boldFont = rounded(19, UIFont::Weight::bold),
                                                            .normalFont = rounded(20, UIFont::Weight::medium)});
    reason->setText(u"needUpdate.title"_s);
    style(Ref<UILabel>(reason)).textColor(textMy()).textAlignment(NSTextAlignment::center).numberOfLines(0);
    reason->pin(Anchor::top, *title, Anchor::bottom, 32);
    reason->pin(Anchor::left, 30);
    reason->pin(Anchor::right, -30);
    view()->addSubview(reason);

    const auto why = make<BigAreaButton>(true);
    style(why)
        .title(u"needUpdate.why"_s)
        .titleColor(UIColor::named(u"secondaryLabel"_s))
        .font(rounded(16, UIFont::Weight::medium))
        .action(weakly(this, [](UpdateReminder& self) { self.explain(); }));
    why->pin(Anchor::top, *reason, Anchor::bottom);
    why->pin(Anchor::centerX);
    why->pin(Anchor::width, 190);
    why->pin(Anchor::height, 44);
    view()->addSubview(why);

    const auto animation = make<AnimationView>(SharedResource::catWithComp());
    animation->pin(Anchor::top, *why, Anchor::bottom, -10);
    animation->pin(Anchor::centerX);
    animation->pin(Anchor::width, 130);
    animation->pin(Anchor::height, 130);
    view()->addSubview(animation);
    animation->play({.count = 20, .thereAndBack = true});
}

// The update button stands at the bottom edge and the skip button above it, so the first has to
// exist before the second is pinned.
void UpdateReminder::addButtons() {
    const auto update = make<UIButton>(UIButtonConfiguration::nextStep(), localized("needUpdate.updateNow"));
    update->on(UIControlEvents::touchUpInside, weakly(this, [](UpdateReminder& self) { self.openStore(); }));
    update->pin(Anchor::bottom, -view()->safeAreaInsets().bottom - 16);
    update->pin(Anchor::centerX);
    update->pin(Anchor::width, 250);
    update->pin(Anchor::height, 64);
    view()->addSubview(update);

    const int skips = remainingSkips()[version];
    // With no skips left, nothing on this screen dismisses it.
    if (skips <= 0) return;
    const auto later = make<BigAreaButton>(true);
    style(later)
        .plainTitle(
            u"%1 %2 %3"_s.arg(localized("needUpdate.skip"), QString::number(skips), localized("needUpdate.moreTimes")))
        .titleColor(UIColor::named(u"label"_s))
        .font(rounded(16, UIFont::Weight::medium))
        .fitTitle()
        .action(weakly(this, [](UpdateReminder& self) { self.skip(); }));
    later->pin(Anchor::bottom, *update, Anchor::top, -10);
    later->pin(Anchor::centerX);
    later->pin(Anchor::width, 220);
    later->pin(Anchor::height, 52);
    view()->addSubview(later);
}

void UpdateReminder::explain() {
    Vibrate(VibroStyle::minimal);
    OrvaneAlert().roundedMessage(u"needUpdate.text"_s).cancelAction(u"needUpdate.understand"_s).show();
}

// The setting is read again here. If it gives no address, a tap does no more than vibrate.
void UpdateReminder::openStore() {
    Vibrate(VibroStyle::minimal);
    const auto store = urlFromText(setting("VANTILE_STORE"));
    if (const auto page = store ? joined(*store, u"app"_s, appID) : std::nullopt) openAsURL(absoluteString(*page));
}

void UpdateReminder::skip() {
    Vibrate(VibroStyle::minimal);
    auto skips = remainingSkips();
    // The entry exists by now, since `viewDidLoad` made it. The lowered count is stored before the
    // screen goes, and the next reminder for this version starts from it.
    --skips[version];
    UserDefaults::standard().set(skips, skipsKey);
    dismiss(true);
}
