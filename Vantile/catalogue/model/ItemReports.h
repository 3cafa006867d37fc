#pragma once

#include "Vantile/catalogue/model/ItemType.h"

#include <functional>

class QString;

// Tell the catalogue's makers what people use and like. Nothing depends on it: without an address and a key in the
// settings nothing is sent, and nothing is sent twice. `completion` hears whether the server has taken it.
using ReportCompletion = std::function<void(bool isTaken)>;
void sendItemUsageCount(const QString& itemID, ItemType type, ReportCompletion completion = {});
// 1: liked, 2: disliked, anything else: neither.
void sendItemLikeStatus(const QString& itemID, int likeStatus, ItemType type, ReportCompletion completion = {});
