#pragma once

#include "platform/ui/UIResponder.h"

class UIView;

// Looks after the view of one screen.
class UIViewController : public UIResponder {
public:
    ~UIViewController() override;

    // Made when it is first asked for, in the size of the screen: never ask in a constructor.
    const Ref<UIView>& view();
    bool isViewLoaded() const { return ownView != nullptr; }

    virtual void viewWillLayoutSubviews() {}
    virtual void viewDidLayoutSubviews() {}

    UIResponder* nextResponder() const override;

protected:
    // Makes the view. Overrides call `setView`.
    virtual void loadView();
    virtual void viewDidLoad() {}
    void setView(const Ref<UIView>& view);

private:
    Ref<UIView> ownView;
};
