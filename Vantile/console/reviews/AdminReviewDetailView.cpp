/*
 * Shows one review as a form: the review itself, the store's response, the translation and reply
 * variants, and the draft to send. sections() picks the parts from what the model has loaded, and
 * the buttons call the model. Two steps go through State first, because they may need a question:
 * putting a variant in place of typed text, and answering a review that already has an answer.
 * State then only sets a published value, body() ties that value to a dialog, and the dialog's
 * button calls the model directly.
 */
#include "Vantile/console/reviews/AdminReviewDetailView.h"

#include "Vantile/console/AdminParts.h"
#include "Vantile/console/reviews/AdminReviewRowView.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

using Model = AdminReviewDetailViewModel;
using State = AdminReviewDetailView::State;

UIColor quiet() {
    return UIColor::named(u"secondaryLabel"_s);
}

View summary(const AdminReviewDocumentDTO& review) {
    return Section(
        "admin.reviews.detail.summarySection",
        {LabeledContent("admin.reviews.detail.appKey", review.appKey),
         LabeledContent("admin.reviews.detail.store", localizedTitle(review.store)),
         LabeledContent("admin.reviews.detail.reviewId", review.externalReviewId),
         when(review.rating.has_value(),
              [&] { return LabeledContent("admin.reviews.detail.rating", QString::number(*review.rating)); }),
         when(review.createdDate.has_value(), [&] {
             return LabeledContent("admin.reviews.detail.createdAt",
                                   dateTimeText(*review.createdDate, DateStyle::Medium));
         })});
}

// An empty text counts as a missing one: the title is then left out, and the body gives way to a
// note.
View text(const AdminReviewDocumentDTO& review) {
    const auto isThere = [](const std::optional<QString>& words) { return words && !words->isEmpty(); };
    const View body = isThere(review.body) ? Text(*review.body) : Text("admin.reviews.row.noText").foreground(quiet());
    return Section("admin.reviews.detail.reviewSection",
                   {VStack(Leading, 4,
                           {when(isThere(review.title), [&] { return Text(*review.title).font(Headline); }),
                            body.font(Subheadline)})
                        .fillWidth(Leading)});
}

// The section appears even if the response has no text; the state is shown only if there is one.
View storeResponse(const AdminReviewResponseSnapshot& response) {
    return Section("admin.reviews.detail.storeResponseSection",
                   {Text(response.responseBody.value_or(QString())).font(Subheadline),
                    when(response.state.has_value(),
                         [&] { return LabeledContent("admin.reviews.detail.responseState", *response.state); })});
}

View translation(const AdminReviewAIDTO& ai) {
    const View words =
        ai.reviewTextRu ? Text(*ai.reviewTextRu) : Text("admin.reviews.detail.noTranslation").foreground(quiet());
    return Section("admin.reviews.detail.translationSection", {words.font(Subheadline)});
}

// `index` has to be within replyVariants, as it is used unchecked. It counts from 0 for the model,
// while the title counts from 1: index 0 is shown as 1.
View variantCard(const Ref<State>& s, const AdminReviewAIDTO& ai, qint64 index) {
    const Ref<Model> model = s->model;
    const AdminReviewAIVariantDTO& variant = ai.replyVariants[std::size_t(index)];
    // These marks are for writing variants anew and have nothing to do with the selected variant,
    // which has the badge.
    const bool isMarked = model->selectedVariantIndexesForRegenerate->contains(index);
    // If no variant is selected, the comparison is false for each index and no card has the badge.
    const View badge = when(ai.selectedVariantIndex == index, [] {
        return AdminReviewBadge(Text("admin.reviews.detail.selectedVariantBadge"), AdminColor::green());
    });
    const QString title = format(localized("admin.reviews.detail.variantTitle"), {QString::number(index + 1)});
    // Using a variant as the draft goes through State, which may ask first; the other two call the
    // model at once.
    const View buttons =
        ChipRow({Button("admin.reviews.action.selectVariant", [model, index] { return model->selectVariant(index); }),
                 Button("admin.reviews.action.useAsDraft", [s, index] { s->useVariantAsDraft(index); }),
                 Button(isMarked ? "admin.reviews.action.unmarkVariantForRegenerate"
                                 : "admin.reviews.action.markVariantForRegenerate",
                        [model, index] { model->toggleRegenerateMark(index); })
                     .buttonStyle(isMarked ? ButtonStyle::tinted : ButtonStyle::bordered)})
            .buttonStyle(ButtonStyle::bordered);
    return VStack(Leading, 8,
                  {HStack({Text(title).font(UIFont::system(15, UIFontWeight::semibold)), Spacer(), badge}),
                   Text(variant.textOriginal).font(Body), Text(variant.textRu).font(Caption).foreground(quiet()),
                   buttons})
        .padding(0, 4);
}

View variants(const Ref<State>& s, const AdminReviewAIDTO& ai) {
    // The cards may be built after this function has returned, so the closure holds its own copy
    // of `ai`.
    return Section("admin.reviews.detail.variantsSection",
                   {ForEach(int(ai.replyVariants.size()), [s, ai](int index) { return variantCard(s, ai, index); })});
}

// The orders for new texts, all disabled while the model is submitting. The one for marked
// variants also needs at least one mark.
View orders(const Ref<Model>& model) {
    const bool isBusy = model->isSubmitting;
    // Gives a button action for a scope. The inner closure holds its own copies, as it runs long
    // after this function is done.
    const auto regenerate = [model](const QString& scope) {
        return [model, scope] { return model->regenerate(scope); };
    };
    return Section("admin.reviews.detail.aiActionsSection",
                   {Button("admin.reviews.action.regenerateAll", regenerate(u"all"_s)).disabled(isBusy),
                    Button("admin.reviews.action.regenerateVariants", regenerate(u"variants"_s)).disabled(isBusy),
                    Button("admin.reviews.action.regenerateSelectedVariants", [model] {
                        return model->regenerateSelectedVariants();
                    }).disabled(isBusy || model->selectedVariantIndexesForRegenerate->empty())});
}

// The text area works on the model's draft itself, so saving and sending need no text handed over.
// Sending is also disabled once the model says that this draft is the answer already given.
View draft(const Ref<State>& s) {
    const Ref<Model> model = s->model;
    const bool isBusy = model->isSubmitting;
    return Section("admin.reviews.detail.draftSection",
                   {TextArea(model->draftText),
                    Button("admin.reviews.action.saveDraft", [model] { return model->saveDraft(); }).disabled(isBusy),
                    FilledButton("admin.reviews.action.sendSingle", [s] {
                        return s->send();
                    }).disabled(isBusy || model->isAnsweredByDraft())});
}

// Without details there is a single section, with a spinner during loading and a note otherwise.
// Once they are there, the order of the list is the order on the screen.
Views sections(const Ref<State>& s) {
    const Ref<Model> model = s->model;
    const auto& details = model->details.get();
    if (!details) {
        const View none = Text("admin.reviews.detail.noData").foreground(quiet());
        return {Section(View(), {model->isLoading ? ProgressView() : none})};
    }
    Views all{summary(details->review), text(details->review)};
    if (const auto& response = details->review.response) all.push_back(storeResponse(*response));
    // Translation and variants need both the enrichment and its AI part. The orders and the draft
    // below do not, so a review without AI texts can still get some or be answered by hand.
    if (details->enrichment && details->enrichment->ai) {
        all.push_back(translation(*details->enrichment->ai));
        all.push_back(variants(s, *details->enrichment->ai));
    }
    all.push_back(orders(model));
    all.push_back(draft(s));
    return all;
}

} // namespace

// Typed text is not replaced right away: the index is kept in `replacement`, which opens the
// dialog in body(). Without typed text nothing is lost, and the model takes the variant at once.
void State::useVariantAsDraft(qint64 index) {
    if (model->isTyped()) {
        replacement = index;
    } else {
        model->useVariantAsDraft(index);
    }
}

Task<> State::send() {
    // Keeps this state alive until the sending is done, even if the screen is closed.
    const Ref alive(this);
    if (model->isAnswered()) {
        // Nothing is sent yet; this only opens the dialog, whose button does the sending.
        showSendAgainConfirm = true;
    } else {
        co_await model->sendSingle();
    }
}

View AdminReviewDetailView::body(const Ref<State>& s) const {
    const Ref<Model> model = s->model;
    // Calls the model and not State::useVariantAsDraft(), which would find the typed text still
    // there and ask again.
    const auto replace = [model](qint64 index) {
        return Views{Button(
            "admin.reviews.action.useAsDraft", [model, index] { model->useVariantAsDraft(index); },
            ButtonRole::destructive)};
    };
    // Goes past State::send() for the same reason: the review is still answered, so the question
    // would come back.
    const auto sendAgain = [model] {
        return Views{Button(
            "admin.reviews.action.sendSingle", [model] { return model->sendSingle(); }, ButtonRole::destructive)};
    };
    return tellingList(adminScreenChrome(Form(sections(s)), localized("admin.reviews.detail.title")),
                       AnyValue(model->changes.get()))
        .task([model] { return model->load(); })
        .confirmationDialog(localized("admin.reviews.detail.replaceTypedConfirm"), s->replacement, replace)
        .confirmationDialog(localized("admin.reviews.detail.sendAgainConfirm"), s->showSendAgainConfirm, sendAgain)
        .alert("error.title", model->errorMessage)
        .modifier(adminToast(model->statusMessage));
}
