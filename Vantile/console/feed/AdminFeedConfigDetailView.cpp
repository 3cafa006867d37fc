/*
 * Shows one feed configuration as a form: its fields, its layout in order, and what can be done
 * with it. body() first asks the view model for the current state of the configuration, and
 * everything below works with that copy. Turning on goes straight to the model. Editing, turning
 * off and deleting only set a flag in State, which opens a sheet or a dialog; there the confirming
 * button does the work.
 */
#include "Vantile/console/feed/AdminFeedConfigDetailView.h"

#include "Vantile/console/AdminParts.h"
#include "Vantile/console/feed/AdminFeedConfigEditorSheet.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

using FeedConfig = AdminFeedConfigsAPI::FeedConfig;

QString answer(bool isSo) {
    return localized(isSo ? u"common.yes"_s : u"common.no"_s);
}

// A configuration without a project type is shown with the template type, so the line is never
// blank.
View info(const FeedConfig& config) {
    return Section("admin.feedConfigs.detail.infoSection",
                   {LabeledContent("admin.feedConfigs.detail.id", config.id),
                    LabeledContent("admin.feedConfigs.detail.name", config.name),
                    LabeledContent("admin.feedConfigs.detail.lang", config.lang.toUpper()),
                    LabeledContent("admin.feedConfigs.detail.projectType",
                                   title(config.projectType.value_or(V2ProjectType::template_))),
                    LabeledContent("admin.feedConfigs.detail.active", activityText(config)),
                    LabeledContent("admin.feedConfigs.detail.main", answer(config.main)),
                    LabeledContent("admin.feedConfigs.detail.test", answer(config.test))});
}

// Names what an item points to: its list of ids if that has entries, else its single id, else the
// id of the item itself. An empty list or an empty string counts as absent, so the caption falls
// through to the next.
QString target(const AdminFeedConfigsAPI::ContentLayoutItem& item) {
    if (item.config && item.config->ids && !item.config->ids->empty()) return textOf(*item.config->ids);
    const QString id = item.config ? item.config->id.value_or(QString()) : QString();
    return id.isEmpty() ? item.id : id;
}

View layout(const FeedConfig& config) {
    const UIColor quiet = UIColor::named(u"secondaryLabel"_s);
    Views rows;
    for (const auto& item : config.contentLayout) {
        // The number comes from the rows made so far, so the first item gets 1. That holds only
        // while each item adds exactly one row.
        const QString name = format(u"%lld. %@"_s, {qint64(rows.size() + 1), title(item.type)});
        rows.push_back(VStack(Leading, 4,
                              {Text(name).font(UIFont::system(15, UIFontWeight::medium)),
                               Text(target(item)).font(Caption).foreground(quiet)})
                           .fillWidth(Leading));
    }
    if (rows.empty()) rows.push_back(Text("admin.feedConfigs.detail.layoutEmpty").foreground(quiet));
    return Section("admin.feedConfigs.detail.layoutSection", std::move(rows));
}

} // namespace

QString activityText(const FeedConfig& config) {
    return localized(config.isActive ? u"admin.feedConfigs.row.active"_s : u"admin.feedConfigs.row.inactive"_s);
}

View AdminFeedConfigDetailView::body(const Ref<State>& s) const {
    // The local variable hides the member of the same name, so this-> is needed: a bare config
    // would refer to the variable being initialised.
    const FeedConfig config = model->current(this->config);
    const auto edit = [s] { s->showEditor = true; };
    // Serves both directions. The button calls it directly when the configuration is off, and the
    // dialog calls it when it is on.
    const auto toggle = [model = model, config] { return model->toggleActive(config); };
    const char* const turnOff = "admin.feedConfigs.action.turnOff";
    const View onOrOff = config.isActive ? Button(turnOff, [s] { s->showTurnOffConfirm = true; })
                                         : Button("admin.feedConfigs.action.turnOn", toggle);
    const auto ask = [s] { s->showDeleteConfirm = true; };
    // Takes its own copies of the id and the dismiss action, since the deletion runs later.
    // closeWhenDone gets both the deletion and the way to close this screen.
    const auto remove = [model = model, close = env().dismiss, id = config.id] {
        return closeWhenDone(model->delete_(id), close);
    };
    const char* const removal = "admin.feedConfigs.action.delete";
    const View details = Form(
        {info(config), layout(config),
         Section("admin.feedConfigs.detail.actionsSection", {Button("admin.feedConfigs.action.edit", edit), onOrOff}),
         Section(View(), {Button(removal, ask, ButtonRole::destructive)})});
    // Turning off the main configuration asks a question of its own. The dialogs reuse the titles
    // of the buttons that opened them, and their closures copy what they need.
    return adminScreenChrome(details, localized("admin.feedConfigs.detail.title"), model->isPerforming)
        .sheet(s->showEditor, [model = model, config] { return AdminFeedConfigEditorSheet{model, config}; })
        .confirmationDialog(localized(config.main ? u"admin.feedConfigs.action.turnOffMainConfirm"_s
                                                  : u"admin.feedConfigs.action.turnOffConfirm"_s),
                            s->showTurnOffConfirm,
                            [=] { return Views{Button(turnOff, toggle, ButtonRole::destructive)}; })
        .confirmationDialog(localized("admin.feedConfigs.action.deleteConfirm"), s->showDeleteConfirm,
                            [=] { return Views{Button(removal, remove, ButtonRole::destructive)}; });
}
