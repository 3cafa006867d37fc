#pragma once

// While it lives, a key that is held repeats itself. What it does then belongs to what its first press has done.
class HeldKey {
public:
    explicit HeldKey(bool repeats) { isRepeating = repeats; }
    ~HeldKey() { isRepeating = false; }
    HeldKey(const HeldKey&) = delete;
    HeldKey& operator=(const HeldKey&) = delete;

    inline static bool isRepeating = false;
};
