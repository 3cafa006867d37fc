#pragma once

#include "Vantile/catalogue/model/CollageItem.h"
#include "gradients/Gradient.h"
#include "platform/foundation/CMTime.h"
#include "platform/graphics/Geometry.h"

#include <QUrl>

#include <memory>
#include <optional>
#include <vector>

class AVURLAsset;
class Coder;
class UIImage;

// A cell of a collage: a photo or a film.
class CollageInfoItem : public Object {
public:
    enum class CollageInfoItemType { image, video };
    friend constexpr auto rawTexts(CollageInfoItemType) { return std::array{"image", "video"}; }

    // In the photo library. Old projects have it; it is not written any more.
    std::optional<QString> assetID;
    // Where the file lies as long as the cell belongs to no project.
    std::optional<QUrl> tempPath;
    QString fileName;
    // The page gives it to its cells.
    std::optional<QUrl> projectURL;
    CollageInfoItemType type = CollageInfoItemType::image;
    // The part of a film that is played.
    std::optional<CMTimeRange> timeRange;
    // Which cell of the layout it fills. Old projects don't tell: there, none before it is empty.
    std::optional<int> cell;

    // What `loadMedia` has found.
    Ref<UIImage> image;
    Ref<UIImage> previewImage;
    Ref<AVURLAsset> asset;

    // Trimmed or without colours: whoever chooses the photo or film for another cell wants it as it is in the library.
    bool isChanged = false;

    // Removes the file at `tempPath` when nobody knows it any more.
    std::shared_ptr<const void> leftover;

    // Nothing while it belongs nowhere.
    std::optional<QUrl> file() const;
    // Of the same file.
    Ref<CollageInfoItem> copy() const;

    // A photo is read once; a film is opened when it is first used.
    void loadMedia();
    // As it is seen; without area as long as nothing is loaded.
    CGSize mediaSize() const;

    void fields(Coder& c);
};

// Several photos and films in one element. Whoever holds the same object sees the same collage.
class CollageInfo : public Object {
public:
    CollageItem collageTemplateID;
    std::vector<Ref<CollageInfoItem>> items;
    std::vector<CGAffineTransform> transforms;
    // For which the layout was made.
    CGSize canvasSize;
    Gradient borderColor;
    double borderWidth = 0;
    double cornerRadius = 0;

    void fields(Coder& c);
};

// The files that an element keeps in its project's folder: its own and those of its collage.
std::vector<QString> mediaFileNames(const QString& own, const Ref<CollageInfo>& collage);
