/*
 * Measures saving, reading, changing and undoing on one page of a hundred mixed elements. The page
 * is first recorded, encoded and written to a temporary folder, then read back from that file.
 * Only then does it get an undo manager, and the later measurements change one element again and
 * again before they step back.
 */
#include "bench/document/Pages.h"

#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/document/PageRecord.h"
#include "Vantile/items/Drawing.h"
#include "Vantile/items/Font.h"
#include "Vantile/items/ImageItem.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "bench/support/Bench.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/MainLoop.h"
#include "platform/foundation/UndoManager.h"

#include <QTemporaryDir>

#include <malloc.h>

using namespace Qt::StringLiterals;

namespace {

// Of a hundred numbers, 25 give images, 25 give texts and 50 give drawings of one line with 50
// points. Number 6, for instance, leaves 2 and becomes a drawing.
Ref<ItemIdentifiable> makeItem(int number) {
    if (number % 4 == 0) return make<ImageItem>(u"%1.heic"_s.arg(number));
    if (number % 4 == 1) return make<Font>();
    std::vector<PKStrokePoint> line;
    for (int i = 0; i < 50; ++i)
        line.push_back({.location = {i * 1.7, number + i / 3.0}, .width = 3});
    return make<Drawing>(PKDrawing({{.points = line}}));
}

Ref<EditorModel> makePage() {
    const auto page = make<EditorModel>();
    for (int number = 0; number < 100; ++number) {
        const auto settings = make<ItemAdditionalInfo>();
        settings->currentText = u"Text %1"_s.arg(number);
        // The largest number, 99, starts at about 0.76 and 0.58, so with its size of 0.2 by 0.1 it
        // still ends below 1 both ways.
        page->addModel(make<EditorPreviewModel>(makeItem(number), settings, CATransform3D(),
                                                CGRect(number / 130.0, number / 170.0, 0.2, 0.1)));
    }
    return page;
}

} // namespace

void measurePages() {
    const auto page = makePage();
    const QTemporaryDir folder;
    const QUrl file = QUrl::fromLocalFile(folder.filePath(u"page"_s));
    const auto save = [&](const PageRecord& record) { FileManager::write(encodeJSON(record), file); };
    // Only taking the record is timed here, while the next line times record, encoding and writing
    // together. With 0.2 ms of 4 ms the share would be 5 percent.
    const double taking = milliseconds([&] { page->record(); }, 50);
    const double all = milliseconds([&] { save(page->record()); }, 50);
    report("main loop's part of saving a page with 100 elements", taking / all * 100, 10, "%");
    report("reading it", milliseconds([&] { decodeJSON<Ref<EditorModel>>(FileManager::read(file)); }, 20), 10, "ms");

    page->undoManager = make<UndoManager>();
    int radius = 0;
    const auto change = [&] {
        // Each change has a turn of its own, which ends within the measured time.
        const MainLoop::Turn turn;
        // Counts up, so that no run sets the value that is already there.
        page->previewModels->front()->additionalInfo->shadowRadius = ++radius;
    };
    report("recording the change of one of them", milliseconds(change, 50), 5, "ms");
    // Bytes handed out by malloc. The growth over the hundred changes, divided by 100 and 1024, is
    // KB for each: 819,200 bytes would be 8 KB.
    const std::size_t before = mallinfo2().uordblks;
    for (int step = 0; step < 100; ++step)
        change();
    report("memory for a step back", double(mallinfo2().uordblks - before) / 100 / 1024, 100, "KB");
    report("taking a step back", milliseconds([&] { page->undoManager->undo(); }, 20), 10, "ms");
}
