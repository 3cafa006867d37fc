#pragma once

#include "Vantile/catalogue/model/ItemModel.h"
#include "platform/ui/UIView.h"
#include "platform/ui/precompiled.h"
