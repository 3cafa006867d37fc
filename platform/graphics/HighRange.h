#pragma once

class QImage;

// Films and photos of a high dynamic range store light that no ordinary screen can show, in colours of their own. Shown
// as they are, they look grey.
namespace HighRange {

// How a file stores colours, in the numbers of ITU-T H.273, which all formats use.
struct Coding {
    int transfer, primaries;
};
bool isStoredBy(const Coding& coding);

// `deep` holds red, green and blue with 16 bits each. Light up to a white sheet of paper stays nearly as it is, what is
// brighter comes closer and closer to white.
void translate(const QImage& deep, const Coding& coding, QImage& image);

} // namespace HighRange
