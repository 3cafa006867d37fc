#include "Vantile/calendar/CalendarViewController.h"
#include "Vantile/calendar/model/CalendarInfo.h"
#include "Vantile/canvas/BaseEditorView.h"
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
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/UUID.h"
#include "platform/foundation/UndoManager.h"
#include "platform/graphics/ImageData.h"
#include "platform/ui/UINavigationController.h"

namespace {

constexpr double partForCalendar = 1 / 1.2;

Ref<CalendarInfo> thisMonth() {
    const auto today = Calendar::current().components(Clock::current().now());
    return make<CalendarInfo>(today.month, today.year);
}

// All that a person does there is one step of undo.
void end(const Ref<PreviewRenderView>& edited) {
    if (edited) edited->model->modelChangeState = EditorPreviewModelState::finished;
}

} // namespace

// A new calendar comes onto the page when it is saved.
void BaseEditorViewController::presentCalendarEditor(const Ref<PreviewRenderView>& edited) {
    finishTool();
    reportScreen("ShowCalendarController");
    if (edited) edited->model->modelChangeState = EditorPreviewModelState::editing;
    const Ref<CalendarInfo> calendar = edited ? edited->model->additionalInfo->calendar.get() : thisMonth();
    const auto screen = make<CalendarViewController>(calendar);
    const Weak<CalendarViewController> open(screen);
    screen->saveHandler = [weak = Weak<BaseEditorViewController>(this), calendar, edited](const Ref<UIImage>& month) {
        const auto self = weak.lock();
        if (!self) return true;
        try {
            const auto sticker = self->sticker(month);
            if (!edited) {
                self->add(self->element(sticker, calendar));
            } else {
                if (const auto old = as<Sticker>(edited->item())) sticker->tintColor = old->tintColor;
                edited->model->item = sticker;
                // Before the page comes into sight.
                edited->model->regenerateImage(sticker, false);
            }
        } catch (const Error& error) {
            self->showFailure(error);
            return false;
        }
        self->saveHandler = nullptr;
        end(edited);
        return true;
    };
    screen->closeHandler = weakly(this, [open, calendar, edited](auto& self) {
        self.saveHandler = nullptr;
        end(edited);
        if (!edited && !hasSameFields(*calendar, *thisMonth())) self.keepForUndo(open.lock()->picture(), calendar);
    });
    // The program may end meanwhile.
    saveHandler = [open] {
        if (const auto living = open.lock()) living->save();
    };
    const auto stack = make<UINavigationController>(screen);
    stack->setModalPresentationStyle(UIModalPresentationStyle::fullScreen);
    present(stack, true);
}

Ref<Sticker> BaseEditorViewController::sticker(const Ref<UIImage>& month) const {
    const QUrl file = appendingPathComponent(FileManager::temporaryDirectory(), uuidString() + QStringLiteral(".webp"));
    FileManager::write(pngData(month), file);
    PhotoStickerURL picture(file);
    picture.picture = month;
    const auto sticker = makeSticker(picture, project->url());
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

// Whoever has left a new calendar by mistake gets it by Ctrl+Z.
void BaseEditorViewController::keepForUndo(const Ref<UIImage>& month, const Ref<CalendarInfo>& calendar) {
    try {
        baseEditorView->undoManager()->registerUndo(
            page(), [given = element(sticker(month), calendar)](EditorModel& page) { page.addModel(given); });
        page()->isModified.send(true);
    } catch (const Error& error) {
        print(error.localizedDescription());
    }
}
