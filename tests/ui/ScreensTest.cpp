/*
 * Puts alerts, action sheets and a menu over a page of colored cells and saves a picture of each
 * state. Nothing is compared here, so a wrong look does not fail a test. Each test has its own
 * screen with the same page at its root; what is to be seen is presented over it, given a moment
 * to appear and then saved under a name.
 */
#include "platform/graphics/UIImage.h"
#include "platform/ui/MenuView.h"
#include "platform/ui/UIAlertController.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIDatePicker.h"
#include "platform/ui/UINavigationController.h"
#include "platform/ui/UITextField.h"
#include "tests/support/ScreenDriver.h"

using namespace Qt::StringLiterals;

// For the eye: the pictures lie in build/pictures.

namespace {

using Action = UIAlertAction;

Ref<UIImage> symbol(const char* name) {
    return UIImage::system(QLatin1String(name));
}

// Two columns of cells: 171 wide plus a gap of 16 makes the step of 187, and 194 high plus 16
// makes 210. Cell 3, for example, lies at 203, 230. In a width of 390 the right column ends at
// 374, which leaves the same margin of 16 as on the left.
Ref<UINavigationController> projects() {
    const auto list = make<UIViewController>();
    list->view()->setBackgroundColor(UIColor::named(u"settingsBackground"_s));
    const UIColor colors[] = {UIColor::named(u"systemTeal"_s), UIColor::named(u"brown"_s),
                              UIColor::named(u"systemPink"_s)};
    for (int i = 0; i < 8; ++i) {
        const auto cell = make<UIView>(CGRect(16 + 187 * (i % 2), 20 + 210 * (i / 2), 171, 194));
        cell->setBackgroundColor(colors[i % 3]);
        cell->layer()->setCornerRadius(16);
        list->view()->addSubview(cell);
    }
    list->setTitle(u"Projects"_s);
    list->navigationItem().setLeftBarButtonItem(
        make<UIBarButtonItem>(symbol("chevron.left"), UIBarButtonItem::Style::plain, [] {}));
    const auto more = make<UIBarButtonItem>(symbol("ellipsis.circle"), make<UIMenu>(UIMenuElements{}));
    more->setTintColor(UIColor::named(u"systemYellow"_s));
    list->navigationItem().setRightBarButtonItems(
        {more, make<UIBarButtonItem>(symbol("plus.rectangle.on.folder"), UIBarButtonItem::Style::plain, [] {})});
    return make<UINavigationController>(list);
}

} // namespace

TEST(ScreensTest, alerts) {
    ScreenDriver screen;
    screen.window().setRootViewController(projects());
    // Waits before saving, as the alert is presented with an animation. It is dismissed without
    // one, so that the root controller can present the next alert straight away.
    const auto show = [&](const Ref<UIAlertController>& alert, const char* name) {
        screen.window().rootViewController()->present(alert, true);
        screen.wait(0.4);
        screen.save(name);
        alert->dismiss(false);
    };
    const auto question = make<UIAlertController>(u"Delete “Slow evening”?"_s, u"All 3 pages will be gone for good."_s,
                                                  UIAlertController::Style::alert);
    question->addAction(make<Action>(u"Delete"_s, Action::Style::destructive));
    question->addAction(make<Action>(u"Keep"_s, Action::Style::cancel));
    show(question, "alert-question");

    const auto colored = make<UIAlertController>(u"💔"_s, QString(), UIAlertController::Style::alert);
    colored->setAttributedMessage(
        NSAttributedString(u"Vantile cannot see your photos. You can let it in the settings, whenever you like."_s,
                           {.font = UIFont::system(16, UIFont::Weight::regular, UIFont::Design::rounded),
                            .foregroundColor = UIColor::named(u"systemOrange"_s)}));
    // Together with Close below, this makes three actions, where the question before had two.
    for (const char* title : {"Open the settings", "Ask me later"})
        colored->addAction(make<Action>(QString::fromUtf8(title), Action::Style::default_));
    colored->addAction(make<Action>(u"Close"_s, Action::Style::cancel));
    show(colored, "alert-column");

    const auto size =
        make<UIAlertController>(u"Brush size"_s, u"Type a number from 5 to 100."_s, UIAlertController::Style::alert);
    size->addTextField([](UITextField& field) {
        field.setText(u"64"_s);
        // With this mode the button does not depend on whether the field is being edited, so it
        // belongs in the picture.
        field.setClearButtonMode(UITextField::ViewMode::always);
    });
    size->addAction(make<Action>(u"Cancel"_s, Action::Style::cancel));
    size->addAction(make<Action>(u"OK"_s, Action::Style::default_));
    show(size, "alert-field");

    const auto sheet = make<UIAlertController>(u"Choose a month"_s, QString(), UIAlertController::Style::actionSheet);
    const auto wheels = make<UIDatePicker>();
    wheels->setDatePickerMode(UIDatePicker::Mode::yearAndMonth);
    // A fixed date, so that the picture does not change with the day of the run.
    wheels->setDate(Date(800'000'000));
    // The picker is made without a frame and gets its size here, before the sheet takes it as its
    // content.
    wheels->sizeToFit();
    sheet->setContentView(wheels);
    sheet->addAction(make<Action>(u"Cancel"_s, Action::Style::cancel));
    sheet->addAction(make<Action>(u"Done"_s, Action::Style::default_));
    show(sheet, "action-sheet");

    const auto list = make<UIAlertController>(QString(), QString(), UIAlertController::Style::actionSheet);
    for (const char* name : {"photo", "video", "music.note"}) {
        const auto action = make<Action>(QLatin1String(name), Action::Style::default_);
        action->image = symbol(name);
        action->titleTextAlignment = NSTextAlignment::left;
        // Of the three names only “video” begins with a v, so the picture shows one checked row
        // between two that are not.
        action->isChecked = name[0] == 'v';
        list->addAction(action);
    }
    show(list, "action-sheet-list");
}

TEST(ScreensTest, menuWithSubmenu) {
    ScreenDriver screen;
    const auto root = projects();
    screen.window().setRootViewController(root);
    // Choosing an entry does nothing; only its look matters here.
    const auto entry = [](const char* title, const char* image) {
        return make<UIAction>(QLatin1String(title), symbol(image), [] {});
    };
    const auto corners = entry("Round corners", "square"),
               copy = entry("Duplicate page", "plus.square.fill.on.square.fill"),
               remove = entry("Delete page", "trash");
    // One entry for each special look: switched on, disabled and destructive. They are set before
    // the menu is opened, and the menu refers to these same objects.
    corners->isOn = true;
    copy->isDisabled = true;
    remove->isDestructive = true;
    const auto lines = make<UIMenu>(u"Snap lines"_s, symbol("grid"),
                                    UIMenuElements{entry("Middle", "plus"), entry("Edges", "square.dashed")});
    // The first group has no title and is shown inline, so its three entries stand in the menu
    // itself, while “Snap lines” has to be opened.
    const auto menu = make<UIMenu>(UIMenuElements{
        make<UIMenu>(QString(), nullptr,
                     UIMenuElements{entry("Paste", "doc.on.clipboard"), entry("Page size", "aspectratio"), corners},
                     UIMenu::Display::inline_),
        lines, copy, remove});
    MenuView::open(menu, *root->view(), {342, 0, 44, 50});
    screen.wait(0.3);
    // Two steps down move the highlight away from its start, so that the first picture includes
    // it. The submenu is then opened by a tap on its title.
    screen.press(UIKey::Code::down);
    screen.press(UIKey::Code::down);
    screen.save("menu");
    screen.tap("Snap lines");
    screen.wait(0.3);
    screen.save("menu-submenu");
}
