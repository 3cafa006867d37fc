#pragma once

#include "platform/foundation/Object.h"
#include "platform/foundation/Task.h"

#include <QSize>
#include <QUrl>

#include <memory>

class ARSCNView;
class CADisplayLink;

// A film of what a view shows from now on. Its pictures are drawn and encoded in the background, only where something
// has changed. A recording that is dropped leaves no file.
class SceneRecording final : public Object {
public:
    // The view is shown as large as it fills the film. Throws when the file cannot be written.
    SceneRecording(const Ref<ARSCNView>& view, const QUrl& url, QSize size);
    ~SceneRecording() override;

    const QUrl url;
    // Throws what has gone wrong meanwhile.
    Task<> finish();

private:
    struct Film;

    void takePicture();
    void addPicture();
    double elapsed() const;

    const Ref<ARSCNView> view;
    double begin = 0;
    const std::shared_ptr<Film> film;
    const Ref<CADisplayLink> link;
    double lastPicture = -1;
    bool isFinished = false;
};
