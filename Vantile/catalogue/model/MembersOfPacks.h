#pragma once

#include "Vantile/catalogue/model/ItemModel.h"

#include <string_view>

// What packs of stickers and of backgrounds do alike.

// Throws unless every member names one file in the folder of its pack.
void checkFileNames(const Coder& c, std::string_view key, const std::vector<QString>& names);

// The members share their pack's files, and so its state.
template <class Pack, class Member>
void refreshPack(Pack& pack, const std::vector<Ref<Member>>& members) {
    // Other threads may be looking for a member's files, so only news is written.
    for (const auto& member : members) {
        if (!(member->proto == pack.proto)) member->proto = pack.proto;
        member->refreshDownloadState();
    }
    pack.ItemModel::refreshDownloadState();
    for (const auto& member : members) {
        member->isInitialyDownloaded = pack.isInitialyDownloaded;
        member->isDownloaded = pack.isDownloaded;
    }
}
