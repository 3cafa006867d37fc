/*
 * Puts an editor canvas with a new project on a test screen, and gives tests the means to fill it,
 * touch it and read it. Tests speak in points of a 360 × 640 page: normalized() turns these into
 * the fractions that models keep, middle() turns them back, and at() shifts them to the screen.
 * What add(), setBackground() and group() do is not left for undo, as each calls forgetUndo()
 * before it returns.
 */
#include "tests/canvas/CanvasScreen.h"

#include "PellamFoundation/Rects.h"
#include "PellamFoundation/Transforms.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/UndoManager.h"
#include "platform/graphics/ImageData.h"
#include "platform/ui/UIMenu.h"
#include "platform/ui/UIViewController.h"

#include <QPainter>

#include <numbers>

using namespace Qt::StringLiterals;

namespace {

constexpr CGSize pageSize{360, 640};

// The height follows from the picture's proportions. A square picture 80 wide around (100, 100)
// begins at 60 / 360 = 0.167 and 60 / 640 = 0.094, and is 0.222 × 0.125 in size.
CGRect normalized(CGPoint middle, double width, const QImage& picture) {
    const double height = width * picture.height() / picture.width();
    return scaled({middle.x - width / 2, middle.y - height / 2, width, height}, 1 / pageSize.width,
                  1 / pageSize.height);
}

QImage clear() {
    QImage picture(160, 160, QImage::Format_ARGB32_Premultiplied);
    // A new QImage holds whatever was in memory, so without this it would not be clear.
    picture.fill(0);
    return picture;
}

} // namespace

// Notes the title as soon as the menu is asked for, while the menu itself is built by the function
// handed over, whenever that is called; the title is therefore captured by value. The one action
// does nothing.
Ref<UIContextMenuConfiguration> CanvasListener::menu(const QString& title) {
    log.append(title);
    return make<UIContextMenuConfiguration>(
        [title] { return make<UIMenu>(UIMenuElements{make<UIAction>(title, nullptr, [] {})}); });
}

Ref<UIContextMenuConfiguration> CanvasListener::elementMenu(const Ref<PreviewRenderView>& element) {
    elementOfMenu = element->model;
    return menu(u"element"_s);
}
Ref<UIContextMenuConfiguration> CanvasListener::backgroundMenu() {
    return menu(u"background"_s);
}
Ref<UIContextMenuConfiguration> CanvasListener::canvasMenu() {
    return menu(u"canvas"_s);
}
void CanvasListener::showEditToolbar(const Ref<PreviewView>&) {
    log.append(u"edit"_s);
}

// home is declared before project, so it is there first. The canvas is 700 high for a page of 640,
// which leaves 30 above it: 60 + 30 is the 90 that at() adds.
CanvasScreen::CanvasScreen()
    : project(make<Project>(u"page"_s, clock().now()))
    , canvas(make<EditorView>(CGRect(15, 60, 360, 700))) {
    FileManager::createDirectory(project->url());
    project->loadModels();
    const auto controller = make<UIViewController>();
    window().setRootViewController(controller);
    controller->view()->setBackgroundColor(UIColor::named(u"editorVCBackgroundColor"_s));
    controller->view()->addSubview(canvas);
    canvas->project = project;
    canvas->delegate = listener;
    canvas->updateDelegate = listener;
    canvas->tempIsReady = true;
    canvas->reloadModel();
    wait(0.4);
}

CanvasScreen::~CanvasScreen() {
    // The members are destroyed only after this body, so saving ends while home still exists.
    project->finishSaving();
}

void CanvasScreen::forgetUndo() {
    canvas->undoManager()->removeAllActions();
    wait(0);
}

Ref<EditorPreviewModel> CanvasScreen::add(const QImage& picture, CGPoint middle, double width) {
    const auto sticker = Sticker::withPicture(StickerKind::photo);
    sticker->serializedImageData = pngData(make<CGImage>(picture));
    const auto model = make<EditorPreviewModel>(sticker, make<ItemAdditionalInfo>(), CATransform3D(),
                                                normalized(middle, width, picture));
    page().addModel(model);
    forgetUndo();
    return model;
}

Ref<EditorPreviewModel> CanvasScreen::setBackground(const QImage& photo) {
    const QString name = u"background.webp"_s;
    FileManager::write(pngData(make<CGImage>(photo)), appendingPathComponent(project->url(), name));
    const auto item = make<ImageItem>(name);
    item->projectURL = project->url();
    const auto model = make<EditorPreviewModel>(item, make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0, 0, 1, 1));
    page().setBackground(model);
    forgetUndo();
    return model;
}

Ref<EditorGroupModel> CanvasScreen::group(const std::vector<Ref<EditorPreviewModel>>& models) {
    const auto group = make<EditorGroupModel>(u"Group"_s, make<GroupAdditionalInfo>());
    page().addGroup(group, 0);
    for (const auto& model : models)
        page().moveItem(model->id, {.groupID = group->id});
    forgetUndo();
    return group;
}

CGPoint CanvasScreen::middle(const EditorPreviewModel& model) {
    const CGPoint place = center(model.globalFrame());
    return {place.x * pageSize.width, place.y * pageSize.height};
}

double CanvasScreen::angle(const EditorPreviewModel& model) {
    return decomposed(model.globalTransform()).rotation[2] * 180 / std::numbers::pi;
}

double CanvasScreen::size(const EditorPreviewModel& model) {
    return decomposed(model.globalTransform()).scale[0];
}

Ref<PreviewRenderView> CanvasScreen::view(const EditorPreviewModel& model) const {
    for (const auto& view : canvas->allPreviews()) {
        if (view->model.get() == &model) return view;
    }
    return nullptr;
}

void CanvasScreen::walk(CGPoint from, CGPoint step, int steps) {
    touchDown(at(from));
    // Starts at 1, as the finger is already down at from. With from (100, 100), step (5, 0) and 4
    // steps it stops at (120, 100), where the caller has to lift it.
    for (int i = 1; i <= steps; ++i) {
        wait(0.02);
        moveTo(at(from + step * i));
    }
}

QImage CanvasScreen::square(const QColor& color) {
    QImage picture = clear();
    picture.fill(color);
    return picture;
}

QImage CanvasScreen::ring() {
    QImage picture = clear();
    QPainter painter(&picture);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(QColor(111, 211, 255), 24));
    // The line reaches 12 to each side of the radius 66, from 54 to 78 out of 80, so the middle
    // and the corners stay clear.
    painter.drawEllipse(QPointF(80, 80), 66, 66);
    return picture;
}

QImage CanvasScreen::landscape() {
    // Nine to sixteen, like the page, so as a background it keeps its proportions.
    QImage picture(540, 960, QImage::Format_RGB32);
    QLinearGradient sky(0, 0, 0, picture.height());
    sky.setColorAt(0, QColor(250, 214, 165));
    sky.setColorAt(0.6, QColor(180, 110, 120));
    sky.setColorAt(0.61, QColor(60, 70, 80));
    sky.setColorAt(1, QColor(30, 40, 50));
    QPainter(&picture).fillRect(picture.rect(), sky);
    return picture;
}
