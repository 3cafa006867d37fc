#pragma once

#include "platform/foundation/Published.h"

// What the export of a film and the overlay above it tell each other.
class ExportVideoObservers final : public ObservableObject {
public:
    static ExportVideoObservers& shared();

    Published<float> progress = 0; // 0…1, from any thread
    Published<bool> cancelExport = false;

    // For the next export.
    void reset();
};
