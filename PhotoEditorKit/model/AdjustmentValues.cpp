/*
 * Holds what was set for a photo and stores it by the names of the kinds. Disabled kinds are taken
 * out of a copy in effectiveValues, so their values are still there when they are switched on
 * again.
 */
#include "PhotoEditorKit/model/AdjustmentValues.h"

#include "platform/foundation/Coder.h"

void AdjustmentValues::setValue(AdjustmentKind kind, double value) {
    const auto [lowest, highest] = range(kind);
    value = std::clamp(value, lowest, highest);
    // A slider put back to 0 leaves no entry, so storage compares equal to one that was never
    // touched.
    if (std::abs(value) < 0.0001) {
        storage.erase(kind);
    } else {
        storage[kind] = value;
    }
}

AdjustmentValues::Values AdjustmentValues::effectiveValues() const {
    Values values = storage;
    for (const AdjustmentKind kind : disabled)
        values.erase(kind);
    return values;
}

void AdjustmentValues::fields(Coder& c) {
    std::map<QString, double> numbers;
    std::vector<QString> names;
    // The numbers of the enum are not written, so its order can change without harm to stored
    // edits; the names can't.
    if (c.isWriting()) {
        for (const auto& [kind, value] : storage)
            numbers.emplace(rawValue(kind), value);
        for (const AdjustmentKind kind : disabled)
            names.push_back(rawValue(kind));
    }
    c.required("storage", numbers);
    c.optional("disabled", names);
    if (c.isWriting()) return;

    // Newer versions may know more kinds.
    storage.clear();
    for (const auto& [name, value] : numbers) {
        // An unknown name is skipped, and the other values are still read.
        if (const auto kind = fromRawValue<AdjustmentKind>(name)) storage[*kind] = value;
    }
    disabled.clear();
    for (const QString& name : names) {
        if (const auto kind = fromRawValue<AdjustmentKind>(name)) disabled.insert(*kind);
    }
}
