#pragma once

#include "platform/declarative/ScreenRoom.h"
#include "platform/declarative/View.h"
#include "platform/ui/UIViewController.h"

class HostingView;

// Shows a declarative view among classic ones. It may be presented, be part of another controller, or only lend its
// view, whose background is that of a screen.
class UIHostingController : public UIViewController {
public:
    explicit UIHostingController(const View& rootView);
    ~UIHostingController() override;

    void setRootView(const View& rootView);
    // What everything within learns, beside `dismiss`, which closes this controller.
    void setEnvironment(const Environment& environment);

    // With all changes of this moment. No measure stands for as much as the view likes.
    CGSize sizeThatFits(std::optional<double> width, std::optional<double> height = {});

    void viewDidAppear(bool animated) override;
    void viewDidDisappear(bool animated) override;
    void viewDidLayoutSubviews() override;
    bool keyPressed(const UIKey& key) override;

protected:
    void loadView() override;

private:
    void close();

    Ref<HostingView> host;
    View root;
    Environment environment;
    const Ref<ScreenRoom> room = make<ScreenRoom>();
};
