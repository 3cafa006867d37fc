/*
 * Makes images of another size in two ways, both as recipes that are drawn later, area by area.
 * `reduced` averages whole blocks of pixels, whose sides are powers of two.
 * `lanczosScaleTransform` takes any factor and weighs the surroundings of each place with a table
 * of the kernel. Both first add up rows into one line and then go along that line, so that each
 * direction is done by itself. In both, `looksAt` has to cover all that `draw` reads.
 */
#include "platform/filters/EachPixel.h"
#include "platform/filters/Edges.h"
#include "platform/filters/Placement.h"
#include "platform/filters/Recipe.h"
#include "platform/filters/Rows.h"

#include <array>
#include <numbers>

namespace filters {

namespace {

// Sums of neighbouring pixels in each line become cells.
void gatherCells(const float* line, int count, int size, float share, float* cells) {
    // Adds to what the cells hold, so they must be cleared before. The line needs count * size
    // values.
    for (int cell = 0; cell < count; ++cell) {
        float sum = 0;
        for (int i = 0; i < size; ++i)
            sum += *line++;
        cells[cell] += sum * share;
    }
}

double lanczos(double x) {
    constexpr double lobes = 3, pi = std::numbers::pi;
    // The formula would divide zero by zero here; 1 is its limit.
    if (std::fabs(x) < 1e-9) return 1;
    return std::fabs(x) < lobes ? lobes * std::sin(pi * x) * std::sin(pi * x / lobes) / (pi * pi * x * x) : 0;
}

// The kernel at 256 places between two pixels; there are too many of them to work it out each time.
float quickLanczos(double x) {
    constexpr int perPixel = 256;
    // Made once, on first use, also when several threads arrive together. The table ends at
    // distance 3, where the kernel has become 0; the kernel is symmetric, so the sign of x does
    // not matter.
    static const auto table = [] {
        std::array<float, 3 * perPixel + 1> values;
        for (std::size_t i = 0; i < values.size(); ++i)
            values[i] = float(lanczos(double(i) / perPixel));
        return values;
    }();
    const auto place = std::size_t(std::lround(std::fabs(x) * perPixel));
    return place < table.size() ? table[place] : 0;
}

// One direction of a change of size: which pixels make up each pixel of the result.
struct Resizing {
    Resizing(double scale, int begin, int end) {
        // Shrinking takes in more pixels for each of the result.
        const double stretch = std::max(1 / scale, 1.0), reach = 3 * stretch;
        first = int(std::floor((begin + 0.5) / scale - reach));
        last = int(std::ceil((end - 0.5) / scale + reach));
        for (int pixel = begin; pixel < end; ++pixel) {
            // The centre of the result's pixel, measured in the source. At scale 0.5, pixel 0 has
            // its middle at 1 and a reach of 6, which gives source pixels -5 to 6. At scale 2 the
            // middle is 0.25 and the reach 3, which gives -2 to 2.
            const double middle = (pixel + 0.5) / scale;
            Taps taps{int(std::ceil(middle - 0.5 - reach)), {}};
            float sum = 0;
            for (int i = taps.first; i <= middle - 0.5 + reach; ++i) {
                taps.weights.push_back(quickLanczos((i + 0.5 - middle) / stretch));
                sum += taps.weights.back();
            }
            // The sampled weights do not add up to exactly 1; without this, even areas would
            // change their brightness slightly from pixel to pixel.
            for (float& weight : taps.weights)
                weight /= sum;
            pixels.push_back(std::move(taps));
        }
    }

    struct Taps {
        int first;
        std::vector<float> weights;
    };
    int first, last;
    std::vector<Taps> pixels;
};

} // namespace

Ref<CIImage> reduced(const Ref<CIImage>& image, int across, int down) {
    const auto covered = [=](const Area& cells) {
        // Shifting works for negative cells, too: with across = 2, cell -1 covers pixels -4 to -1.
        return Area{cells.left << across, cells.top << down, cells.right << across, cells.bottom << down};
    };
    const CGRect& extent = image->extent();
    const auto toCells = CGAffineTransform::scale(std::ldexp(1, -across), std::ldexp(1, -down));

    Recipe recipe;
    recipe.extent = extent.isInfinite() ? extent : applying(extent, toCells).integral();
    recipe.inputs = {image};
    recipe.looksAt = [=](const Area& area, std::size_t) { return covered(area); };
    recipe.draw = [=](const Area& area, const Sources& from) {
        Pixels cells = Pixels::clear(area, Form::light);
        // Starts as true because each strip below can only take it away.
        cells.isOpaque = true;
        // One pixel's part of a cell: 1/8 for across = 2 and down = 1.
        const float share = std::ldexp(1.0f, -across - down);
        // As many rows of cells at once as stay in the cache.
        const int atOnce = std::max(8192 / (area.width() << across << down), 1);
        std::vector<float> line(std::size_t(area.width()) << across);
        for (int top = area.top; top < area.bottom; top += atOnce) {
            const Area rows{area.left, top, area.right, std::min(top + atOnce, area.bottom)};
            const Pixels pixels = from.read(0, covered(rows), Form::light);
            cells.isOpaque = cells.isOpaque && pixels.isOpaque;
            cells.isData = cells.isData || pixels.isData;
            for (int channel = 0; channel < 4; ++channel) {
                for (int y = rows.top; y < rows.bottom; ++y) {
                    std::fill(line.begin(), line.end(), 0.0f);
                    // The rows of a cell are summed over the whole width first, which leaves only
                    // one line to gather.
                    for (int i = 0; i < 1 << down; ++i)
                        addRow(line.data(), pixels.row(channel, (y << down) + i), 1, int(line.size()));
                    gatherCells(line.data(), area.width(), 1 << across, share, cells.row(channel, y));
                }
            }
        }
        return cells;
    };
    return make<CIImage>(std::move(recipe));
}

Ref<CIImage> lanczosScaleTransform(const Ref<CIImage>& image, double scale, double aspectRatio) {
    const double scaleX = scale * aspectRatio, scaleY = scale;
    const CGRect& extent = image->extent();
    // Written with negations so that a scale that is not a number is refused as well.
    if (!(scaleX > 0.001) || !(scaleY > 0.001) || !(scaleX < 1000) || !(scaleY < 1000) || extent.isEmpty())
        return CIImage::empty();

    Recipe recipe;
    recipe.extent = extent.isInfinite() ? extent : applying(extent, CGAffineTransform::scale(scaleX, scaleY));
    // Beyond the edge the kernel sees the edge pixels repeated. With clear pixels there, the
    // border would fade.
    recipe.inputs = {image->clampedToExtent()};
    recipe.looksAt = [=](const Area& area, std::size_t) {
        // The same reach as in Resizing, with one pixel to spare. `draw` finds its rows and
        // columns without checking bounds, so this must not become smaller than what the taps
        // need.
        const double reachX = 3 * std::max(1 / scaleX, 1.0) + 1, reachY = 3 * std::max(1 / scaleY, 1.0) + 1;
        return Area::covering(CGRect::fromEdges(area.left / scaleX - reachX, area.top / scaleY - reachY,
                                                area.right / scaleX + reachX, area.bottom / scaleY + reachY));
    };
    // The recipe is moved away below, so the function keeps a copy of `looksAt` of its own.
    recipe.draw = [=, looksAt = recipe.looksAt](const Area& area, const Sources& from) {
        const Pixels pixels = from.read(0, looksAt(area, 0), Form::light);
        const Resizing across(scaleX, area.left, area.right), down(scaleY, area.top, area.bottom);
        Pixels result = Pixels::like(pixels, area);
        std::vector<float> line(std::size_t(pixels.area().width()));
        for (int channel = 0; channel < pixels.channels(); ++channel) {
            for (int y = area.top; y < area.bottom; ++y) {
                // First all source rows that make up this row are weighed into one line, then each
                // pixel is weighed out of that line.
                const auto& rows = down.pixels[std::size_t(y - area.top)];
                std::fill(line.begin(), line.end(), 0.0f);
                for (std::size_t i = 0; i < rows.weights.size(); ++i)
                    addRow(line.data(), pixels.row(channel, rows.first + int(i)), rows.weights[i], int(line.size()));
                float* target = result.row(channel, y);
                for (const auto& columns : across.pixels) {
                    // Taps count in places of the source image, the line begins at the left of
                    // what was read.
                    const float* from = line.data() + (columns.first - pixels.area().left);
                    float sum = 0;
                    for (const float weight : columns.weights)
                        sum += weight * *from++;
                    *target++ = sum;
                }
            }
        }
        // The kernel overshoots at hard edges; a colour stays within its alpha.
        eachPixel(result, [](Color c) {
            c.alpha = held(c.alpha, 0, 1);
            return Color{most(c.red, 0), most(c.green, 0), most(c.blue, 0), c.alpha};
        });
        return result;
    };
    return make<CIImage>(std::move(recipe));
}

} // namespace filters
