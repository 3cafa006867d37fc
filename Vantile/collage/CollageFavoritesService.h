#pragma once

#include "platform/foundation/Object.h"

#include <QtGlobal>

#include <vector>

// The layouts that the person likes, by number, for every start.
class CollageFavoritesService final : public Object {
public:
    static const Ref<CollageFavoritesService>& shared();
    CollageFavoritesService();

    // In the order in which they were chosen.
    const std::vector<qint64>& favorites() const { return ids; }
    bool contains(qint64 layout) const;
    void toggle(qint64 layout);

private:
    std::vector<qint64> ids;
};
