#include "platform/ui/SectionViewPool.h"

void SectionViewPool::add(const QString& kind, const QString& identifier, std::function<Ref<UIView>()> makeView) {
    kinds[{kind, identifier}].makeView = std::move(makeView);
}

Ref<UIView> SectionViewPool::take(const QString& kind, const QString& identifier) {
    const auto found = kinds.find({kind, identifier});
    if (found == kinds.end()) return nullptr;
    // Some were only measured.
    std::erase_if(taken, [](const auto& each) { return each.first.isGone(); });
    auto& idle = found->second.idle;
    const Ref<UIView> view = idle.empty() ? found->second.makeView() : idle.back();
    if (!idle.empty()) idle.pop_back();
    taken[view] = found->first;
    return view;
}

void SectionViewPool::giveBack(const Ref<UIView>& view) {
    if (taken.empty()) return;
    const auto found = taken.find(view);
    if (found == taken.end()) return;
    kinds[found->second].idle.push_back(view);
    taken.erase(found);
}
