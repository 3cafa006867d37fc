#pragma once

#include "Vantile/console/AdminPickerSheet.h"
#include "Vantile/console/AdminTranslations.h"
#include "Vantile/console/galleries/AdminGalleriesViewModel.h"

// Where a gallery is made or changed.
struct AdminGalleryEditorSheet {
    std::optional<V2Gallery> gallery; // none: a new one
    Ref<AdminGalleriesViewModel> model;
    V2ProjectType defaultProjectType = V2ProjectType::template_;

    struct State : ObservableObject {
        explicit State(const AdminGalleryEditorSheet& sheet);

        const std::optional<V2Gallery> gallery;
        const Ref<AdminGalleriesViewModel> model;

        // The threshold and the translations wait as they are typed.
        Published<AdminGalleryEditorPayload> form;
        Published<QString> similarityThresholdText;
        Published<AdminTranslationFields> translationRows;
        Published<AdminTagCache> selectedTagsByIdentifier;
        Published<std::map<QString, V2Project>> projectsById;

        Published<bool> showProjectTypeChangeConfirm = false, showFilterTagPicker = false, showCombineTagPicker = false,
                        showProjectPicker = false, showPreview = false, isSubmitting = false;

        V2ProjectType existingProjectType() const;
        bool projectTypeChanged() const { return gallery && form->projectType != existingProjectType(); }
        std::optional<double> similarityThreshold() const;
        AdminGalleryEditorPayload makePayload() const;

        // Names for the numbers of the tags. Without them they are shown by number.
        Task<> resolveSelectedTags();
        Task<> resolveProjects();
        void applyResolvedTags(const std::vector<V2Tag>& tags);

        // Another project type is saved when a person has agreed.
        Task<bool> submit(bool confirmed);
        Task<> submitConfirmed(SharedAction close);
    };
    View body(const Ref<State>& s) const;
};
