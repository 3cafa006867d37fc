#pragma once

#include "Vantile/console/AdminPickerSheet.h"
#include "Vantile/console/projects/AdminProjectsViewModel.h"

// A new project, or one that is there. The sheet asks for that one: its tags are saved as a whole, so those that a
// screen remembers would bring back what was changed since.
struct AdminProjectUploadMode {
    static AdminProjectUploadMode create(V2ProjectType defaultProjectType) { return {defaultProjectType, {}}; }
    static AdminProjectUploadMode update(const QString& projectId) { return {V2ProjectType::template_, projectId}; }

    V2ProjectType defaultProjectType;
    std::optional<QString> projectId;
};

// The files of a project and what is said about it. It closes when the backend has taken them.
struct AdminProjectUploadSheet {
    AdminProjectUploadMode mode;
    Ref<AdminProjectsViewModel> model;
    std::function<void(const AdminProjectUploadOutcome&)> onCompleted = {};

    struct State : ObservableObject {
        explicit State(const AdminProjectUploadSheet& sheet);

        const AdminProjectUploadMode mode;
        const Ref<AdminProjectsViewModel> model;

        Published<std::optional<V2Project>> loadedProject;
        Published<bool> didNotCome = false;
        Published<V2ProjectType> selectedProjectType;
        Published<AdminUploadMetadataInput> metadata;
        // A platform is never in both.
        Published<std::map<V2ProjectPlatform, QUrl>> selectedFiles;
        Published<std::set<V2ProjectPlatform>> removals;
        Published<AdminTagCache> selectedTagsByIdentifier;

        Published<bool> showTagPicker = false;
        Published<std::optional<V2ProjectPlatform>> activeFileImporterPlatform;
        Published<bool> isSubmitting = false;
        Published<std::optional<QString>> localErrorMessage;

        // Fetches the project, and the names of its tags.
        Task<> begin();
        void selectProjectType(V2ProjectType type);
        void selectFile(V2ProjectPlatform platform, const std::optional<QUrl>& file);
        void setRemoved(V2ProjectPlatform platform, bool isRemoved);
        void removeTag(qint64 identifier);
        // What a person would lose with the form; nothing before the project is there.
        std::optional<AnyValue> typed() const;
        bool canSubmit() const;
        Task<bool> submit(std::function<void(const AdminProjectUploadOutcome&)> onCompleted);

        bool isReady() const { return !mode.projectId || loadedProject.get(); }
        std::set<V2ProjectPlatform> currentPlatforms() const;

    private:
        void show(const V2Project& project);
        AdminProjectUpdate update() const;
        std::vector<AdminPlatformUploadSelection> selections() const;
        std::optional<QString> archiveValidationError() const;

        V2ProjectType initialProjectType;
        AdminUploadMetadataInput initialMetadata;
        bool didResolveTags = false;
    };
    View body(const Ref<State>& s) const;
};
