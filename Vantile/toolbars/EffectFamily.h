#pragma once

#include "platform/foundation/Token.h"

#include <functional>
#include <optional>
#include <vector>

class FilterBasicInfo;
class ItemAdditionalInfo;
enum class ToolbarItems;

// What the picture of an element can go through. It has one effect of each family, which may be "none".
enum class EffectFamily { blur, noise, filter, compositionFilter };

// What a panel chooses from.
std::optional<EffectFamily> effectFamily(std::optional<ToolbarItems> panel);
// In the order of the toolbars.
std::vector<Ref<FilterBasicInfo>> offeredEffects(EffectFamily family);
Ref<FilterBasicInfo> currentEffect(const ItemAdditionalInfo& settings, EffectFamily family);
// Hears the present effect at once, and then each new one.
Token followEffect(const ItemAdditionalInfo& settings, EffectFamily family,
                   std::function<void(const Ref<FilterBasicInfo>&)> changed);
// Gives the element the same effect with this strength.
void setEffect(ItemAdditionalInfo& settings, const FilterBasicInfo& effect, EffectFamily family, double value);
