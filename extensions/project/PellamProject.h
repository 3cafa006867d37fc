#pragma once

#include <QString>

#include <stdexcept>

// A project file that cannot be opened, has no picture or is damaged: these are not told apart.
class PellamProjectError : public std::runtime_error {
public:
    explicit PellamProjectError(const QString& project);
};

// What programs outside of Vantile read of a project file: its picture, and nothing else.
class PellamProject {
public:
    // Copies the picture into the folder, where no "thumbnail.png" may be yet, and returns its path. Whether it is a
    // picture at all shows when it is read.
    static QString extractProjectThumbnail(const QString& project, const QString& folder);
};

// No file may take more than this of whoever looks at a folder: ends the process instead.
void limitProcess();
