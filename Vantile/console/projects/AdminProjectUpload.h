#pragma once

#include "Vantile/admin/AdminProjectsAPI.h"

#include <set>

// How a project comes into the catalogue, or gets other files and details there. A project has one file for each
// platform; the backend works on what was uploaded in its own time.

struct AdminPlatformUploadSelection {
    V2ProjectPlatform platform = V2ProjectPlatform::ios;
    QUrl fileURL;
    bool operator==(const AdminPlatformUploadSelection&) const = default;
};

// What an editor says about a project.
struct AdminUploadMetadataInput {
    std::vector<qint64> tags;
    bool paid = false;
    bool published = true;
    bool test = false;
    QString author;
    QString authorUrl;
    bool operator==(const AdminUploadMetadataInput&) const = default;
};
AdminUploadMetadataInput metadataOf(const V2Project& project);

struct AdminProjectCreation {
    std::vector<AdminPlatformUploadSelection> selections;
    V2ProjectType projectType = V2ProjectType::template_;
    AdminUploadMetadataInput metadata;
};

struct AdminProjectUpdate {
    QString projectId;
    V2ProjectType initialProjectType = V2ProjectType::template_;
    V2ProjectType projectType = V2ProjectType::template_;
    AdminUploadMetadataInput initialMetadata;
    AdminUploadMetadataInput metadata;
    std::set<V2ProjectPlatform> currentPlatforms;
    std::vector<AdminPlatformUploadSelection> selections;
    std::set<V2ProjectPlatform> removals;

    // The platforms that will have a file afterwards. One has to be left.
    std::set<V2ProjectPlatform> remainingPlatforms() const;
    // The members of the project that are to be others.
    AdminProjectsAPI::Fields changedFields() const;
    bool isEmpty() const { return selections.empty() && removals.empty() && changedFields().empty(); }
};

// What the backend goes on with. Without uploads everything is done.
struct AdminProjectUploadOutcome {
    std::vector<QString> uploadIds;
    // Whether all of them are in its queue.
    bool enqueued = true;

    // The one to be watched.
    std::optional<QString> focusUploadId() const {
        return uploadIds.empty() ? std::nullopt : std::optional(uploadIds.back());
    }
};

// The following throw whatever goes wrong first. What was done by then stays done.
Task<AdminProjectUploadOutcome> sendToCatalogue(AdminProjectCreation creation);
Task<AdminProjectUploadOutcome> sendToCatalogue(AdminProjectUpdate update);

// The calls about projects, as whoever is signed in now.
AdminProjectsAPI adminProjects();
