/*
 * Shows the feed layouts as a list with filters, a button for a new one and a link from each row
 * to its details. The model holds everything that was loaded, and visibleConfigs() narrows it down
 * while the body is built, so changing the language or activity filter needs no request. A load
 * starts when the view appears, on a pull and when the project type changes. Errors and success
 * messages come back through the model's published texts.
 */
#include "Vantile/console/feed/AdminFeedConfigsView.h"

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/console/AdminFilters.h"
#include "Vantile/console/AdminParts.h"
#include "Vantile/console/feed/AdminFeedConfigDetailView.h"
#include "Vantile/console/feed/AdminFeedConfigEditorSheet.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

using Model = AdminFeedConfigsViewModel;

FilterTile languageTile(const Ref<Model>& model) {
    std::vector<TaggedOption<QString>> options;
    for (const QString& lang : model->availableLanguages())
        options.push_back({lang, lang.toUpper(), u"character.book.closed"_s});
    // The first entry is the model's word for no filter, so it gets a proper title and symbol in
    // place of the upper-case code. With layouts in de and en the options are all, DE and EN. The
    // list is never empty, since availableLanguages() puts that word in even without layouts.
    options.front() = {Model::allLanguages(), localized("admin.feedConfigs.filter.langAll"), u"globe"_s};
    return filterTile("admin.feedConfigs.filter.lang", model->langFilter, options, Model::allLanguages());
}

FilterTile activityTile(const Ref<Model>& model) {
    return filterTile("admin.feedConfigs.filter.activeOnly", model->activeOnly,
                      {{true, localized("admin.feedConfigs.filter.activeOnly"), u"checkmark.circle"_s},
                       {false, localized("admin.feedConfigs.filter.langAll"), u"line.3.horizontal.decrease.circle"_s}},
                      false);
}

View row(const Model::FeedConfig& config, const Ref<Model>& model) {
    const QString lang = format(localized("admin.feedConfigs.row.lang"), {config.lang.toUpper()});
    AdminRow row{
        .title = config.name,
        .chips = {StatusChip(lang, AdminColor::teal()),
                  StatusChip(activityText(config), config.isActive ? AdminColor::green() : AdminColor::gray())}};
    // Unlike language and activity, these two marks appear just where they are true, so an
    // ordinary row keeps two chips.
    if (config.main) row.chips.push_back(StatusChip(localized("admin.feedConfigs.row.main"), AdminColor::purple()));
    if (config.test) row.chips.push_back(StatusChip(localized("admin.feedConfigs.row.test"), AdminColor::orange()));
    if (config.updatedAt)
        row.captions << format(localized("admin.feedConfigs.row.updatedAt"),
                               {dateTimeText(*config.updatedAt, DateStyle::Medium)});
    return NavigationLink(row, [config, model] { return AdminFeedConfigDetailView{config, model}; });
}

} // namespace

View AdminFeedConfigsView::body(const Ref<State>& s) const {
    const Ref<Model> model = s->model;
    const auto reload = [model] { return model->load(true); };
    // Taken once for each build, so the paging state below and the rows speak of the same list.
    const auto configs = model->visibleConfigs();
    Paging paging = model->paging("admin.feedConfigs.empty", u"slider.horizontal.3"_s);
    // The filters can leave nothing although layouts are loaded. While a load is running, such an
    // empty list counts as loading and not as a final result.
    paging.isLoading = paging.isLoading || (configs.empty() && model->isLoading);
    // A reference to the shared value and not a copy: the tile must change the very one that
    // visibleConfigs() compares with and that a new layout starts from.
    Published<V2ProjectType>& type = AdminContextStore::shared()->selectedProjectType;
    const View list =
        List({AdminFiltersSection("admin.feedConfigs.filtersSection",
                                  {projectTypeTile(type), languageTile(model), activityTile(model)}),
              Section("admin.feedConfigs.listSection",
                      {PagedRows(configs, paging, [model](const auto& config) { return row(config, model); })})});
    // The sheet is given no config, which makes it create a layout. When the set of languages
    // changes, the model is told, so that a filter for a vanished language is dropped.
    return adminListChrome(list, localized("admin.modules.feedConfigs"), model->isPerforming)
        .toolbar(Trailing,
                 {AdminCreateToolbarButton("admin.feedConfigs.createButton", [s] { s->showCreateSheet = true; })})
        .sheet(s->showCreateSheet, [model] { return AdminFeedConfigEditorSheet{model}; })
        .task(reload)
        .refreshable(reload)
        .onChange(type.get(), reload)
        .onChange(model->availableLanguages(), [model] { model->languagesChanged(); })
        .alert("error.title", model->errorMessage)
        .modifier(adminToast(model->statusMessage));
}
