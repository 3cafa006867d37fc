#include "Vantile/items/SubtitleStyleManager.h"

#include "Vantile/items/SubtitleStyleInfo.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/foundation/keepUnreadable.h"

#include <QUrl>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

using Styles = TolerantList<Ref<SubtitleStyleInfo>>;

const QString stylesKey = u"store_subtitleStylesKey"_s;

Ref<SubtitleStyleManager>& sharedManager() {
    static Ref<SubtitleStyleManager> manager;
    return manager;
}

std::vector<Ref<SubtitleStyleInfo>> readBuiltinStyles() {
    const auto file = Bundle::main().url(u"SubtitleStyles"_s, u"json"_s);
    try {
        if (file) return decodeJSON<Styles>(FileManager::read(*file)).entries;
    } catch (const Error& error) {
        print(u"The built-in subtitle styles cannot be read: "_s + error.localizedDescription());
    }
    return {};
}

auto withId(const QString& id) {
    return [id](const Ref<SubtitleStyleInfo>& style) { return style->id == id; };
}

} // namespace

const Ref<SubtitleStyleManager>& SubtitleStyleManager::shared() {
    auto& manager = sharedManager();
    if (!manager) manager = make<SubtitleStyleManager>();
    return manager;
}

void SubtitleStyleManager::replaceShared(Ref<SubtitleStyleManager> manager) {
    sharedManager() = std::move(manager);
}

SubtitleStyleManager::SubtitleStyleManager()
    : localStyles(UserDefaults::standard().codable<Styles>(stylesKey).value_or(Styles()).entries)
    , originalLocalStyles(UserDefaults::standard().codable<Styles>(stylesKey).value_or(Styles()))
    , builtinStyles(readBuiltinStyles()) {
    if (!UserDefaults::standard().codable<Styles>(stylesKey)) keepUnreadable(stylesKey);
    publish();
}

SubtitleStyleManager::~SubtitleStyleManager() = default;

bool SubtitleStyleManager::isBuiltin(const SubtitleStyleInfo& style) const {
    return std::any_of(builtinStyles.begin(), builtinStyles.end(), withId(style.id));
}

void SubtitleStyleManager::recognize(SubtitleStyleInfo& worn) const {
    if (std::ranges::any_of(styles.get(), withId(worn.id))) return;
    const auto isOwn = [&](const auto& own) { return hasSameFields(*own, worn); };
    const auto own = std::ranges::find_if(localStyles, isOwn);
    if (own != localStyles.end()) {
        worn.id = (*own)->id;
        return;
    }
    // The names of shipped ones are their own, however they were changed.
    const auto shipped =
        std::ranges::find_if(builtinStyles, [&](const auto& style) { return style->name == worn.name; });
    if (shipped != builtinStyles.end()) worn.id = (*shipped)->id;
}

void SubtitleStyleManager::addStyle(const Ref<SubtitleStyleInfo>& style) {
    auto& stored = originalLocalStyles.entries;
    stored.insert(stored.begin(), style->copy());
    saveStyles();
    localStyles.insert(localStyles.begin(), style);
    publish();
}

void SubtitleStyleManager::deleteStyle(const SubtitleStyleInfo& style) {
    const auto found = place(style);
    if (!found) return;
    auto& stored = originalLocalStyles.entries;
    stored.erase(stored.begin() + *found);
    saveStyles();
    localStyles.erase(localStyles.begin() + *found);
    publish();
}

void SubtitleStyleManager::saveChanges(const SubtitleStyleInfo& style) {
    const auto found = place(style);
    if (!found) return;
    SubtitleStyleInfo& stored = *originalLocalStyles.entries[std::size_t(*found)];
    stored.name = style.name.get();
    stored.baseColor = style.baseColor.get();
    stored.emphasisColor = style.emphasisColor.get();
    stored.highlightActiveWord = style.highlightActiveWord.get();
    stored.activeWordColor = style.activeWordColor.get();
    stored.highlightBackgroundActiveWord = style.highlightBackgroundActiveWord.get();
    stored.activeWordBackgroundColor = style.activeWordBackgroundColor.get();
    saveStyles();
    // What else was changed belongs to the captions that wear it.
    const Ref<SubtitleStyleInfo> shown = stored.copy();
    shown->id = style.id;
    localStyles[std::size_t(*found)] = shown;
    publish();
}

std::optional<std::ptrdiff_t> SubtitleStyleManager::place(const SubtitleStyleInfo& style) const {
    const auto found = std::find_if(localStyles.begin(), localStyles.end(), withId(style.id));
    return found == localStyles.end() ? std::nullopt : std::optional(found - localStyles.begin());
}

void SubtitleStyleManager::publish() {
    auto all = localStyles;
    all.insert(all.end(), builtinStyles.begin(), builtinStyles.end());
    styles = all;
}

void SubtitleStyleManager::saveStyles() const {
    try {
        UserDefaults::standard().set(encodeJSON(originalLocalStyles), stylesKey);
    } catch (const Error& error) {
        print(u"Failed to save styles to UserDefaults: "_s + error.localizedDescription());
    }
}
