#include "Vantile/document/PageRecord.h"

#include "PellamFoundation/Rects.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/BaseAdditionalInfo.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/VideoItem.h"
#include "platform/foundation/PlainFileName.h"
#include "platform/foundation/UUID.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <ranges>
#include <set>

namespace {

void layer(Coder& c, std::string_view key, Ref<EditorPreviewModel>& model, Value& unreadable) {
    if (c.isWriting() && !model && !unreadable.isNull()) return c.required(key, unreadable);
    c.lenientNullable(key, model);
    if (c.isReading() && !model) unreadable = c.source()[key];
}

// Undo and views share clips; a record has its own.
Ref<VideoItem> ownClip(const VideoItem& clip) {
    const auto copy = clip.copy();
    copy->id = clip.id;
    return copy;
}

Ref<EditorPreviewModel> ownElement(const Ref<EditorPreviewModel>& model) {
    if (!model) return nullptr;
    const auto copy = model->currentVersion();
    if (const auto clip = as<VideoItem>(copy->item.get())) copy->item = ownClip(*clip);
    return copy;
}

// Whatever refers to an element or a group does so by its id. Those that bear one that is taken get another, and their
// place in the tree behind the first.
void separateTwins(const PageRecord& page, const std::vector<Ref<EditorGroupModel>>& groups) {
    std::set<QString> taken{EditorGroupModel::rootID};
    std::map<QString, QString> latestTwin;
    const auto rename = [&](ModelPlaceble& twin, EditorGroupModel* parent) {
        const QString shared = std::exchange(twin.id, uuidString());
        taken.insert(twin.id);
        if (!parent) return;
        QString& neighbour = latestTwin.emplace(shared, shared).first->second;
        const auto place = std::ranges::find(parent->previewTree, std::exchange(neighbour, twin.id));
        if (place == parent->previewTree.end()) return;
        parent->previewTree.insert(place + 1, twin.id);
    };
    for (const auto& parent : groups) {
        for (const auto& group : parent->groups.get()) {
            if (!taken.insert(group->id).second) rename(*group, parent.get());
        }
    }
    for (const auto& layer : {page.backdropModel, page.backgroundPreview}) {
        if (layer) taken.insert(layer->id);
    }
    for (const auto& model : page.previewModels) {
        if (taken.insert(model->id).second) continue;
        const auto parent = std::ranges::find_if(groups, [&](const auto& group) {
            return std::ranges::find(group->previewTree, model->id) != group->previewTree.end();
        });
        rename(*model, parent != groups.end() ? parent->get() : nullptr);
    }
}

// Each element and group stands in the tree once. What a damaged tree leaves out comes to the front, where it is seen.
void completeTree(const PageRecord& page, const std::vector<Ref<EditorGroupModel>>& groups) {
    std::set<QString> missing;
    for (const auto& model : page.previewModels)
        missing.insert(model->id);
    const auto bringToFront = [](EditorGroupModel& parent, const QString& id) {
        parent.previewTree.insert(parent.previewTree.begin(), id);
    };
    for (const auto& parent : groups) {
        std::erase_if(parent->previewTree,
                      [&](const QString& id) { return !parent->childGroup(id) && missing.erase(id) == 0; });
        for (const auto& group : parent->groups.get()) {
            if (std::ranges::find(parent->previewTree, group->id) == parent->previewTree.end())
                bringToFront(*parent, group->id);
        }
    }
    for (const auto& model : page.previewModels | std::views::reverse) {
        if (missing.contains(model->id)) bringToFront(*groups.front(), model->id);
    }
    for (const auto& group : groups)
        group->rebuildTree();
}

} // namespace

void PageRecord::fields(Coder& c) {
    c.required("canvasType", canvasType);
    c.lenient("originalRatio", originalRatio);
    c.lenient("customCanvasSize", customCanvasSize);
    c.required("editorFrame", editorFrame);
    c.lenient("rootGroup", rootGroup);
    layer(c, "backdropModel", backdropModel, unreadableBackdrop);
    layer(c, "backgroundPreview", backgroundPreview, unreadableBackground);
    c.required("previewModels", previewModels);
    c.lenient("videoClips", videoClips);
    c.lenient("pageID", pageID);
    c.lenient("currentTimeSeconds", currentTimeSeconds);
}

PageRecord EditorModel::record() const {
    const BaseAdditionalInfo::OnlyStored settings;
    PageRecord record{.canvasType = canvasType,
                      .originalRatio = originalRatio,
                      .customCanvasSize = customCanvasSize,
                      .editorFrame = editorFrame,
                      .rootGroup = rootGroup->currentVersion(),
                      .backdropModel = ownElement(backdropModel),
                      .backgroundPreview = ownElement(backgroundModel),
                      .unreadableBackdrop = unreadableBackdrop,
                      .unreadableBackground = unreadableBackground,
                      .pageID = pageID,
                      .currentTimeSeconds = currentTime->seconds()};
    record.previewModels.reserve(previewModels->size());
    for (const auto& model : previewModels.get())
        record.previewModels.push_back(ownElement(model));
    for (const auto& clip : videoClips)
        record.videoClips.push_back(ownClip(*clip));
    if (addUnfinished) addUnfinished(record);
    return record;
}

void EditorModel::fields(Coder& c) {
    PageRecord record = c.isWriting() ? this->record() : PageRecord();
    record.fields(c);
    if (c.isReading()) take(record);
}

void EditorModel::take(const PageRecord& record) {
    // It names files.
    if (const auto name = plainFileName(record.pageID)) pageID = *name;
    canvasType = record.canvasType;
    originalRatio = record.originalRatio;
    customCanvasSize = record.customCanvasSize;
    editorFrame = record.editorFrame;
    unreadableBackdrop = record.unreadableBackdrop;
    unreadableBackground = record.unreadableBackground;
    // Never earlier than it was: what began at that very moment is still seen.
    constexpr qint32 fine = 1'000'000;
    if (record.currentTimeSeconds > 0)
        currentTime = std::max(CMTime(qint64(std::ceil(record.currentTimeSeconds * fine)), fine), currentTime.get());

    videoClips = record.videoClips;
    if (const auto& background = record.backgroundPreview) {
        const auto clip = as<VideoItem>(background->item.get());
        if (!videoClips.empty()) {
            background->item = videoClips.front();
        } else if (clip) {
            videoClips = {clip};
        }
    }

    std::vector<Ref<EditorGroupModel>> groups;
    if (record.rootGroup) {
        groups = record.rootGroup->allGroups();
        groups.insert(groups.begin(), record.rootGroup);
    }
    separateTwins(record, groups);
    if (!groups.empty()) completeTree(record, groups);
    std::vector<QString> ids;
    for (const auto& model : record.previewModels) {
        model->deriveLegacyFrame(editorFrame->size);
        ids.push_back(model->id);
    }
    for (const auto& layer : {record.backdropModel, record.backgroundPreview}) {
        if (layer) layer->deriveLegacyFrame(editorFrame->size);
    }
    rootGroup = record.rootGroup ? record.rootGroup : makeRoot(ids);
    rootGroup->id = EditorGroupModel::rootID;
    rootGroup->ratio = aspectRatio();
    rootGroup->additionalInfo->isModelsLinked = false;
    rootGroup->attach(record.previewModels, record.backdropModel, record.backgroundPreview);
    backdropModel = record.backdropModel;
    backgroundModel = record.backgroundPreview;
    previewModels = record.previewModels;
    previewModelsDidChange();
}
