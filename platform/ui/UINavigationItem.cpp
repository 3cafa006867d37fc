/*
 * Each setter stores its value and then tells the observer. An equal title, the same title view or
 * empty foremost items over empty ones stay silent, while left and right items report each time.
 */
#include "platform/ui/UINavigationItem.h"

#include "platform/ui/UIView.h"

void UINavigationItem::setTitle(const QString& title) {
    if (text == title) return;
    text = title;
    changed();
}

void UINavigationItem::setTitleView(const Ref<UIView>& next) {
    if (view == next) return;
    view = next;
    changed();
}

void UINavigationItem::setLeftBarButtonItems(const Items& items) {
    left = items;
    changed();
}

void UINavigationItem::setRightBarButtonItems(const Items& items) {
    right = items;
    changed();
}

void UINavigationItem::setForemostItems(const Items& items) {
    if (items.empty() && foremost.empty()) return;
    foremost = items;
    changed();
}
