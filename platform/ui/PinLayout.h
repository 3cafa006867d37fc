#pragma once

class UIView;

// Places the subviews that have pins.
void placePinnedSubviews(UIView& view);
