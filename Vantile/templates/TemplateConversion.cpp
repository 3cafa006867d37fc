#include "Vantile/templates/TemplateConversion.h"

#include "Vantile/backend/V2Gallery.h"
#include "Vantile/backend/V2Tag.h"

namespace {

// The file made for this platform goes before the common one.
template <class Project>
QString projectFile(const Project& project) {
    const bool hasOwn = project.projectFiles && project.projectFiles->ios;
    const QString own = hasOwn ? project.projectFiles->ios->url : QString();
    return own.isEmpty() ? project.projectUrl.value_or(QString()) : own;
}

template <class Project>
std::vector<TemplateProject> convert(const std::vector<Project>& projects) {
    std::vector<TemplateProject> templates;
    for (const Project& project : projects) {
        const QString file = projectFile(project);
        if (!project.imageUrl || !project.previewUrl || file.isEmpty()) continue;
        templates.push_back({
            .id = project.id,
            .imageUrl = *project.imageUrl,
            .previewUrl = *project.previewUrl,
            .projectUrl = file,
            .paid = project.paid.value_or(false),
            .width = project.width.value_or(1),
            .height = project.height.value_or(1),
            .blurhash = project.blurhash,
            .keyColors = project.keyColors,
        });
    }
    return templates;
}

} // namespace

std::vector<TemplateProject> makeTemplateProjects(const std::vector<V2Project>& projects) {
    return convert(projects);
}

std::vector<TemplateProject> makeTemplateProjects(const std::vector<VectorSearchAPI::ProjectWithScore>& projects) {
    return convert(projects);
}

std::vector<Ref<ProjectModel>> makeProjectModels(const std::vector<V2Project>& projects) {
    std::vector<Ref<ProjectModel>> models;
    for (const TemplateProject& project : convert(projects)) {
        const auto model = make<ProjectModel>();
        model->_id = project.id;
        model->imageUrl = project.imageUrl;
        model->previewUrl = project.previewUrl;
        model->projectUrl = project.projectUrl;
        model->paid = project.paid;
        model->width = project.width;
        model->height = project.height;
        model->blurhash = project.blurhash.value_or(QString());
        for (const ColorHSV& color : project.keyColors.value_or(std::vector<ColorHSV>())) {
            const auto part = make<ColorModel>();
            part->h = color.h;
            part->s = color.s;
            part->v = color.v;
            part->weight = color.weight.value_or(0);
            model->keyColors.push_back(part);
        }
        models.push_back(model);
    }
    return models;
}

TagModel makeTagModel(const V2Tag& tag) {
    return {
        .id = tag.id,
        .identifier = tag.identifier,
        .name = tag.name,
        .translationsMap = tag.translationsMap,
        .emoji = tag.emoji,
        .colorText = tag.colorText,
        .colorBackground = tag.colorBackground,
        .previewProjects = convert(tag.previewProjects.value_or(std::vector<V2Project>())),
    };
}

GalleryModel makeGalleryModel(const V2Gallery& gallery) {
    return {
        .id = gallery.id,
        .name = gallery.name,
        .translationsMap = gallery.translationsMap,
        .emoji = gallery.emoji,
        .author = gallery.author,
        .authorUrl = gallery.authorUrl,
        .test = gallery.test,
        .filterTags = gallery.filterTags,
        .combineTags = gallery.combineTags,
        .timeFilter = gallery.timeFilter,
        .timeCustomFilter = gallery.timeCustomFilter,
        .favorite = gallery.favorite,
        .projectSort = gallery.projectSort,
        .projectIds = gallery.projectIds,
        .previewProjects = convert(gallery.previewProjects.value_or(std::vector<V2Project>())),
    };
}
