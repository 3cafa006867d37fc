#pragma once

#include "platform/declarative/View.h"

// Stories of 272 × 484 points that come together step by step. Each new part comes with the movement of the moment.
struct DemoCard {
    int steps;
    View (*build)(int step);
};

const std::vector<DemoCard>& demoCards();
