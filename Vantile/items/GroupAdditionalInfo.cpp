#include "Vantile/items/GroupAdditionalInfo.h"

#include "Vantile/items/Described.h"

Ref<GroupAdditionalInfo> GroupAdditionalInfo::copy() const {
    auto copy = make<GroupAdditionalInfo>();
    copy->copySettings(*this);
    copy->cornerRadius = 0;
    return copy;
}

void GroupAdditionalInfo::copySettings(const GroupAdditionalInfo& other) {
    BaseAdditionalInfo::copySettings(other);
    isModelsLinked = other.isModelsLinked;
    isExpanded = other.isExpanded;
}

QString GroupAdditionalInfo::description() const {
    return describedLine("Group", isModelsLinked, isExpanded) + QLatin1Char('\n') + BaseAdditionalInfo::description();
}

void GroupAdditionalInfo::fields(Coder& c) {
    c.required("isModelsLinked", isModelsLinked);
    c.lenient("isExpanded", isExpanded);
    BaseAdditionalInfo::fields(c);
}
