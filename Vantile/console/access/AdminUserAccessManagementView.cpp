#include "Vantile/console/access/AdminUserAccessManagementView.h"

#include "Vantile/console/AdminParts.h"
#include "Vantile/console/access/AdminUserAccessDetailView.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/symbolBox.h"

using namespace Qt::StringLiterals;

namespace {

View link(const View& label, const QString& userId) {
    return NavigationLink(label, [userId] { return AdminUserAccessDetailView{userId}; });
}

View userRow(const AdminUserAccessAPI::UserRecord& user) {
    const auto quiet = [](const QString& text) {
        return Text(text).font(Caption).foreground(UIColor::named(u"secondaryLabel"_s)).frame({}, 22);
    };
    const auto& access = user.access;
    const Views chips = access
                            ? Views{StatusChip(accessStatusTitle(*access),
                                               access->status == u"active" ? AdminColor::green() : AdminColor::red()),
                                    quiet(title(access->role))}
                            : Views{StatusChip(localized("admin.userAccess.noAccess"), AdminColor::gray())};
    const QString stats = format(localized("admin.userAccess.rowStats"), {QString::number(user.stats.downloadsCount),
                                                                          QString::number(user.stats.favoritesCount)});
    return AdminRow{.title = user.userId, .chips = chips, .captions = {stats}, .titleFont = fontOf(Headline)};
}

// A known id leads on without a search.
View direct(const QString& userId) {
    const View sign = Symbol(u"arrow.up.right.square"_s)
                          .font(UIFont::system(symbolBox(22).pointSize))
                          .foreground(env().tint)
                          .frame(22, 22);
    const QString title = format(localized("admin.userAccess.openDirect"), {userId});
    return link(HStack(12, {sign, Text(title).foreground(UIColor::named(u"label"_s)).lineLimit(1)}), userId)
        .listRowHeight(44);
}

} // namespace

View AdminUserAccessManagementView::body(const Ref<State>& s) const {
    const Ref<AdminUserAccessListViewModel> model = s->model;
    const auto search = [model] { return model->search(); };
    Views finding{TextField("admin.userAccess.searchPlaceholder", model->query).onSubmit(search),
                  Button("admin.userAccess.searchButton", search).disabled(model->isLoading)};
    if (const auto userId = model->directUserId()) finding.push_back(direct(*userId));

    Views results;
    if (!model->users->empty()) {
        results.push_back(ForEach(
            model->users.get(), [](const auto& user) { return user.userId; },
            [](const auto& user) { return link(userRow(user), user.userId); }));
    } else if (model->isLoading) {
        results.push_back(ProgressView());
    } else {
        results.push_back(Text("admin.userAccess.empty").foreground(UIColor::named(u"secondaryLabel"_s)));
    }
    const View list = List({Section("admin.userAccess.searchSection", std::move(finding)),
                            Section("admin.userAccess.resultsSection", std::move(results))});
    return adminListChrome(list.environment(recordChanged, SharedAction(search)), localized("admin.modules.userAccess"))
        .refreshable(search)
        .task(search)
        .alert("admin.error.title", model->errorMessage);
}
