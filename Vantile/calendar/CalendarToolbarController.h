#pragma once

#include "Vantile/toolbars/BaseEditToolbarController.h"

class CalendarInfo;

// How a calendar looks: its style, fonts, sizes and colours, the marked days, and the rest. The month above it stays in
// use.
class CalendarToolbarController final : public BaseEditToolbarController {
public:
    explicit CalendarToolbarController(const Ref<CalendarInfo>& calendar);
    ~CalendarToolbarController() override;

    static constexpr double height = 420;

    // After Esc. The toolbar belongs to the screen of the month.
    std::function<void()> leave;

    CGSize preferredSize() const override;
    std::vector<UISheetPresentationController::Detent> detents() const override;

protected:
    void setupControls() override;
    void showControl(ToolbarItems item) override;
    bool keyPressed(const UIKey& key) override;

private:
    Ref<ToolbarView> makePanel(ToolbarItems item);

    const Ref<CalendarInfo> calendar;
};
