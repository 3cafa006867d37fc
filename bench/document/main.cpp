/*
 * Runs the measurements of pages and of the store, and returns benchResult() as the exit code.
 */
#include "bench/document/Pages.h"
#include "bench/document/Store.h"
#include "bench/support/Bench.h"

#include <QGuiApplication>

int main(int count, char** arguments) {
    // Qt picks its platform when the application is constructed, so this comes first.
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QGuiApplication application(count, arguments);
    measurePages();
    measureStore();
    return benchResult();
}
