/*
 * Asks whether an export under way should be given up, alone or with the program. Agreeing calls
 * stop, which must not be empty, and then quits if the program is to end; cancelling calls goOn
 * where there is one. The handlers hold copies of both functions.
 */
#include "Vantile/export/askToStopExport.h"

#include "OrvaneKit/OrvaneAlert.h"

#include <QCoreApplication>

using namespace Qt::StringLiterals;

void askToStopExport(ExportEnd end, std::function<void()> stop, std::function<void()> goOn) {
    const bool endsProgram = end == ExportEnd::withProgram;
    OrvaneAlert(u"viewer.export_unfinished"_s, endsProgram ? u"viewer.export_unfinished_message"_s : QString())
        .destructiveAction(endsProgram ? u"editor.close_anyway"_s : u"viewer.export_stop"_s,
                           [=](UIAlertAction&) {
                               stop();
                               if (endsProgram) QCoreApplication::quit();
                           })
        .cancelAction(u"common.cancel_button"_s,
                      [=](UIAlertAction&) {
                          if (goOn) goOn();
                      })
        .show();
}
