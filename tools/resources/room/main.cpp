// Paints the room in which people put their things: a wooden floor, a wall, and the sun through a window.
//
//     make-room resources/space/room.jpg
#include "platform/graphics/CGImage.h"
#include "platform/scene/RoomPhoto.h"

#include <QImage>

#include <algorithm>
#include <cmath>
#include <cstdio>

namespace {

// Channels are plain factors in which 1 is full brightness. Sums may go beyond 1 on the way, as
// only main limits them.
struct Color {
    double r, g, b;
};
Color operator*(Color c, double f) {
    return {c.r * f, c.g * f, c.b * f};
}
Color operator+(Color a, Color b) {
    return {a.r + b.r, a.g + b.g, a.b + b.b};
}
Color mix(Color a, Color b, double part) {
    return a * (1 - part) + b * part;
}

// The part of the way from `from` to `to`, limited to 0…1 and eased by 3t² - 2t³, so that the
// slope is zero at both ends. The two limits must differ, since their distance is the divisor.
double smooth(double from, double to, double value) {
    const double t = std::clamp((value - from) / (to - from), 0.0, 1.0);
    return t * t * (3 - 2 * t);
}

// 0…1, always the same for a place.
double random(int x, int y) {
    // Unsigned arithmetic wraps by definition, so negative places and overflowing products are
    // welcome here; with int the overflow would be undefined. The shift binds tighter than ^. The
    // lowest 24 bits remain, and both 0 and 1 can come out.
    unsigned n = unsigned(x) * 374761393U + unsigned(y) * 668265263U;
    n = (n ^ n >> 13U) * 1274126177U;
    return double((n ^ n >> 16U) & 0xFFFFFFU) / 0xFFFFFF;
}

// Blends the random values at the four corners of a unit cell. The parts are eased, so cells meet
// without creases, and floor puts -0.3 into cell -1, where a plain cast would choose 0.
double noise(double x, double y) {
    const int column = int(std::floor(x)), row = int(std::floor(y));
    const double u = smooth(0, 1, x - column), v = smooth(0, 1, y - row);
    return std::lerp(std::lerp(random(column, row), random(column + 1, row), u),
                     std::lerp(random(column, row + 1), random(column + 1, row + 1), u), v);
}

// Five layers of noise, each about twice as fine and half as strong as the one before. The weights
// sum to 0.96875, so the middle is near 0.48, which floorAt subtracts. A factor of 2.03 keeps the
// grids of the layers from lining up.
double clouds(double x, double y) {
    double sum = 0, weight = 0.5;
    for (int octave = 0; octave < 5; ++octave, weight /= 2, x *= 2.03, y *= 2.03)
        sum += weight * noise(x + octave * 17, y);
    return sum;
}

// A window of four panes lets the sun in from behind on the right: where it falls on wall and floor.
double sun(const SCNVector3& place) {
    constexpr SCNVector3 toSun{0.62, 0.52, 0.8};
    constexpr double window = 2.6, frame = 0.035;
    // Counts the steps of `toSun` from the place to the plane of the window. From z = -3 these are
    // 5.6 / 0.8 = 7, which moves x by 4.34 and y by 3.64; the last numbers then make the window's
    // middle the origin.
    const double way = (window - place.z) / toSun.z;
    const double x = place.x + toSun.x * way - 3.55, y = place.y + toSun.y * way - 4.45;
    // Edges blur with the way of the light. After 7 steps `soft` is 0.104, wider than the bar
    // between the panes, so about half of the light remains in the bar's middle.
    const double soft = 0.02 + 0.012 * way;
    const auto within = [&](double value, double low, double high) {
        return smooth(low - soft, low + soft, value) * (1 - smooth(high - soft, high + soft, value));
    };
    const double panes = within(x, -0.62, -frame) + within(x, frame, 0.62);
    const double rows = within(y, -0.95, -frame) + within(y, frame, 0.95);
    return panes * rows;
}

Color floorAt(const SCNVector3& place) {
    constexpr double width = 0.15, length = 1.7, gap = 0.0016, aside = 0.06;
    // Boards run along z. At x = 0.2 this is floor(0.26 / 0.15) = board 1, and `x` below becomes
    // 0.11 within it. Each board is then moved by its own random length, so that the joints of
    // neighbours don't form one line.
    const int board = int(std::floor((place.x + aside) / width));
    const double along = place.z + random(board, 7) * length;
    const int piece = int(std::floor(along / length));
    const double x = place.x + aside - board * width, z = along - piece * length;
    // Every piece gets a tone and a shift into another region of the noise, or the grain would run
    // on across the joints.
    const double tone = random(board * 31 + piece, 3), shift = 50 * random(piece, board);
    // Years run along the board, and wander.
    const double bend = 0.05 * clouds(z * 1.1 + shift, x * 5 + tone * 9);
    // A high factor across the board and a low one along it stretch the noise into lines.
    const double years = clouds((x + bend) * 60 + shift, z * 1.3);
    const double fibres = clouds(x * 420 + shift, z * 7);
    Color wood = mix({0.50, 0.31, 0.17}, {0.72, 0.50, 0.30}, 0.25 + 0.5 * tone + 0.55 * (years - 0.48));
    wood = wood * (0.86 + 0.28 * fibres);
    // The nearest of the four edges decides: up to 0.0016 from it the wood is at its darkest,
    // 0.42, and from 0.0048 on it has its full colour.
    const double edge = std::min({x, width - x, z, length - z});
    return wood * (0.42 + 0.58 * smooth(gap, gap * 3, edge));
}

Color wallAt(const SCNVector3& place) {
    constexpr double board = 0.11;
    const double plaster = 0.985 + 0.03 * clouds(place.x * 55, place.y * 55) - 0.02 * clouds(place.x * 2, place.y * 2);
    if (place.y > board)
        return Color{0.71, 0.66, 0.585} * (plaster * (0.9 + 0.1 * smooth(board, board + 0.03, place.y)));
    // The skirting has a round upper edge and stands a little off the floor.
    return Color{0.80, 0.77, 0.71} * (0.84 + 0.2 * smooth(0.085, 0.105, place.y)) * smooth(-0.004, 0.008, place.y);
}

Color seen(const RoomPhoto::Hit& hit) {
    constexpr double wall = -3;
    const SCNVector3& place = hit.place;
    // Less light reaches the corner, and what is far from the window.
    const double corner = hit.isOnWall ? smooth(-0.25, 0.5, place.y) : smooth(-0.15, 0.6, place.z - wall);
    const double dim =
        (0.78 + 0.12 * corner) * (1 - 0.05 * std::abs(place.x - 0.4)) * (hit.isOnWall ? 1.03 - 0.06 * place.y : 1);
    // The sun is added after the dimming, so its patches are equally strong in a dark corner.
    const Color light = Color{1, 0.97, 0.93} * dim + Color{0.55, 0.46, 0.33} * sun(place);
    const Color surface = hit.isOnWall ? wallAt(place) : floorAt(place);
    return {surface.r * light.r, surface.g * light.g, surface.b * light.b};
}

} // namespace

int main(int count, char** arguments) {
    if (count != 2) return std::puts("make-room <file.jpg>"), 1;
    constexpr int width = 2600, height = 1740, samples = 3;
    QImage picture(width, height, QImage::Format_RGB32);
    const RoomPhoto room(make<CGImage>(picture), 9.0 / 16);
    const auto colorAt = [](const RoomPhoto::Part& part, double x, double y, bool isOnWall) {
        const CATransform3D& t = part.toRoom;
        // The divisor of the perspective for this point. It changes from pixel to pixel; the term
        // with m34 is absent because z is 0.
        const double w = x * t.m14 + y * t.m24 + t.m44;
        // It is painted as a room of three metres.
        return seen({mapped({x, y, 0}, t) * (5 / w / 3), isOnWall});
    };
    const RoomPhoto::Part wall = room.onWall(), floor = room.onFloor();
    for (int y = 0; y < height; ++y) {
        // Rows above the floor's first pixel row belong to the wall, so each row has a single
        // part, and below, y counts from the top of that part.
        const bool isOnWall = y < floor.pixels.minY();
        const RoomPhoto::Part& part = isOnWall ? wall : floor;
        auto* row = reinterpret_cast<QRgb*>(picture.scanLine(y));
        for (int x = 0; x < width; ++x) {
            Color sum{0, 0, 0};
            for (int i = 0; i < samples * samples; ++i)
                sum = sum + colorAt(part, x + (i % samples + 0.5) / samples,
                                    y - part.pixels.minY() + (i / samples + 0.5) / samples, isOnWall);
            // The sum holds nine samples, taken at 1/6, 1/2 and 5/6 of the pixel in both
            // directions. Limiting their mean before rounding makes sunlight above 1 plain white,
            // where qRgb would otherwise keep only the low bits.
            const auto byte = [](double value) {
                return int(std::lround(255 * std::clamp(value / (samples * samples), 0.0, 1.0)));
            };
            row[x] = qRgb(byte(sum.r), byte(sum.g), byte(sum.b));
        }
    }
    return picture.save(QString::fromLocal8Bit(arguments[1]), "JPG", 88) ? 0 : 1;
}
