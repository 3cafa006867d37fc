#pragma once

#include "platform/ui/UICollectionViewLayout.h"

// Items in lines, each as full as it gets. Full lines spread what is left over between their items; the last one has
// the same gaps, so that its items stand below the others. The delegate of the collection view may answer for single
// items and sections.
class UICollectionViewFlowLayout : public UICollectionViewLayout {
public:
    enum class ScrollDirection { vertical, horizontal };

    ScrollDirection scrollDirection() const { return direction; }
    void setScrollDirection(ScrollDirection next) { set(direction, next); }
    CGSize itemSize() const { return size; }
    void setItemSize(CGSize next) { set(size, next); }
    double minimumInteritemSpacing() const { return itemSpacing; }
    void setMinimumInteritemSpacing(double next) { set(itemSpacing, next); }
    double minimumLineSpacing() const { return lineSpacing; }
    void setMinimumLineSpacing(double next) { set(lineSpacing, next); }
    const UIEdgeInsets& sectionInset() const { return insets; }
    void setSectionInset(const UIEdgeInsets& next) { set(insets, next); }
    // Only their length in the direction of scrolling counts. Without one there are no headers or footers.
    CGSize headerReferenceSize() const { return headerSize; }
    void setHeaderReferenceSize(CGSize next) { set(headerSize, next); }
    CGSize footerReferenceSize() const { return footerSize; }
    void setFooterReferenceSize(CGSize next) { set(footerSize, next); }

    void prepare() override;
    CGSize collectionViewContentSize() const override;
    std::vector<UICollectionViewLayoutAttributes> layoutAttributesForElements(const CGRect& rect) override;
    UICollectionViewLayoutAttributes layoutAttributesForItem(IndexPath item) override;
    bool shouldInvalidateLayout(CGSize before, CGSize now) const override;

private:
    // Measures along the direction of scrolling, and across it.
    struct Line {
        IndexPath first;
        int count = 0;
        double begin = 0;
        double thickness = 0;
        double lead = 0;
        double gap = 0;
        double end() const { return begin + thickness; }
    };
    struct SectionEnd {
        ListElement::Kind kind;
        int section;
        double begin;
        double length;
    };

    template <class T>
    void set(T& member, const T& next) {
        if (member == next) return;
        member = next;
        invalidateLayout();
    }
    double along(CGSize of) const { return direction == ScrollDirection::vertical ? of.height : of.width; }
    double across(CGSize of) const { return direction == ScrollDirection::vertical ? of.width : of.height; }
    CGRect rect(double along, double across, CGSize size) const;
    void addEnd(ListElement::Kind kind, int section, CGSize size);
    void addLines(int section, const UIEdgeInsets& insets, double itemSpacing, double lineSpacing);
    void append(const Line& line, std::vector<UICollectionViewLayoutAttributes>& to) const;

    ScrollDirection direction = ScrollDirection::vertical;
    CGSize size{50, 50};
    double itemSpacing = 10, lineSpacing = 10;
    UIEdgeInsets insets;
    CGSize headerSize, footerSize;

    double room = 0;
    double length = 0;
    std::vector<std::vector<CGSize>> sizes;
    std::vector<Line> lines;
    std::vector<SectionEnd> ends;
};
