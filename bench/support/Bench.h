#pragma once

#include <functional>
#include <string>

// The shortest of several runs in milliseconds: the one that the rest of the machine disturbed least.
double milliseconds(const std::function<void()>& work, int runs = 7);

// Prints one line and remembers whether an aim was missed.
void report(const std::string& what, double figure, double aim, const char* unit);
void reportAtLeast(const std::string& what, double figure, double aim, const char* unit);

// The exit code: 1 once any aim was missed.
int benchResult();
