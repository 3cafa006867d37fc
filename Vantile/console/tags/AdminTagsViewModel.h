#pragma once

#include "Vantile/backend/V2Tag.h"
#include "Vantile/console/AdminSelection.h"

enum class AdminTagHiddenFilter { all, visible, hidden };
constexpr auto rawTexts(AdminTagHiddenFilter) {
    return std::array{"all", "visible", "hidden"};
}
QString title(AdminTagHiddenFilter filter);
QString symbol(AdminTagHiddenFilter filter);

// A tag as it was typed.
struct AdminTagEditorPayload {
    QString name, emoji, colorText, colorBackground;
    bool hidden = false;
    std::map<QString, QString> translations = {};

    static AdminTagEditorPayload of(const V2Tag& tag);
    bool operator==(const AdminTagEditorPayload&) const = default;
};

// The tags that projects can have, and what can be done to them. Whoever owns it shows its messages.
class AdminTagsViewModel final : public AdminSelectablePages<V2Tag> {
public:
    // What the next load asks for, beside the type of project that the whole console works on.
    Published<QString> query;
    Published<AdminTagHiddenFilter> hiddenFilter = AdminTagHiddenFilter::all;

    Task<bool> create(AdminTagEditorPayload payload) { return save({}, std::move(payload)); }
    // The tag as it was when somebody began to change it.
    Task<bool> update(V2Tag tag, AdminTagEditorPayload payload) { return save(std::move(tag), std::move(payload)); }
    Task<> autoTranslate(QString tagId, QString sourceText, bool overwrite);
    Task<bool> delete_(QString tagId);
    Task<> retranslate(bool overwrite);

protected:
    Task<Page> fetch(qint64 offset) const override;
    Task<std::vector<V2Tag>> look(std::vector<QString> ids) const override;

private:
    Task<bool> save(std::optional<V2Tag> tag, AdminTagEditorPayload payload);
};
