/*
 * Adds a drag indicator to a sheet and, if asked, a trailing toolbar button that closes it through
 * the dismiss action of its environment.
 */
#include "Vantile/templates/AppSheetChrome.h"

#include "platform/declarative/Button.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/Navigation.h"
#include "platform/declarative/Shape.h"

using namespace Qt::StringLiterals;

namespace {

struct CloseButton {
    View body() const {
        // The button below has the plain style, so the disc, its rim and its shadow are drawn here
        // as part of the label.
        const View cross = Symbol(u"xmark"_s)
                               .font(UIFont::system(15, UIFontWeight::semibold))
                               .foreground(UIColor::gray(1, 0.92))
                               .frame(36, 36)
                               .background(Material().clipShape(Circle()))
                               .overlay(Circle().stroke(UIColor::gray(1, 0.24), {.lineWidth = 0.9}))
                               .shadow(10, {0, 4}, UIColor::gray(0, 0.22));
        // Further in than the bar would put it.
        return Button(cross.padding({0, 4, 0, 12}), [dismiss = env().dismiss] { dismiss(); })
            .buttonStyle(ButtonStyle::plain)
            .accessibilityLabel(u"Close"_s);
    }
};

} // namespace

View appSheetChrome(const View& sheet, bool showsCloseButton) {
    // The grabber goes on in both cases; the flag decides about the cross alone.
    const View withGrabber = presentationDragIndicator(sheet);
    return showsCloseButton ? withGrabber.toolbar(Trailing, {CloseButton()}) : withGrabber;
}
