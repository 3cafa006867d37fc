/*
 * Builds the row that closes a paged list. An error comes before loading, and loading before the
 * notice that there is nothing, so one state shows at a time.
 */
#include "platform/declarative/PagedRows.h"

#include "platform/declarative/Button.h"
#include "platform/declarative/Controls.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/Text.h"

using namespace Qt::StringLiterals;

namespace {

// A sign over a line of text, alone on the ground of the list.
View notice(const QString& symbol, const View& text, const UIColor& color) {
    // Without a symbol the text stands alone.
    return VStack(10, {when(!symbol.isEmpty(), [&] { return Symbol(symbol).font(UIFont::system(28)); }), text})
        .font(Subheadline)
        .textAlignment(NSTextAlignment::center)
        .foreground(color)
        .fillWidth()
        .padding(16, 24)
        .listRowBackground(UIColor::clear());
}

} // namespace

View PagingFooter(const Paging& paging, bool isEmpty) {
    const UIColor quiet = UIColor::named(u"secondaryLabel"_s);
    if (paging.error) {
        // Without a retry action the message appears with no button.
        const View tryAgain = when(bool(paging.retry), [&] {
            return Button("common.retry_button", paging.retry).buttonStyle(ButtonStyle::bordered).padding(0, 6);
        });
        return notice(u"exclamationmark.triangle"_s, VStack(8, {Text(*paging.error), tryAgain}),
                      UIColor::named(u"systemRed"_s));
    }
    // An empty list gets a ring alone on the bare ground; below existing rows it is a small one
    // with text.
    if (paging.isLoading) {
        return isEmpty ? ProgressView().fillWidth().padding(0, 24).listRowBackground(UIColor::clear())
                       : HStack({ProgressView().fixedSize(), Text("loading.more").font(Footnote).foreground(quiet)})
                             .fillWidth();
    }
    // With rows present and nothing going on, there is no footer.
    return isEmpty ? notice(paging.emptySymbol, Text(paging.emptyText), quiet) : View();
}
