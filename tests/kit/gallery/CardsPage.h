#pragma once

#include "platform/ui/UIStackView.h"
#include "platform/ui/UIViewController.h"

// Cards below each other, each with a few things to try.
class CardsPage : public UIViewController {
protected:
    void viewDidLoad() override;
    virtual void addCards() = 0;
    Ref<UIStackView> addCard(const char* title);

private:
    Ref<UIStackView> cards;
};

UIColor color(const char* name);
void add(UIStackView& to, const Ref<UIView>& view, double height);
// On the surface of a field.
void addOnField(UIStackView& to, const Ref<UIView>& view, double height);

struct Choice {
    const char* title;
    std::function<void()> action;
};
// Two in a row.
void addButtons(UIStackView& to, const std::vector<Choice>& choices);
