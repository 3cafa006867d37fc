#pragma once

#include "platform/foundation/Object.h"

#include <functional>

class FilterBasicInfo;
class UIImage;
enum class UIViewContentMode : int;

// Makes a picture with the effect, large enough to fill a square cell, in the background. `made` hears of it on the
// main loop, unless there is none.
void makeEffectSample(const FilterBasicInfo& effect, const Ref<UIImage>& source, double side,
                      std::function<void(const Ref<UIImage>&)> made);

// How it lies in the cell. What is long, or has a shape of its own as letters and stickers have, is shown whole.
UIViewContentMode sampleMode(const Ref<UIImage>& sample);
