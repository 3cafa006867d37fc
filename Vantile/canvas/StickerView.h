#pragma once

#include "platform/ui/UIView.h"

#include <QImage>

#include <functional>

class CADisplayLink;
class UIImage;

// A sticker that can be peeled off its ground. Then it is nearer, over a soft shadow.
class StickerView final : public UIView {
public:
    // With `liftOff` it comes far up, else it only bends a little.
    StickerView(const Ref<UIImage>& image, const CGRect& frame, bool liftOff);
    ~StickerView() override;

    static constexpr double peelingTime = 0.8;
    bool isPeeledOff() const { return isUp; }
    void setPeeled(bool isPeeled, std::function<void()> completion = {});

protected:
    void didInit() override { show(0); }

private:
    void tick(const CADisplayLink& link);
    void show(double progress);

    const QImage sticker;
    const double lift;
    const Ref<UIView> reflection = make<UIView>();
    const Ref<UIView> picture = make<UIView>();
    Ref<CADisplayLink> link;
    bool isUp = false;
    // 0…1, where the movement began, and when.
    double shown = 0;
    double first = 0;
    std::optional<double> start;
    std::function<void()> ended;
};
