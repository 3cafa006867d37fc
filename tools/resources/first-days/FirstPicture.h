#pragma once

#include "tools/resources/templates/Template.h"

#include <QString>

// What the pages of the first run show. `width` is in pixels; 0 leaves only what is drawn.
struct FirstPicture {
    QString name;
    CanvasType shape;
    std::function<void(TemplatePage&)> draw;
    int width = 780;
    // Of a card, in the measures of its page. What lies around it is seen through.
    double corner = 0;
};

// Among their photos are the subjects of others ("cut-dog") and pictures of templates ("template-menu").
std::vector<FirstPicture> pagePictures();
std::vector<FirstPicture> photoPictures();
