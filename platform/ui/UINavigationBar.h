#pragma once

#include "platform/ui/UINavigationItem.h"
#include "platform/ui/UIView.h"

// The title of a screen between the buttons that lead away from it.
class UINavigationBar final : public UIView {
public:
    static constexpr double height = 50, heightWithTabs = 76;

    UINavigationBar();

    // Follows the item until it shows another one.
    void show(UINavigationItem& item, bool hasWayBack, bool animated);
    std::function<void()> goBack;

    // What lies behind the title and the buttons.
    const Ref<UIView>& backgroundView() const { return background; }
    // In place of glass.
    void setIsBlack(bool isBlack);

    // The middle belongs to tabs of that width. The title stands behind the way back then, and the bar is as high as
    // they are.
    void setRoomForTabs(double width);
    double contentsHeight() const { return tabs > 0 ? heightWithTabs : height; }

    // A line below the bar.
    void setShowsSeparator(bool shows);

    // In a bar that is higher they stand at its foot.
    void layoutSubviews() override;
    // Keys mean the screen below, too, when one of the buttons has the focus.
    bool keyPressed(const UIKey& key) override;

private:
    class Contents;
    CGRect placeOfContents() const;
    void replace(const UINavigationItem& item, bool hasWayBack, bool animated);

    const Ref<UIView> background, floor;
    Ref<UIView> line;
    Ref<Contents> contents;
    double tabs = 0;
    // Tells an item that was shown before that nobody listens any more.
    unsigned shown = 0;
};
