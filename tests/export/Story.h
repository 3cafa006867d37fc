#pragma once

#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/export/ExportResult.h"
#include "platform/foundation/Task.h"
#include "tests/media/Clips.h"
#include "tests/rendering/Lettering.h"
#include "tests/support/ScreenDriver.h"
#include "tests/support/difference.h"

class EditorView;
class Project;
class Sticker;

// A story in a project of its own, on a canvas of 360 × 640 points, and a person who exports it.
class Story : public Lettering {
protected:
    Story();
    ~Story() override;

    // Behind everything else. The pictures of the film are numbered, 30 a second.
    void setFilm(double seconds);
    // One that does not move.
    void setFilm(const QImage& picture);
    void setPhoto();
    Ref<Sticker> sticker(const QImage& picture) const;
    void setBackdrop(const QImage& picture, const CGRect& frame);
    // In front of everything else. The frames are those of elements.
    Ref<EditorPreviewModel> addPicture(const QImage& picture, const CGRect& frame);
    Ref<EditorPreviewModel> addText(const QString& words, const CGRect& frame, const char* font = "Lobster");
    // From then on only.
    static void appearAt(EditorPreviewModel& element, double start, double end);

    // The page as the canvas shows it at that time, with two pixels a point.
    QImage canvas(double time);
    // The same with one, as large as films are here.
    QImage smallCanvas(double time) {
        return canvas(time).scaled(360, 640, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
    }

    // With the film as the player shows it, in 360 × 640 pixels.
    QImage playedCanvas(double time);
    QImage canvasAtStart() { return playedCanvas(0.001); }

    // Time goes by until the export has ended.
    ExportResult finish(Task<ExportResult> task);
    // On a disk that has room for so much and no more.
    Error failOnFullDisk(Task<ExportResult> task);
    // What exports have left behind.
    static QStringList exportedFiles();

    ScreenDriver screen;
    const Ref<Project> project;
    const Ref<EditorModel> page;

private:
    QString write(const QByteArray& file, const QString& extension) const;
    void setBackground(const Ref<ItemIdentifiable>& item) const;
    Ref<EditorPreviewModel> element(const Ref<ItemIdentifiable>& item, const Ref<ItemAdditionalInfo>& settings,
                                    const CGRect& frame) const;
    Ref<EditorPreviewModel> add(const Ref<EditorPreviewModel>& element) const;
    Ref<ItemIdentifiable> photo(const QImage& picture) const;

    const Clips clips;
    const Ref<EditorView> editor;
};
