#pragma once

#include "platform/ui/FocusRing.h"
#include "platform/ui/UIView.h"

#include <memory>
#include <vector>

class UIButton;
class UIControl;
class UIImage;
struct UIButtonConfiguration;

// Every control in every state, on cards. Those of the look's own picture lie in the same places, so that the two can
// be laid over one another; the others follow below.
class Gallery : public UIView {
public:
    Gallery();

    static constexpr CGSize size{1700, 2170};

private:
    Ref<UIView> addCard(const CGRect& frame, const QString& title);
    void addNote(const QString& text, CGPoint middle);
    void addSideNote(const QString& text, CGPoint leftMiddle);
    void add(const Ref<UIView>& view, CGPoint middle);
    void showFocus(const Ref<UIControl>& control);

    void addButtons();
    void addIconButtons();
    void addChoice();
    void addSliders();
    void addProgress();
    void addFields();
    void addPickers();
    void addButtonStates(const UIButtonConfiguration& look, const QString& title, const Ref<UIImage>& image,
                         const std::vector<double>& columns, double middle, CGSize size);

    std::vector<std::unique_ptr<FocusRing>> rings;
};
