/*
 * Asks whether a person likes the program and keeps the answer in the user defaults. A yes leads
 * to the store page, a no to the feedback form. Noting the version comes first, at the start,
 * since it clears the answer of an earlier version.
 */
#include "Vantile/app/ReviewPrompt.h"

#include "OrvaneKit/OrvaneAlert.h"
#include "OrvaneKit/Texts.h"
#include "OrvaneKit/UpdateReminder.h"
#include "PellamFoundation/Setting.h"
#include "Vantile/app/FeedbackFormVC.h"
#include "Vantile/app/WindowLookups.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/URL.h"
#include "platform/foundation/UserDefaults.h"

namespace {

// 0 until the person has answered.
constexpr auto stateKey = "rateAppState", dislikeKey = "dontLikeApp", versionKey = "rateAppVersion";

// Stores 1 for yes and 2 for no, so that both differ from the 0 of a missing answer.
void answer(bool likes) {
    auto& defaults = UserDefaults::standard();
    defaults.set(likes ? 1 : 2, stateKey);
    defaults.set(!likes, dislikeKey);
}

void openStore() {
    const auto store = urlFromText(setting("VANTILE_STORE"));
    const auto identifier = Bundle::main().info("CFBundleIdentifier");
    // Without a store address or an identifier there is no page, and nothing opens.
    const auto page = store && identifier ? joined(*store, QString("app"), *identifier) : std::nullopt;
    if (page) openAsURL(absoluteString(*page));
}

} // namespace

void ReviewPrompt::noteVersion() {
    auto& defaults = UserDefaults::standard();
    const QString version = Bundle::main().info("CFBundleShortVersionString").value_or(QString());
    // The same version keeps its answer. On a first run nothing is stored, so the version is
    // written down.
    if (defaults.object(versionKey).text() == version) return;
    defaults.set(version, versionKey);
    // Only the state is cleared; the dislike flag stays until the next answer.
    defaults.removeObject(stateKey);
}

void ReviewPrompt::ask() {
    const auto top = topPresentedViewController();
    // This looks at what is on the screen and not at the stored answer.
    if (!top || as<UIAlertController>(top) || as<UpdateReminder>(top)) return;
    // Later stores nothing, so the question counts as unanswered.
    OrvaneAlert("review.title", "review.message")
        .cancelAction("review.later")
        .defaultAction("review.yes",
                       [](UIAlertAction&) {
                           answer(true);
                           openStore();
                       })
        .defaultAction("review.no",
                       [](UIAlertAction&) {
                           // Stored before the form opens, so the answer holds even if no letter
                           // is sent.
                           answer(false);
                           presentFeedbackForm();
                       })
        .show(top);
}
