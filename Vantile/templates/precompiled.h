#pragma once

#include "Vantile/backend/FeedAPI.h"
#include "Vantile/backend/TemplateSection.h"
#include "Vantile/backend/VectorSearchAPI.h"
#include "platform/foundation/Published.h"
