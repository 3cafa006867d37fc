/*
 * Gives effects their defaults and compares them. Equality builds on `isSameKind` and the
 * strength, both read through virtual methods, so subclasses get it by overriding `kind` and
 * `value`.
 */
#include "Vantile/items/FilterBasicInfo.h"

#include "platform/filters/CIImage.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/UIImage.h"

#include <QHashFunctions>

#include <typeinfo>

bool FilterBasicInfo::isSameKind(const FilterBasicInfo& other) const {
    // The class must match, too, since the numbers of different classes overlap. Without a kind an
    // effect is not even equal to itself.
    return kind() && typeid(*this) == typeid(other) && kind() == other.kind();
}

bool FilterBasicInfo::isEqual(const FilterBasicInfo& other) const {
    return isSameKind(other) && value() == other.value();
}

std::size_t FilterBasicInfo::hash() const {
    // The class is left out: equal effects still get equal hashes, and others may merely collide.
    return qHashMulti(0, kind().value_or(-1), value());
}

Ref<FilterBasicInfo> FilterBasicInfo::copy() const {
    // Carries nothing over, so subclasses with members need their own.
    return make<FilterBasicInfo>();
}

QString FilterBasicInfo::tipText() const {
    return localized("viewer.tip_none");
}

bool FilterBasicInfo::isActive() const {
    return false;
}

Ref<UIImage> FilterBasicInfo::typeImage() const {
    return nullptr;
}

bool FilterBasicInfo::showsValue() const {
    return true;
}

double FilterBasicInfo::minimumValue() const {
    return 0;
}

double FilterBasicInfo::value() const {
    return 0;
}

double FilterBasicInfo::maximumValue() const {
    return 1;
}

std::vector<double> FilterBasicInfo::stepValues() const {
    return {};
}

bool FilterBasicInfo::usesStepValues() const {
    return false;
}

Ref<UIImage> FilterBasicInfo::minimumValueImage() const {
    return nullptr;
}

Ref<UIImage> FilterBasicInfo::maximumValueImage() const {
    return nullptr;
}

UIColor FilterBasicInfo::previewColor() const {
    return UIColor::black().withAlphaComponent(0.5);
}

Ref<CIImage> FilterBasicInfo::apply(const Ref<CIImage>& /*image*/, bool /*unclamped*/, double /*fineness*/) const {
    // Null here means no picture at all, not an unchanged one.
    return nullptr;
}
