#pragma once

#include "platform/foundation/Error.h"
#include "platform/foundation/Object.h"

#include <QUrl>

#include <array>
#include <vector>

class UIImage;

// Several pages are pictures, films or both.
enum class ExportType { image, gif, video, sticker, videos, pages };
constexpr auto rawTexts(ExportType) {
    return std::array{"image", "gif", "video", "sticker", "videos", "pages"};
}

// What an export has made.
struct ExportResult {
    ExportType type;
    // One, or one of each page. What is in a file, its ending says.
    std::vector<QUrl> files;
    // What they show, small, where that was at hand: reading a large picture takes as long as writing it.
    std::vector<Ref<UIImage>> pictures = {};
};

bool isFilm(const QUrl& file);
bool isGIF(const QUrl& file);

// Why there is nothing to share.
class ShareError final : public Error {
public:
    enum Code { fileError, unknown };
    explicit ShareError(Code code);
};
