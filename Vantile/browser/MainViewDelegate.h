#pragma once

#include "Vantile/browser/ProjectsViewDelegate.h"
#include "Vantile/catalogue/ItemsListDelegate.h"

class UIImage;

// Opens what a person chooses on the main screen.
class MainViewDelegate : public ProjectsViewDelegate, public ItemsListDelegate {
public:
    virtual void openCollages() {}
    virtual void openCleanUp() {}
    // With the photo that was picked for it.
    virtual void openRemoveBackground(const Ref<UIImage>&) {}
    // Lets the person choose a font file.
    virtual void importFont() {}
    virtual void openSettings() {}

protected:
    ~MainViewDelegate() = default;
};
