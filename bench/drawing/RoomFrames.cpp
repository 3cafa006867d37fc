/*
 * Measures the pictures of a room with thirty stickers while the eye turns. The session gets a
 * photo and runs, and only then are rays cast to find the floor and the wall where the stickers
 * go. Each frame turns the eye, renews the picture of the view and hands its scene to the display.
 */
#include "bench/drawing/RoomFrames.h"

#include "bench/support/Bench.h"
#include "platform/foundation/Bundle.h"
#include "platform/graphics/UIGraphicsImageRenderer.h"
#include "platform/graphics/UIImage.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/scene/ARSCNView.h"
#include "platform/scene/SCNPlane.h"

#include <QPainter>
#include <QUrl>

#include <numbers>

using namespace Qt::StringLiterals;

namespace {

// With clear corners, as most things have them.
Ref<CGImage> sticker(int number) {
    QImage picture(600, 600, QImage::Format_ARGB32_Premultiplied);
    picture.fill(0);
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    // Thirty stickers get hues from 0 to 348, within the 359 that Qt allows.
    painter.setBrush(QColor::fromHsv(number * 12, 200, 230));
    painter.drawEllipse(10, 10, 580, 580);
    return make<CGImage>(picture);
}

void fill(ARSCNView& view) {
    // Takes the first hit, so the session has to be running and both rays have to meet something.
    const auto floor = view.session->raycast({{0, 1, 0}, {0, -1, 0}}).front()->worldTransform;
    const auto wall = view.session->raycast({{0, 1, 0}, {0, 0, -1}}).front()->worldTransform;
    for (int i = 0; i < 30; ++i) {
        // Even numbers lie on the floor, odd ones hang on the wall, 15 each. Number 23 gets column
        // -1 and row 2, which puts it on the wall at x = -0.25 and y = 0.9.
        const int column = i / 2 % 5 - 2, row = i / 10;
        const auto thing = make<SCNNode>(make<SCNPlane>(0.3, 0.3, sticker(i)));
        // A plane stands upright in its own node. The quarter turn lays it flat on the surface,
        // whose transform belongs to the node around it.
        thing->setEulerAngles({-std::numbers::pi / 2, 0, 0});
        const auto place = make<SCNNode>();
        place->setTransform(i % 2 ? wall : floor);
        // Comes after the transform, because things on the wall keep the depth that the transform
        // has brought.
        place->setPosition(i % 2 ? SCNVector3{column * 0.25, 0.3 + row * 0.3, place->position().z}
                                 : SCNVector3{column * 0.22, 0, -1.5 + row * 0.25});
        place->addChildNode(thing);
        view.rootNode->addChildNode(place);
    }
}

} // namespace

void measureRoom() {
    constexpr CGRect page{0, 0, 390, 693.33};
    const auto view = make<ARSCNView>(page);
    const QUrl photo = Bundle::main().url(u"room.jpg"_s, {}, u"space"_s).value();
    view->session->setPhoto(UIImage::fromFile(photo.toLocalFile())->cgImage());
    view->session->run();
    view->layoutSubviews();
    view->showPicture();
    fill(*view);

    constexpr int frames = 20;
    LayerDisplay display;
    // The sign changes after each run, so the eye swings by 0.08 and back instead of wandering
    // off.
    double way = 0.004;
    const double shown = milliseconds([&] {
                             for (int i = 0; i < frames; ++i) {
                                 view->session->turn(way, 0);
                                 view->showPicture();
                                 display.update(view->scene(), 0, screenScale);
                             }
                             way = -way;
                         }) /
                         frames;
    report("a picture of 30 things in a room, the eye moving", shown, 1000.0 / 60, "ms");
}
