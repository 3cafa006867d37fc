/*
 * Lets a person type a canvas size in pixels, keeps both sides in proportion while the lock is on,
 * and hands the size over once it is accepted. An edit goes through `typedIn`, which may rewrite
 * the other field and then marks sides that are out of range. The typed text is a draft: `size`
 * changes in `setCurrentCustomSize`, which `applyCustomSize` calls after checking both sides.
 * `lockedAspect` is width divided by height, renewed when a size is set or the lock is tapped, not
 * while typing.
 */
#include "Vantile/toolbars/CustomCanvasSizeView.h"

#include "OrvaneKit/ControlActions.h"
#include "OrvaneKit/Controllers.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIAlertController.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UIImageView.h"

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double viewHeight = 78, margin = 16, gap = 8, fieldHeight = 44, lockWidth = 44, doneWidth = 88, radius = 20;

std::optional<int> numberIn(const UITextField& field) {
    bool isNumber = false;
    // `toInt` gives 0 for text it cannot read, so the flag is what tells a typed 0 from an empty
    // field or a number too large for an int.
    const int number = field.text().toInt(&isNumber);
    return isNumber ? std::optional(number) : std::nullopt;
}

bool fits(std::optional<int> side) {
    // Both limits are allowed: 512 and 4096 pass, 511 and 4097 do not. A side that could not be
    // read does not fit.
    return side && *side >= CustomCanvasSizeView::smallest && *side <= CustomCanvasSizeView::largest;
}

// Nothing when no number of pixels comes near it.
void write(UITextField& field, double side) {
    // Converting a double that an int cannot hold is undefined, so the check comes first. It also
    // fails for infinity and NaN, which an aspect with a height of 0 can produce; the field then
    // keeps its text. Fractions are cut off, not rounded.
    if (std::abs(side) < 1e9) field.setText(QString::number(int(side)));
}

Ref<UITextField> sideField(const QString& name, const QString& symbol) {
    const auto field = make<UITextField>();
    field->setBorderStyle(UITextField::BorderStyle::roundedRect);
    field->setClearButtonMode(UITextField::ViewMode::never);
    field->setAccessibilityLabel(name);
    const auto way = make<UIImageView>(UIImage::system(symbol, {16}));
    way->setTintColor(UIColor::named(u"secondaryLabel"_s));
    way->setContentMode(UIViewContentMode::scaleAspectFit);
    way->setFrame({0, 0, 18, 18});
    field->setLeftView(way);
    return field;
}

UIButtonConfiguration quiet() {
    UIButtonConfiguration look = UIButtonConfiguration::quiet();
    look.font = UIFont::system(15, UIFont::Weight::semibold);
    look.contentInsets = {0, 8, 0, 8};
    look.minimumSize = {0, fieldHeight};
    return look;
}

} // namespace

CustomCanvasSizeView::CustomCanvasSizeView()
    : UIView(CGRect(0, 0, 390, viewHeight))
    , widthTextField(sideField(u"Width"_s, u"arrow.left.and.right"_s))
    , heightTextField(sideField(u"Height"_s, u"arrow.up.and.down"_s))
    , lockButton(make<UIButton>(UIButtonConfiguration::barIcon()))
    , doneButton(make<UIButton>(quiet())) {
    setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
    setClipsToBounds(true);
    layer()->setCornerRadius(radius);
    layer()->setMaskedCorners(CornerMask::topLeft | CornerMask::topRight);

    for (const Ref<UITextField>& field : {widthTextField, heightTextField}) {
        field->delegate = this;
        // The plain pointer stays valid because the view holds both fields for its whole life.
        onChange(*field, weakly(this, [typed = field.get()](CustomCanvasSizeView& self, const QString&) {
            self.typedIn(*typed);
        }));
    }
    lockButton->setImage(UIImage::system(u"lock"_s));
    lockButton->setSelected(true);
    lockButton->setAccessibilityLabel(u"Keep the shape"_s);
    lockButton->on(UIControlEvents::touchUpInside,
                   weakly(this, [](CustomCanvasSizeView& self) { self.toggleAspectLock(); }));
    doneButton->setTitle(localized("common.done_button"));
    doneButton->on(UIControlEvents::touchUpInside,
                   weakly(this, [](CustomCanvasSizeView& self) { self.applyCustomSize(); }));
    for (const Ref<UIView>& part : std::vector<Ref<UIView>>{widthTextField, lockButton, heightTextField, doneButton})
        addSubview(part);
    setCurrentCustomSize(size);
}

void CustomCanvasSizeView::layoutSubviews() {
    const double width = bounds().width();
    // Four parts leave three gaps. At a width of 390 the fields share 390 - 32 - 24 - 44 - 88 =
    // 202, so each gets 101, and the last button ends at 374, one margin from the edge.
    const double fieldWidth = std::floor((width - 2 * margin - 3 * gap - lockWidth - doneWidth) / 2);
    double x = margin;
    const auto place = [&](UIView& part, double width) {
        part.setFrame({x, margin, width, fieldHeight});
        x += width + gap;
    };
    place(*widthTextField, fieldWidth);
    place(*lockButton, lockWidth);
    place(*heightTextField, fieldWidth);
    place(*doneButton, doneWidth);
}

// Does not check the range or call `sizeChanged`, so a caller can set a size without being told of
// it; one that does not fit is merely marked.
void CustomCanvasSizeView::setCurrentCustomSize(CGSize next) {
    size = next;
    write(*widthTextField, size.width);
    write(*heightTextField, size.height);
    lockedAspect = size.width / size.height;
    showErrors();
}

void CustomCanvasSizeView::typedIn(const UITextField& field) {
    const std::optional<int> side = numberIn(field);
    if (side && aspectIsLocked) {
        if (&field == widthTextField.get()) {
            // With 1080 by 1920 locked the aspect is 0.5625, so a typed width of 1000 gives
            // 1777.78, shown as 1777. Taking the stored aspect instead of the other field's text
            // keeps the shape while the typing passes through short numbers such as 1.
            write(*heightTextField, *side / lockedAspect);
        } else {
            write(*widthTextField, *side * lockedAspect);
        }
    }
    showErrors();
}

void CustomCanvasSizeView::showErrors() {
    for (const Ref<UITextField>& field : {widthTextField, heightTextField})
        field->setShowsError(!fits(numberIn(*field)));
}

void CustomCanvasSizeView::toggleAspectLock() {
    aspectIsLocked = !aspectIsLocked;
    lockButton->setSelected(aspectIsLocked);
    lockButton->setImage(UIImage::system(aspectIsLocked ? u"lock"_s : u"lock.open"_s));
    const std::optional<int> width = numberIn(*widthTextField), height = numberIn(*heightTextField);
    // Taken from what the fields show, even if it was never accepted. If either cannot be read,
    // the former aspect stays.
    if (width && height) lockedAspect = double(*width) / *height;
}

bool CustomCanvasSizeView::textFieldShouldReturn(UITextField&) {
    applyCustomSize();
    return false;
}

bool CustomCanvasSizeView::applyCustomSize() {
    const std::optional<int> width = numberIn(*widthTextField), height = numberIn(*heightTextField);
    if (fits(width) && fits(height)) {
        // Comes before the callback, so that `currentCustomSize` already gives the new size there.
        // It also takes over the accepted shape as the aspect, whether or not the lock is on.
        setCurrentCustomSize(CGSize{double(*width), double(*height)});
        if (sizeChanged) sizeChanged(size);
        return true;
    }
    const Ref<UIViewController> top = topController();
    if (!top) return false;
    const auto alert =
        make<UIAlertController>(localized("viewer.custom_canvas_size_error_title"),
                                localized("viewer.custom_canvas_size_error_subtitle"), UIAlertController::Style::alert);
    alert->addAction(make<UIAlertAction>(localized("common.ok_button"), UIAlertAction::Style::default_));
    top->present(alert, true);
    return false;
}
