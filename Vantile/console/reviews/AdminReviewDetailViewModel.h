#pragma once

#include "Vantile/admin/AdminReviewsAPI.h"
#include "platform/foundation/ObservableObject.h"
#include "platform/foundation/Published.h"

#include <set>

// A review, the replies that were written for it, and the one that somebody is writing.
class AdminReviewDetailViewModel final : public ObservableObject {
public:
    explicit AdminReviewDetailViewModel(const AdminReviewKey& reviewKey);

    Published<std::optional<AdminReviewDetailsDTO>> details;
    Published<bool> isLoading = false;
    Published<bool> isSubmitting = false;
    // How many times the review was changed here.
    Published<int> changes = 0;
    // Shown by alerts, which clear them.
    Published<std::optional<QString>> errorMessage, statusMessage;
    // What a person has written here stays, even beyond this screen and this program, until it is saved or sent, or the
    // person takes another text. Otherwise it is what the server has or offers.
    Published<QString> draftText;
    // Replies to be written anew, by their place in the list.
    Published<std::set<qint64>> selectedVariantIndexesForRegenerate;

    Task<> load();
    Task<> selectVariant(qint64 index);
    void useVariantAsDraft(qint64 index);
    // The draft has words that are nowhere else.
    bool isTyped() const;
    // The store has these words already.
    bool isAnsweredByDraft() const;
    bool isAnswered() const;
    Task<> saveDraft();
    Task<> sendSingle();
    // Scope: "all", "variants", or "selected_variants" with their places.
    Task<> regenerate(QString scope, std::optional<std::vector<qint64>> variantIndexes = {});
    void toggleRegenerateMark(qint64 index);
    Task<> regenerateSelectedVariants();

    const AdminReviewKey reviewKey;

private:
    const std::vector<AdminReviewAIVariantDTO>& variants() const;
    void keepTyped() const;
    // None, and a message, if there is no text.
    std::optional<QString> draftToSubmit();
    // Says what came of it and loads anew, or says why not.
    Task<> submit(Task<QString> work);

    // What the server has or offers for the draft.
    QString offeredText;
    // Tells late answers from those that are still wanted.
    unsigned loads = 0;
    int submissions = 0;
};
