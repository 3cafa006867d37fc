#pragma once

#include "platform/foundation/Publisher.h"
#include "platform/ui/UIControl.h"

#include <functional>

class QString;
class UIDatePicker;
class UISegmentedControl;
class UISlider;
class UIStepper;
class UISwitch;
class UITextField;
struct Date;

// Calls back with what `read` says of the control after each change of its value.
template <class Control, class Value, class Base>
void onValueChange(Control& control, Value (Base::*read)() const,
                   std::function<void(std::type_identity_t<Value>)> callback,
                   unsigned event = UIControlEvents::valueChanged) {
    control.onEvent(event, [read, callback = std::move(callback)](UIControl& changed, const UIEvent*) {
        callback((static_cast<Control&>(changed).*read)());
    });
}

// Call back with the new value of a control that a person has changed. As with every closure of a control, a later one
// for the same event takes its place.
void onChange(UISwitch& control, std::function<void(bool isOn)> callback);
void onChange(UISlider& slider, std::function<void(double value)> callback);
void onChange(UISegmentedControl& control, std::function<void(int selectedSegment)> callback);
void onChange(UIStepper& stepper, std::function<void(double value)> callback);
void onChange(UIDatePicker& picker, std::function<void(Date date)> callback);
void onChange(UITextField& field, std::function<void(const QString& text)> callback);

void onEditingBegan(UITextField& field, std::function<void()> callback);
void onEditingEnded(UITextField& field, std::function<void()> callback);
void onReturn(UITextField& field, std::function<void()> callback);

// Tells each value until `isOver` says yes to one: neither that one nor any later one is told.
template <class T>
Token observeUntil(const Publisher<T>& publisher, std::type_identity_t<std::function<bool(const T&)>> isOver,
                   std::type_identity_t<std::function<void(const T&)>> changed) {
    const auto ended = std::make_shared<bool>(false);
    return publisher.sink([=](const T& value) {
        *ended = *ended || isOver(value);
        if (!*ended) changed(value);
    });
}
// For it: yes once the object is gone.
template <class T>
std::function<bool()> releasedCondition(const Ref<T>& object) {
    return [weak = Weak<T>(object)] { return !weak.lock(); };
}
