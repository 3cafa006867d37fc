#pragma once

#include "Vantile/admin/AdminGalleriesAPI.h"
#include "Vantile/backend/V2Gallery.h"

QString title(V2GalleryFilterMode mode);
QString title(V2SortType sort);
QString title(V2TimeFilter filter);

// Whoever describes the projects of a gallery chooses them by that.
V2GalleryFilterMode effectiveFilterMode(const V2Gallery& gallery);

// A gallery as it was typed. What the other filter mode needs is kept.
struct AdminGalleryEditorPayload {
    V2ProjectType projectType = V2ProjectType::template_;
    QString name, emoji;
    std::map<QString, QString> translations = {};
    V2GalleryFilterMode filterMode = V2GalleryFilterMode::tags;
    std::vector<qint64> filterTags = {}, combineTags = {};
    std::vector<QString> projectIds = {};
    V2SortType projectSort = V2SortType::popular;
    QString vectorQuery = {};
    std::optional<double> similarityThreshold = {};
    bool pin = false, published = true, test = false;
    V2TimeFilter timeFilter = V2TimeFilter::all;
    Date dateFrom = {}, dateTo = {};
    bool favorite = false;
    QString author = {}, authorUrl = {};

    // Something says which projects belong to it. Otherwise it shows none.
    bool hasRule() const;

    // The last week waits for whoever wants dates.
    static AdminGalleryEditorPayload empty(V2ProjectType projectType);
    static AdminGalleryEditorPayload of(const V2Gallery& gallery);
    bool operator==(const AdminGalleryEditorPayload&) const = default;
};

// Why it cannot be saved, as the key of a text.
std::optional<QString> validationKey(const AdminGalleryEditorPayload& payload);

// The type that the gallery had: with another one, what was chosen from the old type's projects is not sent.
AdminGalleriesAPI::UpsertRequest makeUpsertRequest(const std::optional<QString>& id,
                                                   std::optional<V2ProjectType> existingProjectType,
                                                   const AdminGalleryEditorPayload& payload);
AdminGalleriesAPI::PreviewRequest makePreviewRequest(const AdminGalleryEditorPayload& payload, qint64 limit,
                                                     qint64 offset);
