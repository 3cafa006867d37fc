#pragma once

#include <optional>
#include <vector>

// An end that is dragged slowly catches on others that it passes, and is torn off by moving on.
class EdgeMagnet final {
public:
    // How far a finger goes on before the end lets go.
    double hold = 20;

    // Where the end comes to lie on its way.
    double pull(double from, double to, const std::vector<double>& others);
    bool hasCaught() const { return caught.has_value(); }
    void release() { caught.reset(); }

private:
    std::optional<double> caught;
};
