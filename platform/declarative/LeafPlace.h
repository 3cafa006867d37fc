#pragma once

#include "platform/declarative/Place.h"
#include "platform/declarative/ViewTree.h"
#include "platform/ui/UIView.h"

// A place that is seen by one classic view, which lives as long as the place.
template <class V>
class LeafPlace : public Place {
public:
    void collectViews(std::vector<Ref<UIView>>& views) override { views.push_back(view); }

protected:
    explicit LeafPlace(Ref<V> view)
        : view(std::move(view)) {}

    // The measures may change with the node.
    void apply(const Node* former) override {
        show();
        if (former) invalidateLayout();
    }
    virtual void show() = 0;
    CGSize measure(const Proposal& proposal) override { return proposal.size(); }
    void arrange(const CGRect& area, const Proposal&) override { view->setFrame(area); }

    const Ref<V> view;
};
