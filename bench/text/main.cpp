/*
 * Measures laying out and drawing a text of about 100 letters, drawing an emoji, and how well the
 * same work spreads over threads. The figures for single texts are averages over 100 repetitions,
 * the comparison of threads shares out 4000 texts.
 */
#include "bench/support/Bench.h"
#include "platform/graphics/CGContext.h"
#include "platform/graphics/TextLayout.h"

#include <QImage>
#include <QPainter>

#include <chrono>
#include <thread>

using namespace Qt::StringLiterals;

namespace {

const NSAttributedString label(u"The quick brown fox jumps over the lazy dog, and then it does so again "
                               "for everyone who came too late."_s,
                               {.font = UIFont::system(17), .foregroundColor = UIColor::white()});

QImage ground() {
    QImage image(700, 300, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::black);
    return image;
}

void layOutAndDraw(QImage& target) {
    CGContext context(target, 2);
    // At two pixels per point the text ends at most at pixel 680 of the 700.
    TextLayout(label, {.width = 330}).draw(context, {10, 10});
}

double seconds(int threads, int texts) {
    const auto start = std::chrono::steady_clock::now();
    std::vector<std::jthread> workers;
    for (int i = 0; i < threads; ++i) {
        workers.emplace_back([=] {
            // Each thread paints into an image of its own, so they share no pixels.
            QImage target = ground();
            // The texts are divided among the threads: 8 threads take 500 each of 4000.
            for (int each = 0; each < texts / threads; ++each)
                layOutAndDraw(target);
        });
    }
    // Destroying a jthread joins it. Without this line the time would be read while they still
    // work.
    workers.clear();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

} // namespace

int main() {
    QImage target = ground();
    const auto times = [&](int count, const std::function<void()>& work) {
        return milliseconds([&] {
                   for (int i = 0; i < count; ++i)
                       work();
               }) /
               count;
    };
    report("first text of the program", milliseconds([&] { layOutAndDraw(target); }, 1), 20, "ms");
    report("laying out 100 letters", times(100, [&] { TextLayout(label, {.width = 330}); }), 0.2, "ms");
    report("laying out and drawing 100 letters", times(100, [&] { layOutAndDraw(target); }), 0.6, "ms");

    NSAttributedString emoji(u"🎉"_s, {.font = UIFont::system(17)});
    // Laid out once beforehand, so the drawing alone is timed.
    const TextLayout party(emoji);
    CGContext context(target, 2);
    report("drawing one emoji", times(100, [&] { party.draw(context, {10, 10}); }), 0.3, "ms");

    const double alone = seconds(1, 4000);
    // If one thread needs 2 s, eight may take 0.4 s at most.
    reportAtLeast("8 threads against one", alone / seconds(8, 4000), 5, "times");
    return benchResult();
}
