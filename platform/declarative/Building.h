#pragma once

#include "platform/foundation/Property.h"

#include <functional>
#include <vector>

struct Environment;

// The building of one part of a screen. Whatever it reads meanwhile is watched, and `changed` is called when one of
// these values is another one.
class Building final : public PropertyReads {
public:
    Building(const Environment& environment, std::function<void()> changed);
    ~Building() override;

    void add(const AnyProperty& property) override;
    // Everything that the object announces.
    void add(const Subject<void>& announcements);

    const Environment& environment() const { return surroundings; }
    // To be kept for as long as the part shows what was read.
    Tokens takeSubscriptions() { return std::move(subscriptions); }

    static thread_local Building* current;

private:
    const Environment& surroundings;
    const std::function<void()> changed;
    std::vector<const AnyProperty*> known;
    Tokens subscriptions;
    Building* const outer;
};
