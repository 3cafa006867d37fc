#pragma once

#include "Vantile/console/projects/AdminUploadsViewModel.h"
#include "platform/declarative/View.h"

// All uploads, the last one first.
struct AdminUploadsView {
    struct State : ObservableObject {
        const Ref<AdminUploadsViewModel> model = make<AdminUploadsViewModel>();
    };
    View body(const Ref<State>& s) const;
};

// One of them in a list, which leads to its details.
View AdminUploadRowView(const AdminProjectsAPI::UploadsListItem& upload);
FilterTile uploadStatusTile(Published<AdminUploadStatusFilter>& status);

// What has become of an upload, and why.
struct AdminUploadDetailView {
    QString uploadId;

    struct State : ObservableObject {
        explicit State(const AdminUploadDetailView& view)
            : model(make<AdminUploadDetailViewModel>(view.uploadId)) {}

        const Ref<AdminUploadDetailViewModel> model;
    };
    View body(const Ref<State>& s) const;
};
