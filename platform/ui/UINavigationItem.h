#pragma once

#include "platform/ui/UIBarButtonItem.h"

#include <vector>

// What a navigation bar shows about a screen.
class UINavigationItem final : public Object {
public:
    using Items = std::vector<Ref<UIBarButtonItem>>;

    const QString& title() const { return text; }
    void setTitle(const QString& title);
    // Takes the place of the title.
    const Ref<UIView>& titleView() const { return view; }
    void setTitleView(const Ref<UIView>& view);
    // Without left items stands the way back.
    const Items& leftBarButtonItems() const { return left; }
    void setLeftBarButtonItems(const Items& items);
    void setLeftBarButtonItem(const Ref<UIBarButtonItem>& item) { setLeftBarButtonItems({item}); }
    // From the edge inwards.
    const Items& rightBarButtonItems() const { return right; }
    void setRightBarButtonItems(const Items& items);
    // What the screen offers before all else, at the very edge.
    const Items& foremostItems() const { return foremost; }
    void setForemostItems(const Items& items);
    void setRightBarButtonItem(const Ref<UIBarButtonItem>& item) { setRightBarButtonItems({item}); }

private:
    friend class UINavigationBar;
    void changed() const {
        if (didChange) didChange();
    }

    QString text;
    Ref<UIView> view;
    Items left, right, foremost;
    std::function<void()> didChange;
};
