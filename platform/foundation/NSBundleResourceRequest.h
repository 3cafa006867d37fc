#pragma once

#include "platform/foundation/Bundle.h"
#include "platform/foundation/Error.h"
#include "platform/foundation/Observed.h"

#include <functional>
#include <set>

// Asks for resources that need not be part of every copy of the program: a tag is there when the bundle holds a folder
// of that name.
class NSBundleResourceRequest : public Object {
public:
    static constexpr double loadingPriorityUrgent = 1;

    explicit NSBundleResourceRequest(std::set<QString> tags, const Bundle& bundle = Bundle::main())
        : tags(std::move(tags))
        , bundle(bundle) {}

    const std::set<QString> tags;
    const Bundle bundle;
    double loadingPriority = 0.5;
    Observed<double> fractionCompleted = 0.0;

    // Both answer later, on a background queue. The first only looks; the second would fetch what is missing, and there
    // is nowhere to fetch it from.
    void conditionallyBeginAccessingResources(std::function<void(bool isAvailable)> completion);
    void beginAccessingResources(std::function<void(std::optional<Error>)> completion);
    void endAccessingResources() {}

private:
    std::optional<QString> missingTag() const;
};
