#include "Vantile/calendar/CalendarViewController.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/editor/BaseEditorViewController.h"
#include "Vantile/editor/middleFrame.h"
#include "Vantile/imports/StickerURL.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/Sticker.h"
#include "Vantile/rendering/PreviewRenderView.h"
#include "Vantile/store/Project.h"
#include "platform/foundation/Calendar.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/UUID.h"
#include "platform/graphics/ImageData.h"
#include "platform/ui/UINavigationController.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double partForCalendar = 1 / 1.2;

Ref<CalendarInfo> thisMonth() {
    const auto today = Calendar::current().components(Clock::current().now());
    return make<CalendarInfo>(today.month, today.year);
}

// One step of undo.
void replace(PreviewRenderView& edited, const Ref<Sticker>& month, const Ref<CalendarInfo>& calendar) {
    if (const auto old = as<Sticker>(edited.item())) month->tintColor = old->tintColor;
    edited.model->modelChangeState = EditorPreviewModelState::editing;
    edited.model->additionalInfo->calendar = calendar;
    edited.model->item = month;
    // Before the page comes into sight.
    edited.model->regenerateImage(month, false);
    edited.model->modelChangeState = EditorPreviewModelState::finished;
}

} // namespace

// A calendar comes onto the page, or changes there, when it is saved.
void BaseEditorViewController::presentCalendarEditor(const Ref<PreviewRenderView>& edited) {
    finishTool();
    reportScreen("ShowCalendarController");
    const Ref<CalendarInfo> calendar = edited ? edited->model->additionalInfo->calendar->copy() : thisMonth();
    const auto screen = make<CalendarViewController>(calendar);
    const Weak<CalendarViewController> open(screen);
    screen->saveHandler = [weak = Weak<BaseEditorViewController>(this), calendar, edited](const Ref<UIImage>& month) {
        const auto self = weak.lock();
        if (!self) return true;
        try {
            const auto sticker = self->sticker(month);
            edited ? replace(*edited, sticker, calendar) : self->add(self->element(sticker, calendar));
        } catch (const Error& error) {
            self->showFailure(error);
            return false;
        }
        self->saveHandler = nullptr;
        return true;
    };
    screen->closeHandler = weakly(this, [](auto& self) { self.saveHandler = nullptr; });
    // The program may end meanwhile.
    saveHandler = [open] {
        if (const auto living = open.lock()) living->save();
    };
    const auto stack = make<UINavigationController>(screen);
    stack->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    present(stack, true);
}

Ref<Sticker> BaseEditorViewController::sticker(const Ref<UIImage>& month) const {
    const QUrl file = appendingPathComponent(FileManager::temporaryDirectory(), uuidString() + u".webp"_s);
    FileManager::write(pngData(month), file);
    // As it will be read from the file: the measures of shadows and outlines go by its size.
    const auto sticker = makeSticker({.url = file, .picture = make<UIImage>(month->cgImage())}, project->url());
    sticker->contentMode = UIViewContentMode::scaleAspectFit;
    return sticker;
}

Ref<EditorPreviewModel> BaseEditorViewController::element(const Ref<Sticker>& month,
                                                          const Ref<CalendarInfo>& calendar) const {
    const auto settings = make<ItemAdditionalInfo>();
    settings->calendar = calendar;
    return make<EditorPreviewModel>(month, settings, CATransform3D(),
                                    middleFrame(*page(), month->aspectRatio(), partForCalendar));
}
