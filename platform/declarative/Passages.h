#pragma once

#include "platform/declarative/Animation.h"
#include "platform/ui/UIView.h"

#include <map>
#include <vector>

class Place;

// What is left of a view that goes: its last picture, on its way out.
class DepartingView final : public UIView {
public:
    using UIView::UIView;
};

// Views that come and go while changes are animated play their transitions.
class Passages {
public:
    // Before its contents are built; those come with it.
    void arrive(Place& place);
    // While it can still be seen.
    void depart(Place& place);
    void forget(const Place& place);
    // When all that came is on the screen.
    void play();

private:
    struct Arrival {
        Place* place;
        UIViewAnimation how;
    };

    std::vector<Arrival> arrivals;
    std::map<Identity, CGRect> origins;
};
