#include "Vantile/document/PageRecord.h"

#include "PellamFoundation/Rects.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/BaseAdditionalInfo.h"
#include "Vantile/items/GroupAdditionalInfo.h"
#include "Vantile/items/VideoItem.h"
#include "platform/foundation/PlainFileName.h"

#include <cmath>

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
