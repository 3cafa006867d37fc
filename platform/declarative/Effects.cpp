/*
 * Turns modifiers such as opacity, clipping, taps and context menus into nodes that wrap a view
 * and act on the GroupView around it. Each modifier makes a node with constant members, and its
 * show writes the current values onto the group it is given. The plain effects set their
 * properties again at each show, whereas taps, menus and other interactions attach one object to
 * the group at the first show and keep it from then on. That object can outlive the node that made
 * it, so it holds what it calls by copy or shared pointer and not by a pointer into the node.
 */
#include "platform/declarative/Button.h"
#include "platform/declarative/GroupPlace.h"
#include "platform/declarative/MenuContents.h"
#include "platform/declarative/Shape.h"
#include "platform/layers/CAShapeLayer.h"
#include "platform/ui/UIContextMenuInteraction.h"
#include "platform/ui/UITapGestureRecognizer.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// A node whose behaviour is a function run on the group; the kind names the set of properties
// which that function touches.
class EffectNode final : public GroupedNode {
public:
    EffectNode(const View& content, const char* kind, std::function<void(GroupView&)> effect, const View& mask = {})
        : GroupedNode(content, mask)
        , kind(kind)
        , effect(std::move(effect)) {}

    // Each kind leaves its own traces on the classic view.
    bool continues(const Node& former) const override {
        // A former node of another class or kind is refused. The new effect sets only its own
        // properties, so after a shadow an opacity would leave the shadow in place.
        const auto* other = dynamic_cast<const EffectNode*>(&former);
        return other && other->kind == kind;
    }
    void show(GroupView& group) const override { effect(group); }

private:
    // Refers to the characters without copying them, so the text must outlive the node; the
    // callers here pass string literals. Two kinds are compared by their text, not by address.
    const std::string_view kind;
    const std::function<void(GroupView&)> effect;
};

View effect(const View& content, const char* kind, std::function<void(GroupView&)> effect, const View& mask = {}) {
    return View(std::make_shared<EffectNode>(content, kind, std::move(effect), mask));
}

// Keeps its recogniser, so that a rebuild does not end a tap that is under way.
class TapNode final : public GroupedNode {
public:
    TapNode(const View& content, const Action& action)
        : GroupedNode(content)
        , action(std::make_shared<const Action>(action)) {}

    void show(GroupView& group) const override {
        group.takesAllTouches = true;
        // Only the first show adds a recogniser; later ones find it and swap its action. The cast
        // below relies on the first recogniser of the group being this Tap.
        if (group.gestureRecognizers().empty()) group.addGestureRecognizer(make<Tap>());
        static_cast<Tap&>(*group.gestureRecognizers().front()).action = action;
    }

private:
    class Tap final : public UITapGestureRecognizer {
    public:
        Tap() {
            addAction([this](UIGestureRecognizer&) {
                // The action may cause a rebuild, and show would then replace the member while it
                // runs. The copy keeps the running one alive until it returns.
                const auto kept = action;
                (*kept)();
            });
        }
        std::shared_ptr<const Action> action;
    };

    const std::shared_ptr<const Action> action;
};

// Keeps its interaction, so that a rebuild does not end a hold.
class ContextMenuNode final : public GroupedNode {
public:
    ContextMenuNode(const View& content, std::function<Views()> contents, bool isRaised = false)
        : GroupedNode(content)
        , contents(std::move(contents))
        , isRaised(isRaised) {}

    void show(GroupView& group) const override {
        group.takesAllTouches = true;
        // The filled keeper marks the group as set up and holds the opener, which the interaction
        // is given as its delegate.
        if (!group.keeper) {
            const auto opener = make<Opener>();
            group.keeper = opener;
            group.addInteraction(make<UIContextMenuInteraction>(opener));
        }
        auto& opener = static_cast<Opener&>(*group.keeper);
        // Written at each show, so that a menu opened later is built from the latest node although
        // the opener stays the same.
        opener.contents = contents;
        opener.isRaised = isRaised;
    }

private:
    class Opener final : public Object, public UIContextMenuInteractionDelegate {
    public:
        Ref<UIContextMenuConfiguration> configurationForMenu(UIContextMenuInteraction&, CGPoint) override {
            // Copies the contents, so a show that replaces the member does not change a
            // configuration already handed out. The entries are built when this function is
            // called, in a default environment and not in that of the view.
            return make<UIContextMenuConfiguration>([contents = contents] {
                MenuContents menu{Environment()};
                menu.add(contents);
                return menu.menu();
            });
        }
        Ref<UITargetedPreview> previewForHighlightingMenu(UIContextMenuInteraction& interaction,
                                                          UIContextMenuConfiguration&) override {
            // Only a raised menu brings a preview of its own, which is the view itself about the
            // middle of its bounds.
            if (!isRaised) return nullptr;
            const Ref<UIView> view(interaction.view());
            const CGRect& bounds = view->bounds();
            const auto preview = make<UITargetedPreview>(view, view, CGPoint{bounds.midX(), bounds.midY()});
            preview->isRaised = true;
            return preview;
        }

        std::function<Views()> contents;
        bool isRaised = false;
    };

    const std::function<Views()> contents;
    const bool isRaised;
};

class InteractionNode final : public GroupedNode {
public:
    InteractionNode(const View& content, std::function<Ref<UIInteraction>()> make)
        : GroupedNode(content)
        , make(std::move(make)) {}

    void show(GroupView& group) const override {
        // An interaction is made once for a group. The function of a later node is not called
        // then, so whatever the first one captured stays in use.
        if (group.keeper) return;
        // This is the member, which hides the make template used in the classes above.
        const Ref<UIInteraction> made = make();
        group.keeper = made;
        group.addInteraction(made);
    }

private:
    const std::function<Ref<UIInteraction>()> make;
};

} // namespace

View View::interaction(std::function<Ref<UIInteraction>()> make) const {
    return View(std::make_shared<InteractionNode>(*this, std::move(make)));
}

View View::opacity(double opacity) const {
    return effect(*this, "opacity", [opacity](UIView& view) { view.setAlpha(opacity); });
}

View View::scale(double across, double down) const {
    // Replaces the whole transform rather than adding to it. A scale and a rotation on one view
    // are two nodes, one wrapped around the other.
    return effect(*this, "scale", [=](UIView& view) { view.setTransform(CGAffineTransform::scale(across, down)); });
}

View View::rotation(double angle) const {
    return effect(*this, "rotation", [=](UIView& view) { view.setTransform(CGAffineTransform::rotation(angle)); });
}

View View::clipped() const {
    return effect(*this, "clipped", [](UIView& view) { view.setClipsToBounds(true); });
}

View View::clipShape(const Shape& shape) const {
    // A shape that knows its corner radius is clipped by the layer's own rounding; any other needs
    // a mask drawn from its path. The kinds differ, so a change from one to the other does not
    // count as a continuation.
    if (const auto radius = shape.cornerRadius) {
        return effect(*this, "corners", [radius](UIView& view) {
            view.setClipsToBounds(true);
            // At most half the shorter side: a radius of 30 on a view of 100 by 40 becomes 20.
            view.layer()->setCornerRadius(std::min({*radius, view.bounds().width() / 2, view.bounds().height() / 2}));
        });
    }
    return effect(*this, "outline", [path = shape.path](UIView& view) {
        // Made anew at each show from the bounds of that moment, as neither the frame nor the path
        // of the mask follows the view by itself.
        const auto mask = make<CAShapeLayer>();
        mask->setFrame(view.bounds());
        mask->setPath(path(view.bounds()));
        view.layer()->setMask(mask);
    });
}

View View::mask(const View& mask) const {
    // The function is empty because the mask goes to GroupedNode through the constructor.
    return effect(*this, "mask", [](UIView&) {}, mask);
}

View View::shadow(double radius, CGPoint offset, const UIColor& color) const {
    return effect(*this, "shadow", [=](UIView& view) {
        view.layer()->setShadowColor(color);
        view.layer()->setShadowOpacity(1);
        view.layer()->setShadowRadius(radius);
        view.layer()->setShadowOffset({offset.x, offset.y});
    });
}

View View::blur(double radius) const {
    return effect(*this, "blur", [radius](UIView& view) {
        // A radius of 0 or less sets an empty list, which also takes away a blur from an earlier
        // show.
        view.layer()->setFilters(radius > 0 ? std::vector{CAFilter::gaussianBlur(radius)} : std::vector<CAFilter>());
    });
}

View View::blendMode(const QString& name) const {
    return effect(*this, "blend", [name](UIView& view) { view.layer()->setCompositingFilter(name); });
}

View View::luminosityStyle(const UIColor& color) const {
    // The content is used twice: once in blue with the luminosity blend, and over it once more in
    // the given colour with the overlay blend.
    return foreground(UIColor::named(u"systemBlue"_s))
        .blendMode(u"luminosityBlendMode"_s)
        .overlay(foreground(color).blendMode(u"overlayBlendMode"_s));
}

View View::allowsHitTesting(bool allows) const {
    return effect(*this, "touches", [allows](UIView& view) { view.setUserInteractionEnabled(allows); });
}

View View::accessibilityLabel(const QString& label) const {
    return effect(*this, "label", [label](UIView& view) { view.setAccessibilityLabel(label); });
}

View View::contextMenu(std::function<Views()> contents) const {
    return View(std::make_shared<ContextMenuNode>(*this, std::move(contents)));
}

View ContextMenu(const View& picture, std::function<Views()> contents) {
    // Differs from the modifier only in the last argument, which makes the opener give a raised
    // preview.
    return View(std::make_shared<ContextMenuNode>(picture, std::move(contents), true));
}

View View::onTapGesture(const Action& action) const {
    return View(std::make_shared<TapNode>(*this, action));
}
