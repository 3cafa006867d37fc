#pragma once

#include "platform/ui/UIMenu.h"
#include "platform/ui/UIView.h"

// An open menu above everything else. A tap beside it, Esc or a choice closes it. It is no screen: whatever is
// presented stays so, and a text goes on being edited.
class MenuView final : public UIView {
public:
    // Beside a part of a view, or at a point of it. Another menu that is open closes. Nothing opens for a menu without
    // entries.
    static Ref<MenuView> open(const Ref<UIMenu>& menu, const UIView& source, const CGRect& about,
                              std::function<void()> willClose = {});

    // The one that is open in that window. Each screen that comes does this, since it covers what the menu is about.
    static void closeIn(const UIWindow& window);

    MenuView(const Ref<UIMenu>& menu, const CGRect& frame, const CGRect& about, std::function<void()> willClose);
    ~MenuView() override;

    void close();
    // Whoever has opened it by a key goes on from there.
    void markFirst();
    // Below the menu, above the screen. What is raised grows while the screen gets darker.
    void showPreview(const Ref<UIView>& preview, bool isRaised = false);
    static constexpr double raisedScale = 1.06, gapBelowRaised = 12, width = 250;

    void didMoveToWindow() override;
    // In a window of another size, what it is about stands elsewhere.
    void layoutSubviews() override;
    void touchesBegan(const UITouches&, const UIEvent&) override {}
    void touchesMoved(const UITouches&, const UIEvent&) override {}
    void touchesEnded(const UITouches& touches, const UIEvent& event) override;
    void touchesCancelled(const UITouches&, const UIEvent&) override {}
    bool keyPressed(const UIKey& key) override;
    // The other button beside it is about something else.
    bool openMenu(CGPoint point) override;

private:
    class Panel;
    class Row;

    void openPanel(const Ref<UIMenu>& menu, const CGRect& about);
    void closePanel();
    void choose(const Ref<UIMenuElement>& element, const UIView& row);

    std::vector<Ref<Panel>> panels;
    std::function<void()> willClose;
    const CGSize room;
    bool isClosing = false;
};
