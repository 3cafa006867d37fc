/*
 * Opens the sample screens in a desktop window. The selected tab lives in the State of Samples,
 * and each tab's closure makes its screen. QGuiApplication has to be there before the windows, and
 * exec returns only when the application ends, so the local windows last until then.
 */
#include "platform/declarative/UIHostingController.h"
#include "platform/ui/ScreenWindow.h"
#include "platform/ui/UIWindow.h"
#include "tests/declarative/Samples.h"

#include <QGuiApplication>

using namespace Qt::StringLiterals;

// The sample screens for mouse and keys, one in each tab.
namespace {

struct Samples {
    struct State : ObservableObject {
        Published<int> tab = 0;
    };
    View body(const Ref<State>& s) const {
        return TabView(s->tab, {{0, {"Tags", u"tag"_s, [] { return SampleTags{}; }}},
                                {1, {"Cards", u"rectangle.stack"_s, [] { return SampleCards{}; }}},
                                {2, {"Form", u"list.bullet"_s, [] { return SampleForm{}; }}}});
    }
};

} // namespace

int main(int count, char** arguments) {
    QGuiApplication application(count, arguments);
    const auto window = make<UIWindow>();
    window->setRootViewController(make<UIHostingController>(Samples{}));
    ScreenWindow screen(window, u"Samples"_s);
    screen.show();
    return QGuiApplication::exec();
}
