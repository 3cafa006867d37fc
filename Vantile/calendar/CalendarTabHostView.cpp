#include "Vantile/calendar/CalendarTabHostView.h"

#include "PellamComponents/TransparentHostingController.h"
#include "Vantile/calendar/CalendarToolbarController.h"

CalendarTabHostView::CalendarTabHostView(const View& tab, const Ref<ToolbarView>& classic)
    : classic(classic)
    , host(make<TransparentHostingController>(tab)) {
    host->view()->setFrame(bounds());
    host->view()->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    addSubview(host->view());
}

CalendarTabHostView::~CalendarTabHostView() = default;

double CalendarTabHostView::preferredHeight() const {
    return CalendarToolbarController::height;
}

void CalendarTabHostView::setHeaderView(const Ref<ToolbarHeaderView>& header) {
    ToolbarView::setHeaderView(header);
    if (classic) classic->setHeaderView(header);
}

void CalendarTabHostView::configureHeader() {
    if (classic) classic->configureHeader();
}
