#include "Vantile/collage/AllCollagesVCModel.h"

#include "Vantile/collage/CollageFavoritesService.h"
#include "Vantile/collage/CollageVC.h"

#include <algorithm>
#include <cmath>

namespace {

const std::vector<CollageCategory>& categories() {
    return CollagesDataManager::shared()->categories.get();
}

std::optional<CollageCategory> firstCategory() {
    return categories().empty() ? std::nullopt : std::optional(categories().front());
}

} // namespace

AllCollagesVCModel::AllCollagesVCModel()
    : selectedCategory(firstCategory()) {
    const auto updateUnless = [this](const auto& old, const auto& now) {
        if (!(old == now)) update();
    };
    selectedCategory.didSet([=, this](const auto& old) { updateUnless(old, selectedCategory.get()); });
    isOnlyFavoritesEnabled.didSet([=, this](bool old) { updateUnless(old, isOnlyFavoritesEnabled.get()); });
    images.didSet([this](const auto&) { update(); });
    update();
    catalogue = CollagesDataManager::shared()->state.afterChange(weakly(this, [](AllCollagesVCModel& self) {
        self.selectedCategory = firstCategory();
        self.update();
    }));
}

void AllCollagesVCModel::selectCategory(double aspectRatio) {
    if (categories().empty()) return;
    const auto difference = [aspectRatio](const CollageCategory& category) {
        return std::abs(std::log(double(category.width) / double(category.height) / aspectRatio));
    };
    const CollageCategory& nearest = *std::ranges::min_element(categories(), {}, difference);
    pageShape = {nearest.id, aspectRatio};
    selectedCategory = nearest;
}

void AllCollagesVCModel::update() {
    const State loaded = CollagesDataManager::shared()->state;
    const bool isEmpty = loaded == State::loaded && categories().empty();
    state = isEmpty ? State::failed : loaded;
    if (state != State::loaded || !selectedCategory.get()) return;
    std::vector<CollageItem> next = isOnlyFavoritesEnabled ? favorites() : selectedCategory->collages;
    if (images.get())
        std::erase_if(next, [&](const CollageItem& item) { return item.placeholders.size() != images->size(); });
    shownItems = next;
}

std::vector<CollageItem> AllCollagesVCModel::favorites() const {
    std::vector<CollageItem> all;
    for (const CollageCategory& category : categories())
        std::ranges::copy_if(category.collages, std::back_inserter(all), [](const CollageItem& item) {
            return CollageFavoritesService::shared()->contains(item.id);
        });
    return all;
}

const CollageCategory* AllCollagesVCModel::categoryContainingCollage(qint64 id) const {
    const auto found = std::ranges::find_if(categories(), [id](const CollageCategory& category) {
        return std::ranges::find(category.collages, id, &CollageItem::id) != category.collages.end();
    });
    return found == categories().end() ? nullptr : &*found;
}

AllCollagesVCModel::Images AllCollagesVCModel::imagesFor(const CollageItem& item) const {
    Images shown = images.get().value_or(Images());
    shown.resize(std::min(shown.size(), item.placeholders.size()));
    return shown;
}

CGSize AllCollagesVCModel::cellSize(int item, double width) const {
    if (item < 0 || item >= int(shownItems->size())) return {};
    const CollageCategory* category = categoryContainingCollage(shownItems.get()[std::size_t(item)].id);
    return category && category->width > 0 ? CGSize{width, width * double(category->height) / double(category->width)}
                                           : CGSize();
}

Ref<CollageVC> AllCollagesVCModel::collageViewController(int item) const {
    if (item < 0 || item >= int(shownItems->size())) return nullptr;
    const CollageItem& layout = shownItems.get()[std::size_t(item)];
    const CollageCategory* category = categoryContainingCollage(layout.id);
    if (!category) return nullptr;
    const CGSize size{double(category->width), double(category->height)};
    const bool isForPage = pageShape && pageShape->category == category->id;
    return make<CollageVC>(layout, imagesFor(layout),
                           isForPage ? CollageVC::reshaped(size, pageShape->aspectRatio) : size);
}
