#pragma once

#include "platform/ui/FocusRing.h"
#include "platform/ui/UIView.h"

#include <memory>
#include <vector>

class UIButton;
class UIControl;
class UIImage;
struct UIButtonConfiguration;

// Every control in every state, on cards. It lies in the same places as the picture of the look, so that the two can be
// laid over one another.
class Gallery : public UIView {
public:
    Gallery();

    static constexpr CGSize size{1700, 1857};

private:
    Ref<UIView> addCard(const CGRect& frame, const QString& title);
    void addNote(const QString& text, CGPoint middle);
    void addSideNote(const QString& text, CGPoint leftMiddle);
    void add(const Ref<UIView>& view, CGPoint middle);
    void showFocus(const Ref<UIControl>& control);

    void addButtons();
    void addIconButtons();
    void addButtonStates(const UIButtonConfiguration& look, const QString& title, const Ref<UIImage>& image,
                         const std::vector<double>& columns, double middle, CGSize size);

    std::vector<std::unique_ptr<FocusRing>> rings;
};
