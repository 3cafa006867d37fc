#include "Vantile/items/PhotoEdits.h"

#include "PhotoEditorKit/model/EditState.h"
#include "Vantile/items/ProjectFile.h"
#include "Vantile/items/TransformableItem.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UUID.h"

namespace {

using Name = std::optional<QString>;
using Picture = std::optional<QByteArray>;

std::optional<EditState> readState(const Picture& data) {
    if (!data) return std::nullopt;
    try {
        return decodeJSON<EditState>(*data);
    } catch (const Error&) {
        return std::nullopt;
    }
}

Picture read(const std::optional<QUrl>& folder, const Name& name) {
    const auto file = name ? projectFile(folder, *name) : std::nullopt;
    if (!file || !FileManager::fileExists(*file)) return std::nullopt;
    return FileManager::read(*file);
}

// A file that holds the same already is used again.
void moveIntoFile(Picture& picture, Name& name, const QUrl& folder, const Name& former) {
    if (!picture) return;
    if (read(folder, former) == picture) {
        name = former;
    } else {
        const QString fresh = uuidString() + QStringLiteral(".png");
        FileManager::write(*picture, appendingPathComponent(folder, fresh));
        name = fresh;
    }
    picture.reset();
}

void moveBack(Name& name, Picture& picture, const std::optional<QUrl>& folder) {
    if (!picture) picture = read(folder, name);
    name.reset();
}

} // namespace

void setPhotoEdits(TransformableItem& photo, const QByteArray& whole) {
    QByteArray stored = whole;
    if (auto state = readState(whole); state && photo.projectURL) {
        const EditState former = readState(photo.photoEditState.get()).value_or(EditState());
        try {
            moveIntoFile(state->bakedBasePNG, state->bakedBaseFile, *photo.projectURL, former.bakedBaseFile);
            moveIntoFile(state->cropBasePNG, state->cropBaseFile, *photo.projectURL, former.cropBaseFile);
            stored = encodeJSON(*state);
        } catch (const Error& error) {
            print(error.localizedDescription());
        }
    }
    photo.photoEditState = stored;
}

std::optional<QByteArray> photoEdits(const TransformableItem& photo) {
    const auto& state = photo.photoEditState.get();
    return state ? std::optional(withPhotoEditFiles(*state, photo.projectURL)) : std::nullopt;
}

std::optional<QUrl> photoEditBase(const TransformableItem& photo) {
    const auto state = readState(photo.photoEditState.get());
    return state && state->bakedBaseFile ? projectFile(photo.projectURL, *state->bakedBaseFile) : std::nullopt;
}

std::vector<QString> photoEditFiles(const std::optional<QByteArray>& data) {
    std::vector<QString> names;
    if (const auto state = readState(data)) {
        for (const Name& name : {state->bakedBaseFile, state->cropBaseFile})
            if (name) names.push_back(*name);
    }
    return names;
}

QByteArray withPhotoEditFiles(const QByteArray& data, const std::optional<QUrl>& folder) {
    auto state = readState(data);
    if (!state || (!state->bakedBaseFile && !state->cropBaseFile)) return data;
    try {
        moveBack(state->bakedBaseFile, state->bakedBasePNG, folder);
        moveBack(state->cropBaseFile, state->cropBasePNG, folder);
        return encodeJSON(*state);
    } catch (const Error& error) {
        print(error.localizedDescription());
        return data;
    }
}

Value withPhotoEditFiles(const Value& value, const QUrl& folder, std::vector<QString>& moved) {
    if (value.kind() == Value::Kind::list) {
        std::vector<Value> entries;
        for (const Value& entry : value.entries())
            entries.push_back(withPhotoEditFiles(entry, folder, moved));
        return Value::list(entries);
    }
    if (value.kind() != Value::Kind::object) return value;
    const bool hasFiles = !value["photoEditFiles"].isNull();
    std::vector<Value::Member> members;
    for (const auto& [key, member] : value.members()) {
        if (key.utf8() == "photoEditFiles") continue;
        if (hasFiles && key.utf8() == "photoEditState") {
            const QByteArray state = QByteArray::fromBase64(member.text().value_or(QString()).toLatin1());
            std::ranges::copy(photoEditFiles(state), std::back_inserter(moved));
            const QByteArray whole = withPhotoEditFiles(state, folder).toBase64();
            members.push_back({key, Value(std::string_view(whole.constData(), std::size_t(whole.size())))});
        } else {
            members.push_back({key, withPhotoEditFiles(member, folder, moved)});
        }
    }
    return Value::object(members);
}
