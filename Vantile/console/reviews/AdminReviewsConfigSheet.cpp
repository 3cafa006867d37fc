/*
 * Reads and writes the prompt text kept for one app in one store. loadConfig and saveConfig both
 * address it by the trimmed app key together with the chosen store, and do nothing while the key
 * is blank. Each successful call brings storedPrompt up to date, and the form compares it with the
 * edited text to know whether something has changed. Results come out as a toast, errors as an
 * alert.
 */
#include "Vantile/console/reviews/AdminReviewsConfigSheet.h"

#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/backend/TemplatesAPIError.h"
#include "Vantile/console/AdminParts.h"
#include "Vantile/console/reviews/AdminReviewCalls.h"
#include "platform/foundation/Localized.h"

Task<> AdminReviewsConfigSheet::State::loadConfig() {
    // Holds the state across the suspension, since the sheet may be gone before the server
    // answers.
    const Ref alive(this);
    const auto key = trimmedNonEmpty(appKey.get());
    if (!key) co_return;
    isLoading = true;
    try {
        const AdminReviewConfigDTO config = co_await adminReviews().getConfig({*key, store});
        // Both get the same text, so a fresh load doesn't count as a change.
        promptExtra = storedPrompt = config.promptExtra;
        statusMessage = localized("admin.reviews.config.loaded");
    } catch (const Error& error) {
        errorMessage = adminErrorMessage(error);
    }
    isLoading = false;
}

Task<bool> AdminReviewsConfigSheet::State::saveConfig() {
    const Ref alive(this);
    const auto key = trimmedNonEmpty(appKey.get());
    if (!key) co_return false;
    try {
        // Copied before the wait, so that storedPrompt becomes what was really sent. If "A" is
        // sent and the field reads "AB" by the time the answer comes, the form still counts as
        // changed.
        const QString prompt = promptExtra;
        co_await adminReviews().upsertConfig({*key, store, prompt});
        storedPrompt = prompt;
        statusMessage = localized("admin.reviews.config.saved");
    } catch (const Error& error) {
        errorMessage = adminErrorMessage(error);
    }
    co_return false;
}

View AdminReviewsConfigSheet::body(const Ref<State>& s) const {
    const bool hasKey = trimmedNonEmpty(s->appKey.get()).has_value();
    const std::vector<TaggedOption<AdminReviewStore>> stores{
        taggedPickerOption(AdminReviewStore::appstore, localizedTitle),
        taggedPickerOption(AdminReviewStore::rustore, localizedTitle)};
    return FormSheet(
               "admin.reviews.config.title", hasKey, [s] { return s->saveConfig(); },
               {Section("admin.reviews.config.targetSection",
                        {TextField("admin.reviews.config.appKey", s->appKey),
                         Picker("admin.reviews.filter.store", s->store, stores),
                         Button("admin.reviews.config.load", [s] { return s->loadConfig(); })
                             .disabled(s->isLoading || !hasKey)}),
                Section("admin.reviews.config.promptSection", {TextArea(s->promptExtra, 220)})},
               AnyValue(s->promptExtra != s->storedPrompt))
        .alert("error.title", s->errorMessage)
        .modifier(adminToast(s->statusMessage));
}
