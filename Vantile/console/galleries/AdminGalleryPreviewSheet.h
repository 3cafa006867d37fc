/*
 * Pages through the projects that match one gallery payload. State makes the model from the
 * sheet's payload, and the model keeps it const, so that pages at different offsets belong to the
 * same question.
 */
#pragma once

#include "Vantile/console/AdminPages.h"
#include "Vantile/console/galleries/AdminGalleryEditorPayload.h"
#include "platform/declarative/View.h"

// The projects that a gallery would show, before it is saved.
class AdminGalleryPreview final : public AdminPages<V2Project> {
public:
    explicit AdminGalleryPreview(const AdminGalleryEditorPayload& payload)
        : payload(payload) {}

    // Empties the list first, so that tiles of the last answer don't stand there during the load.
    Task<> reload() {
        items = std::vector<V2Project>();
        return load(true);
    }

protected:
    Task<Page> fetch(qint64 offset) const override;

private:
    const AdminGalleryEditorPayload payload;
};

struct AdminGalleryPreviewSheet {
    AdminGalleryEditorPayload payload;

    struct State : ObservableObject {
        explicit State(const AdminGalleryPreviewSheet& sheet)
            : model(make<AdminGalleryPreview>(sheet.payload)) {}
        const Ref<AdminGalleryPreview> model;
    };
    View body(const Ref<State>& s) const;
};
