#pragma once

#include "tests/kit/gallery/CardsPage.h"

// Sliders, toasts, hints and the other components, to be tried by hand.
class ComponentsPage final : public CardsPage {
public:
    ComponentsPage();

private:
    void addCards() override;
    void addSliders();
    void addToasts();
    void addHints();
    void addProgress();
    void addShutter();
    void addPages();
    void addGlass();
    void addFilm();
};
