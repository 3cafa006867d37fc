/*
 * Times how a timeline row of clips scrolls, once with 10 clips and once with 100, to show whether
 * the cost of a frame grows with the length of the film. A page is built from copies of one film
 * in a temporary folder, shown in a window and moved on frame by frame. A first phase with the
 * event loop running lets pictures load and notes how many files of the folder are open at once; a
 * second phase takes the time without it.
 */
#include "Vantile/document/EditorModel.h"
#include "Vantile/document/EditorPreviewModel.h"
#include "Vantile/items/ItemAdditionalInfo.h"
#include "Vantile/items/VideoItem.h"
#include "Vantile/video/CardsTimelineView.h"
#include "bench/screens/Lists.h"
#include "bench/support/Bench.h"
#include "platform/foundation/Bundle.h"
#include "platform/layers/LayerDisplay.h"
#include "platform/ui/UIWindow.h"

#include <QCoreApplication>
#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <QTemporaryDir>

#include <algorithm>
#include <cmath>
#include <cstdio>

using namespace Qt::StringLiterals;

namespace {

// A film of so many clips, each in a file of its own.
Ref<EditorModel> makePage(const QTemporaryDir& folder, int count) {
    const auto page = make<EditorModel>();
    page->projectURL = QUrl::fromLocalFile(folder.path());
    const QString film = Bundle::main().url(u"evening.mov"_s, {}, u"clips"_s)->toLocalFile();
    for (int i = 0; i < count; ++i) {
        const QString name = u"%1.mov"_s.arg(i);
        QFile::copy(film, folder.filePath(name));
        const auto clip = make<VideoItem>(name);
        clip->projectURL = page->projectURL;
        // The first clip becomes the background of the page; the rest are appended after it.
        if (i > 0) {
            page->appendClip(clip);
        } else {
            page->setBackground(
                make<EditorPreviewModel>(clip, make<ItemAdditionalInfo>(), CATransform3D(), CGRect(0, 0, 1, 1)));
        }
    }
    return page;
}

// Each entry of /proc/self/fd is a link to what a descriptor has open, so the links into the
// folder are the clips held open at this moment.
int openFiles(const QTemporaryDir& folder) {
    int count = 0;
    for (const QFileInfo& file : QDir(u"/proc/self/fd"_s).entryInfoList(QDir::Files | QDir::System))
        count += file.symLinkTarget().startsWith(folder.path());
    return count;
}

struct Row {
    double milliseconds;
    int files;
};

Row scroll(int count) {
    constexpr int frames = 60;
    // Declared first and therefore destroyed last: the references to page, window and row are gone
    // before the folder is deleted.
    const QTemporaryDir folder;
    const auto page = makePage(folder, count);
    const auto window = make<UIWindow>();
    const auto row = make<CardsTimelineView>();
    row->setFrame({0, 600, 390, 173});
    window->addSubview(row);
    window->layoutIfNeeded();
    row->reloadCards(page);
    const double length = page->pageDuration().seconds();
    LayerDisplay display;
    // Frame 10 stands at 3 s of film. The remainder brings the time back to the start at the end
    // of the page, so with 10 s of film frame 40 shows second 2.
    const auto show = [&](int frame) {
        // As far from one picture to the next, however long the row is.
        row->showTime(CMTime::fromSeconds(std::fmod(0.3 * frame, length), 1000));
        window->layoutIfNeeded();
        display.update(snapshot(*window->layer()), 0, 2);
    };
    // The pictures arrive.
    QElapsedTimer waiting;
    waiting.start();
    int files = 0;
    for (int frame = 0; waiting.elapsed() < 3000; ++frame) {
        show(frame);
        QCoreApplication::processEvents(QEventLoop::AllEvents, 10);
        // The highest count is kept, since files may be opened and closed between two frames.
        files = std::max(files, openFiles(folder));
    }
    // Every run repeats frames 0 to 59, the first 17.7 s of film if the page is that long.
    const double time = milliseconds([&] {
        for (int frame = 0; frame < frames; ++frame)
            show(frame);
    });
    return {time / frames, files};
}

} // namespace

void measureCards() {
    const Row ten = scroll(10), hundred = scroll(100);
    std::printf("a frame of a row of clips %.3f ms, of a long one %.3f ms\n", ten.milliseconds, hundred.milliseconds);
    report("a row of 100 clips that scrolls / one of 10", hundred.milliseconds / ten.milliseconds, 1.5, "x");
    report("films that it keeps open", hundred.files, 12, "files");
}
