#pragma once

#include "platform/foundation/Task.h"

class EditorViewController;

// How the work in an editor ends: what still arrives is awaited, all of it is saved, and where that fails the person
// decides. It also tells, once, what could not be saved or read while the person works.
class EditorClosing final {
public:
    // Of which it is a part. Nobody keeps a page that was only begun for a trial, and that has nothing else on it.
    explicit EditorClosing(EditorViewController& editor)
        : editor(editor) {}

    // The editor's work is over, although its screen may still be seen.
    bool isUnderWay() const { return isClosing; }
    void begin();

    // False if the program has to wait. It is then ended from here.
    bool programMayEnd();
    void programWillEnd();

    // What takes a while to come onto the page is there before the editor closes, or the program ends.
    void await(std::function<Task<>()> arrival);
    // The rest of one.
    void awaitFurther(std::function<Task<>()> arrival);
    bool hasArrivals() const { return arrivals > 0; }
    // Nothing was done since it was begun.
    bool isArrivalLast() const;
    Task<> arrivalsEnd();
    bool isAwaited() const { return waiting > 0; }

    void tellOfFailedSave(const Error& reason);
    // Pages are read late, so a damaged one may show only now.
    void tellOfUnreadablePages();
    void personKnowsOfFailure() { hasToldOfFailure = true; }

private:
    Task<> saveAndLeave();
    void askAfterFailure(const Error& reason);
    void leave();

    EditorViewController& editor;
    int arrivals = 0, waiting = 0;
    std::size_t stepsBeforeArrival = 0;
    bool isClosing = false;
    bool isAskingToEnd = false;
    bool endsUnsaved = false; // the program, by the person's own choice
    bool hasToldOfFailure = false;
};
