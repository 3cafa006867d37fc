/*
 * Keeps one process-wide function that is asked for the credentials on each call, so no
 * credentials are cached here.
 */
#include "Vantile/backend/AdminCredentials.h"

namespace {

std::function<AdminCredentials()>& source() {
    static std::function<AdminCredentials()> source;
    return source;
}

} // namespace

AdminCredentials AdminCredentials::current() {
    // The first call gives the stored function, the second runs it; an empty one would throw.
    return source() ? source()() : AdminCredentials();
}

void AdminCredentials::provide(std::function<AdminCredentials()> next) {
    source() = std::move(next);
}
