#pragma once

#include "Vantile/toolbars/SmallColorCell.h"
#include "platform/ui/UICollectionView.h"

class SmallColorPickerView;
class UIColorPickerViewController;
class UIImage;
class UILabel;

// Whoever a colour is chosen for.
class ColorViewDelegate {
public:
    virtual void colorChanged(const std::optional<Gradient>& color) = 0;
    // Of the system's picker.
    virtual void colorPickerWillOpen() {}
    virtual void colorPickerDidClose() {}

protected:
    ~ColorViewDelegate() = default;
};

// Discs to choose a colour from. Before them stand "no color", pale while there is none, and the ways to any other
// colour: the wheel and, in a toolbar that knows its page, the eyedropper.
class SmallColorPickerView final : public UIView, public UICollectionViewDataSource, public UICollectionViewDelegate {
public:
    explicit SmallColorPickerView(const CGRect& frame = {});

    Weak<ColorViewDelegate> delegate;

    const std::optional<Gradient>& currentColor() const { return current; }
    // Tells nobody.
    void setCurrentColor(const std::optional<Gradient>& color);
    // The same, and scrolls nowhere.
    void markColor(const std::optional<Gradient>& color);
    void setAvailableColors(std::vector<Gradient> colors);
    void setColorPickerAvailable(bool isAvailable);
    // In one row, if the panel lies below the page. Beside it, all colours are in sight.
    void setUseHorizontalDirection(bool isHorizontal);
    // Of what it shows.
    double heightIn(double width) const;
    // The colours are the person's own: a long press takes one away in place of keeping it.
    bool editAvalible = false;

    int numberOfItems(UICollectionView&, int section) override;
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;
    Ref<UIContextMenuConfiguration> contextMenuForItem(UICollectionView&, IndexPath item, CGPoint place) override;

    void didMoveToWindow() override;
    void layoutSubviews() override;

    const Ref<UICollectionView> collectionView;

private:
    bool isRow() const;
    SmallColorCell::Role roleOf(IndexPath item) const;
    int colorsIndex() const { return 1 + (hasPicker ? 1 : 0) + (hasEyedropper() ? 1 : 0); }
    bool hasEyedropper() const { return hasPicker && pagePicture; }
    void reload();
    void arrange();
    void keepPlace();
    void selectCurrentColorCell(bool scrolls);
    void take(const std::optional<Gradient>& color);
    void choose(const std::optional<Gradient>& color);
    std::optional<UIColor> plainColor() const;
    void openSystemColorPicker();
    void openEyedropper();

    // How one's own colours come there, while there are none.
    const Ref<UILabel> note;
    std::vector<Gradient> colors;
    std::optional<Gradient> current;
    Weak<UIColorPickerViewController> wheel;
    bool hasPicker = false;
    bool prefersRow = false;
    // Where it was scrolled to when it came.
    bool isPlaced = false;
    // Of the toolbar around.
    std::function<Ref<UIImage>()> pagePicture;
};
