#include "Vantile/export/askToStopExport.h"

#include "OrvaneKit/OrvaneAlert.h"

#include <QCoreApplication>

void askToStopExport(ExportEnd end, std::function<void()> stop, std::function<void()> goOn) {
    const bool endsProgram = end == ExportEnd::withProgram;
    OrvaneAlert(QStringLiteral("viewer.export_unfinished"),
                endsProgram ? QStringLiteral("viewer.export_unfinished_message") : QString())
        .destructiveAction(endsProgram ? QStringLiteral("editor.close_anyway") : QStringLiteral("viewer.export_stop"),
                           [=](UIAlertAction&) {
                               stop();
                               if (endsProgram) QCoreApplication::quit();
                           })
        .cancelAction(QStringLiteral("common.cancel_button"),
                      [=](UIAlertAction&) {
                          if (goOn) goOn();
                      })
        .show();
}
