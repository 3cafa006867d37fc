#pragma once

#include "Vantile/canvas/BaseEditorViewDelegate.h"
#include "Vantile/canvas/EditorView.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/store/Project.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/TemporaryHome.h"

using namespace Qt::StringLiterals;

// Answers the canvas, and notes down what it asks.
class CanvasListener : public Object, public BaseEditorViewDelegate, public EditorViewStatusDelegate {
public:
    QStringList log;

    void closePresentedSheet() override { log.append(u"close"_s); }
    void projectWasNotSaved(const Error&) override { log.append(u"not saved"_s); }
    Ref<UIContextMenuConfiguration> elementMenu(const Ref<PreviewRenderView>& element) override;
    Ref<UIContextMenuConfiguration> backgroundMenu() override;
    Ref<UIContextMenuConfiguration> canvasMenu() override;
    void showEditToolbar(const Ref<PreviewView>& item) override;

    Ref<EditorPreviewModel> elementOfMenu;

private:
    Ref<UIContextMenuConfiguration> menu(const QString& title);
};

// A person before the canvas of a new project. The page has 360 × 640 points, in which places are given.
class CanvasScreen : public ScreenDriver {
public:
    CanvasScreen();
    ~CanvasScreen();

    const TemporaryHome home;
    const Ref<Project> project;
    const Ref<EditorView> canvas;
    const Ref<CanvasListener> listener = make<CanvasListener>();
    EditorModel& page() const { return *project->currentModel.get(); }

    // In front of the others, with nothing to be undone so far.
    Ref<EditorPreviewModel> add(const QImage& picture, CGPoint middle, double width);
    Ref<EditorPreviewModel> addSquare(CGPoint middle, double width = 80) { return add(square(), middle, width); }
    Ref<EditorPreviewModel> setBackground(const QImage& photo);
    Ref<EditorGroupModel> group(const std::vector<Ref<EditorPreviewModel>>& models);
    void forgetUndo();

    // A point of the page on the screen.
    static CGPoint at(CGPoint ofPage) { return ofPage + CGPoint{15, 90}; }
    static CGPoint at(double x, double y) { return at(CGPoint{x, y}); }
    static CGPoint middle(const EditorPreviewModel& model);
    static double angle(const EditorPreviewModel& model);
    static double size(const EditorPreviewModel& model);
    Ref<PreviewRenderView> view(const EditorPreviewModel& model) const;
    // Of the focused item.
    std::optional<QString> selected() const { return canvas->focusedModelID; }

    // One finger in steps, which stays down.
    void walk(CGPoint from, CGPoint step, int steps);

    static QImage square(const QColor& color = QColor(242, 153, 74));
    // Clear inside and in the corners.
    static QImage ring();
    static QImage landscape();
};

// Pictures and places may differ by the noise of sums.
#define EXPECT_AT(place, expected) EXPECT_LT(distance(place, expected), 0.01) << (place).x << ", " << (place).y
