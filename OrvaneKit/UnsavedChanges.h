#pragma once

#include <QString>

class UIViewController;

// A screen that would take changes with it keeps the program from ending until the person has given them up.
class UnsavedChanges {
public:
    // The answer to `programMayEnd` of that screen, of which this is a part.
    bool mayBeLost(UIViewController& screen, const QString& advice = {});

private:
    bool areGivenUp = false;
};
