#pragma once

#include "platform/foundation/Coder.h"
#include "platform/foundation/Object.h"

#include <QUrl>

#include <vector>

class NSBundleResourceRequest;

// A short film about how something is done. Whoever holds one sees its address as soon as it is known.
class TutorialInfo final : public Object {
public:
    QString id;
    QString emoji;
    QString titleRU, descriptionRU;
    QString titleENG, descriptionENG;
    // None while there is no film.
    std::optional<QUrl> url;

    QString localizedTitle() const;
    void fields(Coder& coder);
};

// The list is part of every copy of the program, the films need not be.
class TutorialsManager final : public Object {
public:
    static const Ref<TutorialsManager>& shared();

    TutorialsManager();

    std::vector<Ref<TutorialInfo>> tutorials;
    // The films are there.
    bool isInitialized = false;

private:
    void assignVideoURLs();

    Ref<NSBundleResourceRequest> currentRequest;
};
