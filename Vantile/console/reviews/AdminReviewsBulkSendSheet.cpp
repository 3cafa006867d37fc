/*
 * Builds the sheet for sending replies to several reviews at once: a summary, then a section for
 * each item with its review, its variants and an optional editor. The model holds all state.
 * Controls read from its items and write through its setters, so the sections are built from the
 * model's current values. The sheet loads the model through its task, and send() reports back
 * through onSent and onCompleted.
 */
#include "Vantile/console/reviews/AdminReviewsBulkSendSheet.h"

#include "Vantile/console/AdminParts.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

using Model = AdminReviewBulkSendViewModel;
using Item = Model::Item;

UIColor quiet() {
    return UIColor::named(u"secondaryLabel"_s);
}

// A control in the row of an item, wherever that stands by then.
template <class Value, class Argument>
Binding<Value> binding(const Ref<Model>& model, const Item& item, Value Item::* member,
                       void (Model::*set)(Argument, const QString&)) {
    // Both directions go by the item's id, so a control keeps to its item if positions shift.
    // Writing calls the model's setter instead of changing the field, and the captured Ref keeps
    // the model alive for as long as the binding. Argument is separate from Value so that a setter
    // may take a const reference.
    const auto get = Binding<std::vector<Item>>(model->items).element(item.id, item)[member];
    return Binding<Value>([get] { return get.get(); },
                          [model, id = item.id, set](const Value& value) { ((*model).*set)(value, id); });
}

View review(const Item& item) {
    const View answer = item.hasResponse ? Text("admin.reviews.row.answered").foreground(AdminColor::green())
                                         : Text("admin.reviews.row.unanswered").foreground(AdminColor::orange());
    const View text = item.reviewTextOriginal.isEmpty() ? Text("admin.reviews.row.noText").foreground(quiet())
                                                        : Text(item.reviewTextOriginal);
    Views lines{answer.font(Caption), text};
    // A missing and an empty reviewTextRu are treated alike, so no blank line is added.
    if (item.reviewTextRu && !item.reviewTextRu->isEmpty())
        lines.push_back(Text(*item.reviewTextRu).font(Caption).foreground(quiet()));
    return VStack(Leading, 6, std::move(lines)).fillWidth(Leading).listRowLine({});
}

View replies(const Ref<Model>& model, const Item& item) {
    const auto* const chosen = item.selectedVariant();
    if (!chosen) return Text("admin.reviews.bulk.noVariants").foreground(quiet());
    std::vector<TaggedOption<qint64>> options;
    // Tags count from 0, as selectVariant() receives them, and titles from 1: three variants have
    // tags 0, 1, 2 and the numbers 1, 2, 3.
    for (qint64 i = 0; std::cmp_less(i, item.variants.size()); ++i)
        options.push_back({i, format(localized("admin.reviews.detail.variantTitle"), {QString::number(i + 1)})});
    const auto index = binding(model, item, &Item::selectedVariantIndex, &Model::selectVariant);
    return VStack(Leading, 12,
                  {Picker("admin.reviews.bulk.variantPicker", index, options, PickerStyle::segmented),
                   VStack(Leading, 6,
                          {Text(chosen->textOriginal), Text(chosen->textRu).font(Caption).foreground(quiet())})})
        .fillWidth(Leading);
}

View section(const Ref<Model>& model, const Item& item) {
    // A lambda, like the one for the rating below, so that its content is not built as a plain
    // argument before the condition is looked at. For the rating, that would read an optional that
    // may be empty.
    const auto editor = [&] { return TextArea(binding(model, item, &Item::draftText, &Model::setDraftText)); };
    return Section(
        Text(item.appDisplayName),
        {Toggle("admin.reviews.bulk.include", binding(model, item, &Item::includeInBatch, &Model::setIncluded)),
         LabeledContent("admin.reviews.detail.appKey", item.reviewKey.appKey),
         LabeledContent("admin.reviews.detail.store", localizedTitle(item.store)),
         when(item.rating.has_value(),
              [&] { return LabeledContent("admin.reviews.detail.rating", QString::number(*item.rating)); }),
         review(item), replies(model, item),
         Toggle("admin.reviews.bulk.editBeforeSend",
                binding(model, item, &Item::editBeforeSend, &Model::setEditBeforeSend)),
         when(item.editBeforeSend, editor)});
}

Task<bool> send(Ref<Model> model, Action onSent, Action onCompleted) {
    // The count from before tells whether a run that did not complete still sent something. If it
    // goes from 4 to 6 without completing, onSent is called but onCompleted is not; a complete run
    // calls both, in that order.
    const qint64 before = model->sentCount;
    const bool isComplete = co_await model->sendSelected();
    if (isComplete || model->sentCount > before) onSent();
    if (isComplete) onCompleted();
    co_return isComplete;
}

} // namespace

View AdminReviewsBulkSendSheet::body() const {
    const std::vector<Item>& items = model->items.get();
    const QString summary = format(localized("admin.reviews.bulk.summary"),
                                   {QString::number(model->selectedCount()), QString::number(items.size())});
    Views sections{Section("admin.reviews.bulk.summarySection", {Text(summary).foreground(quiet())})};
    for (const Item& item : items)
        sections.push_back(section(model, item));
    // An empty list shows progress while the model is loading and the note about emptiness
    // otherwise.
    if (items.empty()) {
        const View none = Text("admin.reviews.bulk.empty").foreground(quiet());
        sections.push_back(Section(View(), {model->isLoading ? ProgressView() : none}));
    }
    // The closures take their own copies of the model and the callbacks instead of this, because
    // they run after body() has returned. A single changed item is enough to make the AnyValue
    // true.
    return FormSheet(
               "admin.reviews.bulk.title", model->selectedCount() > 0,
               [model = model, onSent = onSent, onCompleted = onCompleted] { return send(model, onSent, onCompleted); },
               std::move(sections), AnyValue(std::ranges::any_of(items, &Item::isChanged)), model->isSubmitting)
        .task([model = model] { return model->load(); });
}
