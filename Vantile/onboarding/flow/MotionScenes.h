#pragma once

#include "platform/declarative/View.h"

// The scenes of the flow that moves from its first page on.

// Says hello, line by line.
struct MotionWelcome {
    Action onNext;

    struct State : ObservableObject {
        Published<bool> showHello = false, showThx = false, showSub = false, showCTA = false;
        void begin();
    };
    View body(const Ref<State>& s) const;
};

// Each phrase has a face and a colour of its own.
struct MotionHero {
    Action onNext;

    struct State : ObservableObject {
        Published<int> pos = 0;
        Published<bool> swapping = false;
        Task<> play();
    };
    View body(const Ref<State>& s) const;

    // Long phrases stand in two or three lines of much the same length.
    static QStringList lines(const QString& phrase);
};

// Finished stories come together, one after the other.
struct MotionTextScene {
    int idx;
    int total;
    Action onNext;

    struct State : ObservableObject {
        Published<int> tpl = 0, step = 0;
        Task<> play();
    };
    View body(const Ref<State>& s) const;
};

// The person cuts a bag out of its photo, and a white rim is drawn around it.
struct MotionBgScene {
    int idx;
    int total;
    Action onNext;

    struct State : ObservableObject {
        State();
        Published<bool> scanAtBottom = false, scanning = false, done = false, outlineVisible = false;
        Published<double> traceProgress = 0.0;
        bool started = false;
        const Ref<UIImage> cut;
        // Grown around the cut-out.
        Ref<UIImage> outline;
        Task<> removeGround();
    };
    View body(const Ref<State>& s) const;
};

struct MotionTemplateScene {
    int idx;
    int total;
    Action onNext;

    struct State : ObservableObject {
        Published<bool> showServer = false;
        Task<> wait();
    };
    View body(const Ref<State>& s) const;
};

// Counts the fonts, then shows some of them.
struct MotionExportScene {
    Action onNext;

    struct State : ObservableObject {
        State();
        const int fontTotal;
        Published<int> shown = 0, reel = 0;
        Published<bool> parked = false, rowsIn = false;
        Task<> play();
    };
    View body(const Ref<State>& s) const;
};
