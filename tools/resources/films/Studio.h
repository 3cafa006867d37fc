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
//     studio.tap("Font");
//     studio.cut();
class Studio {
public:
    // An empty page is open. `photos` is the folder of `tools/resources/templates/get-photos`.
    explicit Studio(const QDir& photos);
    ~Studio();

    TemplatePage design();
    EditorModel& page();
    Ref<EditorViewController> editor();
    // The photo becomes a film in which this recording is heard, and fills the page.
    void bringFilm(const QString& photo, const QUrl& sound);
    // The newest one, on the screen.
    CGPoint placeOfElement(CGPoint part = {0.5, 0.5});
    void selectElement();

    // All that happens from here to the cut is seen. The end melts into the beginning, so that the film can go on and
    // on.
    void film(const QString& target);
    void cut();

    // A white dot goes there first, as a finger would.
    void tap(const ScreenDriver::Place& place);
    void drag(const std::vector<CGPoint>& way, double seconds = 1);
    // Letter by letter.
    void type(const QString& text);
    void wait(double seconds) { screen.wait(seconds); }
    // What takes its time on other threads is left out of the film.
    void until(const std::function<bool()>& condition);
    // The strip below the page is longer than the screen.
    void openTool(const char* name);

    const QDir photos;
    const Pictures pictures;
    ScreenDriver screen;

private:
    CGPoint pointOf(const ScreenDriver::Place& place);
    void moveDot(CGPoint place);
    void take();
    void keep(const QImage& picture);

    std::unique_ptr<MediaOutput> output;
    std::unique_ptr<VideoEncoder> encoder;
    std::unique_ptr<EncoderFrames> frames;
    Ref<Timer> camera;
    Ref<UIView> dot;
    QImage first;
    std::deque<QImage> last;
    qint64 count = 0;
};
