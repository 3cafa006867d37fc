#include "Vantile/catalogue/model/CollagesDataManager.h"

#include "platform/foundation/Bundle.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Locale.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UserDefaults.h"

#include <QUrl>

using namespace Qt::StringLiterals;

namespace {

const QString aspectRatioKey = u"CollagesDataManager_aspectRatioOnAdd"_s;

// {"aspectFit":{}}
struct StoredRatio {
    CollagesDataManager::AspectRatio ratio = CollagesDataManager::AspectRatio::aspectFill;
    void fields(Coder& c) { c.chosen(ratio); }
};

struct LayoutFile {
    std::vector<CollageCategory> categories;
    void fields(Coder& c) { c.required("categories", categories); }
};

} // namespace

void CollageCategory::fields(Coder& c) {
    c.required("id", id);
    c.required("collages", collages);
    c.required("width", width);
    c.required("height", height);
    c.required("title_ru", titleRu);
    c.required("title_en", titleEn);
}

QString CollageCategory::localizedTitle() const {
    return isRussianLanguage() ? titleRu : titleEn;
}

const Ref<CollagesDataManager>& CollagesDataManager::shared() {
    static const auto& manager = *new Ref<CollagesDataManager>(make<CollagesDataManager>());
    return manager;
}

CollagesDataManager::CollagesDataManager()
    : aspectRatioOnAdd(UserDefaults::standard().codable<StoredRatio>(aspectRatioKey).value_or(StoredRatio()).ratio)
    , storing(aspectRatioOnAdd.sink([this](AspectRatio next) {
        if (next != aspectRatioOnAdd) UserDefaults::standard().setCodable(StoredRatio{next}, aspectRatioKey);
    })) {}

void CollagesDataManager::loadLocalCollages() {
    const auto file = Bundle::main().url(u"collages_local_json"_s, u"json"_s);
    try {
        if (!file) throw Error(u"Vantile"_s, 0, u"collages_local_json.json is missing"_s);
        categories = decodeJSON<LayoutFile>(FileManager::read(*file)).categories;
        state = State::loaded;
    } catch (const Error& error) {
        print(u"The layouts of collages cannot be read: "_s + error.localizedDescription());
        categories = std::vector<CollageCategory>();
        state = State::failed;
    }
}

int CollagesDataManager::maxPlaceholderCount() const {
    std::size_t count = 2;
    for (const CollageCategory& category : categories.get()) {
        if (!category.collages.empty()) count = category.collages.back().placeholders.size();
    }
    return int(count);
}
