#pragma once

#include "tests/photos/Pictures.h"
#include "tests/support/ScreenDriver.h"
#include "tools/resources/templates/TemplatePage.h"

#include <deque>

class EditorModel;
class EditorPreviewModel;
class EditorViewController;
class EncoderFrames;
class MediaOutput;
class VideoEncoder;
class Timer;

// The program, somebody who uses it, and a camera before the screen.
//
//     Studio studio(photos);
//     studio.design().photo("lake", {0, 0, 270, 480});
//     studio.film(target);
//     studio.click("Font");
//     studio.cut();
class Studio {
public:
    // An empty page is open, 270 × 270 in the units of its design. `photos` is the folder of
    // `tools/resources/templates/get-photos`. By itself the window is so small that words can be read where a film gets
    // less room than the window has.
    explicit Studio(const QDir& photos, CGSize window = {1120, 672});
    ~Studio();

    TemplatePage design();
    EditorModel& page();
    Ref<EditorViewController> editor();
    // The photo becomes a film in which this recording is heard, and fills a page of its shape.
    void bringFilm(const QString& photo, const QUrl& sound, QSize size = {960, 720});
    // Only makes it, among the person's pictures, and tells its name.
    QString makeFilm(const QString& photo, const QUrl& sound, QSize size);
    // The newest one, on the screen.
    CGPoint placeOfElement(CGPoint part = {0.5, 0.5});
    // 0…1 across and down the page.
    CGPoint placeOnPage(CGPoint place);
    // A click there lets go of what is selected.
    static constexpr CGPoint besidePage{1080, 300};
    void selectElement();
    // Among the templates: "slow sunday".
    CGPoint placeOfTemplate();

    // All that happens from here to the cut is seen. The end melts into the beginning, so that the film can go on and
    // on.
    void film(const QString& target, bool hasPointer = true);
    void cut();

    // The pointer goes there first.
    void click(const ScreenDriver::Place& place);
    void drag(const std::vector<CGPoint>& way, double seconds = 1);
    // Letter by letter.
    void type(const QString& text);
    void wait(double seconds) { screen.wait(seconds); }
    // What takes its time on other threads is left out of the film.
    void until(const std::function<bool()>& condition);
    // No time goes by until other threads have painted what is to be seen.
    void settle();

    const QDir photos;
    const Pictures pictures;
    ScreenDriver screen;

private:
    Ref<EditorViewController> openEditor();
    void movePointer(CGPoint place);
    void press(CGPoint place);
    void letGo();
    void take();
    void keep(const QImage& picture);

    std::unique_ptr<MediaOutput> output;
    std::unique_ptr<VideoEncoder> encoder;
    std::unique_ptr<EncoderFrames> frames;
    Ref<Timer> camera;
    Ref<UIView> pointer;
    QImage first;
    std::deque<QImage> last;
    qint64 count = 0;
};
