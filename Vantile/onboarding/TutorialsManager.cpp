/*
 * Reads the list of tutorials from the bundle and looks up the address of each film once the
 * resources are reported as available. The list is filled in the constructor; url and
 * isInitialized follow later on the main queue, so users of the manager have to check
 * isInitialized or the url itself.
 */
#include "Vantile/onboarding/TutorialsManager.h"

#include "platform/foundation/Bundle.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Locale.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/NSBundleResourceRequest.h"

using namespace Qt::StringLiterals;

QString TutorialInfo::localizedTitle() const {
    return isRussianLanguage() ? titleRU : titleENG;
}

// The url is no part of the list; assignVideoURLs fills it in.
void TutorialInfo::fields(Coder& coder) {
    coder.required("id", id);
    coder.required("emoji", emoji);
    coder.required("titleRU", titleRU);
    coder.required("descriptionRU", descriptionRU);
    coder.required("titleENG", titleENG);
    coder.required("descriptionENG", descriptionENG);
}

const Ref<TutorialsManager>& TutorialsManager::shared() {
    // Made at the first call and deliberately not destroyed, so it can still be used while the
    // program ends.
    static const auto& only = *new Ref<TutorialsManager>(make<TutorialsManager>());
    return only;
}

TutorialsManager::TutorialsManager() {
    const auto list = Bundle::main().url(u"allTutorials"_s, u"plist"_s);
    if (!list) return;
    try {
        // Assigned when the whole list has been decoded. After an error it stays empty, and no
        // films are asked for.
        tutorials = decodePropertyList<std::vector<Ref<TutorialInfo>>>(FileManager::read(*list));
    } catch (const Error& error) {
        print(u"There are no tutorials: "_s + error.localizedDescription());
        return;
    }
    currentRequest = make<NSBundleResourceRequest>(std::set{u"tutorials"_s});
    currentRequest->loadingPriority = 0.3;
    currentRequest->conditionallyBeginAccessingResources([self = Weak<TutorialsManager>(this)](bool isAvailable) {
        // Without the films isInitialized stays false and the urls stay empty, while the list
        // itself can be used.
        if (!isAvailable) return;
        DispatchQueue::main().async([self] {
            if (const auto manager = self.lock()) manager->assignVideoURLs();
        });
    });
}

void TutorialsManager::assignVideoURLs() {
    isInitialized = true;
    // The objects are shared, so whoever already holds a tutorial sees its address too. An id of
    // crop is looked up as crop.mp4 in the folder tutorials.
    for (const auto& tutorial : tutorials)
        tutorial->url = currentRequest->bundle.url(tutorial->id, u"mp4"_s, u"tutorials"_s);
}
