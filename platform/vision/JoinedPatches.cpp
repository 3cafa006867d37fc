/*
 * Fills a hole by solving one linear equation per point, for three colour channels at once. Each
 * row asks that the difference to a neighbour be the one found where the colours were borrowed,
 * and known neighbours on the rim fix the level. The constructor numbers the points, gets the
 * correction and then builds the rows; `solved` improves the borrowed colours step by step.
 * `joinedPatches` writes the result back in the order of `points`.
 */
#include "platform/vision/JoinedPatches.h"

#include "platform/vision/PatchSources.h"

namespace {

// How much each point holds on to the colour that it borrows.
constexpr float pull = 2e-3f;

// A row for each point of the hole: its colour, as often as `diagonal` says, less the colours of its neighbours in the
// hole, is `wanted`.
class Equations {
public:
    Equations(const cv::Mat& picture, const cv::Mat& hole, const cv::Mat_<cv::Point>& sources,
              const ExpectedColors& expected)
        : picture(picture)
        , hole(hole)
        , sources(sources) {
        cv::findNonZero(hole, points);
        rows.resize(points.size());
        cv::Mat_<int> numbers(hole.size(), -1);
        cv::Mat filled = picture.clone();
        for (std::size_t i = 0; i < points.size(); ++i) {
            numbers(points[i]) = int(i);
            // A point without a usable source keeps the colour of the picture here.
            if (isKnown(sources(points[i])))
                filled.at<cv::Vec3b>(points[i]) = picture.at<cv::Vec3b>(sources(points[i]));
        }
        correction = expected.correction(filled);
        // Rows come last: they look up the numbers of their neighbours and read the correction.
        // Each call writes only its own row, so they can run side by side.
        forEachRow([&](std::size_t i) { rows[i] = rowOf(points[i], numbers); });
    }

    // By conjugate gradients.
    std::vector<cv::Vec3f> solved() const {
        constexpr int mostSteps = 600;
        std::vector<cv::Vec3f> colors(rows.size()), rest(rows.size()), product(rows.size());
        // Starting from the borrowed colours leaves mainly the seams to be evened out.
        for (std::size_t i = 0; i < rows.size(); ++i)
            colors[i] = rows[i].borrowed;
        multiply(colors, product);
        for (std::size_t i = 0; i < rows.size(); ++i)
            rest[i] = rows[i].wanted - product[i];
        std::vector<cv::Vec3f> way = rest;
        cv::Vec3d error = dot(rest, rest);
        // The limit combines a millionth of the first squared error with a small allowance per
        // point: 10000 points and an error of 5000 give .005 + .1.
        const double enough = 1e-6 * total(error) + 1e-5 * double(rows.size());
        for (int step = 0; step < mostSteps && total(error) >= enough; ++step) {
            multiply(way, product);
            // The channels share the matrix but not their progress, so each has a step length of
            // its own.
            const cv::Vec3f length = ratio(error, dot(way, product));
            for (std::size_t i = 0; i < rows.size(); ++i) {
                colors[i] += length.mul(way[i]);
                rest[i] -= length.mul(product[i]);
            }
            const cv::Vec3d next = dot(rest, rest);
            const cv::Vec3f turn = ratio(next, error);
            // The new way keeps a part of the old one, so that it doesn't undo what earlier steps
            // have gained.
            for (std::size_t i = 0; i < rows.size(); ++i)
                way[i] = rest[i] + turn.mul(way[i]);
            error = next;
        }
        return colors;
    }

    // In the order of the rows and of what `solved` returns.
    std::vector<cv::Point> points;

private:
    struct Row {
        cv::Vec3f borrowed, wanted;
        // Every weight is added to this start, so the diagonal stays larger than the sum of the
        // weights to the others. That keeps the equations solvable even when no rim is known.
        float diagonal = pull;
        std::array<int, 4> others{-1, -1, -1, -1};
        // How much the step to each of them counts.
        std::array<float, 4> weights{};
    };

    // Sources may point outside the picture or into the hole; neither has a colour to lend.
    bool isKnown(cv::Point point) const { return cv::Rect({}, hole.size()).contains(point) && !hole.at<uchar>(point); }
    cv::Vec3f color(cv::Point point) const { return picture.at<cv::Vec3b>(point); }

    // Where colours leap there is a real edge, or two parts that don't fit. Neither may run into the other.
    static float weightOf(const cv::Vec3f& change) {
        constexpr float leap = 300;
        // A change of 10 in each channel makes `size` 1 and the weight .5; a change of 30 makes it
        // 9 and the weight 1/82.
        const float size = change.dot(change) / leap;
        return 1 / (1 + size * size);
    }

    Row rowOf(cv::Point point, const cv::Mat_<int>& numbers) const {
        const cv::Point source = sources(point);
        const bool hasSource = isKnown(source);
        Row row;
        row.borrowed = hasSource ? color(source) : cv::Vec3f::all(128);
        for (std::size_t i = 0; i < neighbours.size(); ++i) {
            const cv::Point next = point + neighbours[i];
            if (!cv::Rect({}, hole.size()).contains(next)) continue;
            // The step to the neighbour, as both of them have borrowed it.
            cv::Vec3f step(0, 0, 0);
            int opinions = 0;
            // The first opinion comes from the point's own patch: the source against the place
            // beside it.
            if (const cv::Point continued = source + neighbours[i]; hasSource && isKnown(continued)) {
                step += row.borrowed - color(continued);
                ++opinions;
            }
            const int other = numbers(next);
            if (other >= 0) {
                // The second comes from the neighbour's patch, one step back from its source. The
                // neighbour's row finds the same two with the sign turned, so both rows get the
                // same weight. Conjugate gradients need that symmetry.
                const cv::Point theirs = sources(next), back = theirs - neighbours[i];
                if (isKnown(theirs) && isKnown(back)) {
                    step += color(back) - color(theirs);
                    ++opinions;
                }
                row.others[i] = other;
            }
            if (opinions > 1) step *= .5f;
            if (other >= 0) {
                const bool haveSources = hasSource && isKnown(sources(next));
                // If both borrow from one patch, the step explains the whole difference and the
                // weight is 1. Without two sources it is 1 as well, which lets colours flow
                // evenly.
                const float weight = haveSources ? weightOf(row.borrowed - color(sources(next)) - step) : 1;
                row.wanted += step * weight;
                row.diagonal += weight;
                row.weights[i] = weight;
            } else {
                // A neighbour outside the hole has a fixed colour, so it goes to the right side of
                // the equation instead of `others`.
                const cv::Vec3f continued = color(next) + step;
                const float weight = weightOf(continued - row.borrowed);
                row.wanted += continued * weight;
                row.diagonal += weight;
            }
        }
        // A weak wish for the borrowed colour, shifted by what is expected here. Far from the rim
        // it decides the level.
        row.wanted += (row.borrowed + correction.at<cv::Vec3f>(point)) * pull;
        return row;
    }

    template <typename Function>
    void forEachRow(const Function& function) const {
        cv::parallel_for_(
            {0, int(rows.size())},
            [&](const cv::Range& range) {
                for (int i = range.start; i < range.end; ++i)
                    function(std::size_t(i));
            },
            double(rows.size()) / 4096);
    }

    // `product` must be another vector than `colors`, since rows read their neighbours while
    // others are written.
    void multiply(const std::vector<cv::Vec3f>& colors, std::vector<cv::Vec3f>& product) const {
        forEachRow([&](std::size_t i) {
            cv::Vec3f sum = colors[i] * rows[i].diagonal;
            for (std::size_t side = 0; side < neighbours.size(); ++side)
                if (const int other = rows[i].others[side]; other >= 0)
                    sum -= colors[std::size_t(other)] * rows[i].weights[side];
            product[i] = sum;
        });
    }

    static double total(const cv::Vec3d& sums) { return sums[0] + sums[1] + sums[2]; }
    static cv::Vec3d dot(const std::vector<cv::Vec3f>& a, const std::vector<cv::Vec3f>& b) {
        cv::Vec3d sum;
        for (std::size_t i = 0; i < a.size(); ++i)
            sum += cv::Vec3d(a[i].mul(b[i]));
        return sum;
    }
    static cv::Vec3f ratio(const cv::Vec3d& a, const cv::Vec3d& b) {
        cv::Vec3f result;
        // A channel that is already solved has nothing to divide by; 0 lets it rest while the
        // others go on.
        for (int i = 0; i < 3; ++i)
            result[i] = b[i] > 1e-12 ? float(a[i] / b[i]) : 0;
        return result;
    }

    // References, not copies: all three must outlive the equations.
    const cv::Mat &picture, &hole;
    const cv::Mat_<cv::Point>& sources;
    cv::Mat correction;
    std::vector<Row> rows;
};

} // namespace

cv::Mat joinedPatches(const cv::Mat& picture, const cv::Mat& hole, const cv::Mat& sources,
                      const ExpectedColors& expected) {
    const cv::Mat_<cv::Point> places = sources;
    const Equations equations(picture, hole, places, expected);
    const std::vector<cv::Vec3f> colors = equations.solved();
    cv::Mat result = picture.clone();
    // The conversion rounds and limits to 0 to 255, as solved colours may overshoot.
    for (std::size_t i = 0; i < colors.size(); ++i)
        result.at<cv::Vec3b>(equations.points[i]) = cv::Vec3b(colors[i]);
    return result;
}
