/*
 * Builds a centred white label and passes a tap on it to the handler in `onTap`.
 */
#include "Vantile/toolbars/base/SegmentedItemView.h"

#include "platform/ui/UILabel.h"
#include "platform/ui/UITapGestureRecognizer.h"

SegmentedItemView::SegmentedItemView(const CGRect& frame)
    : UIControl(frame)
    , titleLabel(make<UILabel>()) {
    titleLabel->setTextColor(UIColor::white());
    titleLabel->setTextAlignment(NSTextAlignment::center);
    titleLabel->setAutoresizingMask(UIViewAutoresizing::flexibleHeight);
    addSubview(titleLabel);
    const auto tap = make<UITapGestureRecognizer>();
    // `onTap` is read at each tap, so the owner may set it after construction.
    tap->addAction(weakly(this, [](SegmentedItemView& self, UIGestureRecognizer&) {
        if (self.onTap) self.onTap();
    }));
    addGestureRecognizer(tap);
}
