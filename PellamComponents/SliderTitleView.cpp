#include "PellamComponents/SliderTitleView.h"

#include "OrvaneKit/Callback.h"
#include "platform/declarative/Button.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/LeafPlace.h"
#include "platform/declarative/Stack.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/TextLayout.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UITapGestureRecognizer.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

constexpr double smallestTarget = 44;

// A text in which only the number takes touches.
class TitleLabel final : public UILabel {
public:
    TitleLabel() {
        setUserInteractionEnabled(true);
        setNumberOfLines(2);
        addGestureRecognizer(make<UITapGestureRecognizer>(this, &TitleLabel::tapped));
    }

    void show(const QString& title, const QString& number, const UIColor& color, const UIColor& numberColor) {
        const TextAttributes look{.font = UIFont::system(16, UIFont::Weight::bold),
                                  .foregroundColor = color,
                                  .paragraphStyle = NSParagraphStyle{.alignment = NSTextAlignment::center}};
        NSAttributedString text(title + u" ("_s + number + QLatin1Char(')'), look);
        numberRange = {title.size() + 2, number.size()};
        text.addAttributes({.foregroundColor = numberColor}, numberRange);
        setAttributedText(text);
    }

    bool pointInside(CGPoint point) const override {
        const TextLayout layout(attributedText(), {.width = bounds().width(), .maximumLines = numberOfLines()});
        const auto rects = layout.rects(numberRange);
        return std::any_of(rects.begin(), rects.end(), [&](const CGRect& rect) {
            return rect
                .insetBy(-std::max(smallestTarget - rect.width(), 0.0) / 2,
                         -std::max(smallestTarget - rect.height(), 0.0) / 2)
                .contains(point);
        });
    }

    std::function<void()> onNumberTap;

private:
    void tapped() { tell(onNumberTap); }

    NSRange numberRange;
};

class TitleNode final : public Node {
public:
    TitleNode(const SliderTitleModel& model, std::function<void()> onNumberTap)
        : title(localized(model.title))
        , number(model.numberText)
        , isActive(model.isActive)
        , onNumberTap(std::move(onNumberTap)) {}
    std::unique_ptr<Place> makePlace() const override;

    const QString title, number;
    const bool isActive;
    const std::function<void()> onNumberTap;
};

class TitlePlace final : public LeafPlace<TitleLabel> {
public:
    TitlePlace()
        : LeafPlace(make<TitleLabel>()) {}

protected:
    void show() override {
        const auto& now = as<TitleNode>();
        view->show(now.title, now.number, environment().foreground,
                   UIColor::named(now.isActive ? u"premium_subtitles"_s : u"systemGray"_s));
        view->onNumberTap = now.onNumberTap;
    }
    CGSize measure(const Proposal& proposal) override {
        const double own = view->intrinsicContentSize().width, width = std::min(proposal.width.value_or(own), own);
        return {width, view->intrinsicHeight(width)};
    }
};

std::unique_ptr<Place> TitleNode::makePlace() const {
    return std::make_unique<TitlePlace>();
}

} // namespace

View SliderTitleView::body(const Ref<State>& s) const {
    return HStack({
        View(std::make_shared<TitleNode>(*model, onNumberTap)),
        when(onLockTap != nullptr,
             [&] {
                 const View lock = Symbol(s->isLocked ? u"lock.fill"_s : u"lock.open.fill"_s)
                                       .font(UIFont::system(15, UIFontWeight::semibold))
                                       .foreground(UIColor::named(u"premium_subtitles"_s));
                 return Button(lock,
                               [s, onLockTap = onLockTap] {
                                   s->isLocked = !s->isLocked;
                                   onLockTap();
                               })
                     .buttonStyle(ButtonStyle::plain)
                     .accessibilityLabel(localized(s->isLocked ? u"trim.unlock"_s : u"trim.lock"_s));
             }),
    });
}
