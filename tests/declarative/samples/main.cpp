#include "platform/declarative/UIHostingController.h"
#include "platform/ui/ScreenWindow.h"
#include "platform/ui/UIWindow.h"
#include "tests/declarative/Samples.h"

#include <QGuiApplication>

// The sample screens for mouse and keys, one in each tab.
namespace {

struct Samples {
    struct State : ObservableObject {
        Published<int> tab = 0;
    };
    View body(const Ref<State>& s) const {
        return TabView(s->tab, {{0, {"Tags", QStringLiteral("tag"), [] { return SampleTags{}; }}},
                                {1, {"Cards", QStringLiteral("rectangle.stack"), [] { return SampleCards{}; }}},
                                {2, {"Form", QStringLiteral("list.bullet"), [] { return SampleForm{}; }}}});
    }
};

} // namespace

int main(int count, char** arguments) {
    QGuiApplication application(count, arguments);
    const auto window = make<UIWindow>();
    window->setRootViewController(make<UIHostingController>(Samples{}));
    ScreenWindow screen(window, QStringLiteral("Samples"));
    screen.show();
    return QGuiApplication::exec();
}
