#include "platform/foundation/Random.h"

#include <mutex>
#include <random>

namespace {

std::mutex lock;

std::mt19937_64& generator() {
    static std::mt19937_64 only = [] {
        std::random_device device;
        std::seed_seq seeds{device(), device(), device(), device(), device(), device(), device(), device()};
        return std::mt19937_64(seeds);
    }();
    return only;
}

} // namespace

SystemRandomNumberGenerator::result_type SystemRandomNumberGenerator::operator()() const {
    const std::lock_guard guard(lock);
    return generator()();
}

void SystemRandomNumberGenerator::seed(std::uint64_t seed) {
    const std::lock_guard guard(lock);
    generator().seed(seed);
}
