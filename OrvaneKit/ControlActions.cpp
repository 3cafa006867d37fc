/*
 * Binds closures to controls by way of their events. Each onChange hands onValueChange the getter
 * of its control, which is read when the event arrives, so the callback gets the value of that
 * moment. The three other functions attach to one editing event of a text field and pass nothing
 * on.
 */
#include "OrvaneKit/ControlActions.h"

#include "platform/ui/UIDatePicker.h"
#include "platform/ui/UISegmentedControl.h"
#include "platform/ui/UISlider.h"
#include "platform/ui/UIStepper.h"
#include "platform/ui/UISwitch.h"
#include "platform/ui/UITextField.h"

void onChange(UISwitch& control, std::function<void(bool)> callback) {
    onValueChange(control, &UISwitch::isOn, std::move(callback));
}

void onChange(UISlider& slider, std::function<void(double)> callback) {
    onValueChange(slider, &UISlider::value, std::move(callback));
}

void onChange(UISegmentedControl& control, std::function<void(int)> callback) {
    onValueChange(control, &UISegmentedControl::selectedSegmentIndex, std::move(callback));
}

void onChange(UIStepper& stepper, std::function<void(double)> callback) {
    onValueChange(stepper, &UIStepper::value, std::move(callback));
}

void onChange(UIDatePicker& picker, std::function<void(Date)> callback) {
    onValueChange(picker, &UIDatePicker::date, std::move(callback));
}

void onChange(UITextField& field, std::function<void(const QString&)> callback) {
    // Typing in a text field sends editingChanged, not the valueChanged that onValueChange listens
    // for by default.
    onValueChange(field, &UITextField::text, std::move(callback), UIControlEvents::editingChanged);
}

void onEditingBegan(UITextField& field, std::function<void()> callback) {
    field.on(UIControlEvents::editingDidBegin, std::move(callback));
}

void onEditingEnded(UITextField& field, std::function<void()> callback) {
    field.on(UIControlEvents::editingDidEnd, std::move(callback));
}

void onReturn(UITextField& field, std::function<void()> callback) {
    // Sent for the return key, while editingDidEnd comes however the editing ends.
    field.on(UIControlEvents::editingDidEndOnExit, std::move(callback));
}
