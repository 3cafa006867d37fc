/*
 * Times work and checks figures against aims for the benchmark programs. Each report prints a line
 * and notes a miss in one flag, which benchResult turns into the exit code at the end.
 */
#include "bench/support/Bench.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <limits>

namespace {

// Once set it stays set; later reports that meet their aim do not clear it.
bool missed = false;

void print(const std::string& what, double figure, double aim, const char* unit, const char* relation, bool isMet) {
    std::printf("%-64s %9.2f %-4s (%s %g)%s\n", what.c_str(), figure, unit, relation, aim,
                isMet ? "" : "  falls short");
    std::fflush(stdout);
    missed |= !isMet;
}

} // namespace

double milliseconds(const std::function<void()>& work, int runs) {
    double best = std::numeric_limits<double>::infinity();
    // One run that is not timed, so that caches are filled before the first measurement. The work
    // is therefore called runs + 1 times.
    work();
    for (int run = 0; run < runs; ++run) {
        const auto begin = std::chrono::steady_clock::now();
        work();
        best =
            std::min(best, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count());
    }
    return best;
}

void report(const std::string& what, double figure, double aim, const char* unit) {
    print(what, figure, aim, unit, "at most", figure <= aim);
}

void reportAtLeast(const std::string& what, double figure, double aim, const char* unit) {
    print(what, figure, aim, unit, "at least", figure >= aim);
}

int benchResult() {
    return missed ? 1 : 0;
}
