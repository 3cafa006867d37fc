#pragma once

#include "platform/ui/UILabel.h"
#include "platform/ui/UIViewController.h"

#include <QStringList>

using namespace Qt::StringLiterals;

// Shows its name and writes down what happens to it, to the end of the window: the log has to live longer.
class LoggingController : public UIViewController {
public:
    LoggingController(const char* name, QStringList& log)
        : name(QLatin1String(name))
        , log(log) {}

    void viewWillAppear(bool) override { write("will appear"); }
    void viewDidAppear(bool) override { write("did appear"); }
    void viewWillDisappear(bool) override { write("will disappear"); }
    void viewDidDisappear(bool) override { write("did disappear"); }
    void viewDidLayoutSubviews() override {
        if (logsLayout) write("layout");
    }
    void willMoveToParent(UIViewController* parent) override { write(parent ? "will move in" : "will move out"); }
    void didMoveToParent(UIViewController* parent) override { write(parent ? "did move in" : "did move out"); }

    bool logsLayout = false;

protected:
    void viewDidLoad() override {
        view()->setBackgroundColor(UIColor::named(u"settingsBackground"_s));
        const auto label = make<UILabel>(CGRect(20, 100, 200, 30));
        label->setText(name);
        view()->addSubview(label);
    }

private:
    void write(const char* what) { log.append(name + u' ' + QLatin1String(what)); }

    const QString name;
    QStringList& log;
};

// What has been written since the last call.
inline QString taken(QStringList& log) {
    return std::exchange(log, {}).join(u", "_s);
}
