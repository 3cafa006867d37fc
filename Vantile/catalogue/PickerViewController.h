#pragma once

#include "platform/ui/UIViewController.h"

#include <set>

class PickerViewButton;

// Opens what a person wants to add to the page. The sheet is gone by then.
class NodePickerViewDelegate {
public:
    virtual void pickerDidChooseFonts() {}
    virtual void pickerDidChooseStickers() {}
    virtual void pickerDidChoosePhotoSticker() {}
    virtual void pickerDidChooseDrawing() {}
    // "fonts_pairs" or "fonts_styles".
    virtual void pickerDidChooseComponents(const QString& /*category*/) {}
    virtual void pickerDidChooseBackgrounds() {}
    virtual void pickerDidChooseAsset() {}
    virtual void pickerDidChooseCollage() {}
    virtual void pickerDidChooseCalendar() {}

protected:
    ~NodePickerViewDelegate() = default;
};

// A sheet with everything that can be added to a page.
class PickerViewController final : public UIViewController {
public:
    // Without all components it has one row, for editors that offer only these.
    explicit PickerViewController(bool allComponentsAllowed = true);

    Weak<NodePickerViewDelegate> delegate;
    // What the first row offers.
    enum class Tile { fonts, stickers, photoSticker, asset, collage };
    std::set<Tile> tiles{Tile::fonts, Tile::stickers, Tile::photoSticker, Tile::asset, Tile::collage};

    double contentHeight() const { return allComponentsAllowed ? 500 : 166; }

protected:
    void viewDidLoad() override;

private:
    using Choice = std::function<void(NodePickerViewDelegate&)>;
    void add(const Ref<PickerViewButton>& button, const CGRect& frame, Choice choice);
    void addTiles();
    void addCards();
    void addBackgrounds();
    void choose(const Choice& choice);

    const bool allComponentsAllowed;
};
