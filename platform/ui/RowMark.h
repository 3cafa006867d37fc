#pragma once

#include "platform/ui/UIControl.h"

// What stands before a row in editing mode: a round minus or plus to press, or a circle that tells whether the row is
// chosen.
class RowMark final : public UIControl {
public:
    enum class Kind { delete_, insert, choice };

    RowMark(Kind kind, std::function<void()> pressed);

    const Kind kind;
    void setChosen(bool isChosen);

    void draw(CGContext& context, const CGRect& rect) override;

protected:
    void stateDidChange() override { setNeedsDisplay(); }

private:
    bool isChosen = false;
};
