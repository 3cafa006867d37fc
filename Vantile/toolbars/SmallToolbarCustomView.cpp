#include "Vantile/toolbars/SmallToolbarCustomView.h"

#include "Vantile/toolbars/SmallToolbarView.h"

void SmallToolbarCustomView::setDelegate(const Weak<SmallToolbarView>& delegate) {
    strip = delegate;
    setTitle(text);
}

void SmallToolbarCustomView::setTitle(const std::optional<QString>& title) {
    text = title;
    if (const auto shown = strip.lock()) shown->setTitle(title);
}
