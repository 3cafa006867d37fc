#include <QGuiApplication>

// In place of the common start: only an application with a screen, even an imagined one, finds fonts.
int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    if (qEnvironmentVariableIsEmpty("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
    QGuiApplication application(count, arguments);
    return RUN_ALL_TESTS();
}
