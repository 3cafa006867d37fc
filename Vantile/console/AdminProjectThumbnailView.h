#pragma once

#include "Vantile/backend/V2Project.h"
#include "platform/declarative/View.h"

// Where a picture of the project can be had from, if anywhere.
struct ResolvedURLSet;
std::optional<ResolvedURLSet> thumbnailURLs(const V2Project& project);
// Width divided by height; 3 : 4 for a project that does not say.
double thumbnailAspectRatio(const V2Project& project);

// A project's picture, as large as there is room, or a sign in its place.
View AdminProjectPicture(const V2Project& project, double signSize = 17);

// The same in a frame of this height, which is as wide as the project has it, between two limits.
struct AdminProjectThumbnailView {
    V2Project project;
    double height = 86;
    double narrowest = 58, widest = 92;
    double radius = 12, signSize = 17;

    double frameWidth() const;
    View body() const;
    bool operator==(const AdminProjectThumbnailView&) const = default;
};

// And at the top of the project's own screen.
View AdminProjectDetailPreviewView(const V2Project& project, double height = 220);
