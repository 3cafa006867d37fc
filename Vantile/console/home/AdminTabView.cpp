/*
 * Builds the console's start screen around the shared session store. Whether the store's adminKey
 * has a value decides what is drawn: the modules and the session's values, or the sign-in form.
 * The typed text and the focus live in State, apart from the session. fill puts in a known user id
 * and places the focus, enable hands the typed values to the store, and signOut ends the session
 * and readies the form for another key.
 */
#include "Vantile/console/home/AdminTabView.h"

#include "Vantile/admin/AdminContextStore.h"
#include "Vantile/admin/AdminSessionStore.h"
#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/backend/TemplatesConfigStore.h"
#include "Vantile/console/AdminFilters.h"
#include "Vantile/console/AdminParts.h"
#include "Vantile/console/access/AdminUserAccessDetailView.h"
#include "Vantile/console/access/AdminUserAccessManagementView.h"
#include "Vantile/console/analytics/AdminProjectAnalyticsView.h"
#include "Vantile/console/feed/AdminFeedConfigsView.h"
#include "Vantile/console/galleries/AdminGalleriesView.h"
#include "Vantile/console/projects/AdminProjectDetailView.h"
#include "Vantile/console/projects/AdminProjectsView.h"
#include "Vantile/console/promotions/AdminPromotionsView.h"
#include "Vantile/console/reviews/AdminReviewsView.h"
#include "Vantile/console/statistics/AdminStatsView.h"
#include "Vantile/console/tags/AdminTagsView.h"
#include "Vantile/templates/CatalogueParts.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double pauseBeforeFocus = 0.15;

const Ref<AdminSessionStore>& session() {
    return AdminSessionStore::shared();
}

View way(const char* title, const QString& symbol, const std::function<View()>& screen) {
    return NavigationLink(Label(title, symbol).foreground(UIColor::named(u"label"_s)), screen);
}

Views modules() {
    return {way("admin.modules.projects", u"shippingbox"_s, [] { return AdminProjectsView(); }),
            way("admin.modules.uploads", u"tray.and.arrow.up"_s,
                [] { return AdminProjectsView{AdminProjectsFeedMode::uploads}; }),
            way("admin.modules.tags", u"tag"_s, [] { return AdminTagsView(); }),
            way("admin.modules.galleries", u"square.grid.2x2"_s, [] { return AdminGalleriesView(); }),
            way("admin.modules.feedConfigs", u"slider.horizontal.3"_s, [] { return AdminFeedConfigsView(); }),
            way("admin.modules.promotions", u"megaphone"_s, [] { return AdminPromotionsView(); }),
            way("admin.modules.stats", u"chart.xyaxis.line"_s, [] { return AdminStatsView(); }),
            way("admin.modules.reviews", u"text.bubble"_s, [] { return AdminReviewsView(); })};
}

View sessionValues(const Ref<AdminTabView::State>& s) {
    const Ref<AdminSessionStore>& store = session();
    Views rows{LabeledContent("admin.settings.status", localized("admin.settings.enabled"))};
    // An id that is missing or empty leaves out the row; the role, the type and the date below are
    // left out in the same way when they are not set.
    if (const auto userId = store->adminUserId.get(); userId && !userId->isEmpty())
        rows.push_back(LabeledContent("admin.home.userId", *userId));
    if (const auto role = store->role.get()) rows.push_back(LabeledContent("admin.home.role", title(*role)));
    // The text is looked up by the raw value of the type, so each type needs a translation under
    // "admin.session.authType." followed by that value.
    if (const auto type = store->authType.get())
        rows.push_back(
            LabeledContent("admin.home.authType", localized(u"admin.session.authType."_s + rawValue(*type))));
    if (const auto date = store->lastValidatedAt.get())
        rows.push_back(LabeledContent("admin.home.validatedAt", dateTimeText(*date, DateStyle::Medium)));
    rows.push_back(
        Button("button.refresh", [] { return session()->refreshStatus(true); }).disabled(store->isRefreshingStatus));
    rows.push_back(Button("admin.settings.signOut", [s] { s->signOut(); }, ButtonRole::destructive));
    return Section("admin.settings.sessionSection", std::move(rows));
}

View signInForm(const Ref<AdminTabView::State>& s) {
    const char* const name = "admin.signin.placeholder";
    const auto enable = [s] { return s->enable(); };
    // Both kinds of field are bound to the same adminKey, so what has been typed stays when the
    // toggle swaps one for the other.
    const View key = s->showsAdminKey ? TextField(name, s->adminKey) : SecureField(name, s->adminKey);
    // A key of blanks alone does not count, and a status refresh under way holds the button back.
    // enable repeats both checks, because Return in the key field calls it without passing the
    // button.
    const bool isReady = trimmedNonEmpty(s->adminKey.get()) && !session()->isRefreshingStatus;
    return Section("admin.settings.sessionSection",
                   {Note("admin.signin.subtitle"),
                    TextField("admin.signin.userIdPlaceholder", s->adminUserId)
                        .focused(s->focusedField, AdminSignInField::userId)
                        .onSubmit([s] { s->focusedField = AdminSignInField::key; }),
                    key.focused(s->focusedField, AdminSignInField::key).onSubmit(enable),
                    Toggle("admin.signin.showKey", s->showsAdminKey), Note("admin.signin.hint"),
                    FilledButton("admin.signin.enableButton", enable).disabled(!isReady)});
}

struct Home {
    Ref<AdminTabView::State> s;

    View body() const {
        const Ref<AdminSessionStore>& store = session();
        // The same test that fill uses: a key in the store means signed in.
        const bool isSignedIn = store->adminKey.get().has_value();
        Views sections;
        if (isSignedIn) sections.push_back(Section("admin.home.modulesSection", modules()));
        // Only a superadmin who is signed in gets the way to user access; the other modules need
        // just the key.
        if (isSignedIn && store->isSuperadmin())
            sections.push_back(
                Section("admin.dashboard.access", {way("admin.modules.userAccess", u"person.text.rectangle"_s,
                                                       [] { return AdminUserAccessManagementView(); })}));
        sections.push_back(isSignedIn ? sessionValues(s) : signInForm(s));
        const auto types = adminOptions<V2ProjectType>();
        sections.push_back(Section(
            "admin.settings.title",
            {Picker("admin.settings.publicProjectType", TemplatesConfigStore::shared()->currentProjectType, types),
             Picker("admin.settings.consoleProjectType", AdminContextStore::shared()->selectedProjectType, types)}));
        if (const auto message = trimmedNonEmpty(store->sessionMessage.get()))
            sections.push_back(Section("admin.home.messageSection", {Note(*message)}));

        // Runs when the screen appears and again when either id in the store changes, so an id
        // that arrives later still reaches the form.
        const auto fill = [s = s] { return s->fill(); };
        return adminScreenChrome(List(std::move(sections)), localized("admin.home.title"))
            .refreshable([] { return session()->refreshStatus(true); })
            .onChange(store->signInPrefillUserId.get(), fill)
            .onChange(store->adminUserId.get(), fill)
            .task(fill);
    }
};

} // namespace

// Takes the user id into the form and, if nobody is signed in, moves the focus after a short
// pause.
Task<> AdminTabView::State::fill() {
    // Holds the State until the coroutine ends, since the screen may let go of it during the wait.
    const Ref alive(this);
    // The order is the rank: the prefilled id wins over the stored one. If the first is empty and
    // the second is "42", the field gets "42"; if neither has text, the field keeps what it holds.
    for (const auto& userId : {session()->signInPrefillUserId.get(), session()->adminUserId.get()}) {
        if (!userId || userId->isEmpty()) continue;
        adminUserId = *userId;
        break;
    }
    // Signed in, there is no form on the screen that could take the focus.
    if (session()->adminKey) co_return;
    co_await Task<>::sleepQuietly(pauseBeforeFocus);
    // Asked again because the task may have been cancelled, or a sign-in may have finished, during
    // the pause.
    if (Task<>::isCancelled() || session()->adminKey) co_return;
    // With a user id in place the key is what is missing; otherwise the id comes first.
    focusedField = trimmedNonEmpty(adminUserId.get()) ? AdminSignInField::key : AdminSignInField::userId;
}

// Signs in with what stands in the form. A failure keeps both texts, so that the key can be
// corrected; success clears the key.
Task<> AdminTabView::State::enable() {
    const Ref alive(this);
    if (!trimmedNonEmpty(adminKey.get()) || session()->isRefreshingStatus) co_return;
    if (!co_await session()->signIn(adminUserId, adminKey)) {
        // Return has left the field, and most often the key is typed once more.
        focusedField = AdminSignInField::key;
        co_return;
    }
    // The store has taken over, so the typed key does not stay in the form, and the next one
    // starts out hidden.
    adminKey = QString();
    showsAdminKey = false;
    focusedField = std::nullopt;
}

// The user id stays in its field, so the focus goes straight to the key.
void AdminTabView::State::signOut() {
    session()->signOut(false, true);
    adminKey = QString();
    focusedField = AdminSignInField::key;
}

View AdminTabView::body(const Ref<State>& s) const {
    return NavigationStack(WithWayOut{Home{s}}).environment(projectNumbers, {projectNumbersOfMonth});
}
