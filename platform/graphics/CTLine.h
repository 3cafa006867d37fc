#pragma once

#include "platform/graphics/CTRun.h"
#include "platform/graphics/NSAttributedString.h"

// A text on one line, however long, with its glyphs at hand for those who place them themselves.
class CTLine {
public:
    explicit CTLine(const NSAttributedString& text);

    // From left to right.
    const std::vector<CTRun>& runs() const& { return runs_; }
    std::vector<CTRun> runs() && { return std::move(runs_); }

private:
    std::vector<CTRun> runs_;
};
