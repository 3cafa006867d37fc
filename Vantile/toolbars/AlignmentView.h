#pragma once

#include "Vantile/items/TextCase.h"
#include "platform/declarative/Binding.h"
#include "platform/declarative/Representable.h"
#include "platform/graphics/TextAttributes.h"
#include "platform/ui/UIView.h"

class UIButton;
class UISegmentedControl;

// In one line: how a text is aligned, and whether it is written in capitals.
class AlignmentView final : public UIView {
public:
    explicit AlignmentView(const CGRect& frame = {});

    // Hear what a person chooses.
    std::function<void(NSTextAlignment)> alignmentChanged;
    std::function<void(TextCase)> textCaseChanged;

    NSTextAlignment currentAlignment() const { return alignment; }
    // Natural alignment has no segment and leaves the last one chosen.
    void setCurrentAlignment(NSTextAlignment alignment);
    TextCase textCase() const { return letters; }
    void setTextCase(TextCase textCase);

    const Ref<UISegmentedControl> segmented;
    const Ref<UIButton> textCaseButton;

    void layoutSubviews() override;

private:
    void segmentedChanged();
    void textCaseTapped();

    NSTextAlignment alignment = NSTextAlignment::center;
    TextCase letters = TextCase::normal;
};

// The panel on a declarative screen.
struct AlignmentViewRepresentable {
    Binding<NSTextAlignment> alignment;
    bool showAlignment = true;
    Binding<TextCase> textCase;
    bool showTextCase = true;

    Ref<AlignmentView> makeUIView() const;
    void updateUIView(AlignmentView& view) const;
};
