#pragma once

#include <cerrno>
#include <stdexcept>
#include <string>

class ZipError : public std::runtime_error {
public:
    ZipError(const std::string& what, const std::string& path)
        : std::runtime_error(what + ": " + path) {}

    // Of the system, before anything is cleaned up.
    const int code = errno;
};
