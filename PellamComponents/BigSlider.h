#pragma once

#include "PellamComponents/SliderComponent.h"

class SliderTitleModel;
class UIGestureRecognizer;
class UIHostingController;
class UIImage;
class UIImageView;
class UILabel;

// The slider of panels, under a title with its value. It grows while it is dragged, and the value follows the thumb. A
// tap on the value in the title leads to where it is typed.
class BigSlider final : public SliderComponent {
public:
    explicit BigSlider(const CGRect& frame = {});
    ~BigSlider() override;

    // A text, or the key of one.
    Observed<QString> title;
    // Whether the setting has no effect at the moment.
    Observed<bool> isIgnored = false;
    // Values at which the thumb snaps in, beside the bounds.
    Observed<std::vector<double>> additionalPoints;
    // At the ends of the track while it is dragged. Without them a minus and a plus stand there.
    Observed<Ref<UIImage>> leftImage, rightImage;
    // Offered where the value is typed.
    std::vector<double> quickValues;
    // For a slider whose way is not even: the number that people know, and the value for it.
    struct Scale {
        std::function<double(double value)> number;
        std::function<double(double number)> value;
    };
    std::optional<Scale> scale;

    CGSize intrinsicContentSize() const override;
    void layoutSubviews() override;

protected:
    void didInit() override;
    void updateUI(bool animated) override;
    void stateDidChange() override;
    std::unique_ptr<FocusRing> makeFocusRing() const override;

private:
    void touched(UIGestureRecognizer& gesture);
    void setDragged(bool isDragged);
    double valueAt(double x) const;
    bool isSnapPoint(double value) const;
    void showValueInput();

    double thumbWidth() const;
    // Of the middle of the thumb.
    double placeOf(double percent) const;
    void layOutTrack();
    void updateAdditionalViews();
    void showImages();

    const Ref<SliderTitleModel> titleModel;
    // Only lends its view.
    Ref<UIHostingController> titleHost;
    const Ref<UILabel> number;
    const Ref<UIView> room, track, fill, thumb;
    const Ref<UIImageView> leftView, rightView;
    struct Dot {
        double percent;
        Ref<UIView> view;
    };
    std::vector<Dot> dots;
    bool isDragged = false;
};
