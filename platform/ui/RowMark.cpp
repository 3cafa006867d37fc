#include "platform/ui/RowMark.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/CGContext.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double diameter = 22, reach = 5;

} // namespace

RowMark::RowMark(Kind kind, std::function<void()> pressed)
    : kind(kind) {
    on(std::move(pressed));
    // A tap on the row chooses it.
    setUserInteractionEnabled(kind != Kind::choice);
    setAccessibilityLabel(kind == Kind::delete_  ? localized("smallToolbarDelete")
                          : kind == Kind::insert ? localized("smallToolbarAdd")
                                                 : QString());
    setNeedsDisplay();
}

void RowMark::setChosen(bool next) {
    if (isChosen == next || kind != Kind::choice) return;
    isChosen = next;
    setNeedsDisplay();
}

void RowMark::draw(CGContext& context, const CGRect& rect) {
    const CGPoint middle{rect.midX(), rect.midY()};
    const double size = isHighlighted() ? diameter * 0.9 : diameter;
    const CGRect box{middle.x - size / 2, middle.y - size / 2, size, size};
    const CGPath disc = CGPath::oval(box);
    if (kind == Kind::choice && !isChosen)
        return context.stroke(CGPath::oval(box.insetBy(1, 1)), UIColor::named(u"systemGray2"_s), {.lineWidth = 1.5});
    context.fill(disc, UIColor::named(kind == Kind::delete_  ? u"systemRed"_s
                                      : kind == Kind::insert ? u"systemGreen"_s
                                                             : u"systemYellow"_s));
    CGPath sign;
    const auto line = [&](CGPoint from, CGPoint to) {
        sign.move(middle + from);
        sign.addLine(middle + to);
    };
    if (kind == Kind::choice) {
        line({-5, 0.5}, {-1.5, 4});
        sign.addLine(middle + CGPoint{5, -3.5});
    } else {
        line({-reach, 0}, {reach, 0});
        if (kind == Kind::insert) line({0, -reach}, {0, reach});
    }
    context.stroke(sign, UIColor::named(u"editorVCBackgroundColor"_s),
                   {.lineWidth = 2, .cap = LineCap::round, .join = LineJoin::round});
}
