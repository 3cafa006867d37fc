#pragma once

#include "platform/declarative/View.h"
#include "platform/ui/UINavigationController.h"

// A flow of the onboarding: one page after the other, with a way back by a drag from the edge.
class PellamFlowNavigator final : public UINavigationController {
public:
    struct Step {
        // Gets what its button does.
        std::function<View(const Action& next)> build;
        // Once, when the person first goes on from here.
        std::function<void()> onAdvance = {};
    };

    static Ref<PellamFlowNavigator> makeV1Flow(std::function<void()> onFinish, std::function<void(int)> onStep = {});
    static Ref<PellamFlowNavigator> makeV4Flow(std::function<void()> onFinish, std::function<void(int)> onStep = {});
    static Ref<PellamFlowNavigator> makeMotionFlow(std::function<void()> onFinish,
                                                   std::function<void(int)> onStep = {});

    // Each step is told once, when it is reached; the first is 1.
    PellamFlowNavigator(std::vector<Step> steps, std::function<void()> onFinish, std::function<void(int)> onStep);

protected:
    void viewDidLoad() override;

private:
    class StepHost;

    Ref<StepHost> makeHost(std::size_t index);
    void advance(std::size_t from);

    const std::vector<Step> steps;
    const std::function<void()> onFinish;
    const std::function<void(int)> onStep;
    std::size_t maxReached = 0;
};
