#pragma once

#include "Vantile/console/AdminSelection.h"
#include "Vantile/console/galleries/AdminGalleryEditorPayload.h"

// The galleries of the catalogue, and what can be done to them. Whoever owns it shows its messages.
class AdminGalleriesViewModel final : public AdminSelectablePages<V2Gallery> {
public:
    // What the next load asks for, beside the type of project that the whole console works on.
    Published<QString> query;
    Published<bool> publishedOnly = true, testOnly = false;

    Task<bool> create(AdminGalleryEditorPayload payload) { return save({}, std::move(payload)); }
    // The gallery as it was when somebody began to change it.
    Task<bool> update(V2Gallery gallery, AdminGalleryEditorPayload payload) {
        return save(std::move(gallery), std::move(payload));
    }
    Task<> autoTranslate(QString id, QString sourceText, bool overwrite);
    Task<bool> delete_(QString id);
    Task<> reembedSelected();
    Task<> retranslateSelected(bool overwrite);

protected:
    Task<Page> fetch(qint64 offset) const override;
    Task<std::vector<V2Gallery>> look(std::vector<QString> ids) const override;

private:
    Task<bool> save(std::optional<V2Gallery> gallery, AdminGalleryEditorPayload payload);
};
