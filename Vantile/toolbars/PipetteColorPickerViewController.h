#pragma once

#include "platform/graphics/UIColor.h"
#include "platform/ui/UIViewController.h"

#include <optional>

class UIImage;
class UIImageView;
class UIPanGestureRecognizer;
class UITapGestureRecognizer;

// The eyedropper: takes a colour out of a picture. A loupe shows what lies under its middle. To be shown in a
// navigation controller, which whoever opened it closes.
class PipetteColorPickerViewController final : public UIViewController {
public:
    explicit PipetteColorPickerViewController(const Ref<UIImage>& image);

    // With no colour, the person has changed their mind.
    std::function<void(const std::optional<UIColor>&)> completion;

    // Arrows move the loupe, with Shift farther; Enter takes the colour.
    bool keyPressed(const UIKey& key) override;

protected:
    void viewDidLoad() override;
    void viewDidLayoutSubviews() override;

private:
    void done();
    void tapped(UITapGestureRecognizer& recognizer);
    void panned(UIPanGestureRecognizer& recognizer);
    // All places are in the view.
    void moveLoupe(CGPoint place);
    CGRect pictureFrame() const;
    std::optional<UIColor> colorAt(CGPoint place) const;

    const Ref<UIImage> image;
    const Ref<UIImageView> imageView;
    const Ref<UIView> loupe, colorRing;
    CGPoint panStart;
    bool isLoupePlaced = false;
};
