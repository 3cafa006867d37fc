#pragma once

#include "platform/foundation/Task.h"

#include <QString>

class NetworkPathMonitor;
class TemplatesConfigStore;
class URLSession;
struct TemplatesEnvironment;

struct EnvironmentProbeOutcome {
    enum Kind { reachable, offline, noneReachable };

    Kind kind;
    QString environmentId = {}; // of the one that answered

    bool operator==(const EnvironmentProbeOutcome&) const = default;
};

// Whether the catalogue can be reached, and from where.
class TemplatesReachability {
public:
    static TemplatesReachability& shared();

    explicit TemplatesReachability(const NetworkPathMonitor& monitor)
        : monitor(monitor) {}

    // Whether there is a network at all. Any thread.
    bool isReachable() const;

    // Asks the store's environment and then, one after another, those beside it. The first that answers, with whatever
    // status, becomes the store's own.
    Task<EnvironmentProbeOutcome> selectReachableEnvironment(Ref<TemplatesConfigStore> store,
                                                             Ref<URLSession> session) const;

private:
    static Task<bool> probe(TemplatesEnvironment environment, Ref<URLSession> session);

    const NetworkPathMonitor& monitor;
};
