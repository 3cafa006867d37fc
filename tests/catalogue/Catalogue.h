#pragma once

#include "Vantile/catalogue/model/ItemsManager.h"
#include "tests/support/TemporaryHome.h"

#include <map>

using namespace Qt::StringLiterals;

// A small catalogue in place of the one that the program ships, and an empty home.
class Catalogue {
public:
    using Entries = std::map<QString, std::vector<QString>>; // by list, such as "stickerNames"

    explicit Catalogue(const Entries& entries = {});
    ~Catalogue();

    // All entries are built in.
    void describe(const Entries& entries) const;
    // With folders on the way.
    void write(const QString& path, const QByteArray& content) const;
    void addStickerPack(const QString& id, const std::vector<QString>& stickers = {u"sun.png"_s}) const;

private:
    TemporaryHome home;
    const QTemporaryDir folder;
};

QByteArray description(const Catalogue::Entries& entries);
QByteArray stickerPack(const QString& id, const std::vector<QString>& stickers);
QByteArray picture(int width, int height);

template <class List>
std::vector<QString> idsOf(const List& list) {
    std::vector<QString> ids;
    for (const auto& item : list)
        ids.push_back(item->id);
    return ids;
}
