/*
 * Turns what a person does into DesktopInput events that bear the test clock's time, and advances
 * that clock so that the program reacts. A place is first made into a point: a text is looked up
 * among the views in sight, the view is cut down to its visible part, and a hit test shows whether
 * a finger would reach it. Whole gestures end with rest(), which goes on frame by frame until no
 * short animation is left. The single steps of a finger share the field finger, so a touch goes
 * down, moves and lifts in that order.
 */
#include "tests/support/ScreenDriver.h"

#include "platform/foundation/MainLoop.h"
#include "platform/layers/CAAnimation.h"
#include "platform/layers/LayerTree.h"
#include "platform/layers/draw.h"
#include "platform/ui/UIApplication.h"
#include "platform/ui/UIScreen.h"
#include "tests/support/KeptPictures.h"

#include <QElapsedTimer>
#include <QPainter>
#include <QUrl>

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double frame = 1.0 / 60;

// The place is the view's whole bounds in window coordinates, even where a part of it is cut off.
struct Seen {
    Ref<UIView> view;
    QString text;
    CGRect place;
};

// Views with a text or name, from back to front, as far as they lie within what is shown of the views around them.
void collect(const Ref<UIView>& view, const UIWindow& window, const CGRect& visible, std::vector<Seen>& seen) {
    // The children of a hidden or nearly transparent view are skipped with it.
    if (view->isHidden() || view->alpha() < 0.01) return;
    const CGRect place = view->convertTo(&window, view->bounds());
    // Only a view that clips narrows the area for its children, as those of other views may show
    // outside its bounds.
    const CGRect part = view->clipsToBounds() ? visible.intersection(place) : visible;
    if (part.isNull() || part.isEmpty()) return;
    // A view with both a label and a value is listed once for each, so that either text finds it.
    for (const QString& text : {view->accessibilityLabel(), view->accessibilityValue()}) {
        if (!text.isEmpty() && part.intersects(place)) seen.push_back({view, text, place});
    }
    auto below = view->subviews();
    for (const auto& child : below)
        collect(child, window, part, seen);
}

std::vector<Seen> seenIn(const Ref<UIWindow>& window) {
    std::vector<Seen> seen;
    // Views that still wait for their layout would be listed at old places.
    window->layoutIfNeeded();
    collect(window, *window, window->bounds(), seen);
    return seen;
}

QString lines(std::vector<Seen> seen) {
    // Middles are rounded so that texts side by side stay in one row: 99.8 and 100.2 both count as
    // 100 and are then sorted from left to right.
    std::sort(seen.begin(), seen.end(), [](const Seen& a, const Seen& b) {
        return std::pair(std::round(a.place.midY()), a.place.minX()) <
               std::pair(std::round(b.place.midY()), b.place.minX());
    });
    QStringList texts;
    // Only neighbours are compared, so the same text further down gets a line of its own.
    for (const Seen& each : seen) {
        // A button and the label in it say the same.
        if (texts.isEmpty() || texts.back() != each.text) texts.append(each.text);
    }
    return texts.join(u'\n');
}

// Whether anything is on its way to somewhere. What goes on for long, such as a film or a light that runs round and
// round, is there to be looked at.
bool isMoving(const LayerNode& node, double time) {
    constexpr double longestWay = 1;
    if (!node.hasAnimations || node.values.speed <= 0) return false;
    // Each layer turns its parent's time into its own, and hands that on to its sublayers.
    const double now = node.values.localTime(time);
    return std::ranges::any_of(node.animations,
                               [&](const auto& animation) {
                                   // What counts is the time left, not the whole length: a film of
                                   // five seconds is ignored at first, but counts in its last
                                   // second.
                                   const double left = animation->endTime() - now;
                                   return left > 0 && left <= longestWay;
                               }) ||
           std::ranges::any_of(node.sublayers, [&](const auto& below) { return isMoving(*below, now); });
}

[[noreturn]] void fail(const QString& message) {
    throw std::runtime_error(message.toStdString());
}

} // namespace

// The comma sets the size of the screen before the window is made. The clock is declared before
// both, so the window and the input are already built under test time.
ScreenDriver::ScreenDriver(CGSize size)
    : screen((UIScreen::main().setSize(size), make<UIWindow>()))
    , input(std::make_unique<DesktopInput>(*screen)) {
    screen->layer()->beginShowing([] {});
}

ScreenDriver::~ScreenDriver() {
    // The input was made from the window, so it goes first.
    input.reset();
    screen->layer()->endShowing();
    // The screen is shared by the whole program, so the next test finds the usual size again.
    UIScreen::main().setSize({390, 844});
}

void ScreenDriver::resize(CGSize size) {
    const MainLoop::Turn turn;
    UIScreen::main().setSize(size);
    screen->setFrame(UIScreen::main().bounds());
}

void ScreenDriver::wait(double seconds) {
    time.advance(seconds);
}

bool ScreenDriver::until(const std::function<bool()>& condition, double patience) {
    // Time may run ahead of the computer's, but not by minutes: to the program, whoever works on a busy computer would
    // seem to have gone.
    constexpr double furthestAhead = 20;
    const double start = now();
    QElapsedTimer real;
    real.start();
    return runUntil(
        [&] {
            // After 3 real seconds the test clock may be 23 ahead. Beyond that, wait(0) still runs
            // what is posted or due, but leaves the time where it is.
            const bool isFarAhead = now() - start > furthestAhead + double(real.elapsed()) / 1000;
            wait(isFarAhead ? 0 : 0.02);
            return condition();
        },
        patience);
}

Ref<UIView> ScreenDriver::find(const QString& text) {
    const auto seen = seenIn(screen);
    // The list runs from back to front, so the search from its end meets the foremost view first.
    const auto found = std::find_if(seen.rbegin(), seen.rend(), [&](const Seen& each) { return each.text == text; });
    if (found == seen.rend()) fail(u"\"%1\" is not on the screen, but:\n%2"_s.arg(text, lines(seen)));
    return found->view;
}

bool ScreenDriver::shows(const QString& text) {
    const auto seen = seenIn(screen);
    return std::any_of(seen.begin(), seen.end(), [&](const Seen& each) { return each.text == text; });
}

QString ScreenDriver::text() {
    return lines(seenIn(screen));
}

CGPoint ScreenDriver::pointOf(const Place& place) {
    // A person waits for what is still being made, or covered for a moment.
    constexpr double patience = 10;
    std::optional<CGPoint> point;
    std::exception_ptr obstacle;
    const auto look = [&] {
        try {
            point = pointInSight(place);
        } catch (const std::runtime_error&) {
            obstacle = std::current_exception();
        }
        return point.has_value();
    };
    // The first look takes no time. If it fails, looks are repeated for ten real seconds, and then
    // the latest obstacle is thrown, which describes the screen as it was at the end.
    if (!look() && !until(look, patience)) std::rethrow_exception(obstacle);
    return *point;
}

CGPoint ScreenDriver::pointInSight(const Place& place) {
    // A bare point is taken as it is, whatever lies there.
    if (place.text.isEmpty() && !place.view) return place.point;
    const Ref<UIView> view = place.view ? place.view : find(place.text);
    screen->layoutIfNeeded();
    // The middle of the part in sight.
    CGRect part = screen->bounds();
    // The view itself and all clipping views around it cut the part down. A row from 700 to 900 in
    // a list that ends at 800 is touched at 750.
    for (const UIView* each = view.get(); each; each = each->superview()) {
        if (each == view.get() || each->clipsToBounds())
            part = part.intersection(each->convertTo(screen.get(), each->bounds()));
    }
    const QString name = place.view ? view->className() : place.text;
    if (part.isNull()) fail(u"\"%1\" is out of sight"_s.arg(name));
    const CGPoint point{part.midX(), part.midY()};
    const auto hit = screen->hitTest(point);
    // The hit may be a child of the view, or a view around it, such as the button that takes the
    // touches for its label.
    if (!hit || !(hit->isDescendantOf(*view) || view->isDescendantOf(*hit)))
        fail(u"\"%1\" is covered by a %2 on this screen:\n%3"_s.arg(name, hit ? hit->className() : u"nothing"_s,
                                                                    text()));
    return point;
}

void ScreenDriver::touchDown(const Place& place) {
    finger = pointOf(place);
    input->press(MouseButton::left, finger, false, now());
    // Runs what is posted or due by now without moving the time.
    time.advance(0);
}

void ScreenDriver::moveTo(CGPoint place) {
    finger = place;
    input->move(finger, now());
    time.advance(0);
}

void ScreenDriver::touchUp() {
    input->release(MouseButton::left, finger, now());
    time.advance(0);
}

void ScreenDriver::rest() {
    constexpr double patience = 2;
    // Gives up quietly after two seconds of test time, so animations that keep following each
    // other cannot hold up a test.
    for (const double end = now() + patience; now() < end; time.advance(frame)) {
        screen->layoutIfNeeded();
        if (!isMoving(*snapshot(*screen->layer()).root, now())) return;
    }
}

void ScreenDriver::click(const Place& place) {
    touchDown(place);
    time.advance(0.05);
    touchUp();
}

void ScreenDriver::tap(const Place& place) {
    click(place);
    rest();
}

void ScreenDriver::doubleTap(const Place& place) {
    // Looked up only once, so the second click lands on the same point even if the first one moved
    // or covered the view.
    const CGPoint point = pointOf(place);
    click(point);
    time.advance(0.1);
    click(point);
    rest();
}

void ScreenDriver::hold(const Place& place, double seconds) {
    touchDown(place);
    time.advance(seconds);
    touchUp();
    rest();
}

void ScreenDriver::move(CGPoint from, CGPoint way, double seconds) {
    // 0.3 seconds make 18 steps. There is at least one, so that the finger arrives even when no
    // time is given.
    const int steps = std::max(int(std::lround(seconds / frame)), 1);
    for (int step = 1; step <= steps; ++step) {
        time.advance(frame);
        // Counted from the start each time, so rounding errors don't add up and the last step
        // lands on from + way.
        input->move(from + way * (double(step) / steps), now());
    }
    finger = from + way;
}

void ScreenDriver::drag(const Place& from, CGPoint way, double seconds) {
    touchDown(from);
    move(finger, way, seconds);
    // Without this pause the finger would lift while it moves, as in fling().
    time.advance(0.15);
    touchUp();
    rest();
}

void ScreenDriver::fling(const Place& from, CGPoint way, double seconds) {
    touchDown(from);
    move(finger, way, seconds);
    touchUp();
    rest();
}

void ScreenDriver::wheel(const Place& place, CGPoint way) {
    input->wheel(pointOf(place), way, true, now());
    time.advance(0.05);
    rest();
}

void ScreenDriver::pinch(const Place& place, int notches, bool shift) {
    const CGPoint point = pointOf(place);
    // The sign gives only the direction: -3 makes three steps of 1 / 1.1.
    for (int notch = 0; notch < std::abs(notches); ++notch) {
        input->pinch(point, notches > 0 ? 1.1 : 1 / 1.1, shift, now());
        time.advance(0.05);
    }
    time.advance(0.3);
    rest();
}

void ScreenDriver::turn(const Place& place, int notches, bool shift) {
    const CGPoint point = pointOf(place);
    for (int notch = 0; notch < std::abs(notches); ++notch) {
        input->turn(point, notches > 0 ? 6 : -6, shift, now());
        time.advance(0.05);
    }
    time.advance(0.3);
    rest();
}

void ScreenDriver::dragWithMiddleButton(const Place& from, CGPoint way, bool shift) {
    const CGPoint start = pointOf(from);
    input->press(MouseButton::middle, start, shift, now());
    move(start, way, 0.3);
    time.advance(0.15);
    // move() has left the finger at start + way, where the button now goes up.
    input->release(MouseButton::middle, finger, now());
    time.advance(0);
    rest();
}

void ScreenDriver::openMenu(const Place& place) {
    input->press(MouseButton::right, pointOf(place), false, now());
    time.advance(0.5);
    rest();
}

void ScreenDriver::type(const QString& text) {
    for (const QChar& unit : text) {
        // A person has no key for half a character.
        if (unit.isLowSurrogate()) continue;
        const qsizetype at = &unit - text.constData();
        // Both halves of a surrogate pair go out as one key, so a letter and an emoji, three units
        // in all, make two keys.
        input->key({.characters = text.mid(at, unit.isHighSurrogate() ? 2 : 1)});
        time.advance(0);
    }
    rest();
}

void ScreenDriver::press(UIKey::Code code, bool shift, bool control) {
    input->key({.code = code, .shift = shift, .control = control});
    time.advance(0);
    rest();
}

void ScreenDriver::shortcut(char letter, bool shift) {
    input->key({.characters = QString(QLatin1Char(letter)), .shift = shift, .control = true});
    time.advance(0);
    rest();
}

void ScreenDriver::dropFiles(const QStringList& paths) {
    std::vector<QUrl> urls;
    for (const QString& path : paths)
        urls.push_back(QUrl::fromLocalFile(path));
    if (!UIApplication::shared().openDocuments) fail(u"Nobody takes files"_s);
    {
        const MainLoop::Turn turn;
        UIApplication::shared().openDocuments(urls);
    }
    time.advance(0);
    rest();
}

QImage ScreenDriver::picture(double scale) {
    // Posted blocks may still change views, so they run before the layout and the snapshot.
    time.advance(0);
    screen->layoutIfNeeded();
    const CGRect bounds = screen->bounds();
    // At scale 2, a screen of 390 by 844 gives 780 by 1688 pixels.
    QImage image(int(bounds.width() * scale), int(bounds.height() * scale), QImage::Format_ARGB32_Premultiplied);
    draw(snapshot(*screen->layer()), now(), image, scale, bounds);
    // Whatever the window leaves transparent comes out black, as the returned picture has no
    // alpha.
    QImage onBlack(image.size(), QImage::Format_RGB32);
    onBlack.fill(Qt::black);
    QPainter(&onBlack).drawImage(0, 0, image);
    return onBlack;
}

void ScreenDriver::save(const char* name, double scale) {
    keep(name, picture(scale));
}
