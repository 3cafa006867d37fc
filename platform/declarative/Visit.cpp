/*
 * Makes views that act on coming into sight, on leaving it or on a changed value, and views that
 * keep a task running while they are seen. Each modifier wraps the view in a node, the node makes
 * a place, and the place shows the content. Places for sight and for tasks also enter themselves
 * in the tree, and when asked they compare what they last reported with what holds now. Handlers
 * are handed to a list or to the tree to be run later; only a task whose key changed is restarted
 * on the spot.
 */
#include "platform/declarative/Visit.h"

#include "platform/declarative/ViewTree.h"

Visit::~Visit() {
    // Does nothing if the subclass has already ended watching. By now farewell() would be the
    // empty one of this class.
    endWatching();
}

void Visit::beginWatching() {
    if (!std::exchange(isWatching, true)) tree->add(*this);
}

void Visit::endWatching() {
    if (!std::exchange(isWatching, false)) return;
    tree->remove(*this);
    // Once out of the tree's list it is not asked again, so a place that goes while in sight
    // leaves its farewell here.
    if (std::exchange(there, false)) tree->afterDisappearing(farewell());
}

void Visit::leaveIfGone(bool isTreeShown, std::vector<Action>& handlers) {
    // In a hidden tree nothing counts as there, whatever isPresent() says.
    if (!there || (isTreeShown && isPresent())) return;
    there = false;
    handlers.push_back(farewell());
}

void Visit::arriveIfThere(bool isTreeShown, std::vector<Action>& handlers) {
    if (there || !isTreeShown || !isPresent()) return;
    there = true;
    handlers.push_back(arrival());
}

namespace {

class EventNode final : public Node {
public:
    EventNode(const View& content, const Action& arrival, const Action& farewell)
        : content(content)
        , arrival(arrival)
        , farewell(farewell) {}
    std::unique_ptr<Place> makePlace() const override;

    const View content;
    const Action arrival, farewell;
};

class EventPlace final : public Visit {
public:
    ~EventPlace() override { endWatching(); }

protected:
    void apply(const Node*) override {
        show(as<EventNode>().content, surroundings);
        beginWatching();
    }
    Action arrival() override { return as<EventNode>().arrival; }
    Action farewell() override { return as<EventNode>().farewell; }
};

std::unique_ptr<Place> EventNode::makePlace() const {
    return std::make_unique<EventPlace>();
}

class TaskNode final : public Node {
public:
    TaskNode(const View& content, const AnyValue& key, std::function<Task<>()> work)
        : content(content)
        , key(key)
        , work(std::move(work)) {}
    std::unique_ptr<Place> makePlace() const override;

    const View content;
    const AnyValue key;
    const std::function<Task<>()> work;
};

class TaskPlace final : public Visit {
public:
    ~TaskPlace() override { endWatching(); }

protected:
    void apply(const Node* former) override {
        const auto& now = as<TaskNode>();
        // A new key restarts the work only in sight. Out of sight nothing is started, since
        // arrival() reads the work of the node that is current when its handler runs.
        if (former && isThere() && !(static_cast<const TaskNode*>(former)->key == now.key)) {
            running.cancel();
            running = Task<>::start(now.work);
        }
        show(now.content, surroundings);
        beginWatching();
    }
    Action arrival() override {
        return [this] { running = Task<>::start(as<TaskNode>().work); };
    }
    Action farewell() override {
        // Holds its own copy of the handle, because this may run after the place is destroyed.
        return [task = running] { task.cancel(); };
    }

private:
    TaskHandle running;
};

std::unique_ptr<Place> TaskNode::makePlace() const {
    return std::make_unique<TaskPlace>();
}

class ChangeNode final : public Node {
public:
    ChangeNode(const View& content, const AnyValue& value, const Action& action)
        : content(content)
        , value(value)
        , action(action) {}
    std::unique_ptr<Place> makePlace() const override;

    const View content;
    const AnyValue value;
    const Action action;
};

class ChangePlace final : public TransparentPlace {
protected:
    void apply(const Node* former) override {
        const auto& now = as<ChangeNode>();
        // Handlers within come first, as they are written.
        show(now.content, surroundings);
        // The first time there is no former value, so nothing is reported. Later 3 after 3 stays
        // silent, and 4 after 3 runs the action of the new node.
        if (former && !(static_cast<const ChangeNode*>(former)->value == now.value)) tree->afterUpdate(now.action);
    }
};

std::unique_ptr<Place> ChangeNode::makePlace() const {
    return std::make_unique<ChangePlace>();
}

} // namespace

View View::onAppear(const Action& action) const {
    return View(std::make_shared<EventNode>(*this, action, Action()));
}

View View::onDisappear(const Action& action) const {
    return View(std::make_shared<EventNode>(*this, Action(), action));
}

View View::task(const AnyValue& key, std::function<Task<>()> work) const {
    return View(std::make_shared<TaskNode>(*this, key, std::move(work)));
}

View View::onChange(const AnyValue& value, const Action& action) const {
    return View(std::make_shared<ChangeNode>(*this, value, action));
}
