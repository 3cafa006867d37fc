#pragma once

#include "Vantile/imports/PickedAsset.h"

#include <functional>

class Error;
class UIViewController;

// Where a person chooses which part of the film is to stay, unless they give it up.
void presentTrimmer(UIViewController& screen, const QUrl& film, const std::optional<CMTimeRange>& initialRange,
                    std::function<void(const CMTimeRange&)> use, std::function<void()> givenUp = {});

// A film that is longer than a clip may be is trimmed before it is used; everything else is used at once. Throws for
// one that shows nothing.
void chooseLength(UIViewController& screen, PickedAsset asset, std::function<void(const PickedAsset&)> use,
                  std::function<void()> givenUp = {});
