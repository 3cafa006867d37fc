#include "platform/ui/UIViewController.h"

#include "platform/ui/UIScreen.h"
#include "platform/ui/UIView.h"

UIViewController::~UIViewController() {
    if (ownView) ownView->controller = nullptr;
}

const Ref<UIView>& UIViewController::view() {
    if (!ownView) {
        loadView();
        viewDidLoad();
    }
    return ownView;
}

void UIViewController::loadView() {
    setView(make<UIView>(UIScreen::main().bounds()));
}

void UIViewController::setView(const Ref<UIView>& view) {
    if (ownView) ownView->controller = nullptr;
    ownView = view;
    if (!ownView) return;
    ownView->controller = this;
    ownView->setFrame(UIScreen::main().bounds());
}

UIResponder* UIViewController::nextResponder() const {
    return ownView ? ownView->superview() : nullptr;
}
