#pragma once

#include "platform/declarative/Place.h"

// A part of the screen with a function that builds it. It is built anew when a value changes that the function read.
class BuiltPlace : public TransparentPlace {
protected:
    void apply(const Node*) override { refresh(); }
    void refresh() override;
    virtual View contents() = 0;
};
