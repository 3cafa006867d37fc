#pragma once

#include <functional>

class ModelPlaceble;

// For undo, all that the function does to the element counts as one change, or as a part of the one under way.
void changeInOneStep(ModelPlaceble& model, const std::function<void()>& change);
