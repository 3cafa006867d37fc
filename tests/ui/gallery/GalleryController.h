#pragma once

#include "platform/ui/UIViewController.h"

class UIMenu;

// The gallery under a bar whose menu opens every kind of screen.
class GalleryController final : public UIViewController {
public:
    GalleryController();

protected:
    void viewDidLoad() override;

private:
    Ref<UIMenu> screens();
    void ask();
    void chooseMonth();
    void openSheet();
    void openPopover();
    void openPage(bool isFullScreen);
    void chooseColor();
    void chooseFiles();
    void openLists();
};
