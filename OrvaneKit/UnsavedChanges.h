#pragma once

class UIViewController;

// A screen that would take changes with it keeps the program from ending until the person has given them up.
class UnsavedChanges {
public:
    // The answer to `programMayEnd` of that screen, of which this is a part.
    bool mayBeLost(UIViewController& screen);

private:
    bool areGivenUp = false;
};
