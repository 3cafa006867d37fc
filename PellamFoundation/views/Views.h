#pragma once

class UICollectionView;
class UIView;

// The screen reaches to all its edges: nothing of the device lies over it.
constexpr double safeAreaTopInset = 0;
constexpr double safeAreaBottomInset = 0;

// Covers the superview, also after that has changed its size.
void fillSuperview(UIView& view);

void selectAllItems(UICollectionView& list, bool animated);
