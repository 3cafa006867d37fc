#pragma once

#include "platform/ui/UIBlurEffect.h"
#include "platform/ui/UIView.h"

#include <QString>

#include <algorithm>
#include <optional>

class ListView;
class UIButton;
class UIImage;
class UIImageView;

// Small movements and surfaces that any view can have.

// How a view gives way to a finger, and comes back.
void animatePressDown(UIView& view);
void animatePressUp(UIView& view);
// The same for views that may get half clear as well; they come back at scale 1.
void animateHighlight(UIView& view, double scale, bool dims);
// Upside down, and at the next call back again: for arrows that open and close something.
void toggleUpsideDown(UIView& view);

// A faint band runs over the view again and again, once in each duration, for as wide as the view is now. It takes the
// place of the mask.
void startShimmer(UIView& view, double duration = 1.5);
void stopShimmer(UIView& view);

// Glass over all that the view holds, or below it in place of the background. That has corners if it gets a radius.
void addBlurView(UIView& view, UIBlurEffect::Style style = UIBlurEffect::Style::prominent);
void addBlurBackground(UIView& view, UIBlurEffect::Style style, std::optional<double> cornerRadius = {});

// Of the direct subviews.
bool hasSubview(const UIView& view, const UIView& subview);
template <class Type>
bool containsSubview(const UIView& view) {
    return std::ranges::any_of(view.subviews(), [](const auto& each) { return dynamic_cast<const Type*>(each.get()); });
}

// What becomes of a view while it loads: a hidden one leaves no room in a stack, a clear one does.
enum class WhileLoading { shown, hidden, clear };

// A spinner in the middle of the view. It lies beside it and is found again by its tag.
void showLoading(UIView& view, int tag, WhileLoading look = WhileLoading::shown);
void hideLoading(UIView& view, int tag, WhileLoading look = WhileLoading::shown);

// The old contents melt into the new ones.
void setTitleAnimated(UIButton& button, const QString& title);
void setImageAnimated(UIImageView& view, const Ref<UIImage>& image);
void reloadDataAnimated(ListView& list, double duration = 0.25);
