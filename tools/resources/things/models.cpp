/*
 * Reads a Wavefront OBJ mesh with its materials and paints it in software, several times, from
 * random sides and in random light. read() collects triangles whose corners are indices into the
 * model's lists; write() turns and projects the places, fills a picture three times too wide with
 * a depth test, solid triangles before clear ones, and averages it down to five bytes a pixel on
 * standard output. One random generator serves the whole run, so the views of a model also depend
 * on the models drawn before it.
 */
#include "tools/resources/things/pictures.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QImage>
#include <QVector3D>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <map>
#include <numbers>
#include <random>
#include <vector>

namespace {

// The same side as in writeDrawing, so a model's view and a drawing both take 256 × 256 × 5 =
// 327680 bytes.
constexpr int side = 256;
constexpr int finer = 3;
constexpr int views = 5;

// The fixed seed makes a run repeatable with the same list in the same order. Adding or moving a
// call of between() changes the pictures that follow.
std::mt19937 randomness(11);

float between(float a, float b) {
    return std::uniform_real_distribution<float>(a, b)(randomness);
}

struct Material {
    QVector3D color{.7f, .7f, .7f};
    QVector3D shine{.2f, .2f, .2f};
    float sharpness = 30;
    float opacity = 1;
    QImage texture;
};

// An index of −1 means that the face names no such entry, or one out of range.
struct Corner {
    int place = 0;
    int texture = -1;
    int normal = -1;
};

struct Triangle {
    std::array<Corner, 3> corners;
    int material = 0;
};

// Entry 0 of materials is a plain default, so triangles without a known material still have a
// valid index.
struct Model {
    std::vector<QVector3D> places, normals, textures;
    std::vector<Triangle> triangles;
    std::vector<Material> materials{Material{}};
};

// Skips the keyword and leaves missing numbers at 0: "vt 0.5 0.25" gives 0.5, 0.25, 0.
QVector3D numbers(const QList<QByteArray>& words) {
    QVector3D result;
    for (int i = 0; i < 3 && i + 1 < words.size(); ++i)
        result[i] = words[i + 1].toFloat();
    return result;
}

void readMaterials(const QString& path, Model& model, std::map<QByteArray, int>& names) {
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) return;
    while (!file.atEnd()) {
        const QByteArray line = file.readLine().simplified();
        const auto words = line.split(' ');
        // Properties belong to the material begun last. The reference is taken anew for each line,
        // since emplace_back below can move the vector's contents.
        auto& material = model.materials.back();
        if (words[0] == "newmtl") {
            // The size before the append is the new entry's index; the first named material gets
            // 1, after the default.
            names[words.value(1)] = int(model.materials.size());
            model.materials.emplace_back();
        } else if (words[0] == "Kd")
            material.color = numbers(words);
        else if (words[0] == "Ks")
            material.shine = numbers(words);
        else if (words[0] == "Ns")
            material.sharpness = std::clamp(words.value(1).toFloat(), 4.f, 300.f);
        else if (words[0] == "d")
            material.opacity = words.value(1).toFloat();
        else if (words[0] == "map_Kd")
            material.texture =
                QImage(QFileInfo(path).dir().filePath(line.mid(7))).convertToFormat(QImage::Format_ARGB32);
    }
}

Model read(const QString& path) {
    Model model;
    std::map<QByteArray, int> names;
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) return model;
    int material = 0;
    while (!file.atEnd()) {
        const QByteArray line = file.readLine().simplified();
        const auto words = line.split(' ');
        if (words[0] == "v")
            model.places.push_back(numbers(words));
        else if (words[0] == "vt")
            model.textures.push_back(numbers(words));
        else if (words[0] == "vn")
            model.normals.push_back(numbers(words));
        else if (words[0] == "mtllib")
            readMaterials(QFileInfo(path).dir().filePath(line.mid(7)), model, names);
        else if (words[0] == "usemtl")
            material = names.contains(words.value(1)) ? names[words.value(1)] : 0;
        else if (words[0] == "f") {
            std::vector<Corner> corners;
            for (int i = 1; i < words.size(); ++i) {
                const auto parts = words[i].split('/');
                // Indices in the file start at 1, and negative ones count back from the entries
                // read so far: with 8 places, 3 becomes 2 and −1 becomes 7. A missing part, as the
                // texture in "5//2", reads as 0 and becomes −1.
                const auto index = [&](int which, std::size_t count) {
                    const int n = parts.value(which).toInt();
                    const int i = n < 0 ? int(count) + n : n - 1;
                    return i < int(count) ? i : -1;
                };
                corners.push_back(
                    {index(0, model.places.size()), index(1, model.textures.size()), index(2, model.normals.size())});
            }
            // Splits a polygon into a fan around its first corner: four corners give 0, 1, 2 and
            // 0, 2, 3. A triangle that lacks a place is dropped, so write() can use places without
            // a check.
            for (std::size_t i = 2; i < corners.size(); ++i)
                if (corners[0].place >= 0 && corners[i - 1].place >= 0 && corners[i].place >= 0)
                    model.triangles.push_back({{corners[0], corners[i - 1], corners[i]}, material});
        }
    }
    return model;
}

// color is already multiplied by covers. there is set by clear surfaces too, however little they
// cover.
struct Point {
    float depth = 1e9f;
    QVector3D color;
    float covers = 0;
    bool there = false;
};

// Needs at least one triangle, which writeModel makes sure of. Bounds come from the corners in
// use, so stray places in the file don't shrink the picture.
void write(const Model& model) {
    QVector3D low(1e9f, 1e9f, 1e9f), high = -low;
    for (const auto& triangle : model.triangles)
        for (const auto& corner : triangle.corners)
            for (int i = 0; i < 3; ++i) {
                low[i] = std::min(low[i], model.places[corner.place][i]);
                high[i] = std::max(high[i], model.places[corner.place][i]);
            }
    const QVector3D middle = (low + high) / 2;
    // Half the diagonal: once divided by it, the corners lie within 1 of the middle. With a
    // distance of at least 2.6 they stay at least 1.6 in front of the viewer, and the division by
    // away holds.
    const float size = (high - low).length() / 2;
    const float turn = between(0, 2 * std::numbers::pi_v<float>), tilt = between(-.1f, .75f);
    const float distance = between(2.6f, 7), cosine = std::cos(turn), sine = std::sin(turn);
    // A pure rotation, first about the upright axis and then towards the viewer, so it serves
    // normals as well as places.
    const auto turned = [&](const QVector3D& v) {
        const QVector3D w(cosine * v.x() + sine * v.z(), v.y(), cosine * v.z() - sine * v.x());
        return QVector3D(w.x(), std::cos(tilt) * w.y() - std::sin(tilt) * w.z(),
                         std::cos(tilt) * w.z() + std::sin(tilt) * w.y());
    };
    const int wide = side * finer;
    std::vector<QVector3D> seen(model.places.size());
    float left = 1e9f, right = -1e9f, top = 1e9f, bottom = -1e9f;
    for (std::size_t i = 0; i < seen.size(); ++i) {
        const QVector3D v = turned((model.places[i] - middle) / size);
        const float away = distance - v.z();
        // y changes sign because picture rows run downwards. The third number is the distance from
        // the viewer, which the depth test needs later.
        seen[i] = {v.x() / away, -v.y() / away, away};
    }
    for (const auto& triangle : model.triangles)
        for (const auto& corner : triangle.corners) {
            const auto& v = seen[corner.place];
            left = std::min(left, v.x()), right = std::max(right, v.x());
            top = std::min(top, v.y()), bottom = std::max(bottom, v.y());
        }
    // The longer extent takes 96 % of 768 samples, about 246 of the final 256 pixels. The tiny
    // minimum prevents a division by zero.
    const float scale = .96f * float(wide) / std::max({right - left, bottom - top, 1e-6f});
    for (auto& v : seen) {
        v.setX((v.x() - (left + right) / 2) * scale + float(wide) / 2);
        v.setY((v.y() - (top + bottom) / 2) * scale + float(wide) / 2);
    }
    // y and z are above zero, so the light comes from above and from the viewer's side.
    const QVector3D light = QVector3D(between(-1, 1), between(.1f, 1.2f), between(.1f, 1.2f)).normalized();
    const QVector3D half = (light + QVector3D(0, 0, 1)).normalized();
    const float sky = between(.25f, .7f), sun = between(.4f, 1.f), gloss = between(.2f, 1.6f);
    std::vector<QVector3D> tints(model.materials.size(), {1, 1, 1});
    // About a third of the materials get a random tint, the others keep their own colour.
    for (auto& tint : tints)
        if (between(0, 1) < .35f) tint = {between(.3f, 1.3f), between(.3f, 1.3f), between(.3f, 1.3f)};

    std::vector<Point> points(std::size_t(wide) * wide);
    // Solid triangles go first and set the depth. Clear ones are then tested against it but don't
    // write it, so they blend over what is behind them, in the order of the file.
    for (const bool clear : {false, true}) {
        for (const auto& triangle : model.triangles) {
            const auto& material = model.materials[triangle.material];
            if ((material.opacity < .95f) != clear) continue;
            const QVector3D a = seen[triangle.corners[0].place], b = seen[triangle.corners[1].place];
            const QVector3D c = seen[triangle.corners[2].place];
            // Twice the area, with its sign. Dividing by it below makes u and v positive inside
            // for either winding, so both sides of a triangle are drawn.
            const float area = (b.x() - a.x()) * (c.y() - a.y()) - (b.y() - a.y()) * (c.x() - a.x());
            if (std::abs(area) < 1e-6f) continue;
            const auto& p = model.places;
            const QVector3D flat = QVector3D::normal(p[triangle.corners[0].place], p[triangle.corners[1].place],
                                                     p[triangle.corners[2].place]);
            const int x0 = std::max(0, int(std::min({a.x(), b.x(), c.x()})));
            const int x1 = std::min(wide - 1, int(std::max({a.x(), b.x(), c.x()})) + 1);
            const int y0 = std::max(0, int(std::min({a.y(), b.y(), c.y()})));
            const int y1 = std::min(wide - 1, int(std::max({a.y(), b.y(), c.y()})) + 1);
            for (int y = y0; y <= y1; ++y)
                for (int x = x0; x <= x1; ++x) {
                    const float px = float(x) + .5f, py = float(y) + .5f;
                    // u and v are the weights of b and c at the sample's middle; a gets the rest,
                    // 1 − u − v.
                    const float u = ((px - a.x()) * (c.y() - a.y()) - (py - a.y()) * (c.x() - a.x())) / area;
                    const float v = ((b.x() - a.x()) * (py - a.y()) - (b.y() - a.y()) * (px - a.x())) / area;
                    if (u < 0 || v < 0 || u + v > 1) continue;
                    // Along the screen it is 1 / depth that changes evenly. Halfway between a at 2
                    // and b at 4 this gives 1 / (0.25 + 0.125) ≈ 2.67, and b's weight ub below
                    // becomes 0.5 × 2.67 / 4 ≈ 0.33 instead of 0.5.
                    const float depth = 1 / ((1 - u - v) / a.z() + u / b.z() + v / c.z());
                    auto& point = points[std::size_t(y) * wide + x];
                    if (depth >= point.depth) continue;
                    const float ub = u * depth / b.z(), vc = v * depth / c.z();
                    const auto mixed = [&](const std::vector<QVector3D>& values, int Corner::* which) {
                        return values[triangle.corners[0].*which] * (1 - ub - vc) +
                               values[triangle.corners[1].*which] * ub + values[triangle.corners[2].*which] * vc;
                    };
                    const auto has = [&](int Corner::* which) {
                        return std::ranges::all_of(triangle.corners, [&](const Corner& k) { return k.*which >= 0; });
                    };
                    QVector3D normal =
                        turned(has(&Corner::normal) ? mixed(model.normals, &Corner::normal) : flat).normalized();
                    // Faces the normal to the viewer, so the back of a thin surface is lit as
                    // well.
                    if (normal.z() < 0) normal = -normal;
                    QVector3D color = material.color;
                    float covers = material.opacity;
                    if (!material.texture.isNull() && has(&Corner::texture)) {
                        const auto at = mixed(model.textures, &Corner::texture);
                        const auto& t = material.texture;
                        // Textures repeat, and their y runs upwards: 1.25 becomes 0.75 of the
                        // height from the top. The clamp catches a y of exactly 0, which would
                        // land one row past the end.
                        const QRgb texel = t.pixel(
                            std::clamp(int((at.x() - std::floor(at.x())) * float(t.width())), 0, t.width() - 1),
                            std::clamp(int((1 - at.y() + std::floor(at.y())) * float(t.height())), 0, t.height() - 1));
                        // Leaves before the depth is written, so things behind a hole in the
                        // texture stay visible.
                        if (qAlpha(texel) < 128) continue;
                        color = QVector3D(float(qRed(texel)), float(qGreen(texel)), float(qBlue(texel))) / 255;
                    }
                    color *= tints[triangle.material];
                    const float shade =
                        sky * (.6f + .4f * normal.y()) + sun * std::max(0.f, QVector3D::dotProduct(normal, light));
                    const float glint =
                        std::pow(std::max(0.f, QVector3D::dotProduct(normal, half)), material.sharpness) * gloss;
                    color = color * shade + material.shine * glint;
                    if (clear) {
                        // Clear surfaces cover more at their edges and in highlights: with opacity
                        // 0.3 and no glint, 0.18 where they face the viewer and 0.98 where they
                        // are seen edge on.
                        covers = std::clamp(covers * .6f + std::pow(1 - normal.z(), 2.5f) * .8f + glint, .04f, 1.f);
                        point.color = color * covers + point.color * (1 - covers);
                        point.covers = covers + point.covers * (1 - covers);
                    } else {
                        point.depth = depth, point.color = color, point.covers = 1;
                    }
                    point.there = true;
                }
        }
    }
    std::vector<unsigned char> bytes;
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            QVector3D color;
            float covers = 0, there = 0;
            for (int k = 0; k < finer * finer; ++k) {
                // k runs through the 3 × 3 samples of a pixel: k = 5 is row 1, column 2.
                const auto& point = points[std::size_t(y * finer + k / finer) * wide + x * finer + k % finer];
                // Light can push a colour above 1; the limit keeps it within its coverage, as
                // premultiplied colour requires.
                for (int i = 0; i < 3; ++i)
                    color[i] += std::clamp(point.color[i], 0.f, point.covers);
                covers += point.covers, there += point.there;
            }
            // The sums of nine samples become rounded bytes: a coverage of 4.5 gives 128, and a
            // full 9 gives 255.
            for (const float value : {color.x(), color.y(), color.z(), covers, there})
                bytes.push_back((unsigned char)(value * 255 / (finer * finer) + .5f));
        }
    std::fwrite(bytes.data(), 1, bytes.size(), stdout);
}

} // namespace

// A file that can't be read gives no triangles and is passed over in silence, like one with more
// than 400000. The mesh is read once, and each call of write draws new random values, so the five
// views differ.
void writeModel(const QString& path) {
    const Model model = read(path);
    if (model.triangles.empty() || model.triangles.size() > 400000) return;
    for (int view = 0; view < views; ++view)
        write(model);
}
