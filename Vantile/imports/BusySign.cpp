#include "Vantile/imports/BusySign.h"

#include "OrvaneKit/OrvaneProgressView.h"

BusySign::BusySign(double delay)
    : appearance(DispatchQueue::main().asyncAfter(delay, [this] { view = OrvaneProgressView::show(); })) {}

BusySign::~BusySign() {
    appearance.cancel();
    if (view) view->leave();
}
