/*
 * Lays pictures out in a grid of equal cells, as wide as the widest and as tall as the tallest,
 * with each name above its picture.
 */
#include "tests/support/Sheet.h"

#include "platform/graphics/CGContext.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/TextLayout.h"
#include "tests/support/KeptPictures.h"

#include <QPainter>

void sheet(const char* file, int columns, const std::vector<Named>& pictures) {
    constexpr int gap = 10, line = 18;
    QSize cell(0, 0);
    for (const Named& each : pictures)
        cell = cell.expandedTo(each.picture.size());
    // Rounds up: 7 pictures in 3 columns give (7 + 2) / 3 = 3 rows. There must be at least one
    // column.
    const int rows = (int(pictures.size()) + columns - 1) / columns;
    QImage result(columns * (cell.width() + gap) + gap, rows * (cell.height() + gap + line) + gap,
                  QImage::Format_RGB32);
    QPainter painter(&result);
    for (int y = 0; y < result.height(); y += 8) {
        for (int x = 0; x < result.width(); x += 8)
            painter.fillRect(x, y, 8, 8, (x + y) / 8 % 2 ? QColor(150, 150, 150) : QColor(170, 170, 170));
    }
    // An image takes one painter at a time, so this one ends before the context draws.
    painter.end();
    CGContext context(result);
    int number = 0;
    for (const Named& each : pictures) {
        // In 3 columns, number 4 goes to column 1 of row 1, counted from 0.
        const QPoint place(gap + number % columns * (cell.width() + gap),
                           gap + number / columns * (cell.height() + gap + line));
        const TextAttributes look{.font = UIFont::system(11), .foregroundColor = UIColor::black()};
        TextLayout(NSAttributedString(each.name, look)).draw(context, {double(place.x()), double(place.y())});
        const CGSize size{double(each.picture.width()), double(each.picture.height())};
        // A null picture still keeps its cell and name.
        if (!each.picture.isNull())
            context.draw(make<CGImage>(each.picture), {{double(place.x()), double(place.y() + line)}, size});
        ++number;
    }
    keep(file, result);
}
