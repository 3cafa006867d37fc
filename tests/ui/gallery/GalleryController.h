#pragma once

#include "platform/ui/UIViewController.h"

class UIMenu;
class UIMenuElement;

// The gallery under a bar whose menu opens every kind of screen.
class GalleryController final : public UIViewController {
public:
    // With more entries in the menu, for pages that stand on other rooms.
    explicit GalleryController(const std::vector<Ref<UIMenuElement>>& more);

protected:
    void viewDidLoad() override;

private:
    Ref<UIMenu> screens(const std::vector<Ref<UIMenuElement>>& more);
    void ask();
    void chooseMonth();
    void openSheet();
    void openPopover();
    void openPage(bool isFullScreen);
    void chooseColor();
    void chooseFiles();
    void openLists();
};
