#include "PellamComponents/DottedView.h"

#include "platform/graphics/UIImage.h"

using namespace Qt::StringLiterals;

DottedView::DottedView(const CGRect& frame)
    : UIView(frame) {
    setBackgroundColor(UIColor::named(u"magnetColor"_s));
    setUserInteractionEnabled(false);
}

void DottedView::setDotted(bool isDotted) {
    if (dotted == isDotted) return;
    dotted = isDotted;
    setBackgroundColor(isDotted ? UIColor::pattern(UIImage::named(u"dottedLine"_s)) : UIColor::named(u"magnetColor"_s));
}
