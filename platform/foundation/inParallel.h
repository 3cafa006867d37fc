#pragma once

#include <functional>

// Calls work(0) … work(count - 1) on all cores and returns when all are done. The caller works too, so it also ends
// when no other thread is free.
void inParallel(int count, const std::function<void(int)>& work);

// As long as it lives, its thread does such work alone, since others like it keep all cores busy.
class AmongMany {
public:
    AmongMany();
    ~AmongMany();
    AmongMany(const AmongMany&) = delete;
    AmongMany& operator=(const AmongMany&) = delete;
};
