#pragma once

#include "platform/foundation/Object.h"

class FloatingTextField;
class UIBarButtonItem;
class UIView;
class UIViewController;

// What the forms share by which people write to us.

constexpr double formMargin = 24, formFieldHeight = 50, formCornerRadius = 14;

Ref<FloatingTextField> formField(const char* title);
// In a sheet of its own, above whatever a person sees. A swipe does not close it, since that would lose the letter.
void presentForm(const Ref<UIViewController>& form);
Ref<UIBarButtonItem> closeItem(UIViewController& form);
// A drawing and some words take the place of the form.
void showThanks(UIView& form);
