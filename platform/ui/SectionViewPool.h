#pragma once

#include "platform/ui/UIView.h"

#include <functional>
#include <map>

// Makes the views that a list puts around its sections, and keeps those that went out of sight.
class SectionViewPool {
public:
    void add(const QString& kind, const QString& identifier, std::function<Ref<UIView>()> makeView);
    Ref<UIView> take(const QString& kind, const QString& identifier);
    // Views that were made elsewhere are left alone.
    void giveBack(const Ref<UIView>& view);

private:
    using Key = std::pair<QString, QString>;
    struct Views {
        std::function<Ref<UIView>()> makeView;
        std::vector<Ref<UIView>> idle;
    };
    std::map<Key, Views> kinds;
    std::map<Weak<UIView>, Key> taken;
};
