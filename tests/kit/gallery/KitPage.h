#pragma once

#include "platform/ui/UIViewController.h"

class UIStackView;

// All that the kit has to show, on cards below each other, to be tried by hand.
class KitPage final : public UIViewController {
public:
    KitPage();

protected:
    void viewDidLoad() override;

private:
    Ref<UIStackView> addCard(const char* title);

    void addNotices();
    void addTexts();
    void addFields();
    void addChoices();
    void addNumbers();
    void addTouches();
    void addGrid();
    void addFilm();

    Ref<UIStackView> cards;
};
