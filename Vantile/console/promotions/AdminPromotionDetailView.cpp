/*
 * Shows one promotion as a form with its facts, its date ranges and the actions to edit, switch or
 * delete it. body() first asks the model for the current state of the promotion and builds rows
 * and actions from that. Turning off and deleting only set a flag at first, which opens a dialog
 * whose button does the work; turning on needs no confirmation.
 */
#include "Vantile/console/promotions/AdminPromotionDetailView.h"

#include "Vantile/console/AdminParts.h"
#include "Vantile/console/promotions/AdminPromotionEditorSheet.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

// A row only for what is there.
View value(const char* name, const std::optional<QString>& text) {
    // An empty text counts as missing too, so a name that was cleared leaves no row with a blank
    // value.
    return when(text && !text->isEmpty(), [&] { return LabeledContent(name, *text); });
}

// Values that the promotion lacks are shown as defaults: template_ for the project type, 0 for the
// priority, manual for the source, and no annual repetition. The editor also takes a missing
// project type for template_ when it looks for a change, so the two should stay alike.
View info(const Promotion& promotion, const AdminGalleryTitles& galleryTitles) {
    return Section("admin.promotions.detail.infoSection",
                   {LabeledContent("admin.promotions.detail.id", promotion.id),
                    LabeledContent("admin.promotions.detail.projectType",
                                   title(promotion.projectType.value_or(V2ProjectType::template_))),
                    LabeledContent("admin.promotions.detail.gallery", galleryTitles[promotion.galleryId]),
                    LabeledContent("admin.promotions.detail.position", QString::number(promotion.position)),
                    LabeledContent("admin.promotions.detail.priority", QString::number(promotion.priority.value_or(0))),
                    LabeledContent("admin.promotions.detail.source",
                                   title(promotion.sourceType.value_or(PromotionsAPI::PromotionSourceType::manual))),
                    value("admin.promotions.detail.holiday", promotion.holidayKey),
                    LabeledContent("admin.promotions.detail.repeatAnnually",
                                   localized(promotion.repeatAnnually.value_or(false)
                                                 ? u"admin.promotions.detail.repeatAnnuallyEnabled"_s
                                                 : u"admin.promotions.detail.repeatAnnuallyDisabled"_s)),
                    LabeledContent("admin.promotions.detail.active", activityText(promotion)),
                    value("admin.promotions.detail.name", promotion.name),
                    value("admin.promotions.detail.description", promotion.description)});
}

View ranges(const Promotion& promotion) {
    Views rows;
    // The size is read before the new row is added, so the first range gets number 1 and the
    // second number 2.
    for (const QString& range : promotionRangeTexts(promotion))
        rows.push_back(
            Text(format(localized("admin.promotions.detail.rangeItem"), {QString::number(rows.size() + 1), range})));
    // The callback moves the rows out, so it can be used only once; the test for emptiness is
    // evaluated before that.
    return when(!rows.empty(), [&] { return Section("admin.promotions.detail.rangesSection", std::move(rows)); });
}

} // namespace

View AdminPromotionDetailView::body(const Ref<State>& s) const {
    // The local hides the member of the same name, so all that follows, closures included, uses
    // what current() returned and not the promotion that the view was made with.
    const Promotion promotion = model->current(this->promotion);
    const auto edit = [s] { s->showEditor = true; };
    const auto toggle = [model = model, promotion] { return model->toggleActive(promotion); };
    const char* const turnOff = "admin.promotions.action.turnOff";
    // `toggle` serves both directions: here it is the action for turning on, and in the dialog
    // below the one for turning off.
    const View onOrOff = promotion.isActive ? Button(turnOff, [s] { s->showTurnOffConfirm = true; })
                                            : Button("admin.promotions.action.turnOn", toggle);
    const auto ask = [s] { s->showDeleteConfirm = true; };
    // This runs only when the dialog is answered, so it keeps its own model reference, dismiss
    // action and id. closeWhenDone() gets the deletion together with the action that closes the
    // screen.
    const auto remove = [model = model, close = env().dismiss, id = promotion.id] {
        return closeWhenDone(model->delete_(id), close);
    };
    const char* const removal = "admin.promotions.action.delete";
    const View details = Form(
        {info(promotion, *model->galleryTitles), ranges(promotion),
         Section("admin.promotions.detail.actionsSection", {Button("admin.promotions.action.edit", edit), onOrOff}),
         Section(View(), {Button(removal, ask, ButtonRole::destructive)})});
    return adminScreenChrome(details, localized("admin.promotions.detail.title"), model->isPerforming)
        .sheet(s->showEditor, [model = model, promotion] { return AdminPromotionEditorSheet{model, promotion}; })
        .confirmationDialog(localized("admin.promotions.action.turnOffConfirm"), s->showTurnOffConfirm,
                            [=] { return Views{Button(turnOff, toggle, ButtonRole::destructive)}; })
        .confirmationDialog(localized("admin.promotions.action.deleteConfirm"), s->showDeleteConfirm,
                            [=] { return Views{Button(removal, remove, ButtonRole::destructive)}; });
}
