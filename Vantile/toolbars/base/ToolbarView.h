#pragma once

#include "platform/foundation/Published.h"
#include "platform/ui/UIView.h"

class ModelPlaceble;
class ToolbarHeaderView;

// A panel that changes one thing about an element or a group of the page. The toolbar that shows it gives it the
// element and the header, puts it on screen, and then calls `configureHeader`.
class ToolbarView : public UIView {
public:
    using UIView::UIView;

    // Asks the toolbar to stay behind the colours of the system, which are over it.
    Published<bool> requestsFullScreen = false;

    const Ref<ModelPlaceble>& model() const { return element; }
    virtual void setModel(const Ref<ModelPlaceble>& model);
    const Ref<ToolbarHeaderView>& headerView() const { return header; }
    virtual void setHeaderView(const Ref<ToolbarHeaderView>& header);
    // Shows what the panel needs of the header.
    virtual void configureHeader() {}

    // Of the toolbar while it shows the panel.
    virtual double preferredHeight() const { return 390; }
    virtual bool usesHeader() const { return false; }

    // From what a person has opened in it, such as a pack, to where that was done. False if there is nothing.
    virtual bool goBack() { return false; }

    // Of the parts into which its choices are divided, the one in sight. A panel that is made anew goes on there.
    virtual int shownPart() const { return 0; }
    virtual void showPart(int) {}

private:
    Ref<ModelPlaceble> element;
    Ref<ToolbarHeaderView> header;
};
