#pragma once

#include "platform/ui/UIView.h"

#include <map>

enum class NSLayoutConstraintAxis { horizontal, vertical };

// Views in a row or a column. Each is as long as it asks to be, by its pins for width and height or by its contents;
// hidden ones take no room.
class UIStackView : public UIView {
public:
    using Axis = NSLayoutConstraintAxis;
    // Across the axis.
    enum class Alignment { fill, leading, center, trailing };
    enum class Distribution { fill, fillEqually };

    explicit UIStackView(const std::vector<Ref<UIView>>& arrangedSubviews = {});

    const std::vector<Ref<UIView>>& arrangedSubviews() const { return arranged; }
    void addArrangedSubview(const Ref<UIView>& view) { insertArrangedSubview(view, arranged.size()); }
    void insertArrangedSubview(const Ref<UIView>& view, std::size_t index);
    void removeArrangedSubview(const Ref<UIView>& view);

    Axis axis() const { return direction; }
    void setAxis(Axis axis) { set(direction, axis); }
    void setAlignment(Alignment alignment) { set(across, alignment); }
    void setDistribution(Distribution next) { set(distribution, next); }
    double spacing() const { return gap; }
    void setSpacing(double spacing) { set(gap, spacing); }
    // Instead of the usual spacing.
    void setCustomSpacing(double spacing, const UIView& after);
    // Whether the views keep to the layout margins, which a stack has none of by itself, or reach to the edges.
    void setLayoutMarginsRelativeArrangement(bool isRelative);
    // In a column, spacings lead from the last line of a text to the first line of the next.
    void setBaselineRelativeArrangement(bool isRelative) { set(fromBaseline, isRelative); }
    // The one that gets what the others leave, or gives what they need. Without it that is any view that asks for no
    // length, or else the last one.
    void setStretchedSubview(const Ref<UIView>& view) { set(stretched, Weak<UIView>(view)); }

    CGSize intrinsicContentSize() const override;
    double intrinsicHeight(double width) const override;
    CGSize sizeThatFits(CGSize) const override { return intrinsicContentSize(); }
    void layoutSubviews() override;
    bool arranges(const UIView& subview) const override;
    void layoutMarginsDidChange() override;
    void willRemoveSubview(const Ref<UIView>& view) override { removeArrangedSubview(view); }

private:
    // A view that can be seen, along the axis and across it.
    struct Place {
        Ref<UIView> view;
        double length;
        double breadth;
    };

    template <class T>
    void set(T& member, const T& value) {
        if (member == value) return;
        member = value;
        setNeedsLayout();
        invalidateIntrinsicContentSize();
    }
    // As the views ask for it, in a column as wide as this.
    std::vector<Place> wanted(double width) const;
    void fill(std::vector<Place>& places, double length) const;
    // Behind the place with this index.
    double gapAfter(const std::vector<Place>& places, std::size_t index) const;
    double gaps(const std::vector<Place>& places) const;
    CGSize sizeOf(const std::vector<Place>& places) const;

    std::vector<Ref<UIView>> arranged;
    std::map<Weak<const UIView>, double> customGaps;
    Weak<UIView> stretched;
    Axis direction = Axis::horizontal;
    Alignment across = Alignment::fill;
    Distribution distribution = Distribution::fill;
    double gap = 0;
    UIEdgeInsets room;
    bool usesMargins = true;
    bool fromBaseline = false;
};
