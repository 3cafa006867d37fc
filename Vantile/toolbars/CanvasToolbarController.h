#pragma once

#include "Vantile/document/CanvasType.h"
#include "Vantile/toolbars/base/ToolbarController.h"
#include "platform/ui/UICollectionView.h"

class CustomCanvasSizeView;

// The editor, which gives the pages their shape.
class CanvasToolbarDelegate {
public:
    // `customSize` only counts for a page with a size of its own.
    virtual void canvasToolbarDidSelect(CanvasType type, CGSize customSize) = 0;
    // By a key.
    virtual void canvasToolbarDidFinish() {}

protected:
    ~CanvasToolbarDelegate() = default;
};

// The shapes that a page can have, in a row. For a size of one's own, fields take their place.
class CanvasToolbarController final : public BasePullUpSheetController,
                                      public UICollectionViewDataSource,
                                      public UICollectionViewDelegate {
public:
    CanvasToolbarController();
    ~CanvasToolbarController() override;

    // To be set before the sheet is shown.
    Weak<CanvasToolbarDelegate> delegate;
    std::vector<CanvasType> canvasTypes;
    CanvasType currentCanvas = CanvasType::canvas9x16;
    CGSize currentCustomSize{1080, 1920};
    // Of the photo or film on the page.
    CGSize originalSize{1080, 1920};

    // The page has got another one by undo.
    void showCanvas(CanvasType type);

    CGSize preferredSize() const override;
    // With all shapes side by side.
    double rowWidth() const;

    bool canBecomeFirstResponder() const override { return true; }
    Ref<UIView> inputAccessoryView() override;
    // Esc leads back from the fields, then to the page.
    bool keyPressed(const UIKey& key) override;
    // With the size that stands in the fields.
    void prepareForSave(const std::function<void()>& completion) override;
    void viewWillDisappear(bool animated) override;

protected:
    void viewDidLoad() override;
    void viewDidLayoutSubviews() override;

private:
    int numberOfItems(UICollectionView&, int) override { return int(canvasTypes.size()); }
    Ref<UICollectionViewCell> cellForItem(UICollectionView&, IndexPath item) override;
    CGSize sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath item) override;
    void didSelectItem(UICollectionView&, IndexPath item) override;

    void selectCurrentCanvas();
    void askForCustomSize();
    void showFields();
    void setShowsCustomSize(bool shows);
    void tell();

    const Ref<UICollectionView> collectionView;
    const Ref<CustomCanvasSizeView> customSizeView;
    CanvasType previousCanvas = CanvasType::canvas9x16;
    bool showsCustomSize = false;
};
