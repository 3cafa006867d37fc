#pragma once

#include "platform/foundation/Object.h"
#include "platform/graphics/UIColor.h"

#include <QString>

#include <functional>
#include <optional>

class UIImage;
class UIMenu;
class UIView;

// A button or a view of its own in a bar.
class UIBarButtonItem final : public Object {
public:
    enum class Style { plain, done };

    UIBarButtonItem(const QString& title, Style style, std::function<void()> action);
    UIBarButtonItem(const Ref<UIImage>& image, Style style, std::function<void()> action);
    // Opens the menu.
    UIBarButtonItem(const Ref<UIImage>& image, const Ref<UIMenu>& menu);
    explicit UIBarButtonItem(const Ref<UIView>& customView);
    static Ref<UIBarButtonItem> close(std::function<void()> action);
    // With the word or the symbol that everybody knows.
    enum class SystemItem { done, cancel, edit, save, add, action, trash, search, refresh };
    static Ref<UIBarButtonItem> system(SystemItem item, std::function<void()> action);

    const QString& title() const { return text; }
    const Ref<UIImage>& image() const { return picture; }
    Style style() const { return ownStyle; }
    const Ref<UIMenu>& menu() const { return list; }
    void setMenu(const Ref<UIMenu>& menu);
    const Ref<UIView>& customView() const { return custom; }
    // What an item without a title is called, for those who cannot see it and for tests.
    QString accessibilityLabel;
    // Without one the bar decides.
    const std::optional<UIColor>& tintColor() const { return tint; }
    void setTintColor(const std::optional<UIColor>& color);
    bool isEnabled() const { return enabled; }
    void setEnabled(bool isEnabled);

    // Gives way where the bar is short of room.
    bool canShrink = false;

    // From now on a tap does this instead.
    void onTap(std::function<void()> next) { action = std::move(next); }
    void perform() const {
        if (const auto run = action) run();
    }

private:
    friend class UINavigationBar;
    void changed() const {
        if (didChange) didChange();
    }

    QString text;
    Ref<UIImage> picture;
    Style ownStyle = Style::plain;
    std::function<void()> action;
    Ref<UIMenu> list;
    Ref<UIView> custom;
    std::optional<UIColor> tint;
    bool enabled = true;
    // For the bar that shows the item.
    std::function<void()> didChange;
};
