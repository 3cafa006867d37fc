#include "Vantile/store/ProjectPage.h"

#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/store/StoredPage.h"
#include "platform/foundation/DispatchQueue.h"

ProjectPage::ProjectPage(const QString& id, const Value& stored)
    : id(id)
    , stored(make<StoredPage>(stored)) {}

ProjectPage::ProjectPage(const Ref<EditorModel>& model)
    : id(model->pageID)
    , editor(model) {
    watch();
}

ProjectPage::~ProjectPage() = default;

void ProjectPage::watch() {
    modifications = editor->isModified.sink(weakly(this, [](ProjectPage& self, bool) { self.isTouched = true; }));
}

const Ref<EditorModel>& ProjectPage::model(const QUrl& projectFolder) {
    if (!editor) {
        const auto made = Coder::read<Ref<EditorModel>>(stored->value());
        made->pageID = id;
        made->projectURL = projectFolder;
        made->attachToProjectFolder();
        editor = made;
        watch();
    }
    isTouched = true;
    return editor;
}

std::vector<Ref<EditorPreviewModel>> ProjectPage::elements() const {
    std::vector<Ref<EditorPreviewModel>> elements;
    if (editor) {
        elements = editor->previewModels;
        for (const auto& layer : {editor->backdropModel.get(), editor->backgroundModel.get()}) {
            if (layer) elements.push_back(layer);
        }
        return elements;
    }
    const auto add = [&](const Value& element) {
        try {
            if (!element.isNull()) elements.push_back(Coder::read<Ref<EditorPreviewModel>>(element));
        } catch (const Error&) {
            // Whoever opens the page will learn of it.
        }
    };
    const Value& page = stored->value();
    std::ranges::for_each(page["previewModels"].entries(), add);
    add(page["backdropModel"]);
    add(page["backgroundPreview"]);
    return elements;
}

const Ref<StoredPage>& ProjectPage::currentContent(bool isShown) {
    if (editor && isTouched) {
        // Taking the former one apart is no work for the main thread, either.
        DispatchQueue::global().async([former = std::exchange(stored, make<StoredPage>(editor->record()))] {});
        isTouched = isShown;
    }
    return stored;
}
