#include "platform/ui/UIBarButtonItem.h"

#include "platform/graphics/UIImage.h"
#include "platform/ui/UIMenu.h"
#include "platform/ui/UIView.h"

UIBarButtonItem::UIBarButtonItem(const QString& title, Style style, std::function<void()> action)
    : text(title)
    , ownStyle(style)
    , action(std::move(action)) {}

UIBarButtonItem::UIBarButtonItem(const Ref<UIImage>& image, Style style, std::function<void()> action)
    : picture(image)
    , ownStyle(style)
    , action(std::move(action)) {}

UIBarButtonItem::UIBarButtonItem(const Ref<UIImage>& image, const Ref<UIMenu>& menu)
    : picture(image)
    , list(menu) {}

UIBarButtonItem::UIBarButtonItem(const Ref<UIView>& customView)
    : custom(customView) {}

Ref<UIBarButtonItem> UIBarButtonItem::close(std::function<void()> action) {
    const auto item = make<UIBarButtonItem>(UIImage::system(QStringLiteral("xmark")), Style::plain, std::move(action));
    item->accessibilityLabel = QStringLiteral("Close");
    return item;
}

Ref<UIBarButtonItem> UIBarButtonItem::fixedSpace(double width) {
    const auto item = make<UIBarButtonItem>(Ref<UIView>());
    item->room = width;
    return item;
}

void UIBarButtonItem::setMenu(const Ref<UIMenu>& menu) {
    list = menu;
    changed();
}

void UIBarButtonItem::setTintColor(const std::optional<UIColor>& color) {
    if (tint == color) return;
    tint = color;
    changed();
}

void UIBarButtonItem::setEnabled(bool isEnabled) {
    if (enabled == isEnabled) return;
    enabled = isEnabled;
    changed();
}
