#pragma once

#include "Vantile/video/ThumbnailStore.h"
#include "Vantile/video/model/StripSegment.h"
#include "platform/ui/UICollectionView.h"

#include <set>

class AVAssetImageGenerator;

// A strip with small pictures of clips that follow each other. Each clip is as long as its part of the whole time.
class AssetVideoScrollView final : public UICollectionView,
                                   public UICollectionViewDataSource,
                                   public UICollectionViewDelegate {
public:
    using Clip = StripSegment;

    explicit AssetVideoScrollView(const CGRect& frame = {});
    ~AssetVideoScrollView() override;

    // Across that width. The strip has its height by then. Pictures are made anew only when the clips or the height
    // change.
    void setSegments(const std::vector<Clip>& clips, double width);

    int numberOfItems(UICollectionView&, int section) override;
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath item) override;

private:
    class ThumbnailCell;
    struct Segment {
        Clip clip;
        CGSize thumbnailSize;
        Ref<ThumbnailStore> store;
        // Asked for and not answered yet.
        std::set<ThumbnailStore::TimeKey> requested = {};
        // Once asked for ahead of the others.
        std::set<ThumbnailStore::TimeKey> hurried = {};
        double lastCellWidth = 1;
    };
    struct Cell {
        int segment;
        ThumbnailStore::TimeKey time;
        bool isFirst, isLast;
    };

    void cancelGenerators();
    void relayout(double width, double totalSeconds);
    std::vector<IndexPath> itemsInSight() const;
    void requestThumbnails(int segment);
    // Asks for the pictures in sight first: all of a long film may take a while.
    void hurryVisibleThumbnails();
    void generateThumbnails(const std::vector<CMTime>& times, int segment, bool isInSight);
    void receive(const Ref<UIImage>& image, ThumbnailStore::TimeKey key, int segment);
    void show(const Cell& cell, ThumbnailCell& view) const;

    std::vector<Segment> segments;
    std::vector<QString> contentSignature;
    std::vector<Cell> cells;
    bool hasNewCells = false;
    // Of segments, ahead of the others, and not answered yet.
    std::set<std::pair<int, ThumbnailStore::TimeKey>> urgent;
    std::vector<Ref<AVAssetImageGenerator>> activeGenerators;
    // Grows with each change of the clips: later answers belong to nobody.
    int generation = 0;
};
