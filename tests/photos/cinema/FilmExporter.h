#pragma once

#include "platform/foundation/Object.h"

#include <QTemporaryDir>

#include <memory>

class AVAsset;
class AVAssetExportSession;
class Timer;
class UIAlertController;
class UIViewController;

// Writes a film anew and puts it into the library, while an alert shows how far it is.
class FilmExporter final : public Object {
public:
    FilmExporter(UIViewController& screen, const Ref<AVAsset>& film, const QString& name);

    void start();

private:
    void showProgress();
    void exported();
    void tell(const QString& title, const QString& message);

    const Weak<UIViewController> screen;
    const Ref<AVAsset> film;
    const QString name;

    std::unique_ptr<QTemporaryDir> folder;
    Ref<AVAssetExportSession> session;
    Ref<UIAlertController> alert;
    Ref<Timer> timer;
};
