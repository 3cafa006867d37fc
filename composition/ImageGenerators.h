#pragma once

#include "platform/foundation/Object.h"

#include <vector>

class AVAsset;
class AVAssetImageGenerator;
class AVPlayerItem;
class TrackItem;
struct CGSize;

// Single pictures of films.

// Of clips that follow each other.
Ref<AVAssetImageGenerator> makeImageGenerator(const std::vector<Ref<TrackItem>>& trackItems, CGSize renderSize);
// Upright, and exactly at the time.
Ref<AVAssetImageGenerator> makeExactImageGenerator(const Ref<AVAsset>& asset);
Ref<AVAssetImageGenerator> makeCopy(const AVAssetImageGenerator& generator);
// The shorter side of the picture gets the width, in points.
void fitMaximumSize(AVAssetImageGenerator& generator, CGSize size);

// The item alone with all of its film, whatever part of that was chosen.
Ref<TrackItem> fullRangeCopy(const TrackItem& item);
Ref<AVAssetImageGenerator> makeFullRangeImageGenerator(const TrackItem& item, CGSize renderSize);
Ref<AVPlayerItem> makeFullRangePlayerItem(const TrackItem& item, CGSize renderSize);
