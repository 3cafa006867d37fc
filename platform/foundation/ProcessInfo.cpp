#include "platform/foundation/ProcessInfo.h"

#include <unistd.h>

#include <fstream>
#include <limits>
#include <string>

namespace {

// What programs can still have without swapping: more than the pages that lie idle.
std::int64_t availableMemory() {
    std::ifstream table("/proc/meminfo");
    std::string name;
    std::int64_t kibibytes = 0;
    while (table >> name >> kibibytes) {
        if (name == "MemAvailable:") return kibibytes * 1024;
        table.ignore(std::numeric_limits<std::streamsize>::max(), '\n');
    }
    return -1;
}

} // namespace

ProcessInfo& ProcessInfo::processInfo() {
    static ProcessInfo info;
    return info;
}

std::int64_t ProcessInfo::physicalMemory() const {
    return assumedPhysicalMemory.value_or(static_cast<std::int64_t>(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE));
}

std::int64_t ProcessInfo::freeMemory() const {
    return assumedFreeMemory ? *assumedFreeMemory : availableMemory();
}
