#include "platform/declarative/Representable.h"

#include "platform/declarative/Place.h"
#include "platform/declarative/ViewTree.h"
#include "platform/ui/UINavigationController.h"

namespace {

class RepresentedNode final : public Node {
public:
    explicit RepresentedNode(std::shared_ptr<const Representation> representation)
        : representation(std::move(representation)) {}
    std::unique_ptr<Place> makePlace() const override;
    bool continues(const Node& former) const override {
        const auto* other = dynamic_cast<const RepresentedNode*>(&former);
        return other && other->representation->type() == representation->type();
    }

    const std::shared_ptr<const Representation> representation;
};

class RepresentedPlace final : public Place {
public:
    ~RepresentedPlace() override {
        if (!controller) return;
        controller->willMoveToParent(nullptr);
        view->removeFromSuperview();
        controller->removeFromParent();
    }

    void collectViews(std::vector<Ref<UIView>>& views) override { views.push_back(view); }

protected:
    void apply(const Node* former) override {
        const Representation& now = *as<RepresentedNode>().representation;
        if (!former) {
            coordinator = now.makeCoordinator();
            made = now.make(coordinator);
            controller = ::as<UIViewController>(made);
            if (controller) adopt();
            view = controller ? controller->view() : ::as<UIView>(made);
        }
        refresh();
    }
    void refresh() override {
        watching([this] { as<RepresentedNode>().representation->update(*made, coordinator); });
        // What a person chooses changes a control before anybody is told.
        const CGSize former = std::exchange(knownSize, view->intrinsicContentSize());
        if (knownSize != former) invalidateLayout();
    }
    CGSize measure(const Proposal& proposal) override {
        const CGSize own = view->intrinsicContentSize();
        const auto measure = [](std::optional<double> room, double wanted) {
            return room.value_or(wanted == UIView::noIntrinsicMetric ? 10 : wanted);
        };
        return {measure(proposal.width, own.width), measure(proposal.height, own.height)};
    }
    void arrange(const CGRect& area, const Proposal&) override {
        if (::as<UINavigationController>(made)) return spread(area);
        view->setFrame(area);
    }

private:
    // A stack of screens runs on beneath bars, and each screen keeps clear of them. It knows of the classic ones by
    // itself, but not of those that views put there.
    void spread(const CGRect& area) {
        const Room around = room();
        const CGRect whole = spreadUnderBars(area, around);
        const UIEdgeInsets& known = around.holder->safeAreaInsets();
        const auto more = [](double covered, double known) { return std::max(covered - known, 0.0); };
        view->setFrame(whole);
        controller->setAdditionalSafeAreaInsets(
            {more(area.minY() - whole.minY(), known.top), more(area.minX() - whole.minX(), known.left),
             more(whole.maxY() - area.maxY(), known.bottom), more(whole.maxX() - area.maxX(), known.right)});
    }

    // The controller becomes a part of the one that shows the tree.
    void adopt() {
        UIViewController* const parent = tree->controller();
        if (!parent) return;
        parent->addChild(controller);
        tree->afterUpdate([child = controller] {
            if (child->parent()) child->didMoveToParent(child->parent());
        });
    }

    Ref<Object> coordinator, made;
    Ref<UIViewController> controller;
    Ref<UIView> view;
    CGSize knownSize;
};

std::unique_ptr<Place> RepresentedNode::makePlace() const {
    return std::make_unique<RepresentedPlace>();
}

} // namespace

View View::representedBy(std::unique_ptr<const Representation> representation) {
    return View(std::make_shared<RepresentedNode>(std::move(representation)));
}
