#pragma once

#include "composition/VideoConfiguration.h"

#include <algorithm>
#include <functional>

// What a keyframe can say about a picture. Between two of them the numbers change evenly.

struct TransformKeyframeValue {
    double scale = 1;
    double rotation = 0;
    CGPoint translation;

    // Around the middle of the picture.
    static Ref<CIImage> applyEffect(const Ref<CIImage>& image, const TransformKeyframeValue& from,
                                    const TransformKeyframeValue& to, double tween);
};

struct OpacityKeyframeValue {
    double opacity = 1;

    static Ref<CIImage> applyEffect(const Ref<CIImage>& image, const OpacityKeyframeValue& from,
                                    const OpacityKeyframeValue& to, double tween);
};

// Moves or fades the picture of an item while it is seen. Before the first keyframe it comes from where the picture is
// by itself, after the last it stays.
template <class Value>
class KeyframeVideoConfiguration final : public VideoConfigurationProtocol {
public:
    struct Keyframe : Object {
        Keyframe(CMTime time, const Value& value)
            : time(time)
            , value(value) {}

        // Since the item began.
        const CMTime time;
        Value value;
        // Of the way to this keyframe.
        std::function<double(double)> timingFunction;
    };

    const std::vector<Ref<Keyframe>>& keyframes() const { return sorted; }
    void insert(const Ref<Keyframe>& keyframe) {
        sorted.insert(std::ranges::upper_bound(sorted, keyframe->time, {}, [](const auto& each) { return each->time; }),
                      keyframe);
    }
    void remove(const Ref<Keyframe>& keyframe) { std::erase(sorted, keyframe); }
    void removeAllKeyframes() { sorted.clear(); }
    void removeKeyframes(const CMTimeRange& range) {
        std::erase_if(sorted, [&](const auto& each) { return range.contains(each->time); });
    }

    Ref<KeyframeVideoConfiguration> copy() const {
        const auto copy = make<KeyframeVideoConfiguration>();
        for (const Ref<Keyframe>& each : sorted) {
            copy->sorted.push_back(make<Keyframe>(each->time, each->value));
            copy->sorted.back()->timingFunction = each->timingFunction;
        }
        return copy;
    }

    Ref<CIImage> applyEffect(const Ref<CIImage>& image, const VideoConfigurationEffectInfo& info) override {
        if (sorted.empty()) return image;
        const CMTime time = info.time - info.timeRange.start;
        const auto next = std::ranges::find_if(sorted, [&](const auto& each) { return each->time >= time; });
        const auto target = next == sorted.end() ? next - 1 : next;
        const Keyframe* former = target == sorted.begin() ? nullptr : target[-1].get();
        const CMTime start = former ? former->time : CMTime::zero;
        const CMTime way = (*target)->time - start;
        double tween = way > CMTime::zero ? std::min((time - start).seconds() / way.seconds(), 1.0) : 1;
        if ((*target)->timingFunction) tween = (*target)->timingFunction(tween);
        return Value::applyEffect(image, former ? former->value : Value(), (*target)->value, tween);
    }

private:
    std::vector<Ref<Keyframe>> sorted;
};
