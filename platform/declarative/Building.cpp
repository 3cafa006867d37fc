/*
 * Subscribes `changed` to whatever is read while a part is built. Nested builds on a thread form a
 * stack: `current` is the innermost, `outer` the one it interrupted.
 */
#include "platform/declarative/Building.h"

#include "platform/declarative/View.h"
#include "platform/foundation/ObservableObject.h"

#include <algorithm>

thread_local Building* Building::current = nullptr;

Building::Building(const Environment& environment, std::function<void()> changed)
    : surroundings(environment)
    , changed(std::move(changed))
    , outer(std::exchange(current, this)) {}

// Buildings must end in the reverse order of their making, or `current` would point to one that is
// gone.
Building::~Building() {
    current = outer;
}

void Building::add(const AnyProperty& property) {
    // However often a property is read, it is subscribed to once.
    if (std::find(known.begin(), known.end(), &property) != known.end()) return;
    known.push_back(&property);
    subscriptions.add(property.afterChange(changed));
}

void Building::add(const Subject<void>& announcements) {
    subscriptions.add(announcements.sink(changed));
}

// Outside of a build this does nothing.
void observe(const ObservableObject& object) {
    if (Building::current) Building::current->add(object.objectWillChange);
}
