#pragma once

// How contents fill a view or an element of another shape. The numbers are stored.
enum class UIViewContentMode : int { scaleToFill = 0, scaleAspectFit = 1, scaleAspectFill = 2, center = 4 };
