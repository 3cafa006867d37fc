/*
 * Makes the one shared instance on first use and sets its values back between exports.
 */
#include "Vantile/rendering/ExportVideoObservers.h"

ExportVideoObservers& ExportVideoObservers::shared() {
    static const auto instance = make<ExportVideoObservers>();
    return *instance;
}

void ExportVideoObservers::reset() {
    progress = 0;
    cancelExport = false;
}
