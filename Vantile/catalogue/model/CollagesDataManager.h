#pragma once

#include "Vantile/catalogue/model/CollageItem.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"
#include "platform/foundation/Token.h"

#include <array>

// Layouts for one shape of canvas.
struct CollageCategory {
    qint64 id = 0;
    std::vector<CollageItem> collages;
    qint64 width = 0, height = 0;
    QString titleRu, titleEn;

    QString localizedTitle() const;

    void fields(Coder& c);
    bool operator==(const CollageCategory&) const = default;
};

// The layouts of collages that the program ships, and how photos are put into their cells.
class CollagesDataManager final : public ObservableObject {
public:
    static const Ref<CollagesDataManager>& shared();
    CollagesDataManager();

    enum class AspectRatio { aspectFit, aspectFill };
    // Kept for the next start.
    Published<AspectRatio> aspectRatioOnAdd;

    enum class State { loading, loaded, failed };
    Published<State> state = State::loading;
    // In the order in which they are shown. Empty unless loaded.
    Published<std::vector<CollageCategory>> categories;

    // From the resources. A damaged file is not used at all.
    void loadLocalCollages();
    // So many photos can be picked at once: as many as the last layout has cells.
    int maxPlaceholderCount() const;

private:
    Token storing;
};

constexpr auto rawTexts(CollagesDataManager::AspectRatio) {
    return std::array{"aspectFit", "aspectFill"};
}
