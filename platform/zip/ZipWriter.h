#pragma once

#include <string>

// Writes an archive whose entries are stored as they are: pictures and films do not get smaller. All functions throw a
// ZipError when they fail.
class ZipWriter {
public:
    // Never overwrites a file.
    explicit ZipWriter(std::string path);
    // Removes the archive unless it was finished.
    ~ZipWriter();
    ZipWriter(const ZipWriter&) = delete;
    ZipWriter& operator=(const ZipWriter&) = delete;

    // `name` is the path within the archive, in UTF-8, with "/" between its parts. Of a folder only the entry itself is
    // added, without its contents.
    void add(const std::string& name, const std::string& source);

    void finish();

private:
    const std::string path;
    void* archive = nullptr;
};
