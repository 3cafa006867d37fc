#pragma once

class CALayer;

// How controls answer to the hand. Only what is seen changes: the transform, colours and alpha of a view stay as its
// owner has set them.

// The layer gets a little smaller, and its surface, which may be another layer, lighter.
void showPressed(CALayer& layer, CALayer& surface, bool isPressed);
// The whole layer at half its strength.
void showDisabled(CALayer& layer, bool isDisabled);
