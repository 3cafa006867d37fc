#pragma once

#include "platform/foundation/Token.h"
#include "platform/ui/UIView.h"

class EditorModel;
class UIButton;
class UIImageView;
class UILabel;
class UIMenu;

// A page in the row of pages: how it looks, and its number.
class PageThumbView final : public UIView {
public:
    explicit PageThumbView(const Ref<EditorModel>& page);

    std::function<void()> onTap;

    void setNumber(int number);
    void open(const Ref<UIMenu>& menu);
    void layoutSubviews() override;

private:
    void tapped();
    void show(const EditorModel& page);

    const Ref<UIImageView> imageView;
    const Ref<UILabel> numberLabel;
    // Only bears the menu.
    const Ref<UIButton> menuButton;
    Tokens subscriptions;
};
