#pragma once

#include "platform/declarative/View.h"

#include <QString>

// Pages of the flows that are a picture with a few words over it. Texts are given by their keys.

struct V1Hero {
    Action onNext;
    View body() const;
};

// The same in green, with larger words.
struct V4Hero {
    Action onNext;
    View body() const;
};

struct FullShotScreen {
    QString image;
    const char* title;
    const char* titleAccent;
    const char* sub;
    const char* cta;
    Action onNext;

    View body() const;
};

// The five things that people come for.
struct V4Value {
    Action onNext;
    View body() const;
};
