/*
 * Builds elements, groups and filled groups for tests that work on a page, and compares two
 * written pages. The makers are given no page and return loose objects; addGroup is the one that
 * changes a page. difference walks two values in step and stops at the first place where they
 * part, so its answer names one path even when several things differ.
 */
#include "tests/document/Pages.h"

#include "Vantile/items/Drawing.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "platform/foundation/JSON.h"

#include <cmath>

using namespace Qt::StringLiterals;

Ref<EditorPreviewModel> makePhoto(const CGRect& frame, const QString& name) {
    return make<EditorPreviewModel>(make<ImageItem>(name), make<ItemAdditionalInfo>(), CATransform3D(), frame);
}

Ref<EditorPreviewModel> makeDrawing(const CGRect& frame) {
    const PKDrawing line({{.points = {{.location = {1, 1}, .width = 2}, {.location = {9, 5}, .width = 2}}}});
    return make<EditorPreviewModel>(make<Drawing>(line), make<ItemAdditionalInfo>(), CATransform3D(), frame);
}

Ref<EditorGroupModel> makeGroup(const QString& title) {
    return make<EditorGroupModel>(title, make<GroupAdditionalInfo>());
}

Ref<EditorGroupModel> addGroup(EditorModel& page, const QString& title,
                               const std::vector<Ref<EditorPreviewModel>>& models) {
    const auto group = makeGroup(title);
    page.addGroup(group, 0);
    // Each element joins the page first and is then moved by its id into the group, which by now
    // is on the page too.
    for (auto model = models.rbegin(); model != models.rend(); ++model) {
        page.addModel(*model);
        page.moveItem((*model)->id, {.groupID = group->id});
    }
    return group;
}

QString difference(const Value& one, const Value& other, const QString& path) {
    if (one == other) return {};
    const auto numbers = std::pair(one.real(), other.real());
    // The room for noise is 1e-9 for numbers up to 1 and grows with larger ones: at 2000 it is
    // 2e-6. Lists and objects come back here for their parts, so it holds at any depth.
    if (numbers.first && numbers.second &&
        std::abs(*numbers.first - *numbers.second) <= 1e-9 * std::max(1.0, std::abs(*numbers.first)))
        return {};
    // Lists of unequal length skip this block and are reported whole at the end, each text cut to
    // 300 characters.
    if (one.kind() == Value::Kind::list && other.kind() == Value::Kind::list &&
        one.entries().size() == other.entries().size()) {
        for (std::size_t i = 0; i < one.entries().size(); ++i) {
            const QString inside = difference(one.entries()[i], other.entries()[i], path + u"[%1]"_s.arg(i));
            if (!inside.isEmpty()) return inside;
        }
        return {};
    }
    if (one.kind() == Value::Kind::object && other.kind() == Value::Kind::object &&
        one.members().size() == other.members().size()) {
        for (const auto& [key, value] : one.members()) {
            const QString inside = difference(value, other[key.utf8()], path + u'.' + *key.text());
            if (!inside.isEmpty()) return inside;
        }
        return {};
    }
    const auto text = [](const Value& value) { return QString::fromUtf8(writeJSON(value)).left(300); };
    return u"%1: %2, then %3"_s.arg(path, text(one), text(other));
}
