#pragma once

#include "platform/ui/UIView.h"

// A thin line that shows with what something is aligned: solid, or dotted. Its owner places it.
class DottedView final : public UIView {
public:
    explicit DottedView(const CGRect& frame = {});

    bool isDotted() const { return dotted; }
    void setDotted(bool isDotted);

private:
    bool dotted = false;
};
