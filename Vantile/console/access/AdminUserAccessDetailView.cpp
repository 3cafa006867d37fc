#include "Vantile/console/access/AdminUserAccessDetailView.h"

#include "Vantile/console/AdminParts.h"
#include "platform/foundation/DateTexts.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UIPasteboard.h"

using namespace Qt::StringLiterals;

namespace {

using Model = AdminUserAccessDetailViewModel;
using State = AdminUserAccessDetailView::State;

constexpr int endOfDelivery = 1;

View number(const char* name, qint64 value) {
    return LabeledContent(name, QString::number(value));
}

// No row for a moment that never was.
View date(const char* name, const std::optional<Date>& date) {
    return when(date.has_value(), [&] { return LabeledContent(name, dateTimeText(*date, DateStyle::Medium)); });
}

Action copy(const Ref<State>& s, const QString& text) {
    return [s, text] {
        UIPasteboard::general().setString(text);
        s->statusMessage = localized("generation.copyToBuffer");
    };
}

View identity(const AdminUserAccessAPI::UserRecord& user) {
    return Section(
        "admin.userAccess.detailIdentity",
        {LabeledContent("admin.userAccess.userId", user.userId),
         LabeledContent("admin.userAccess.knownUser", localized(user.knownUser ? u"common.yes"_s : u"common.no"_s))});
}

View activity(const AdminUserAccessAPI::UserStats& stats) {
    return Section("admin.userAccess.detailStats", {number("admin.userAccess.downloadsCount", stats.downloadsCount),
                                                    number("admin.userAccess.favoritesCount", stats.favoritesCount),
                                                    number("admin.userAccess.totalSignals", stats.totalSignals),
                                                    date("admin.userAccess.lastActivity", stats.lastActivityAt)});
}

View grant(const std::optional<AdminUserAccessAPI::AccessGrantSummary>& access) {
    const char* const header = "admin.userAccess.detailAccess";
    if (!access)
        return Section(header, {Text("admin.userAccess.noAccess").foreground(UIColor::named(u"secondaryLabel"_s))});
    return Section(header,
                   {LabeledContent("admin.userAccess.accessRole", title(access->role)),
                    LabeledContent("admin.userAccess.accessStatus", accessStatusTitle(*access)),
                    number("admin.userAccess.keyVersion", access->keyVersion),
                    when(access->keyFingerprint.has_value(),
                         [&] { return LabeledContent("admin.userAccess.keyFingerprint", *access->keyFingerprint); }),
                    date("admin.userAccess.createdAt", access->createdAt),
                    date("admin.userAccess.updatedAt", access->updatedAt),
                    date("admin.userAccess.lastValidatedAt", access->lastValidatedAt),
                    date("admin.userAccess.lastUsedAt", access->lastUsedAt),
                    date("admin.userAccess.revokedAt", access->revokedAt)});
}

// A key that works ends with the next one, so that is a question.
View actions(const Ref<State>& s) {
    const Ref<Model> model = s->model;
    const auto& access = (*model->user.get()).access;
    const bool isLoading = model->isLoading, hasKey = access && access->status == u"active";
    const auto ask = [s](Published<bool>& question) { return [flag = Binding<bool>(question)] { flag.set(true); }; };
    const Action generate = [model] { return model->generateKey(); };
    return Section("admin.userAccess.detailActions",
                   {Button("admin.userAccess.generateKey", hasKey ? Action(ask(s->showGenerateConfirmation)) : generate)
                        .disabled(isLoading),
                    Button("admin.userAccess.rotateKey", ask(s->showRotateConfirmation)).disabled(isLoading || !hasKey),
                    Button("admin.userAccess.revokeAccess", ask(s->showRevokeConfirmation), ButtonRole::destructive)
                        .disabled(isLoading || !hasKey)});
}

// To be handed to the user: the key is shown this once.
View handOver(const Ref<State>& s, const QString& key, const std::optional<QString>& link) {
    Views rows{LabeledContent("admin.userAccess.generatedKey", key)};
    if (link) rows.push_back(LabeledContent("admin.userAccess.loginLink", *link));
    rows.push_back(Button("admin.userAccess.copyKey", copy(s, key)));
    if (link) rows.push_back(Button("admin.userAccess.copyLink", copy(s, *link)));
    rows.back() = rows.back().id(endOfDelivery);
    return Section("admin.userAccess.detailDelivery", std::move(rows));
}

} // namespace

QString accessStatusTitle(const AdminUserAccessAPI::AccessGrantSummary& access) {
    const bool isKnown = access.status == u"active" || access.status == u"revoked";
    return isKnown ? localized(u"admin.userAccess.status."_s + access.status) : access.status;
}

QString title(AdminSessionRole role) {
    return localized(u"admin.session.role."_s + rawValue(role));
}

View AdminUserAccessDetailView::body(const Ref<State>& s) const {
    const Ref<Model> model = s->model;
    const auto load = [model] { return model->load(); };
    const QString newKeyQuestion = localized("admin.userAccess.newKeyConfirm");
    const auto answer = [](const char* title, const Action& action) {
        return [=] { return Views{Button(title, action, ButtonRole::destructive)}; };
    };
    Views sections;
    if (const auto& user = model->user.get()) {
        sections = {identity(*user), activity(user->stats), grant(user->access), actions(s)};
        if (const auto& key = model->lastGeneratedKey.get())
            sections.push_back(handOver(s, *key, model->lastLoginLink));
    } else {
        const View nobody = Text("admin.userAccess.empty").foreground(UIColor::named(u"secondaryLabel"_s));
        sections = {Section(View(), {model->isLoading ? ProgressView() : nobody})};
    }
    const auto changes = [](const AdminUserAccessAPI::UserRecord& user) {
        return AnyValue(user.access ? std::pair(user.access->status, user.access->keyVersion)
                                    : std::pair(QString(), 0LL));
    };
    const View screen = adminScreenChrome(List(std::move(sections)), localized("admin.userAccess.detailTitle"));
    return tellingList(screen, model->user.get() ? std::optional(changes(*model->user.get())) : std::nullopt)
        .scrollProxy(s->scroll)
        .onChange(model->lastGeneratedKey.get(),
                  [s] {
                      if (s->model->lastGeneratedKey) s->scroll.scrollTo(endOfDelivery, Center, true);
                  })
        .refreshable(load)
        .task(load)
        .alert("admin.error.title", model->errorMessage)
        .modifier(adminToast(s->statusMessage))
        .confirmationDialog(newKeyQuestion, s->showGenerateConfirmation,
                            answer("admin.userAccess.generateKey", [model] { return model->generateKey(); }))
        .confirmationDialog(newKeyQuestion, s->showRotateConfirmation,
                            answer("admin.userAccess.rotateKey", [model] { return model->rotateKey(); }))
        .confirmationDialog(localized("admin.userAccess.revokeConfirm"), s->showRevokeConfirmation,
                            answer("admin.userAccess.revokeAccess", [model] { return model->revokeAccess(); }));
}
