#pragma once

#include "OrvaneKit/RollingNumberView.h"
#include "platform/declarative/Binding.h"
#include "platform/declarative/Representable.h"
#include "platform/foundation/ObservableObject.h"

// Writes the number that a view shows.
class AnimateNumberTextFomatter : public Object {
public:
    // The format gets the written number in place of its "%@".
    explicit AnimateNumberTextFomatter(std::function<QString(double)> numberFormatter = wholeNumberText,
                                       const std::optional<QString>& stringFormatter = {})
        : numberFormatter(std::move(numberFormatter))
        , stringFormatter(stringFormatter) {}

    virtual QString string(double value) const;

private:
    const std::function<QString(double)> numberFormatter;
    const std::optional<QString> stringFormatter;
};

// A number whose digits roll, among declarative views.
struct AnimateNumberText {
    UIFont font;
    UIFont::Weight weight = UIFont::Weight::regular;
    Binding<double> value;
    Binding<UIColor> textColor;
    Ref<AnimateNumberTextFomatter> formatter = make<AnimateNumberTextFomatter>();

    Ref<RollingNumberView> makeUIView() const;
    void updateUIView(RollingNumberView& view) const;
};

// The numbers of an `AnimateNumberText` for classic code, which writes into this model.
class AnimateTextViewModel final : public ObservableObject {
public:
    Published<double> value = 0;
    Published<UIColor> textColor = UIColor::white();
    Published<UIFont> font = UIFont::system(55).expanded();
};

struct AnimateTextView {
    Ref<AnimateTextViewModel> viewModel;

    View body() const;
};
