/*
 * Blurs pictures with a bell, a box, a disc or a streak, and widens their bright parts. Nothing is
 * drawn when a filter is called: it returns an image with a recipe that says which area of the
 * input it looks at and how to draw. The blurs first halve the picture while the radius stays
 * large enough in cells, work on the cells and scale the result back, so the effort hardly grows
 * with the radius. Drawing goes tile by tile, and each tile reads its surroundings as far as the
 * kernel or shape reaches.
 */
#include "platform/filters/Blurs.h"

#include "platform/filters/Placement.h"
#include "platform/filters/Recipe.h"
#include "platform/filters/Rows.h"
#include "platform/filters/Tiles.h"

#include <atomic>
#include <bit>

namespace filters {

namespace {

// No picture is so large that more could be told apart.
double sane(double radius) {
    // A radius that is negative or no number fails the comparison and becomes 0.
    return radius > 0 ? std::min(radius, 2048.0) : 0;
}

CGRect grown(const CGRect& extent, double dx, double dy) {
    // Endless and empty extents stay as they are.
    return extent.isInfinite() || extent.isEmpty() ? extent : extent.insetBy(-dx, -dy);
}

// How often the picture may be halved so that the radius keeps at least so many cells.
int halvings(double radius, double leastCells) {
    // A radius of 40 with at least 3 cells gives 3 halvings, and 40 / 8 leaves 5 cells. Below
    // twice the least number one halving would already be too many.
    return radius >= 2 * leastCells ? int(std::log2(radius / leastCells)) : 0;
}

// Weights of the neighbours from the furthest on the left to the furthest on the right; their sum is 1.
using Kernel = std::vector<float>;

Kernel normalized(Kernel weights) {
    float sum = 0;
    for (const float weight : weights)
        sum += weight;
    for (float& weight : weights)
        weight /= sum;
    return weights;
}

Kernel bell(double sigma) {
    // Beyond three sigma the weights are too small to matter. The count is always odd, and
    // convolved() relies on the middle one belonging to the pixel itself.
    const int reach = int(std::ceil(3 * sigma));
    Kernel weights;
    for (int i = -reach; i <= reach; ++i)
        weights.push_back(i == 0 ? 1 : float(std::exp(-i * i / (2 * sigma * sigma))));
    return normalized(std::move(weights));
}

// Each neighbour counts as far as the width covers it.
Kernel level(double radius) {
    const int reach = int(std::ceil(std::max(radius - 0.5, 0.0)));
    Kernel weights;
    // For a radius of 1.2 the weights are 0.7, 1 and 0.7 before they are divided by their sum of
    // 2.4.
    for (int i = -reach; i <= reach; ++i)
        weights.push_back(float(std::max(std::min(i + 0.5, radius) - std::max(i - 0.5, -radius), 0.0)));
    // Without a width all weights would be 0 and could not be normalized.
    return radius > 0 ? normalized(std::move(weights)) : Kernel{1};
}

// Every tile looks so much further than itself. The further, the larger they are, up to what the cache holds.
Pixels drawnAtOnce(const Area& area, int reach, const std::function<Pixels(const Area&)>& draw) {
    Pixels result(area, Form::light);
    // Atomic, as tiles may be drawn on several threads. One tile that is not opaque makes the
    // whole not opaque, and one tile of data makes the whole data.
    std::atomic<bool> isOpaque = true, isData = false;
    const int size = reach <= 8 ? 64 : 128;
    inTiles(area, 2 * size, size, [&](const Area& tile) {
        const Pixels drawn = draw(tile);
        result.copy(drawn);
        if (!drawn.isOpaque) isOpaque = false;
        if (drawn.isData) isData = true;
    });
    result.isOpaque = isOpaque;
    result.isData = isData;
    return result;
}

// Blurs along the rows and then along the columns, which costs the sum of both kernel lengths for
// each pixel and not their product. Both kernels need an odd length.
Ref<CIImage> convolved(const Ref<CIImage>& image, const Kernel& across, const Kernel& down) {
    const int reachX = int(across.size() / 2), reachY = int(down.size() / 2);
    Recipe recipe;
    recipe.extent = grown(image->extent(), reachX, reachY);
    recipe.inputs = {image};
    recipe.effort = Recipe::Effort::atOnce;
    recipe.looksAt = [=](const Area& area, std::size_t) { return area.grownBy(reachX, reachY); };
    recipe.draw = [=](const Area& area, const Sources& from) {
        return drawnAtOnce(area, std::max(reachX, reachY), [&](const Area& tile) {
            const Pixels source = from.read(0, tile.grownBy(reachX, reachY), Form::light);
            Pixels result = Pixels::like(source, tile);
            const int width = tile.width(), rows = source.area().height();
            // As wide as the tile but as high as the source, because the second step needs the
            // rows above and below: 146 rows for a tile of 128 and a reach of 9.
            const Block between = newBlock(std::size_t(width) * std::size_t(rows));
            for (int channel = 0; channel < source.channels(); ++channel) {
                for (int row = 0; row < rows; ++row)
                    convolve(between.get() + row * width, source.row(channel, source.area().top + row), 1,
                             across.data(), int(across.size()), width);
                // Row 0 in between lies reachY above the tile, so the same index points at the
                // topmost neighbour. Here neighbours are a whole width apart, not 1.
                for (int row = 0; row < tile.height(); ++row)
                    convolve(result.row(channel, tile.top + row), between.get() + row * width, width, down.data(),
                             int(down.size()), width);
            }
            return result;
        });
    };
    return make<CIImage>(std::move(recipe));
}

// Back from cells to pixels.
Ref<CIImage> enlarged(const Ref<CIImage>& cells, int across, int down, const CGRect& extent) {
    // Without halving the extent is not used, as the cells are already pixels of the right extent.
    if (across == 0 && down == 0) return cells;
    // Cells reach out in whole steps of up to many pixels; cropping cuts off what lies beyond the
    // wanted extent.
    return moved(cells, CGAffineTransform::scale(std::ldexp(1, across), std::ldexp(1, down)))->cropped(extent);
}

// One row of a disc: pixels up to `reach` to both sides count wholly, the next ones in part.
struct Span {
    // Counted from the centre, negative above it.
    int row;
    int reach;
    float part;
    // The share of this row in the whole disc, for each pixel that counts wholly.
    float weight;
};

std::vector<Span> disc(double radius) {
    constexpr int samples = 8;
    std::vector<Span> spans;
    double sum = 0;
    const int last = int(std::ceil(std::max(radius - 0.5, 0.0)));
    for (int row = -last; row <= last; ++row) {
        // Half the width of the disc in this row, averaged over eight lines so that the rim is
        // smooth.
        double half = 0;
        for (int i = 0; i < samples; ++i) {
            const double y = row + (i + 0.5) / samples - 0.5;
            half += std::sqrt(std::max(radius * radius - y * y, 0.0)) / samples;
        }
        sum += 2 * half;
        // A half width of 3.2 gives a reach of 2 and a part of 0.7: 5 + 2 * 0.7 is the full width
        // of 6.4. A row narrower than one pixel keeps only the middle one, with less weight. So
        // the weights over the disc add up to 1 after the division.
        const int reach = std::max(int(std::floor(half - 0.5)), 0);
        spans.push_back({row, reach, float(std::max(half - 0.5 - reach, 0.0)), half < 0.5 ? float(2 * half) : 1});
    }
    for (Span& span : spans)
        span.weight /= float(sum);
    return spans;
}

// A window over a row is the difference of two running sums, whatever its width.
Ref<CIImage> discBlurred(const Ref<CIImage>& image, double radius) {
    const std::vector<Span> spans = disc(radius);
    // Two more than the furthest row, for the pixel counted in part beside a window and the
    // running sum before it.
    const int reach = int(spans.size() / 2) + 2;
    Recipe recipe;
    recipe.extent = grown(image->extent(), reach, reach);
    recipe.inputs = {image};
    recipe.effort = Recipe::Effort::atOnce;
    recipe.looksAt = [=](const Area& area, std::size_t) { return area.grownBy(reach, reach); };
    recipe.draw = [=](const Area& area, const Sources& from) {
        return drawnAtOnce(area, reach, [&](const Area& tile) {
            // The pixels are overwritten by their running sums, since nothing needs them
            // afterwards. Each row is added up once and then serves all spans that touch it.
            Pixels sums = from.read(0, tile.grownBy(reach, reach), Form::light);
            for (int channel = 0; channel < sums.channels(); ++channel) {
                for (int y = sums.area().top; y < sums.area().bottom; ++y)
                    addUp(sums.row(channel, y), sums.area().width());
            }
            Pixels result = Pixels::like(sums, tile);
            for (int channel = 0; channel < sums.channels(); ++channel) {
                for (int y = tile.top; y < tile.bottom; ++y) {
                    float* target = result.row(channel, y);
                    // The spans are added to what is there, so the row has to begin at 0.
                    std::fill_n(target, tile.width(), 0.0f);
                    for (const Span& span : spans)
                        addWindow(target, sums.row(channel, y + span.row) + reach, span.reach, span.part, span.weight,
                                  tile.width());
                }
            }
            return result;
        });
    };
    return make<CIImage>(std::move(recipe));
}

// One row of a shape that grows: up to `half` to both sides pixels count wholly, those of the smooth edge in part.
struct GrowingRow {
    // -1 means that no pixel of the row counts wholly, as in the outermost row for a radius of
    // 1.5.
    int half = -1;
    struct Part {
        int column;
        float weight;
    };
    std::vector<Part> edge;
};

// Only one quarter is kept: the index is the distance in rows, and columns hold for both sides.
// For a radius of 2, row 1 is whole up to column 1 and has column 2 with a weight of 0.764.
std::vector<GrowingRow> growingDisc(double radius) {
    std::vector<GrowingRow> rows;
    for (int y = 0; y < radius + 1; ++y) {
        GrowingRow row;
        for (int x = 0; x < radius + 1; ++x) {
            const double weight = radius + 1 - std::hypot(x, y);
            if (weight > 0.999) {
                row.half = x;
            } else if (weight > 0.001) {
                row.edge.push_back({x, float(weight)});
            }
        }
        rows.push_back(std::move(row));
    }
    return rows;
}

// Level n holds the largest of 2^n neighbours from each pixel on; two of those, overlapping, make any width.
class LargestOfRow {
public:
    // A widest window of 5 needs three levels, for 1, 2 and 4 neighbours.
    LargestOfRow(int width, int widest)
        : width(width)
        , levels(std::bit_width(unsigned(widest)))
        , values(std::size_t(width) * std::size_t(levels)) {}

    // Has to be called for a row before spread(). Each level is made from the one below, and its
    // last places, where the window would run over the end of the row, are not filled.
    void read(const float* row) {
        std::copy_n(row, width, values.data());
        for (int number = 1; number < levels; ++number) {
            const int step = 1 << (number - 1);
            largestOfTwo(level(number), level(number - 1), level(number - 1) + step, width - 2 * step + 1);
        }
    }

    // `middle` is the first of so many pixels that take what lies around them.
    void spread(const GrowingRow& shape, int middle, float* target, int count) {
        if (shape.half >= 0) {
            // A half of 2 makes a length of 5: level 2 covers 4 pixels, and two such windows one
            // pixel apart cover all 5. Overlap does no harm to a maximum.
            const int length = 2 * shape.half + 1, number = std::bit_width(unsigned(length)) - 1;
            const float* first = level(number) + (middle - shape.half);
            keepLargest(target, first, first + length - (1 << number), 1, count);
        }
        for (const auto& [column, weight] : shape.edge)
            keepLargest(target, level(0) + middle - column, level(0) + middle + column, weight, count);
    }

private:
    // All levels lie in one block, each as wide as the row.
    float* level(int number) { return values.data() + std::size_t(number) * std::size_t(width); }

    int width, levels;
    std::vector<float> values;
};

} // namespace

Ref<CIImage> gaussianBlur(const Ref<CIImage>& image, double radius) {
    const double sigma = sane(radius);
    if (sigma < 0.01) return image;
    const int times = halvings(sigma, 3);
    // Averaging into cells and interpolating between them blur as well.
    const double cell = std::ldexp(1, times), added = times > 0 ? 0.25 : 0;
    // Variances add up, so what the cells blur by themselves is taken off. A sigma of 12 gives 2
    // halvings and 3 cells, and the kernel gets the root of 9 - 0.25, about 2.96.
    const Kernel kernel = bell(std::sqrt(sigma * sigma / (cell * cell) - added));
    const Ref<CIImage> cells = times > 0 ? reduced(image, times, times) : image;
    return enlarged(convolved(cells, kernel, kernel), times, times,
                    grown(image->extent(), std::ceil(3 * sigma), std::ceil(3 * sigma)));
}

Ref<CIImage> boxBlur(const Ref<CIImage>& image, double radius) {
    const double half = sane(radius);
    // Such a window is no wider than the pixel itself.
    if (half <= 0.5) return image;
    const int times = halvings(half, 16);
    const Kernel kernel = level(half / std::ldexp(1, times));
    const Ref<CIImage> cells = times > 0 ? reduced(image, times, times) : image;
    return enlarged(convolved(cells, kernel, kernel), times, times,
                    grown(image->extent(), std::ceil(half), std::ceil(half)));
}

Ref<CIImage> bokehBlur(const Ref<CIImage>& image, double radius) {
    const double half = sane(radius);
    if (half <= 0.5) return image;
    // A radius of 100 is halved twice and leaves a disc of 25 cells.
    const int times = halvings(half, 20);
    const Ref<CIImage> cells = times > 0 ? reduced(image, times, times) : image;
    return enlarged(discBlurred(cells, half / std::ldexp(1, times)), times, times,
                    grown(image->extent(), std::ceil(half), std::ceil(half)));
}

Ref<CIImage> motionBlur(const Ref<CIImage>& image, double radius) {
    const double half = sane(radius);
    if (half <= 0.5) return image;
    const int times = halvings(half, 16);
    // Halved only across, since rows must not mix; the kernel {1} leaves the columns as they are.
    const Ref<CIImage> cells = times > 0 ? reduced(image, times, 0) : image;
    return enlarged(convolved(cells, level(half / std::ldexp(1, times)), {1}), times, 0,
                    grown(image->extent(), std::ceil(half), 0));
}

Ref<CIImage> morphologyMaximum(const Ref<CIImage>& image, double radius) {
    // Works on full pixels without halving, so the radius has a lower bound of its own.
    const double most = std::min(sane(radius), 512.0);
    if (most < 0.01) return image;
    const std::vector<GrowingRow> shape = growingDisc(most);
    const int reach = int(shape.size()) - 1;

    Recipe recipe;
    recipe.extent = grown(image->extent(), most, most);
    recipe.inputs = {image};
    recipe.effort = Recipe::Effort::atOnce;
    recipe.looksAt = [=](const Area& area, std::size_t) { return area.grownBy(reach, reach); };
    recipe.draw = [=](const Area& area, const Sources& from) {
        return drawnAtOnce(area, reach, [&](const Area& tile) {
            const Pixels source = from.read(0, tile.grownBy(reach, reach), Form::light);
            Pixels result = Pixels::like(source, tile);
            const int width = source.area().width();
            LargestOfRow largest(width, 2 * reach + 1);
            for (int channel = 0; channel < source.channels(); ++channel) {
                // Starts at 0 because spread() only ever raises values.
                std::fill_n(result.plane(channel), result.count(), 0.0f);
                for (int y = source.area().top; y < source.area().bottom; ++y) {
                    const float* row = source.row(channel, y);
                    // A row without light cannot raise anything above 0, so it is skipped; this
                    // saves much on masks that are mostly empty.
                    if (std::all_of(row, row + width, [](float value) { return value <= 0; })) continue;
                    largest.read(row);
                    // One source row is read once and spread to the rows of the tile within reach.
                    // The first pixel of the tile lies `reach` columns into the source row, hence
                    // the middle.
                    for (int to = std::max(tile.top, y - reach); to < std::min(tile.bottom, y + reach + 1); ++to)
                        largest.spread(shape[std::size_t(std::abs(to - y))], reach, result.row(channel, to),
                                       tile.width());
                }
            }
            return result;
        });
    };
    return make<CIImage>(std::move(recipe));
}

} // namespace filters
