#pragma once

#include "Vantile/toolbars/base/ToolbarView.h"
#include "platform/declarative/View.h"

class UIHostingController;

// A declarative page of a toolbar. A classic panel that is part of it still gets the header.
class CalendarTabHostView final : public ToolbarView {
public:
    explicit CalendarTabHostView(const View& tab, const Ref<ToolbarView>& classic = nullptr);
    ~CalendarTabHostView() override;

    void setHeaderView(const Ref<ToolbarHeaderView>& header) override;
    void configureHeader() override;
    bool usesHeader() const override { return classic && classic->usesHeader(); }
    double preferredHeight() const override;

private:
    const Ref<ToolbarView> classic;
    // Only lends its view.
    const Ref<UIHostingController> host;
};
