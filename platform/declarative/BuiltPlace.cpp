/*
 * Makes views out of functions: the body of a description that has state, or a plain closure.
 * Either node makes a BuiltPlace, which calls contents() under watch and then shows the result.
 * Applying a new node and a change in a watched value both lead through refresh().
 */
#include "platform/declarative/BuiltPlace.h"

#include "platform/declarative/MenuContents.h"

void BuiltPlace::refresh() {
    View next;
    // Only the reading done by contents() itself is watched here; showing the result comes after.
    watching([&] { next = contents(); });
    show(next, surroundings);
}

namespace {

class DescribedNode final : public Node {
public:
    explicit DescribedNode(std::shared_ptr<const Description> description)
        : description(std::move(description)) {}

    std::unique_ptr<Place> makePlace() const override;
    // A description of the same type goes on from the former one, whatever its values are.
    bool continues(const Node& former) const override {
        const auto* other = dynamic_cast<const DescribedNode*>(&former);
        return other && other->description->type() == description->type();
    }
    // The cast is unchecked, so this may be asked only about a node for which continues() holds.
    bool equals(const Node& former) const override {
        return description->equals(*static_cast<const DescribedNode&>(former).description);
    }

    void addTo(MenuContents& menu) const override {
        // Each time the entries are built, the body gets a fresh state, not that of a place on the
        // screen.
        menu.add([this] { return Views{description->body(description->makeState())}; });
    }

    const std::shared_ptr<const Description> description;
};

class DescribedPlace final : public BuiltPlace {
protected:
    void apply(const Node* former) override {
        // State is made with the first node only and outlives later ones. It has to exist before
        // refresh(), which hands it to the body.
        if (!former) state = as<DescribedNode>().description->makeState();
        refresh();
    }
    View contents() override { return as<DescribedNode>().description->body(state); }

private:
    Ref<Object> state;
};

std::unique_ptr<Place> DescribedNode::makePlace() const {
    return std::make_unique<DescribedPlace>();
}

class LiveNode final : public Node {
public:
    explicit LiveNode(std::function<View()> build)
        : build(std::move(build)) {}
    std::unique_ptr<Place> makePlace() const override;

    const std::function<View()> build;
};

class LivePlace final : public BuiltPlace {
protected:
    View contents() override { return as<LiveNode>().build(); }
};

std::unique_ptr<Place> LiveNode::makePlace() const {
    return std::make_unique<LivePlace>();
}

} // namespace

View View::describedBy(std::unique_ptr<const Description> description) {
    return View(std::make_shared<DescribedNode>(std::move(description)));
}

View live(std::function<View()> build) {
    return View(std::make_shared<LiveNode>(std::move(build)));
}
