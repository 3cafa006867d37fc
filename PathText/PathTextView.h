#pragma once

#include "PathText/PathTextLayoutManager.h"
#include "platform/ui/UIView.h"

// Shows a text along a path, and the path as a fine line. Give it `textBounds` for its bounds.
class PathTextView : public UIView {
public:
    PathTextView(const NSAttributedString& text, const CGPath& path, const CGRect& frame);

    const NSAttributedString& text() const { return layoutManager.text(); }
    void setText(const NSAttributedString& text);
    const CGPath& path() const { return layoutManager.path(); }
    void setPath(const CGPath& path);

    // Null when there is nothing to see.
    CGRect textBounds();
    // In the order of the text.
    std::vector<PathBoxLocation> boxLocations();

    void display() override;
    QString accessibilityLabel() const override { return text().string(); }

private:
    PathTextLayoutManager layoutManager;
};
