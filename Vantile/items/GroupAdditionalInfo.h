#pragma once

#include "Vantile/items/BaseAdditionalInfo.h"

// Shadows and places of masks are stored for a group that is so many times as large as on the usual page.
constexpr double groupContentScale = 5;

// The settings of a group of elements.
class GroupAdditionalInfo final : public BaseAdditionalInfo {
public:
    Published<bool> isModelsLinked = true;
    Published<bool> isExpanded = true;

    // For a duplicate, whose corners are not rounded. `copySettings` into a new object takes everything.
    Ref<GroupAdditionalInfo> copy() const;
    void copySettings(const GroupAdditionalInfo& other);

    QString description() const override;
    void fields(Coder& c) override;
};
