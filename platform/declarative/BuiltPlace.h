#pragma once

#include "platform/declarative/Place.h"
#include "platform/foundation/Token.h"

// A part of the screen with a function that builds it. It is built anew when a value changes that the function read.
class BuiltPlace : public TransparentPlace {
public:
    ~BuiltPlace() override;

    void build();

protected:
    void apply(const Node*) override { build(); }
    virtual View contents() = 0;
    void needsBuilding();

private:
    Tokens reads;
    bool isOutdated = false;
};
