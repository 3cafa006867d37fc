/*
 * Builds the settings sheet as one vertical stack of rows below a header, with the version and a
 * sign at the foot. SettingsRow gives the rows their shape, colour and press handling, and the
 * free functions fill it for a link, the reminders switch and the Sorvenna promotion. viewDidLoad
 * decides which groups appear, from the state of TutorialsManager, Feedback and
 * CrossPromoViewController at that moment; their order in the stack is the order on the sheet.
 * Presses lead to pushed or presented screens, or for the switch to setRemindersOn.
 */
#include "Vantile/onboarding/SettingsViewController.h"

#include "OrvaneKit/StyleObject.h"
#include "PellamFoundation/views/Views.h"
#include "Vantile/app/AnalyticsProvider.h"
#include "Vantile/app/Feedback.h"
#include "Vantile/app/FeedbackFormVC.h"
#include "Vantile/app/KeysViewController.h"
#include "Vantile/app/SheetHeader.h"
#include "Vantile/app/SignView.h"
#include "Vantile/onboarding/CrossPromoViewController.h"
#include "Vantile/onboarding/Reminders.h"
#include "Vantile/onboarding/TutorialCell.h"
#include "Vantile/onboarding/TutorialsManager.h"
#include "Vantile/onboarding/TutorialsViewController.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/Locale.h"
#include "platform/layers/CAGradientLayer.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UISwitch.h"

namespace {

constexpr double margin = 16, firstGroupTop = 88, groupGap = 24, cardGap = 12;
constexpr double rowHeight = 52, rowPadding = 16, iconSpace = 22, iconSize = 18, iconGap = 12, chevronSize = 15;

// A row that is a group of its own. With an action it leads to another screen.
class SettingsRow final : public UIControl {
public:
    // The height is pinned here, so a stack of rows needs no further sizes. sorvennaRow asks for
    // 64 instead of the usual 52 to make room for two lines of text.
    explicit SettingsRow(double height = rowHeight) {
        layer()->setCornerRadius(16);
        pin(Anchor::height, height);
        // The background is set nowhere but in stateDidChange, so a new row calls it once to have
        // a colour before its first press.
        stateDidChange();
    }

    // Distances count inwards from either side: 16 from the right is pinned as -16. Views are
    // centred vertically, so rows of different heights can share this.
    void add(const Ref<UIView>& view, Anchor side, double distance) {
        view->pin(side, side == Anchor::right ? -distance : distance);
        view->pin(Anchor::centerY);
        addSubview(view);
    }
    void addSymbol(const char* name, double size, Anchor side, double distance, const UIColor& color) {
        const auto picture = make<UIImageView>(UIImage::system(name));
        style(picture).tintColor(color).contentMode(UIViewContentMode::scaleAspectFit);
        picture->pin(Anchor::width, size);
        picture->pin(Anchor::height, size);
        add(picture, side, distance);
    }
    void addTitle(const char* title, const char* symbol) {
        // The icon is centred in a space of 22, so it begins at 16 + (22 - 18) / 2 = 18. The title
        // begins at 16 + 22 + 12 = 50 and would stay there if iconSize changed.
        addSymbol(symbol, iconSize, Anchor::left, rowPadding + (iconSpace - iconSize) / 2, UIColor::white());
        const auto label = make<UILabel>();
        style(label).text(title).systemFont(15, UIFont::Weight::regular);
        add(label, Anchor::left, rowPadding + iconSpace + iconGap);
    }
    void setAction(std::function<void()> action) {
        // The arrow comes with the handler. remindersRow registers its handler directly and so
        // stays without one, as it leads to no other screen.
        addSymbol("chevron.right", chevronSize, Anchor::right, rowPadding, UIColor::named("tertiaryLabel"));
        on(UIControlEvents::touchUpInside, std::move(action));
    }

protected:
    void stateDidChange() override {
        setBackgroundColor(UIColor::named(isHighlighted() ? "toolbarSelectionColor" : "toolbarItemBackgroundColor"));
    }
};

Ref<SettingsRow> linkRow(const char* title, const char* symbol, std::function<void()> action) {
    const auto row = make<SettingsRow>();
    row->addTitle(title, symbol);
    row->setAction(std::move(action));
    return row;
}

Ref<SettingsRow> remindersRow() {
    const auto row = make<SettingsRow>();
    row->addTitle("reminders.setting", "bell");
    const auto choice = make<UISwitch>();
    choice->setAccessibilityLabel(localized("reminders.setting"));
    // The state is read once, when the row is built. It is set before the handler is attached, so
    // that showing it does not count as a choice of the person.
    choice->setOn(remindersAreOn());
    // The handler is kept by the switch itself, so it reaches the switch through weakly; a strong
    // reference would let the switch hold itself alive.
    choice->on(UIControlEvents::valueChanged,
               weakly(choice.get(), [](UISwitch& self) { setRemindersOn(self.isOn()); }));
    // The whole row works as a larger target for the switch. It turns the switch over and then
    // passes the new state on with its own call.
    row->on(UIControlEvents::touchUpInside, weakly(choice.get(), [](UISwitch& self) {
                self.setOn(!self.isOn(), true);
                setRemindersOn(self.isOn());
            }));
    row->add(choice, Anchor::right, rowPadding);
    return row;
}

Ref<SettingsRow> sorvennaRow(std::function<void()> action) {
    constexpr double height = 64, signSize = 40, signMargin = 12;
    const auto row = make<SettingsRow>(height);
    const auto ground = make<CAGradientLayer>();
    ground->setColors({UIColor::named("systemOrange"), UIColor::named("systemPink")});
    ground->setStartPoint({0, 0});
    ground->setEndPoint({1, 1});
    const auto sign = make<UIView>(CGRect(), ground);
    style(sign).clipsToBounds(true).cornerRadius(10);
    sign->pin(Anchor::width, signSize);
    sign->pin(Anchor::height, signSize);
    const auto camera = make<UIImageView>(UIImage::system("camera"));
    style(camera).tintColor(UIColor::white()).contentMode(UIViewContentMode::center);
    sign->addSubview(camera);
    fillSuperview(*camera);
    row->add(sign, Anchor::left, signMargin);

    const auto name = make<UILabel>(), about = make<UILabel>();
    style(name).text("Sorvenna").systemFont(15, UIFont::Weight::regular);
    style(about).text("sorvennaPromo.about").systemFont(13, UIFont::Weight::regular).textColorNamed("secondaryLabel");
    const auto words = make<UIStackView>(std::vector<Ref<UIView>>{name, about});
    words->setAxis(UIStackView::Axis::vertical);
    // The words take no touches, so a press on them reaches the row beneath.
    words->setUserInteractionEnabled(false);
    // The text begins at 12 + 40 + 12 = 64, the margin being repeated on the other side of the
    // sign.
    row->add(words, Anchor::left, signMargin + signSize + signMargin);
    row->setAction(std::move(action));
    return row;
}

} // namespace

void SettingsViewController::viewDidLoad() {
    view()->setBackgroundColor(UIColor::named("toolbarBackgroundColor"));
    addSheetHeader(*this, "Settings");
    const auto groups = make<UIStackView>();
    style(groups).axis(UIStackView::Axis::vertical).spacing(groupGap);
    // addTutorials takes the first two items without a check of its own, so the size has to be
    // tested here. Without isInitialized the addresses of the films have not been looked up, and
    // the cards would have nothing to play.
    if (TutorialsManager::shared()->isInitialized && TutorialsManager::shared()->tutorials.size() >= 2)
        addTutorials(*groups);
    if (Feedback::isPossible()) groups->addArrangedSubview(linkRow("Write to us", "text.bubble", presentFeedbackForm));
    if (CrossPromoViewController::hasAddress())
        groups->addArrangedSubview(
            sorvennaRow(weakly(this, [](SettingsViewController& self) { self.sorvennaPressed(); })));
    groups->addArrangedSubview(linkRow("shortcuts.help", "keyboard", presentKeys));
    groups->addArrangedSubview(remindersRow());
    groups->pin(Anchor::top, firstGroupTop);
    groups->pin(Anchor::left, margin);
    groups->pin(Anchor::right, -margin);
    view()->addSubview(groups);
    addFoot();
}

void SettingsViewController::addTutorials(UIStackView& groups) {
    const auto& tutorials = TutorialsManager::shared()->tutorials;
    constexpr double highest = 196;
    // The side is half of what the margins and the gap leave: a view 400 wide gives (400 - 32 -
    // 12) / 2 = 178. On a wider one the limit of 196 holds for the height alone; fillEqually still
    // spreads the cards over the full width, so they are then no longer square.
    const double side = std::min((view()->bounds().width() - 2 * margin - cardGap) / 2, highest);
    const auto cards = make<UIStackView>();
    style(cards).spacing(cardGap).distribution(UIStackView::Distribution::fillEqually);
    cards->pin(Anchor::height, side);
    for (const auto& tutorial : {tutorials[0], tutorials[1]}) {
        const auto card = make<UIControl>();
        const auto cell = make<TutorialCell>();
        // The cell is there to be looked at. Were it to take touches, the control around it would
        // not get the press.
        cell->setUserInteractionEnabled(false);
        cell->setCurrentItem(tutorial);
        card->addSubview(cell);
        fillSuperview(*cell);
        card->setAccessibilityLabel(tutorial->localizedTitle());
        // The lambda holds the tutorial and not its address, so url is read at the moment of the
        // press.
        card->on(UIControlEvents::touchUpInside, weakly(this, [tutorial](SettingsViewController& self) {
                     TutorialsViewController::playTutorial(self, tutorial->url);
                 }));
        cards->addArrangedSubview(card);
    }
    groups.addArrangedSubview(cards);
    // A gap of 12 instead of 24 below the cards keeps them together with the row that leads to the
    // full list.
    groups.setCustomSpacing(cardGap, *cards);

    const auto all = make<SettingsRow>();
    all->addTitle("All tutorials", "video");
    const auto count = make<UILabel>();
    style(count)
        .plainText(QString::number(tutorials.size()))
        .systemFont(15, UIFont::Weight::regular)
        .textColorNamed("secondaryLabel");
    // The number stands left of the arrow, which ends 16 + 15 = 31 from the right edge; 8 more of
    // air make 39.
    all->add(count, Anchor::right, rowPadding + chevronSize + 8);
    all->setAction(weakly(this, [](SettingsViewController& self) { self.allTutorialsButtonPressed(); }));
    groups.addArrangedSubview(all);
}

void SettingsViewController::allTutorialsButtonPressed() {
    if (const auto stack = navigationController()) stack->pushViewController(make<TutorialsViewController>(), true);
}

void SettingsViewController::sorvennaPressed() {
    const auto stack = navigationController();
    // Without a navigation controller nothing is shown, and no event is reported either.
    if (!stack) return;
    const auto page = make<CrossPromoViewController>();
    page->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    stack->present(page, true);
    AnalyticsProvider::reportEvent("Sorvenna", "Pressed from Settings");
}

void SettingsViewController::addFoot() {
    const auto version = make<UILabel>();
    const QString number = Bundle::main().info("CFBundleShortVersionString").value_or(QString());
    // The first two parts of the number are kept, so 2.5.1 is shown as 2.5. If the bundle has no
    // number, the name stands alone.
    style(version)
        .plainText("Vantile " + number.section('.', 0, 1))
        .systemFont(13, UIFont::Weight::regular)
        .textColorNamed("secondaryLabel");
    version->pin(Anchor::centerX);
    version->pin(Anchor::bottom, -28);
    view()->addSubview(version);
    const auto sign = make<SignView>(27);
    sign->pin(Anchor::centerX);
    // The foot is built from below: the sign is placed 8 above the version label, which is
    // therefore added to the view first.
    sign->pin(Anchor::bottom, *version, Anchor::top, -8);
    view()->addSubview(sign);
}
