#pragma once

#include "PhotoEditorKit/model/AdjustmentKind.h"

#include <map>
#include <set>

class Coder;

// What was set for a photo. Kinds at their neutral value are absent.
struct AdjustmentValues {
    using Values = std::map<AdjustmentKind, double>;

    Values storage;
    // Switched off: they keep their values, but the photo doesn't show them.
    std::set<AdjustmentKind> disabled;

    // Held within the range of the kind.
    void setValue(AdjustmentKind kind, double value);
    // What the photo shows.
    Values effectiveValues() const;

    void fields(Coder& c);
    bool operator==(const AdjustmentValues&) const = default;
};
