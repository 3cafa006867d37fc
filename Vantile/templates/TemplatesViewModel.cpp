/*
 * Fetches the sections of the templates home and lengthens single sections with further projects.
 * load() replaces the whole list, while the public loadMore() functions turn a tag or gallery into
 * a request that the private template carries out and appends to the matching section.
 */
#include "Vantile/templates/TemplatesViewModel.h"

#include "Vantile/backend/TemplatesAPIError.h"
#include "Vantile/templates/TemplatesNetworkManager.h"
#include "Vantile/templates/templatesErrorMessage.h"

namespace {

constexpr qint64 pageSize = 15;

} // namespace

TemplatesViewModel::TemplatesViewModel(Ref<TemplatesNetworkManager> networkManager)
    : networkManager(std::move(networkManager)) {}

TemplatesViewModel::TemplatesViewModel()
    : TemplatesViewModel(TemplatesNetworkManager::shared()) {}

Task<> TemplatesViewModel::load() {
    // A second call during a load returns at once, without waiting for the first.
    if (isLoading) co_return;
    const bool wasEmpty = sections->empty();
    isLoading = true;
    errorMessage = std::nullopt;
    try {
        sections = co_await networkManager->fetchFeed();
    } catch (const Error& error) {
        // A failed refresh leaves the old sections without a message, and a cancelled load is not
        // reported either.
        if (wasEmpty && !isCancellation(error)) errorMessage = templatesErrorMessage(error);
    }
    isLoading = false;
}

Task<> TemplatesViewModel::loadMore(TagModel tag) {
    return loadMore<TagModel>(tag.id, {}, tag.identifier, tag.previewProjects.size());
}

// A gallery without a preview list starts at offset 0.
Task<> TemplatesViewModel::loadMore(GalleryModel gallery) {
    const std::size_t offset = gallery.previewProjects ? gallery.previewProjects->size() : 0;
    return loadMore<GalleryModel>(gallery.id, gallery.id, {}, offset);
}

template <class Model>
Task<> TemplatesViewModel::loadMore(QString id, std::optional<QString> galleryId, std::optional<qint64> tagIdentifier,
                                    std::size_t offset) {
    std::vector<TemplateProject> projects;
    try {
        projects =
            (co_await networkManager->fetchProjects(galleryId, tagIdentifier, qint64(offset), pageSize)).projects;
    } catch (const Error&) {
        co_return;
    }
    // The kind is compared as well as the id, so a tag and a gallery with equal ids are not
    // confused.
    const auto isMeant = [&](const TemplateSection& section) {
        return std::holds_alternative<Model>(section.content) && section.id() == id;
    };
    // Looked up after the wait, because load() may have replaced the list meanwhile. If the
    // section is gone, the projects are dropped.
    const auto place = std::ranges::find_if(sections.get(), isMeant) - sections->begin();
    if (std::cmp_equal(place, sections->size())) co_return;
    sections.modify([&](std::vector<TemplateSection>& all) { all[std::size_t(place)].appendProjects(projects); });
}
