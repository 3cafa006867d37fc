#pragma once

#include "platform/layers/CALayer.h"
#include "platform/ui/UIViewAnimation.h"

#include <functional>
#include <map>
#include <memory>

// Writes to the layers of views, which an open animation block turns into movements.
class AnimationBlock {
public:
    enum class Property { position, bounds, transform, opacity, backgroundColor, path, fillColor, colors, locations };

    AnimationBlock(const UIViewAnimation& how, bool hasKeyframes, std::function<void(bool)> completion);
    ~AnimationBlock();
    AnimationBlock(const AnimationBlock&) = delete;
    AnimationBlock& operator=(const AnimationBlock&) = delete;

    static AnimationBlock* open() { return innermost; }
    // How changes of this moment are shown; none when at once.
    static const UIViewAnimation* animation();
    // Changes within `work` move in this part of the duration.
    void withKeyframe(double start, double duration, const std::function<void()>& work);

    // Outside of a block a new value ends the movement that is under way; an equal one changes nothing.
    template <class T, class Store>
    static void write(CALayer& layer, Property property, const T& now, const T& next, Store store) {
        if (innermost) {
            innermost->animate(layer, property, now == next, next, store);
        } else if (!(now == next)) {
            store();
            layer.removeAnimation(key(property));
        }
    }

private:
    // Told of the end of the last movement.
    struct Ending {
        ~Ending();
        std::function<void(bool)> completion;
        bool isFinished = true;
    };
    struct Track {
        Ref<CALayer> layer;
        std::vector<AnimationValue> values;
        std::vector<double> times;
    };

    static const QString& key(Property property);
    void animate(CALayer& layer, Property property, bool isEqual, const AnimationValue& next,
                 const std::function<void()>& store);
    void add(CALayer& layer, Property property, CAPropertyAnimation& animation) const;
    Ref<CABasicAnimation> movement(Property property) const;

    static AnimationBlock* innermost;

    AnimationBlock* const outer;
    const UIViewAnimation how;
    const bool hasKeyframes;
    const std::shared_ptr<Ending> ending;
    double keyframeStart = 0;
    double keyframeEnd = 1;
    std::map<std::pair<CALayer*, Property>, Track> tracks;
};
