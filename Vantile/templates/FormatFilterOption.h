#pragma once

#include "platform/declarative/View.h"

#include <array>
#include <optional>

struct AspectRatioFilterOptions;
struct SearchModel;

// A shape that templates have, by which they can be filtered.
struct FormatFilterOption {
    int id;
    const char* ratioLabel;
    double ratioValue; // width divided by height
    const char* systemImage;

    static const std::array<FormatFilterOption, 6> all;

    bool operator==(const FormatFilterOption&) const = default;
};

// "9:16 1:1", in the order of the formats.
QString formatLabels(const std::vector<int>& ids);

// A title such as "16 x 9" names a format and no subject.
bool isFormatLabel(const QString& title);

// The aspect ratio of the first chosen format; nothing when none is chosen.
std::optional<AspectRatioFilterOptions> aspectRatioOptions(const std::vector<int>& ids);

// Asks for a page of published templates.
SearchModel formatSearchModel(const std::optional<AspectRatioFilterOptions>& aspectRatio, qint64 offset, qint64 limit);

// A menu in a bar that chooses one format, or all.
struct FormatFilterMenuButton {
    Binding<std::vector<int>> selectedIds;
    Action onSelectionChanged = {};

    View body() const;
};
