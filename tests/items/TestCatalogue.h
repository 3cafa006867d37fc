#pragma once

#include "tests/support/TemporaryHome.h"

#include <QImage>

class ItemsManager;
template <class T>
class Ref;

// A catalogue of a few items of its own, with their files:
//
// "hearts"    stickers "heart.png" (red, 120 × 100) and "beat.webp", which moves
// "papers"    a background, "lined.png"
// "Sans"      a font with outlines and a line height multiple of 1.2
// "Bricks"    a font of pictures with line spacing 10 and kerning 3
class TestCatalogue {
public:
    TestCatalogue();
    ~TestCatalogue();

    // As if the catalogue came anew from the server, without these items.
    void clear();

private:
    const TemporaryHome home;
};

// On a clear ground.
QImage heart(const QColor& color, int width = 120, int height = 100);
