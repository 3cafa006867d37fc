#pragma once

#include "Vantile/backend/V2Project.h"
#include "Vantile/templates/OldTemplatesModels.h"

// Ready-made texts that come with the program, so that there are some without a network. They speak the person's
// language.
std::vector<Ref<ProjectModel>> shippedComponents(V2ProjectType type);
