#pragma once

#include "Vantile/toolbars/base/PullUpSheetController.h"

// Keeps its page clear of a sheet.
class PullUpSheetControllerDelegate {
public:
    // `animated` is true where the sheet is about to rest there, false at each step of a drag.
    virtual void pullUpSheetControllerDidMove(double height, bool animated) = 0;

protected:
    ~PullUpSheetControllerDelegate() = default;
};

class BasePullUpSheetController : public PullUpSheetController {
public:
    ~BasePullUpSheetController() override;

    Weak<PullUpSheetControllerDelegate> pullUpDelegate;

    void willMoveToStickyPoint(double height) override { notifyDelegate(true, height); }
    void didDragToStickyPoint(double height) override { notifyDelegate(false, height); }
    // The system's sheets tell of their height in this way, too.
    void viewWillLayoutSubviews() override;
    // Before the editor saves. A tool may ask the person first, and never call back.
    virtual void prepareForSave(const std::function<void()>& completion) { completion(); }

protected:
    virtual void notifyDelegate(bool animated, double height);
};

// The usual tool of the editor: nearly as high as the screen, with round corners above.
class ToolbarController : public BasePullUpSheetController {
public:
    CGSize preferredSize() const override;

protected:
    void viewDidLoad() override;
};
