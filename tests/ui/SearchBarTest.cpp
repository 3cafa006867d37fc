/*
 * Drives a search bar with simulated keys, taps and calls, and checks two things: which view has
 * focus afterwards, and what the bar's delegate was told. The tests build a ScreenDriver, add
 * their views to its window, send input and then read isFirstResponder or the log. Log keeps one
 * line per delegate call, so comparing its lines also checks the order of the calls.
 */
#include "platform/ui/UISearchBar.h"
#include "tests/support/ScreenDriver.h"

using namespace Qt::StringLiterals;

namespace {

class Log : public Object, public UISearchBarDelegate {
public:
    void searchBarTextDidBeginEditing(UISearchBar&) override { lines.append(u"began"_s); }
    void searchBarTextDidChange(UISearchBar&, const QString& text) override { lines.append(text); }
    void searchBarTextDidEndEditing(UISearchBar&) override { lines.append(u"ended"_s); }
    void searchBarCancelButtonClicked(UISearchBar& bar) override {
        // Noted before focus is given up, so that an end reported by the resigning bar lands
        // behind it: Esc and Cancel expect "cancelled", "ended" in that order.
        lines.append(u"cancelled"_s);
        bar.resignFirstResponder();
    }

    QStringList lines;
};

} // namespace

TEST(SearchBarTest, anArrowLeadsToWhatWasFound) {
    const CGRect place(16, 100, 250, 36);
    // A plain text field goes through the same steps in the same place, as the arrow must work
    // alike for both.
    for (const Ref<UIView>& field :
         std::initializer_list<Ref<UIView>>{make<UISearchBar>(place), make<UITextField>(place)}) {
        ScreenDriver screen;
        // A rival for the arrow: it stands beside the field (y 96 to 140), while the wanted view
        // begins below it at y 160. Down must not stop here.
        const auto filter = make<UIControl>(CGRect(300, 96, 60, 44));
        const auto found = make<UIControl>(CGRect(16, 160, 300, 300));
        for (const Ref<UIView>& each : std::initializer_list<Ref<UIView>>{field, filter, found})
            screen.window().addSubview(each);
        screen.press(UIKey::Code::tab);
        screen.type(u"Ma"_s);
        screen.press(UIKey::Code::down);
        EXPECT_TRUE(found->isFirstResponder());
    }
}

// As a panel does whose other buttons come back.
TEST(SearchBarTest, anArrowLeadsToWhatStandsThereOnceTheSearchHasEnded) {
    class Panel : public Object, public UISearchBarDelegate {
    public:
        // Swaps the views while editing ends. The place the arrow leads to must therefore be
        // looked up after this call; one chosen earlier would be a view that has left the window.
        void searchBarTextDidEndEditing(UISearchBar& bar) override {
            found->removeFromSuperview();
            bar.superview()->addSubview(all);
        }
        const Ref<UIControl> found = make<UIControl>(CGRect(16, 160, 300, 300)),
                             all = make<UIControl>(CGRect(16, 200, 300, 300));
    };
    ScreenDriver screen;
    const auto panel = make<Panel>();
    const auto field = make<UISearchBar>(CGRect(16, 100, 250, 36));
    field->delegate = panel;
    screen.window().addSubview(field);
    screen.window().addSubview(panel->found);
    screen.press(UIKey::Code::tab);
    screen.press(UIKey::Code::down);
    EXPECT_TRUE(panel->all->isFirstResponder());
}

TEST(SearchBarTest, returnLeadsToWhatWasFoundOnlyThoseWhoCameByKeys) {
    for (const bool isByKeys : {true, false}) {
        ScreenDriver screen;
        const auto field = make<UISearchBar>(CGRect(16, 100, 250, 36));
        const auto found = make<UIControl>(CGRect(16, 160, 300, 300));
        field->setPlaceholder(u"Search fonts"_s);
        screen.window().addSubview(field);
        screen.window().addSubview(found);
        // The two ways differ only in how focus came to the field. Return then moves on to the
        // found view after Tab, but not after a tap.
        isByKeys ? screen.press(UIKey::Code::tab) : screen.tap("Search fonts");
        screen.type(u"Ma"_s);
        screen.press(UIKey::Code::enter);
        EXPECT_EQ(found->isFirstResponder(), isByKeys);
    }
}

// A list returns to all its rows only when it hears of the end.
TEST(SearchBarTest, tellsOfItsEndHoweverItComes) {
    struct Case {
        const char* name;
        std::function<void(ScreenDriver&, UISearchBar&)> end;
        QStringList expected;
    };
    const Case cases[] = {
        {"Return", [](auto& screen, auto&) { screen.press(UIKey::Code::enter); }, {"ended"}},
        {"Esc", [](auto& screen, auto&) { screen.press(UIKey::Code::escape); }, {"cancelled", "ended"}},
        {"the button", [](auto& screen, auto&) { screen.tap("Cancel"); }, {"cancelled", "ended"}},
        {"the program", [](auto& screen, auto&) { screen.window().endEditing(); }, {"ended"}},
        {"the bar goes", [](auto&, auto& bar) { bar.removeFromSuperview(); }, {"ended"}},
        {"Tab",
         [](auto& screen, auto&) {
             const auto other = make<UIControl>(CGRect(20, 300, 100, 44));
             screen.window().addSubview(other);
             // However many steps Tab takes to leave the bar, one "ended" is expected over both
             // presses.
             screen.press(UIKey::Code::tab);
             screen.press(UIKey::Code::tab);
         },
         {"ended"}},
    };
    for (const Case& each : cases) {
        ScreenDriver screen;
        const auto log = make<Log>();
        const auto bar = make<UISearchBar>(CGRect(16, 100, 358, 36));
        bar->delegate = log;
        bar->setPlaceholder(u"Search fonts"_s);
        // Without this there is no Cancel for "the button" case to tap.
        bar->setShowsCancelButton(true);
        screen.window().addSubview(bar);
        screen.tap("Search fonts");
        screen.type(u"Ma"_s);
        // The delegate gets the whole text after each letter, not just the new letter.
        EXPECT_EQ(log->lines, QStringList({"began", "M", "Ma"}));
        // Drops the lines of the beginning, so that what follows holds only what the ending
        // caused.
        log->lines.clear();
        each.end(screen, *bar);
        EXPECT_EQ(log->lines, each.expected) << each.name;
        // No ending clears the text, not even cancelling.
        EXPECT_EQ(bar->text(), u"Ma"_s);
    }
}
