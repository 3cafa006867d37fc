#pragma once

#include "PellamComponents/PassThroughView.h"
#include "platform/ui/UIButton.h"

class UISearchBar;

using HeaderButton = UIButton;

// The band above the panels of a toolbar. Each panel shows what it needs of it, and a toolbar that changes panels hides
// everything again.
class ToolbarHeaderView final : public PassThroughView {
public:
    ToolbarHeaderView();

    const Ref<UISearchBar> searchBar;
    const Ref<HeaderButton> filterButton, actionButton;

    // Without a title people still learn the name: it is read out, and told once the mouse rests on the button.
    void setAction(const QString& title, const Ref<UIImage>& image, const QString& name, std::function<void()> handler);
    // Lies over the whole band.
    void setCustomView(const Ref<UIView>& view);
    void resetHeader();

    void layoutSubviews() override;

private:
    Weak<UIView> customView;
};
