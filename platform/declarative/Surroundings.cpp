#include "platform/declarative/MenuContents.h"
#include "platform/declarative/Place.h"
#include "platform/declarative/ScrollTarget.h"
#include "platform/declarative/ViewTree.h"

namespace {

// Changes what the views within learn.
class EnvironmentNode final : public Node {
public:
    EnvironmentNode(const View& content, std::function<void(Environment&)> change)
        : content(content)
        , change(std::move(change)) {}
    std::unique_ptr<Place> makePlace() const override;
    void addTo(MenuContents& menu) const override { menu.add(content, change); }

    const View content;
    const std::function<void(Environment&)> change;
};

class EnvironmentPlace final : public TransparentPlace {
protected:
    void apply(const Node*) override {
        const auto& now = as<EnvironmentNode>();
        auto next = std::make_shared<Environment>(environment());
        now.change(*next);
        if (!inner || !(*inner == *next)) inner = std::move(next);
        show(now.content, inner);
    }

private:
    EnvironmentRef inner;
};

std::unique_ptr<Place> EnvironmentNode::makePlace() const {
    return std::make_unique<EnvironmentPlace>();
}

class IdentifiedNode final : public Node {
public:
    IdentifiedNode(const View& content, const Identity& identity)
        : content(content)
        , identity(identity) {}
    std::unique_ptr<Place> makePlace() const override;
    bool continues(const Node& former) const override {
        const auto* other = dynamic_cast<const IdentifiedNode*>(&former);
        return other && other->identity == identity;
    }

    const View content;
    const Identity identity;
};

class IdentifiedPlace final : public TransparentPlace, public ScrollTarget {
public:
    ~IdentifiedPlace() override { std::erase(tree->scrollTargets, this); }
    std::optional<CGRect> reveal(const Identity& id, UIScrollView& in) override {
        return id == as<IdentifiedNode>().identity ? frameIn(in, *this) : std::nullopt;
    }

protected:
    void apply(const Node* former) override {
        if (!former) tree->scrollTargets.push_back(this);
        show(as<IdentifiedNode>().content, surroundings);
    }
};

std::unique_ptr<Place> IdentifiedNode::makePlace() const {
    return std::make_unique<IdentifiedPlace>();
}

View withText(const View& view, std::function<void(TextLook&)> change) {
    return view.environment([change = std::move(change)](Environment& changed) { change(changed.text); });
}

} // namespace

View View::environment(std::function<void(Environment&)> change) const {
    return View(std::make_shared<EnvironmentNode>(*this, std::move(change)));
}

View View::id(const Identity& identity) const {
    return View(std::make_shared<IdentifiedNode>(*this, identity));
}

View View::foreground(const UIColor& color) const {
    return environment([color](Environment& changed) { changed.foreground = color; });
}

View View::tint(const UIColor& color) const {
    return environment([color](Environment& changed) { changed.tint = color; });
}

View View::buttonStyle(ButtonStyle style) const {
    return environment([style](Environment& changed) { changed.button = {style}; });
}

View View::buttonStyle(ButtonDesign design) const {
    return environment([shared = std::make_shared<const ButtonDesign>(std::move(design))](Environment& changed) {
        changed.button.design = shared;
    });
}

View View::focused(const Binding<bool>& hasFocus) const {
    return environment(
        [shared = std::make_shared<const Binding<bool>>(hasFocus)](Environment& changed) { changed.focus = shared; });
}

View View::onSubmit(const Action& action) const {
    return environment([shared = SharedAction(action)](Environment& changed) { changed.submit = shared; });
}

View View::disabled(bool isDisabled) const {
    return environment([isDisabled](Environment& changed) { changed.isEnabled = changed.isEnabled && !isDisabled; });
}

View View::font(const UIFont& font) const {
    return withText(*this, [font](TextLook& look) { look.font = font; });
}

View View::lineLimit(int lines, bool reservesSpace) const {
    return withText(*this, [=](TextLook& look) {
        look.lineLimit = lines;
        look.reservesSpace = reservesSpace;
    });
}

View View::truncation(NSLineBreakMode mode) const {
    return withText(*this, [mode](TextLook& look) { look.truncation = mode; });
}

View View::minimumScaleFactor(double scale) const {
    return withText(*this, [scale](TextLook& look) { look.minimumScale = scale; });
}

View View::textAlignment(NSTextAlignment alignment) const {
    return withText(*this, [alignment](TextLook& look) { look.alignment = alignment; });
}

View View::kerning(double points) const {
    return withText(*this, [points](TextLook& look) { look.kerning = points; });
}

View View::lineSpacing(double points) const {
    return withText(*this, [points](TextLook& look) { look.lineSpacing = points; });
}

View View::upperCase() const {
    return withText(*this, [](TextLook& look) { look.isUpperCase = true; });
}

View View::italic() const {
    return withText(*this, [](TextLook& look) { look.isItalic = true; });
}

View View::allowsTightening() const {
    return withText(*this, [](TextLook& look) { look.tightens = true; });
}
