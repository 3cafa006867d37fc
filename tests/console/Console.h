#pragma once

#include "platform/foundation/JSON.h"
#include "tests/declarative/Screen.h"
#include "tests/templates/Catalogue.h"

using namespace Qt::StringLiterals;

// A screen of the console before somebody who may do everything. The sample backend answers, in its own time:
//
//     Console screen(NavigationStack(AdminTagsView()));
//     screen.until("Cafés and kitchens");
//     screen.tap("Cafés and kitchens");
//
// Its records are those of the whole program: a test that changes some does not count them.
class Console : public Screen {
public:
    explicit Console(const View& view, const QString& key = u"local"_s);

    using ScreenDriver::until;
    // Time goes by, also for the backend, until the text is in sight, or no longer. Throws with what is there instead.
    void until(const QString& text) { until(text, true); }
    void untilGone(const QString& text) { until(text, false); }

    // Further down, as soon as it has come, and away from the edges of the screen.
    void scrollTo(const QString& text);

    // Waits for the alert or the toast that says this, and closes it.
    void closeAlert(const char* text);

    // The body of the last call of this path since the last look; nothing if there was none.
    static JSONValue sent(const QString& path);
    static std::vector<JSONValue> allSent(const QString& path);
    // Waits for it.
    JSONValue nextSent(const QString& path);
    static QString sentText(const QString& path) {
        return QString::fromUtf8(writeJSON(sent(path), JSONStyle::compact));
    }

private:
    void until(const QString& text, bool isThere);
};
