#pragma once

#include <QString>

// A kind of file, under the name that programs give it: "public.jpeg", "public.movie".
struct UTType {
    // For names and extensions that nobody knows, all texts are empty.
    static UTType named(const QString& identifier);
    static UTType ofFile(const QString& fileName);
    static UTType ofMimeType(const QString& mimeType);

    QString identifier;
    // "public.image" or "public.movie".
    QString parent;
    QString filenameExtension;
    QString mimeType;

    bool conformsTo(const QString& other) const { return !other.isEmpty() && (identifier == other || parent == other); }
};
