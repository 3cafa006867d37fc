#pragma once

#include "Vantile/console/AdminPages.h"
#include "Vantile/console/feed/AdminFeedLayout.h"

using namespace Qt::StringLiterals;

// All layouts of the feed. They come in one piece and are narrowed down here.
class AdminFeedConfigsViewModel final : public AdminPages<AdminFeedConfigsAPI::FeedConfig> {
public:
    using FeedConfig = AdminFeedConfigsAPI::FeedConfig;
    using Payload = AdminFeedConfigEditorPayload;

    static QString allLanguages() { return u"all"_s; }
    Published<QString> langFilter = allLanguages();
    Published<bool> activeOnly = false;

    std::vector<QString> availableLanguages() const;
    // After a change: nobody filters by a language that is gone.
    void languagesChanged();
    // What was changed last comes first.
    std::vector<FeedConfig> visibleConfigs() const;

    Task<bool> create(Payload payload);
    // The layout as it was when somebody began to change it.
    Task<bool> update(FeedConfig config, Payload payload);
    Task<bool> delete_(QString id);
    Task<> toggleActive(FeedConfig config);

    // What should be looked at before saving; nothing if all is well. Errors go to whoever asks.
    Task<QStringList> validate(Payload payload) const;

protected:
    Task<Page> fetch(qint64 offset) const override;

private:
    // The payload as it is sent, unless `errorMessage` tells what is wrong with it.
    std::optional<Payload> checked(Payload payload);
};
