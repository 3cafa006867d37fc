/*
 * Measures what lists cost: a table of 100 rows against one of 10,000, a scrolling gallery against
 * its bare cells, and a window at rest. One data source and one kind of cell serve both the table
 * and the collection view. The scrolling parts hand a function of the offset to perFrame, which
 * moves the list on and returns the time of a frame; the resting window is watched through the
 * wakings of the event loop and the processor time of the process.
 */
#include "bench/screens/Lists.h"

#include "bench/support/Bench.h"
#include "platform/graphics/CGImage.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/layers/draw.h"
#include "platform/ui/ScreenWindow.h"
#include "platform/ui/UICollectionView.h"
#include "platform/ui/UIImageView.h"
#include "platform/ui/UILabel.h"
#include "platform/ui/UITableView.h"
#include "platform/ui/UIWindow.h"

#include <QAbstractEventDispatcher>
#include <QEventLoop>
#include <QTimer>

#include <array>
#include <cmath>
#include <cstdio>
#include <ctime>

using namespace Qt::StringLiterals;

namespace {

// Pixels per point. A photo of 352 x 200 pixels is thus 176 x 100 points, the size of a tile in
// the gallery.
constexpr double scale = 2;

// A finger pulls the list on by so much from one picture to the next, and never comes to the same place again.
constexpr double step = 17;
// With the untimed run that milliseconds makes first, a list is moved 8 x 60 times by 17 points,
// 8160 in all.
constexpr int frames = 60, runs = 7;

Ref<UIImage> photo(int number) {
    static std::array<Ref<UIImage>, 12> photos;
    // A reference into the cache, so that the assignment at the end fills the slot. Numbers 0 and
    // 12 share one, and after the first twelve no more pixels are made.
    auto& image = photos[std::size_t(number) % photos.size()];
    if (image) return image;
    QImage pixels(352, 200, QImage::Format_ARGB32_Premultiplied);
    for (int y = 0; y < pixels.height(); ++y) {
        for (int x = 0; x < pixels.width(); ++x)
            pixels.setPixel(x, y, qRgb(x * 255 / 352, y * 255 / 200, number * 20));
    }
    return image = make<UIImage>(make<CGImage>(std::move(pixels)), scale);
}

Ref<UILabel> label(UIView& parent, double size, double bottom) {
    const auto label = make<UILabel>();
    label->setFont(UIFont::system(size));
    label->setTextColor(UIColor::white());
    label->pin(Anchor::left, 10);
    // The bottom is given as a distance upwards from the lower edge of the parent, hence the
    // minus.
    label->pin(Anchor::bottom, -bottom);
    parent.addSubview(label);
    return label;
}

// A picture with a name and a date.
template <class Base>
class PhotoCell final : public Base {
public:
    // The base depends on the template parameter, so its members have to be named through this.
    // The labels are added after the picture in order to lie above it.
    PhotoCell() {
        this->layer()->setCornerRadius(16);
        this->setClipsToBounds(true);
        picture->setContentMode(UIImageView::ContentMode::scaleAspectFill);
        picture->pinToEdges();
        this->contentView()->addSubview(picture);
        name = label(*this->contentView(), 13, 22);
        date = label(*this->contentView(), 10, 8);
    }
    // Sets all that differs between cells, because a reused one still carries the picture and the
    // words of its last number.
    void show(int number) {
        picture->setImage(photo(number));
        name->setText(u"Story %1"_s.arg(number));
        // The days run from 1 to 31: number 30 gives 31 May, number 31 gives 1 May again.
        date->setText(u"%1 May"_s.arg(number % 31 + 1));
    }

private:
    const Ref<UIImageView> picture = make<UIImageView>();
    Ref<UILabel> name, date;
};

using Tile = PhotoCell<UICollectionViewCell>;
using Row = PhotoCell<UITableViewCell>;

// Source of both kinds of list. The cell classes must be registered under "Photo" before a list
// asks for its first cell.
struct Photos : Object, UICollectionViewDataSource, UITableViewDataSource {
    explicit Photos(int count)
        : count(count) {}
    int numberOfItems(UICollectionView&, int) override { return count; }
    Ref<UICollectionViewCell> cellForItem(UICollectionView& view, IndexPath item) override {
        const auto cell = view.dequeueReusableCell<Tile>(u"Photo"_s);
        cell->show(item.item);
        return cell;
    }
    int numberOfRows(UITableView&, int) override { return count; }
    Ref<UITableViewCell> cellForRow(UITableView& view, IndexPath row) override {
        const auto cell = view.dequeueReusableCell<Row>(u"Photo"_s);
        cell->show(row.item);
        return cell;
    }
    const int count;
};

// The milliseconds of one picture.
double perFrame(const std::function<void(double offset)>& show) {
    // Kept outside the work so that it grows on through all runs, from 17 to 8160. If it began
    // anew in each, the later runs would meet places already shown.
    double offset = 0;
    return milliseconds(
               [&] {
                   for (int frame = 0; frame < frames; ++frame)
                       show(offset += step);
               },
               runs) /
           frames;
}

double scrollRows(int count) {
    const auto window = make<UIWindow>();
    const auto photos = make<Photos>(count);
    const auto table = make<UITableView>(window->bounds());
    table->registerCell<Row>(u"Photo"_s);
    table->dataSource = photos;
    window->addSubview(table);
    window->layoutIfNeeded();
    // Forwards and backwards, since a hundred rows are soon at their end.
    return perFrame([&](double offset) {
        // Up to 3000 the offset is taken as it is, beyond that it runs back: 4000 becomes 2000,
        // and 6000 is the top again. Both tables follow the same way, whatever their length.
        const double way = std::fmod(offset, 6000);
        table->setContentOffset({0, way < 3000 ? way : 6000 - way});
        window->layoutIfNeeded();
        (void)snapshot(*window->layer());
    });
}

void scrollGallery() {
    const auto window = make<UIWindow>();
    const auto photos = make<Photos>(1000);
    const auto layout = make<UICollectionViewFlowLayout>();
    // Two tiles of 176 points fit side by side into the 362 that the insets of 14 leave of a width
    // of 390.
    layout->setItemSize({176, 100});
    const auto gallery = make<UICollectionView>(window->bounds(), layout);
    gallery->registerCell<Tile>(u"Photo"_s);
    gallery->dataSource = photos;
    gallery->setContentInset({0, 14, 0, 14});
    gallery->setBackgroundColor(UIColor::gray(0.06));
    window->addSubview(gallery);
    window->layoutIfNeeded();
    // One display for all frames, so it can reuse what it has from the frame before.
    LayerDisplay display;
    const double frame = perFrame([&](double offset) {
        gallery->setContentOffset({0, offset});
        window->layoutIfNeeded();
        display.update(snapshot(*window->layer()), 0, scale);
    });

    // The same cells at the same places, but no list.
    const auto room = make<UIView>(window->bounds());
    // The wall stands in a room of its own because its bounds are moved to scroll it, while the
    // room stays put and is what gets drawn.
    const auto wall = make<UIView>(window->bounds());
    room->addSubview(wall);
    wall->setBackgroundColor(UIColor::gray(0.06));
    // The farthest offset, 8160, and one more screen below it, so that the wall has cells wherever
    // the gallery had them.
    const double end = step * frames * (runs + 1) + window->bounds().height();
    for (const auto& each : layout->layoutAttributesForElements({0, 0, 390, end})) {
        const auto cell = make<Tile>();
        cell->show(each.indexPath.item);
        cell->setFrame(each.frame);
        wall->addSubview(cell);
    }
    room->layoutIfNeeded();
    // The 390 x 844 points of the screen at two pixels each.
    QImage target(780, 1688, QImage::Format_ARGB32_Premultiplied);
    const double painting = perFrame([&](double offset) {
        // Moving the origin of the bounds shifts all cells at once; -14 stands for the left inset
        // of the gallery. No layout is needed, since the cells keep their frames.
        wall->setBounds({-14, offset, 390, 844});
        draw(snapshot(*room->layer()), 0, target, scale, room->bounds());
    });
    std::printf("a frame of the gallery %.2f ms, painting its cells %.2f ms\n", frame, painting);
    report("a frame of a gallery that scrolls / painting the same cells", frame / painting, 2, "x");
}

// Blocks the caller for that time while events go on being handled.
void runLoop(int milliseconds) {
    QEventLoop loop;
    QTimer::singleShot(milliseconds, &loop, &QEventLoop::quit);
    loop.exec();
}

} // namespace

void measureLists() {
    // The short table is finished and released before the long one is built.
    const double few = scrollRows(100), many = scrollRows(10'000);
    std::printf("a step through 100 rows %.3f ms, through 10,000 %.3f ms\n", few, many);
    report("a step through 10,000 rows / through 100", many / few, 1.2, "x");
    scrollGallery();
}

void measureIdleWindow() {
    const auto window = make<UIWindow>();
    const auto photos = make<Photos>(1000);
    const auto table = make<UITableView>(window->bounds());
    table->registerCell<Row>(u"Photo"_s);
    table->dataSource = photos;
    window->addSubview(table);
    ScreenWindow screen(window, u"At rest"_s);
    screen.show();
    // Showing the window causes work of its own, which should be over before anything is counted.
    runLoop(2000);

    int wakings = 0;
    // The dispatcher sends this signal when it returns from waiting for events, so a window that
    // keeps asking for frames shows up here.
    const auto counting =
        QObject::connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::awake, [&] { ++wakings; });
    double least = 1000;
    // Five spans of 400 ms make the two seconds of the report.
    constexpr int spans = 5, length = 400;
    for (int span = 0; span < spans; ++span) {
        // This clock counts processor time of the process, not time that passes, so sleeping in
        // the loop adds nothing.
        const std::clock_t before = std::clock();
        runLoop(length);
        least = std::min(least, double(std::clock() - before) * 1000 / CLOCKS_PER_SEC);
    }
    // The dispatcher lives on after this function, but the counter that the connection refers to
    // does not.
    QObject::disconnect(counting);
    // The loop of each span begins and ends with one.
    report("wakings of a window at rest, in two seconds", wakings - 2 * spans, 0, "");
    // Scales the quietest span up to a second: 0.4 ms of work in 400 ms are reported as 1 ms.
    report("its processor time in a second", least * 1000 / length, 1, "ms");
}
