#pragma once

#include "platform/photos/PHAsset.h"

#include <map>

// What is known of the pictures and videos in some folders. Only files that are new or have changed are looked into, on
// all cores; the rest is remembered in a file. For one thread at a time.
class PhotoIndex {
public:
    // Newest first.
    std::vector<Ref<PHAsset>> scan(const std::vector<QString>& folders);

private:
    struct Entry {
        qint64 size = 0;
        qint64 modified = 0;
        PHAsset::Facts facts;
    };

    // Whether anything is other than it was.
    bool update(const std::vector<QString>& folders);
    static PHAsset::Facts examine(const QString& path);
    // A picture with a short clip of its name is one that moves.
    std::vector<Ref<PHAsset>> assets() const;
    void load();
    void save() const;

    // By path.
    std::map<QString, Entry> entries;
    bool isLoaded = false;
};
