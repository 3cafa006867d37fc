#include "platform/ui/UIScreenEdgePanGestureRecognizer.h"

#include "platform/ui/UIWindow.h"

namespace {

unsigned edgesNear(CGPoint point, CGSize screen) {
    constexpr double edge = 20;
    return (point.y <= edge ? UIRectEdge::top : 0) | (point.x <= edge ? UIRectEdge::left : 0) |
           (point.y >= screen.height - edge ? UIRectEdge::bottom : 0) |
           (point.x >= screen.width - edge ? UIRectEdge::right : 0);
}

} // namespace

void UIScreenEdgePanGestureRecognizer::touchesBegan(const UITouches& touches, const UIEvent& event) {
    const UIWindow* window = touches[0]->view()->window();
    if (state() == State::possible && window &&
        !(edgesNear(touches[0]->locationIn(nullptr), window->bounds().size) & edges))
        return setState(State::failed);
    UIPanGestureRecognizer::touchesBegan(touches, event);
}
