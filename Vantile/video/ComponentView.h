#pragma once

#include "Vantile/video/KeyStop.h"
#include "platform/foundation/Object.h"
#include "platform/ui/UIView.h"

class EditorPreviewModel;

// The bar of an element on a timeline, as long as the element is seen. It lies in a row, from whose next one a line
// parts it.
class ComponentView : public KeyStop<UIView> {
public:
    explicit ComponentView(const Ref<EditorPreviewModel>& model);

    const Weak<EditorPreviewModel> model;

    // Bars of elements that hide one another have the same.
    const UIColor& color() const { return body->backgroundColor(); }
    void setColor(const UIColor& color) { body->setBackgroundColor(color); }
    bool isSelected() const { return selected; }
    virtual void setSelected(bool isSelected);

    // In points.
    virtual void setSecondWidth(double /*width*/) {}
    // How far the left end of the bar has been scrolled out of sight; negative while it is in sight.
    virtual void setOffset(double /*offset*/) {}

    // Whether its ends can be dragged: subtitles are spoken at their time.
    virtual bool isResizable() const;

    void layoutSubviews() override;

protected:
    const Ref<UIView> body;

private:
    bool selected = false;
};
