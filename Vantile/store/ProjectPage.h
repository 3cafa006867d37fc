#pragma once

#include "platform/foundation/Task.h"
#include "platform/foundation/Token.h"

#include <QString>

#include <vector>

class EditorGroupModel;
class EditorModel;
class EditorPreviewModel;
class ItemIdentifiable;
class QUrl;
class StoredPage;
class Value;

// A page of a project: what is stored, and once somebody needs it, the model that is edited.
class ProjectPage final : public Object {
public:
    ProjectPage(const QString& id, const Value& stored);
    explicit ProjectPage(const Ref<EditorModel>& model);
    ~ProjectPage() override;

    const QString id;

    // Makes the model when it is first asked for. Throws when the page cannot be understood.
    const Ref<EditorModel>& model(const QUrl& projectFolder);
    // Before that: reads what is needed of the photo or the films behind the elements, without which there is no model,
    // on the pool. Throws like `model`.
    Task<> prepare(QUrl projectFolder);
    // Of a page that cannot be understood: what can be, to be looked at.
    Ref<EditorModel> readablePart(const QUrl& projectFolder) const;
    // Nothing if nobody has needed it.
    const Ref<EditorModel>& madeModel() const { return editor; }
    // Frees the pictures of its elements: nobody sees the page.
    void letGoOfImages() const;

    // With its two layers. Those of a page without a model are only there to be looked at.
    std::vector<Ref<EditorPreviewModel>> elements() const;
    // What they show and wear, and the masks of folders.
    std::vector<Ref<ItemIdentifiable>> resourceItems() const;

    // As it is to be written: what was found, with the changes since then. A model that nobody can have changed since
    // the last time is not gone through again; one that is on the screen always is. What that replaces is added to
    // `former`.
    const Ref<StoredPage>& currentContent(bool isShown, std::vector<Ref<StoredPage>>& former);

private:
    void watch();
    std::vector<Ref<EditorGroupModel>> folders() const;

    // As it is written, as it was found, and what was understood of that. Pages of old versions are written anew.
    Ref<StoredPage> stored, source, read;
    Ref<EditorModel> prepared, editor;
    bool isTouched = true;
    Token modifications;
};
