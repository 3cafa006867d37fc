#pragma once

#include "tests/kit/gallery/CardsPage.h"

// All that the kit has to show, to be tried by hand.
class KitPage final : public CardsPage {
public:
    KitPage();

private:
    void addCards() override;
    void addNotices();
    void addTexts();
    void addFields();
    void addChoices();
    void addNumbers();
    void addTouches();
    void addGrid();
    void addPicture();
    void addFilm();
};
