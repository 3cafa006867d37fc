/*
 * Describes one item of a bar: a title, an image with an action or a menu, or a view of its own,
 * depending on the constructor, while the other parts stay empty. A new menu, tint or enabled
 * state is reported through didChange, if a bar has set it. A new action or accessibility label is
 * not reported.
 */
#include "platform/ui/UIBarButtonItem.h"

#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIMenu.h"
#include "platform/ui/UIView.h"

using namespace Qt::StringLiterals;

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
    const auto item = make<UIBarButtonItem>(UIImage::system(u"xmark"_s), Style::plain, std::move(action));
    // The item has a symbol and no title, so the label has to name it.
    item->accessibilityLabel = u"Close"_s;
    return item;
}

Ref<UIBarButtonItem> UIBarButtonItem::system(SystemItem item, std::function<void()> action) {
    // This helper and the next both move the action out of the parameter, so just one of them may
    // run, and once. Each case therefore returns its result directly.
    const auto word = [&](const char* key, Style style) {
        return make<UIBarButtonItem>(localized(QLatin1String(key)), style, std::move(action));
    };
    const auto symbol = [&](const char* name) {
        const auto made = make<UIBarButtonItem>(UIImage::system(QLatin1String(name)), Style::plain, std::move(action));
        made->accessibilityLabel = QLatin1String(name);
        return made;
    };
    switch (item) {
    case SystemItem::done:
        return word("common.done_button", Style::done);
    case SystemItem::cancel:
        return word("common.cancel_button", Style::plain);
    case SystemItem::edit:
        return word("menu.edit", Style::plain);
    case SystemItem::save:
        return word("common.save_button", Style::done);
    case SystemItem::add:
        return symbol("plus");
    case SystemItem::action:
        return symbol("square.and.arrow.up");
    case SystemItem::trash:
        return symbol("trash");
    case SystemItem::search:
        return symbol("magnifyingglass");
    // Leaves the switch for the return below it, which gives the function a result on every path.
    case SystemItem::refresh:
        break;
    }
    return symbol("arrow.clockwise");
}

void UIBarButtonItem::setMenu(const Ref<UIMenu>& menu) {
    // Not compared with the old menu, unlike tint and enabled below: setting the same one again
    // still tells the bar.
    list = menu;
    changed();
}

void UIBarButtonItem::setTintColor(const std::optional<UIColor>& color) {
    // Two empty colours count as equal, so clearing a tint that was never set tells nobody.
    if (tint == color) return;
    tint = color;
    changed();
}

void UIBarButtonItem::setEnabled(bool isEnabled) {
    if (enabled == isEnabled) return;
    enabled = isEnabled;
    changed();
}
