#pragma once

#include "platform/declarative/declarative.h"

// Three screens that use most of what there is. To be tried by hand: ninja -C build/release samples &&
// build/release/samples
struct SampleTags {
    View body() const;
};
struct SampleCards {
    View body() const;
};
struct SampleForm {
    View body() const;
};
