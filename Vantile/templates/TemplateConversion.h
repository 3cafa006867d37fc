#pragma once

#include "Vantile/backend/TemplateSection.h"
#include "Vantile/backend/VectorSearchAPI.h"
#include "Vantile/templates/OldTemplatesModels.h"

struct V2Gallery;
struct V2Tag;

// Catalogue records become what the screens show. Projects without a picture, a preview or a file are left out.

std::vector<TemplateProject> makeTemplateProjects(const std::vector<V2Project>& projects);
std::vector<TemplateProject> makeTemplateProjects(const std::vector<VectorSearchAPI::ProjectWithScore>& projects);
std::vector<Ref<ProjectModel>> makeProjectModels(const std::vector<V2Project>& projects);
TagModel makeTagModel(const V2Tag& tag);
GalleryModel makeGalleryModel(const V2Gallery& gallery);
