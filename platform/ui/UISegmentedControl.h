#pragma once

#include "platform/graphics/TextAttributes.h"
#include "platform/ui/ChoiceRow.h"
#include "platform/ui/UIControl.h"

#include <map>

class UIImage;

// One of a few things that exclude each other, side by side.
class UISegmentedControl : public UIControl, public ChoiceRow {
public:
    static constexpr int noSegment = -1;

    explicit UISegmentedControl(const QStringList& titles = {});
    explicit UISegmentedControl(const std::vector<Ref<UIImage>>& images);

    int numberOfSegments() const { return int(segments.size()); }
    void insertSegment(const QString& title, int index);
    void insertSegment(const Ref<UIImage>& image, int index);
    // For those who cannot see its picture.
    void setNameForSegment(const QString& name, int index);
    void removeSegment(int index);
    void removeAllSegments();
    QString titleForSegment(int index) const;

    int selectedSegmentIndex() const { return selected; }
    void setSelectedSegmentIndex(int index);

    void setSelectedSegmentTintColor(const UIColor& color);
    // For the normal and the selected state.
    void setTitleTextAttributes(const TextAttributes& attributes, unsigned state);

    CGSize intrinsicContentSize() const override;
    CGSize sizeThatFits(CGSize) const override { return intrinsicContentSize(); }
    void layoutSubviews() override;
    // Arrows choose the neighbour.
    bool keyPressed(const UIKey& key) override;

    std::vector<Ref<UIView>> accessibilityChoices() const override;
    int accessibilityChosen() const override { return selected; }
    void chooseByName(int index) override { choose(index); }

protected:
    void stateDidChange() override;
    bool beginTracking(const UITouch& touch) override;
    void continueTracking(const UITouch& touch) override;
    void endTracking(const UITouch* touch) override;

private:
    struct Segment {
        QString title;
        Ref<UIImage> image;
        // A label or an image view.
        Ref<UIView> view;
    };

    void insert(Segment segment, int index);
    CGRect place(int index) const;
    int segmentAt(const UITouch& touch) const;
    // Moves the thumb, which a finger may do before anything is chosen.
    void show(int index, bool animated);
    void choose(int index);
    void style();

    const Ref<UIView> thumb;
    std::vector<Segment> segments;
    std::map<unsigned, TextAttributes> looks;
    int selected = noSegment;
    int shown = noSegment;
};
