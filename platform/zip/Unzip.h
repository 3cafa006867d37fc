#pragma once

#include <string>

// Both functions check the sums of what they read and throw a ZipError when they fail.

// Unpacks the archive into the folder, over files that are there. Archives come from outside: one with a name that
// leads out of the folder, or with a link, is refused before anything is written.
void unzip(const std::string& archive, const std::string& folder);

// Copies the one entry with exactly this path to `target`, which must not exist yet.
void extractZipEntry(const std::string& archive, const std::string& name, const std::string& target);
