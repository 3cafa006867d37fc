#include "Vantile/console/AdminParts.h"

#include "PellamComponents/ToastView.h"
#include "platform/declarative/ListAndDetail.h"
#include "platform/declarative/ScreenRoom.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/symbolBox.h"

#include <limits>

using namespace Qt::StringLiterals;

namespace {

constexpr double lineGap = 6, markSize = 24, markGap = 12, linkSign = 16;

View sign(const QString& symbol, double box, const UIColor& color, UIFontWeight weight = UIFontWeight::regular) {
    return Symbol(symbol).font(UIFont::system(symbolBox(box).pointSize, weight)).foreground(color).frame(box, box);
}

UIColor quiet() {
    return UIColor::named(u"secondaryLabel"_s);
}

} // namespace

View adminScreenChrome(const View& screen, const QString& title, bool isPerforming) {
    // Below the bar, and below a field for what is sought. A finer one could fall into the last pixel of the bar.
    const View line = View(UIColor::gray(1, 0.04)).frame({}, 1);
    const View ring = when(isPerforming, [] {
        return ProgressView()
            .fixedSize()
            .padding(8)
            .background(Circle().fill(UIColor::named(u"toolbarItemBackgroundColor"_s)))
            .shadow(12, {0, 8}, UIColor::gray(0, 0.35))
            .padding({12, 0, 0, 0})
            .allowsHitTesting(false);
    });
    return screen.overlay(ring, Top)
        .safeAreaInset(Top, line)
        .toolbarBackground(BarBackground::visible)
        .navigationTitle(title);
}

View adminListChrome(const View& list, const QString& title, bool isPerforming) {
    return adminScreenChrome(ListAndDetail(list, "admin.common.chooseRecord"), title, isPerforming);
}

namespace {

struct ToldRecord {
    View record;
    std::optional<AnyValue> changes;

    struct State : ObservableObject {
        explicit State(const ToldRecord& view)
            : known(view.changes) {}
        std::optional<AnyValue> known;
    };
    View body(const Ref<State>& s) const {
        const SharedAction* const list = env()[recordChanged];
        return record.onChange(changes, [s, now = changes, told = list ? *list : SharedAction()] {
            if (std::exchange(s->known, now)) told();
        });
    }
};

} // namespace

View tellingList(const View& record, const std::optional<AnyValue>& changes) {
    return ToldRecord{record, changes};
}

Task<> closeWhenDone(Task<bool> deletion, SharedAction close) {
    if (co_await std::move(deletion)) close();
}

std::function<View(const View&)> adminToast(Published<std::optional<QString>>& message) {
    return [text = Binding<std::optional<QString>>(message), now = message.get()](const View& screen) {
        return screen.onChange(now, [text] {
            const auto said = text.get();
            if (!said) return;
            showToast(localized("admin.success.title"), *said);
            text.set({});
        });
    };
}

UIColor AdminColor::green() {
    return UIColor::named(u"systemGreen"_s);
}
UIColor AdminColor::gray() {
    return quiet();
}
UIColor AdminColor::orange() {
    return UIColor::named(u"systemOrange"_s);
}
UIColor AdminColor::red() {
    return UIColor::named(u"systemRed"_s);
}
UIColor AdminColor::yellow() {
    return UIColor::named(u"systemYellow"_s);
}
UIColor AdminColor::blue() {
    return {0x5A / 255.0, 0xA9 / 255.0, 1};
}
UIColor AdminColor::purple() {
    return UIColor::named(u"systemPurple"_s);
}
UIColor AdminColor::teal() {
    return UIColor::named(u"systemTeal"_s);
}
UIColor AdminColor::pink() {
    return UIColor::named(u"systemPink"_s);
}
UIColor AdminColor::indigo() {
    return UIColor::named(u"systemIndigo"_s);
}
UIColor AdminColor::mint() {
    return UIColor::named(u"systemMint"_s);
}
UIColor AdminColor::brown() {
    return UIColor::named(u"systemBrown"_s);
}

View AdminToolbarButton(const Words& title, const QString& symbol, const Action& action, const UIColor& color) {
    return Button(sign(symbol, 24, color).accessibilityLabel(title.text), action);
}

View AdminRow::body() const {
    Views below;
    const auto addCaption = [&](const QString& text) { below.push_back(Text(text).font(Caption).foreground(quiet())); };
    if (!subtitle.isEmpty()) addCaption(subtitle);
    Views first = chips, second = moreChips;
    // Where a row is long, they fit beside each other.
    if (isScreenWide()) {
        first.insert(first.end(), second.begin(), second.end());
        second.clear();
    }
    for (const Views& line : {first, second}) {
        if (!line.empty()) below.push_back(ChipRow(line));
    }
    for (const QString& caption : captions)
        addCaption(caption);
    const View heading = Text(title).font(titleFont).foreground(UIColor::named(u"label"_s)).lineLimit(1);
    return AdminRowLines(heading, std::move(below), isLink);
}

View AdminRowLines(const View& first, Views below, bool isLink) {
    const View rest = VStack(Leading, lineGap, std::move(below)).padding({0, 0, 0, isLink ? -linkSign : 0});
    return VStack(Leading, lineGap, {first, rest}).fillWidth(Leading);
}

View AdminSelectableRow(bool isSelected, const View& row, const Action& toggle) {
    const View mark = isSelected ? sign(u"checkmark.circle.fill"_s, markSize, AdminColor::blue())
                                 : sign(u"circle"_s, markSize, quiet());
    return Button(HStack(markGap, {mark, row}), toggle).listRowLine(16 + markSize + markGap);
}

View AdminSelectionToggleToolbarButton(bool isSelectionMode, const Words& selectLabel, const Words& doneLabel,
                                       const Action& toggle) {
    return AdminToolbarButton(isSelectionMode ? doneLabel : selectLabel, u"checklist.checked"_s, toggle,
                              isSelectionMode ? AdminColor::orange() : UIColor::white());
}

View AdminFeedQuickActionsBar(const Action& scrollToTop, const Action& loadMore, bool isLoadMoreDisabled) {
    // There the wheel and the Home key do both, and nothing lies on the rows.
    if (isScreenWide()) return {};
    const auto button = [](const View& symbol, const char* title, const Action& action) {
        return Button(HStack(8, {symbol, Text(title)})
                          .font(UIFont::system(13, UIFontWeight::semibold))
                          .foreground(UIColor::white())
                          .padding(14, 0)
                          .frame({}, 36)
                          .background(Capsule().fill(UIColor::gray(1, 0.08))),
                      action)
            .buttonStyle(ButtonStyle::plain);
    };
    const View more = when(bool(loadMore), [&] {
        const View symbol = isLoadMoreDisabled ? ProgressView().scale(0.7).frame(16, 16) : Symbol(u"chevron.down"_s);
        return button(symbol, isLoadMoreDisabled ? "loading.more" : "search.tags.showMore", loadMore)
            .disabled(isLoadMoreDisabled);
    });
    return HStack(4, {button(Symbol(u"arrow.up"_s), "admin.projects.quick.top", scrollToTop), more})
        .padding(4)
        .background(Material().overlay(UIColor(0x22 / 255.0, 0x1F / 255.0, 0x1C / 255.0, 0.92)).clipShape(Capsule()))
        .overlay(Capsule().strokeBorder(UIColor::gray(1, 0.12), 0.5).allowsHitTesting(false))
        .shadow(12, {0, 8}, UIColor::gray(0, 0.35))
        .padding({0, 0, 8, 0})
        .fillWidth();
}

View AdminRemoveButton(const Action& remove) {
    return Button(sign(u"xmark.circle.fill"_s, 22, quiet()).frame(44, 38), remove)
        .buttonStyle(ButtonStyle::plain)
        .accessibilityLabel(localized("common.delete_button"))
        .padding(-11, 0);
}

View AdminLoadingRow(const char* suffix) {
    return HStack({ProgressView().fixedSize(), Text(localized(u"loading."_s + QLatin1String(suffix)))})
        .foreground(quiet())
        .fillWidth();
}

View AdminBusyCard(const Words& title, const Words& note) {
    constexpr double all = std::numeric_limits<double>::infinity();
    const View card = VStack(12, {ProgressView().fixedSize(), Text(title.text).font(Headline),
                                  Text(note.text).font(Footnote).foreground(quiet())})
                          .textAlignment(NSTextAlignment::center)
                          .padding(20)
                          .background(RoundedRectangle(18).fill(UIColor::named(u"toolbarItemBackgroundColor"_s)))
                          .overlay(RoundedRectangle(18).strokeBorder(UIColor::gray(1, 0.12), 0.5))
                          .shadow(24, {0, 16}, UIColor::gray(0, 0.5))
                          .frame({.maxWidth = 280});
    return card.frame({.maxWidth = all, .maxHeight = all}).background(View(UIColor::gray(0, 0.12)).ignoresSafeArea());
}
