#pragma once

#include "platform/declarative/Place.h"

// A place that wants to know when it comes into sight and goes out of it.
class Visit : public TransparentPlace {
public:
    ~Visit() override;

    void leaveIfGone(bool isTreeShown, std::vector<Action>& handlers);
    void arriveIfThere(bool isTreeShown, std::vector<Action>& handlers);

protected:
    virtual Action arrival() { return {}; }
    virtual Action farewell() { return {}; }
    bool isThere() const { return there; }
    void beginWatching();
    // To be called in the destructor of each subclass, while its farewell can still be told.
    void endWatching();

private:
    bool there = false;
    bool isWatching = false;
};
