#pragma once

#include "Vantile/toolbars/base/SmallToolbarType.h"
#include "platform/ui/UITableViewCell.h"

class BaseAdditionalInfo;
class CAShapeLayer;
class ObservableObject;
class Sticker;
class UIButton;
class UIImage;
class UIImageView;
class UILabel;

// Grey at rest; yellow and another symbol while on.
Ref<UIButton> makeLayerSwitch(const char* off, const char* on);

// What the rows of elements and of folders have in common: a picture, a name with signs of what was changed, and
// switches. A mask has a second line.
class LayerRow : public UITableViewCell {
public:
    static constexpr double lineHeight = 55;

    LayerRow();

    std::function<void()> editMaskHandler;
    // The row got a second line or lost it.
    std::function<void()> heightChanged;

    // The item with which the person is busy.
    void setFocused(bool isFocused);
    // The group of the row gets what is being dragged.
    void setIsDestination(bool isDestination);
    // Nothing parts it from what follows.
    void hideLine();

    void prepareForReuse() override;
    void layoutSubviews() override;

protected:
    // From now on `update` follows a change of any of them, once they all are done.
    void follow(const std::vector<Ref<ObservableObject>>& objects);
    virtual void update() = 0;

    // How many folders it lies in. The picture of a folder stands in line with what the folder holds.
    void setLevel(int level);
    virtual bool isFolder() const { return false; }
    enum class Fit { whole, fill };
    void showPicture(const Ref<UIImage>& picture, Fit fit, double cornerRadius);
    void showInfo(const std::vector<SmallToolbarType::Kind>& signs);
    void showMask(const BaseAdditionalInfo& settings);
    virtual Ref<BaseAdditionalInfo> settings() const = 0;

    Ref<UIButton> addSwitch(const char* off, const char* on, std::function<void()> pressed);

    const Ref<UILabel> titleLabel;
    const Ref<UIButton> lockButton, hideButton;
    virtual void toggleLocked() = 0;
    virtual void toggleHidden() = 0;
    // Where the picture begins, from the left end of the panel.
    double pictureX() const;
    // How far the contents of the cell begin behind that end.
    double shift() const { return contentView()->frame().minX(); }
    // Counted from the right end.
    void placeSwitch(UIButton& button, int place, double line = 0) const;

private:
    double switchX(int place) const;
    void updateSoon();
    void showState();

    const Ref<UIView> ground;
    const Ref<UIImageView> imageView;
    std::vector<Ref<UIImageView>> infoViews;
    // The line of the mask.
    const Ref<UIImageView> maskImageView;
    const Ref<UILabel> maskTitleLabel;
    const Ref<UIButton> editMaskButton, hideMaskButton;
    const Ref<CAShapeLayer> hook;
    Tokens subscriptions;
    int level = 0;
    bool hasLine = false, hasMask = false, isFocused = false, isDestination = false, isWaiting = false;
};
