/*
 * Keeps a folder of the page: its values, the ids in its tree, its elements and the groups within.
 * Changes of title and settings, and edits announced through modelChangeState, end in
 * changeStateDidSet, which takes snapshots and sends isModified. Snapshots hold the folder's
 * values and copies of its groups, and restore writes them back into the living objects. After
 * previewModels or groups are replaced, subscribeToChildren has to run, or the flags would still
 * follow the former children. While isReady_ is false, the observers report nothing.
 */
#include "Vantile/document/EditorGroupModel.h"

#include "PellamFoundation/Uniqued.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/ItemIdentifiable.h"
#include "Vantile/items/Sticker.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/UUID.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <utility>

using namespace Qt::StringLiterals;

EditorGroupModel::EditorGroupModel() {
    normFrame = CGRect(0, 0, 1, 1);
    modelChangeState.didSet([this](EditorPreviewModelState old) { changeStateDidSet(old); });
    // The groups get the ratio first and fit their own frames through this same hook, before this
    // frame is fitted.
    ratio.didSet([this] {
        for (const auto& group : groups.get())
            group->ratio = ratio.get();
        fitFrameToContents();
    });
    backdropModel.didSet([this] { layerDidSet(backdropModel, backdropID); });
    backgroundModel.didSet([this] { layerDidSet(backgroundModel, backgroundID); });
}

EditorGroupModel::EditorGroupModel(const QString& title, const Ref<GroupAdditionalInfo>& additionalInfo,
                                   const std::vector<QString>& previewTree, const std::optional<QString>& backdropID,
                                   const std::optional<QString>& backgroundID)
    : EditorGroupModel() {
    id = uuidString();
    this->title = title;
    this->additionalInfo = additionalInfo;
    this->previewTree = previewTree;
    this->backdropID = backdropID;
    this->backgroundID = backgroundID;
    rebuildTree();
    // Comes last, since it subscribes to the additionalInfo set above and declares the folder
    // ready, so that filling it in is no change.
    setupObservers();
}

EditorGroupModel::~EditorGroupModel() = default;

void EditorGroupModel::rebuildTree() {
    std::vector<QString> all = previewTree;
    if (backgroundID) all.push_back(*backgroundID);
    if (backdropID) all.push_back(*backdropID);
    tree = std::move(all);
}

void EditorGroupModel::layerDidSet(const Ref<EditorPreviewModel>& model, std::optional<QString>& layerID) {
    if (model && !originalGroup) model->group = this;
    // The id follows the model, so setting a layer to null also clears an id that was read or
    // restored.
    layerID = model ? std::optional(model->id) : std::nullopt;
    rebuildTree();
}

void EditorGroupModel::setupObservers() {
    subscriptions.clear();
    // During an edit nothing is reported, as the end of the edit covers it. The subscription
    // belongs to the additionalInfo of this moment: whoever puts another in its place has to call
    // setupObservers again.
    const auto changed = weakly(this, [](EditorGroupModel& self) {
        if (self.isReady_ && self.modelChangeState != EditorPreviewModelState::editing)
            self.modelChangeState = EditorPreviewModelState::updated;
    });
    subscriptions.push_back(title.onChange(changed));
    subscriptions.push_back(additionalInfo->objectWillChange.sink(changed));
    isReady_ = true;
}

void EditorGroupModel::subscribeToChildren() {
    if (!originalGroup) {
        for (const auto& model : previewModels.get())
            model->group = this;
    }

    // Former children would otherwise go on steering the flags of this folder.
    previewSubscriptions.clear();
    std::vector<Publisher<bool>> hidden, locked;
    for (const auto& model : previewModels.get()) {
        hidden.push_back(model->additionalInfo->isHidden.publisher());
        locked.push_back(model->additionalInfo->isLocked.publisher());
    }
    for (const auto& group : groups.get()) {
        hidden.push_back(group->isHidden.publisher());
        locked.push_back(group->isLocked.publisher());
    }
    const auto follow = [this](const std::vector<Publisher<bool>>& flags, Published<bool> EditorGroupModel::* own) {
        const auto all = combineLatestAll(flags);
        if (!all) return;
        previewSubscriptions.push_back(
            all->sink(weakly(this, [own](EditorGroupModel& self, const std::vector<bool>& flags) {
                // A folder counts as hidden or locked when each of its children is: true and false
                // give false. As groups are among the children, this climbs from level to level,
                // but it leaves the root alone.
                if (self.id != rootID) self.*own = std::ranges::find(flags, false) == flags.end();
            })));
    };
    follow(hidden, &EditorGroupModel::isHidden);
    follow(locked, &EditorGroupModel::isLocked);

    fitFrameToContents();
}

// The elements of a folder tell of the change. One without any has to do so itself.
void EditorGroupModel::flip(Published<bool>& flag) {
    // Goes before the flag is turned, because updated takes its snapshot at once and that has to
    // hold the old value.
    if (previewModels->empty() && modelChangeState == EditorPreviewModelState::none)
        modelChangeState = EditorPreviewModelState::updated;
    flag = !flag;
}

void EditorGroupModel::setHidden(bool hidden) {
    // The folder's own flag is toggled and the argument goes to the children, so callers pass the
    // opposite of the present state.
    flip(isHidden);
    for (const auto& group : groups.get())
        group->isHidden = hidden;
    for (const auto& model : previewModels.get())
        model->additionalInfo->isHidden = hidden;
}

void EditorGroupModel::setLocked(bool locked) {
    flip(isLocked);
    for (const auto& group : groups.get())
        group->isLocked = locked;
    for (const auto& model : previewModels.get())
        model->additionalInfo->isLocked = locked;
}

void EditorGroupModel::setExpanded(bool expanded) {
    // Opening or closing a folder is not a change to be undone, so the observers are kept quiet
    // meanwhile.
    const bool wasReady = std::exchange(isReady_, false);
    additionalInfo->isExpanded = expanded;
    isReady_ = wasReady;
}

void EditorGroupModel::fields(Coder& c) {
    c.required("id", id);
    c.required("title", title);
    c.required("groups", groups);
    c.required("previewTree", previewTree);
    c.lenientNullable("backdropID", backdropID);
    c.lenientNullable("backgroundID", backgroundID);
    c.required("transform", transform);
    c.required("normFrame", normFrame);
    c.required("isHidden", isHidden);
    c.required("additionalInfo", additionalInfo);
    if (c.isWriting()) return;
    // Groups within groups that are listed twice each would never come to an end.
    previewTree = uniqued(previewTree);
    // The tree is not stored itself and has to be put together from the ids just read.
    rebuildTree();
}

// Changes and undo

namespace {

// Whoever drags something there and back adds up steps, which are rounded.
constexpr double hair = 1e-9;

// Puts the former frame back if each edge is within a hair of it. An edge that went from 0.3 to
// 0.30000000000000004 is such a case, and would otherwise pass for a change.
void settle(ModelPlaceble& model, const ModelPlaceble& before) {
    const CGRect now = model.normFrame, former = before.normFrame;
    const double ways[] = {now.minX() - former.minX(), now.minY() - former.minY(), now.maxX() - former.maxX(),
                           now.maxY() - former.maxY()};
    if (now != former && std::ranges::all_of(ways, [](double way) { return std::abs(way) < hair; }))
        model.normFrame = former;
}

bool isAsBefore(EditorPreviewModel& model) {
    if (const auto& before = model.previousStableVersion) settle(model, *before);
    return !model.isEdited();
}

} // namespace

void EditorGroupModel::settle(const EditorGroupModel& before) {
    ::settle(*this, before);
    const CATransform3D now = additionalInfo->maskTransform, former = before.additionalInfo->maskTransform;
    const auto members = [](const CATransform3D& transform) {
        return std::bit_cast<std::array<double, 16>>(transform);
    };
    const auto isNear = [](double one, double other) { return std::abs(one - other) < hair; };
    // Goes through placeMask, so that taking back the rounding is not itself reported as a change.
    if (now != former && std::ranges::equal(members(now), members(former), isNear)) placeMask(former);
}

// Nothing has come of the change under way.
bool EditorGroupModel::isAsBefore() {
    // Without a snapshot there is nothing to compare with, and the folder counts as changed.
    if (!previousStableVersion) return false;
    const EditorGroupModel& before = *previousStableVersion;
    // Rounding has to be taken out before the comparison, so asking changes the frames and the
    // mask a little. The ratio and isLocked are compared by name below because fields does not
    // list them.
    settle(before);
    for (const auto& group : groups.get())
        if (const auto former = before.childGroup(group->id)) group->settle(*former);
    return hasSameFields(*this, before) && ratio == before.ratio && isLocked == before.isLocked &&
           std::ranges::all_of(previewModels.get(), [](const auto& model) { return ::isAsBefore(*model); });
}

// Assigning modelChangeState in here runs this method again, and those inner runs match none of
// the branches. An edit begins with snapshots and is compared with them when finished. An update
// outside an edit is a whole change in itself, with its snapshot taken just before the sending and
// dropped right after.
void EditorGroupModel::changeStateDidSet(EditorPreviewModelState old) {
    using enum EditorPreviewModelState;
    const EditorPreviewModelState now = modelChangeState;
    const auto layers = [this] {
        std::vector<Ref<EditorPreviewModel>> present;
        for (const auto& model : {backdropModel.get(), backgroundModel.get()}) {
            if (model) present.push_back(model);
        }
        return present;
    };

    if (now == editing && old == none) {
        previousStableVersion = makeSnapshot();
        for (const auto& model : previewModels.get())
            model->previousStableVersion = model->makeSnapshot();
        for (const auto& model : layers())
            model->previousStableVersion = model->makeSnapshot();
    } else if (now == finished) {
        modelChangeState = none;
        if (old != editing) return;
        const bool isSame =
            isAsBefore() && std::ranges::all_of(layers(), [](const auto& model) { return ::isAsBefore(*model); });
        // Sent while previousStableVersion is still there, so that a receiver who calls
        // makeSnapshot gets the state before the edit.
        if (!isSame) isModified.send(true);
        previousStableVersion = nullptr;
        for (const auto& model : previewModels.get()) {
            if (model->modelChangeState != editing) model->previousStableVersion = nullptr;
        }
        for (const auto& model : layers())
            model->previousStableVersion = nullptr;
    } else if (now == updated && old == none) {
        modelChangeState = none;
        previousStableVersion = makeSnapshot();
        isModified.send(true);
        previousStableVersion = nullptr;
    } else if (now == updated && old == editing) {
        // Stays in the edit. As the inner run comes from updated and not from none, the first
        // snapshots are kept.
        modelChangeState = editing;
    }
}

void EditorGroupModel::renewSnapshots() {
    if (modelChangeState != EditorPreviewModelState::editing) return;
    // Has to be dropped first, or makeSnapshot would hand out the old one again. The call below
    // then acts as if the edit had just begun.
    previousStableVersion = nullptr;
    for (const auto& model : previewModels.get()) {
        if (model->modelChangeState != EditorPreviewModelState::editing) model->previousStableVersion = nullptr;
    }
    changeStateDidSet(EditorPreviewModelState::none);
}

Ref<EditorGroupModel> EditorGroupModel::makeSnapshot() const {
    // During an edit this is the state from before it; currentVersion gives the present one.
    return previousStableVersion ? previousStableVersion : complete(&EditorGroupModel::makeSnapshot);
}

Ref<EditorGroupModel> EditorGroupModel::currentVersion() const {
    return complete(&EditorGroupModel::currentVersion);
}

// The child method is used for the groups within, so that the whole tree is copied in the same
// way. isLocked is added here because duplicated leaves it out. Elements are not copied, just
// their ids: previewModels has to be filled before restore can use the result.
Ref<EditorGroupModel> EditorGroupModel::complete(Copying child) const {
    const auto settings = make<GroupAdditionalInfo>();
    settings->copySettings(*additionalInfo.get());
    const auto all = duplicated(settings, child);
    all->isLocked = isLocked.get();
    return all;
}

// Unlike a snapshot, this gets a mask item of its own and does not take over isLocked. The id
// stays the same.
Ref<EditorGroupModel> EditorGroupModel::copy() const {
    const auto settings = additionalInfo->copy();
    settings->cornerRadius = additionalInfo->cornerRadius.get();
    if (settings->mask) settings->mask = as<Sticker>(EditorPreviewModel::copyItem(settings->mask.get(), true));
    return duplicated(settings, &EditorGroupModel::copy);
}

Ref<EditorGroupModel> EditorGroupModel::duplicated(const Ref<GroupAdditionalInfo>& settings, Copying child) const {
    auto result = make<EditorGroupModel>(title.get(), settings, previewTree, backdropID, backgroundID);
    result->groups.modify([&](auto& copies) {
        for (const auto& group : groups.get())
            copies.push_back(((*group).*child)());
    });
    // Replaces the new id that the constructor has made, since restore finds groups again by their
    // id.
    result->id = id;
    result->ratio = ratio.get();
    result->projectURL = projectURL;
    result->transform = transform.get();
    result->normFrame = normFrame.get();
    result->isHidden = isHidden.get();
    return result;
}

void EditorGroupModel::restore(const Ref<EditorGroupModel>& snapshot) {
    // Keeps the many assignments below from being reported and the mask from being moved. The
    // elements are taken out first, so that setting the ratio does not refit the frame around the
    // old ones.
    isReady_ = false;
    previewModels.set({});
    subscribeToChildren();
    title = snapshot->title.get();
    previewTree = snapshot->previewTree;
    backdropID = snapshot->backdropID;
    backgroundID = snapshot->backgroundID;
    rebuildTree();

    std::vector<Ref<EditorGroupModel>> children;
    for (const auto& wanted : snapshot->groups.get()) {
        // A group that is still there is restored in place, so whoever holds it keeps the right
        // object. One that is gone comes back as a copy and gets its elements and subscriptions
        // here.
        if (const auto known = childGroup(wanted->id)) {
            known->restore(wanted);
            children.push_back(known);
        } else {
            const auto copy = wanted->makeSnapshot();
            copy->previewModels = wanted->previewModels.get();
            copy->subscribeToChildren();
            children.push_back(copy);
        }
    }
    groups = std::move(children);

    id = snapshot->id;
    ratio = snapshot->ratio.get();
    transform = snapshot->transform.get();
    normFrame = snapshot->normFrame.get();
    isHidden = snapshot->isHidden.get();
    isLocked = snapshot->isLocked.get();
    // Undo leaves the folder open or closed as it is now.
    const bool isExpanded = additionalInfo->isExpanded;
    additionalInfo->copySettings(*snapshot->additionalInfo.get());
    additionalInfo->isExpanded = isExpanded;
    previewModels = snapshot->previewModels.get();
    // Needs the id, ratio and frame set above, as it fits the frame again and treats the root
    // differently.
    subscribeToChildren();
    backdropModel = snapshot->backdropModel.get();
    backgroundModel = snapshot->backgroundModel.get();
    isReady_ = true;
}

void EditorGroupModel::attach(const std::vector<Ref<EditorPreviewModel>>& models,
                              const Ref<EditorPreviewModel>& backdrop, const Ref<EditorPreviewModel>& background) {
    std::vector<Ref<EditorPreviewModel>> own;
    for (const QString& entry : tree.get()) {
        if (const auto group = childGroup(entry)) {
            // The group gets the whole list and picks its own by its tree. Null for both layers
            // clears its layer ids too.
            group->attach(models, nullptr, nullptr);
            continue;
        }
        const auto model = std::ranges::find(models, entry, &EditorPreviewModel::id);
        if (model != models.end()) own.push_back(*model);
    }
    // The elements stand in the order of the tree, and ids without a model have been passed over.
    previewModels = std::move(own);
    subscribeToChildren();
    backdropModel = backdrop;
    backgroundModel = background;
}

QString EditorGroupModel::description() const {
    QString text = id;
    for (const QString& entry : rows()) {
        // Two dashes for each level: a row at depth 2 begins with four, and one of unknown depth
        // with none.
        text += u'\n' + u"--"_s.repeated(depth(entry).value_or(0)) + entry;
        if (const auto model = previewModel(entry)) {
            text += u' ' + model->item->identifier();
        } else if (childGroup(entry)) {
            text += u' ' + entry;
        }
    }
    return text;
}
