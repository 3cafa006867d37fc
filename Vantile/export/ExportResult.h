#pragma once

#include "platform/foundation/Error.h"

#include <QUrl>

#include <array>
#include <vector>

enum class ExportType { image, gif, video, sticker };
constexpr auto rawTexts(ExportType) {
    return std::array{"image", "gif", "video", "sticker"};
}

// What an export has made.
struct ExportResult {
    ExportType type;
    // One, or a picture of each page.
    std::vector<QUrl> files;
};

// Why there is nothing to share.
class ShareError final : public Error {
public:
    enum Code { fileError, unknown };
    explicit ShareError(Code code);
};
