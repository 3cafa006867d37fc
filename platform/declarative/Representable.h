#pragma once

#include "platform/declarative/View.h"

class UIView;
class UIViewController;

// A classic view among declarative ones:
//
//     struct FontList {
//         Binding<QString> font;
//         struct Coordinator : Object { … };                                      // lives with the place; may be left
//         out Ref<FontsView> makeUIView(const Ref<Coordinator>&) const;               // once void
//         updateUIView(FontsView& view, const Ref<Coordinator>&) const;      // after it, and after each change
//     };
//
// A controller is shown in the same way by `makeUIViewController` and `updateUIViewController`. A value that the update
// reads is watched. The view fills what it is offered.
class Representation {
public:
    virtual ~Representation() = default;
    virtual const std::type_info& type() const = 0;
    virtual Ref<Object> makeCoordinator() const = 0;
    // A view or a controller.
    virtual Ref<Object> make(const Ref<Object>& coordinator) const = 0;
    virtual void update(Object& made, const Ref<Object>& coordinator) const = 0;
};

template <class V>
class RepresentationOf final : public Representation {
public:
    explicit RepresentationOf(V view)
        : view(std::move(view)) {}

    const std::type_info& type() const override { return typeid(V); }
    Ref<Object> makeCoordinator() const override {
        if constexpr (!hasCoordinator) {
            return nullptr;
        } else if constexpr (std::constructible_from<typename V::Coordinator, const V&>) {
            return ::make<typename V::Coordinator>(view);
        } else {
            return ::make<typename V::Coordinator>();
        }
    }
    Ref<Object> make(const Ref<Object>& coordinator) const override {
        return withCoordinator(coordinator, [this](const auto&... known) {
            if constexpr (UIViewRepresentable<V>) {
                return view.makeUIView(known...);
            } else {
                return view.makeUIViewController(known...);
            }
        });
    }
    void update(Object& made, const Ref<Object>& coordinator) const override {
        withCoordinator(coordinator, [&](const auto&... known) {
            if constexpr (UIViewRepresentable<V>) {
                using Made = std::remove_reference_t<decltype(*view.makeUIView(known...))>;
                view.updateUIView(static_cast<Made&>(made), known...);
            } else {
                using Made = std::remove_reference_t<decltype(*view.makeUIViewController(known...))>;
                view.updateUIViewController(static_cast<Made&>(made), known...);
            }
        });
    }

private:
    static constexpr bool hasCoordinator = requires { typename V::Coordinator; };

    template <class Function>
    static auto withCoordinator(const Ref<Object>& coordinator, Function function) {
        if constexpr (hasCoordinator) {
            using Known = typename V::Coordinator;
            return function(Ref<Known>(static_cast<Known*>(coordinator.get())));
        } else {
            return function();
        }
    }

    const V view;
};

template <class V>
    requires UIViewRepresentable<V> || UIViewControllerRepresentable<V>
View::View(V view)
    : View(representedBy(std::unique_ptr<const Representation>(new RepresentationOf<V>(std::move(view))))) {}
