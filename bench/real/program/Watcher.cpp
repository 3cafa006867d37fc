// Compiled into the program itself: tells whoever measures it how long the main loop stood still, and where things are.
// Each line of the input is a question and gets a line as its answer.

#include "OrvaneKit/Controllers.h"
#include "platform/foundation/MainLoop.h"
#include "platform/ui/UIViewController.h"
#include "platform/ui/UIWindow.h"

#include <QCoreApplication>

#include <time.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <iostream>
#include <mutex>
#include <semaphore>
#include <string>
#include <thread>

namespace {

double seconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

void onMainLoop(const std::function<void()>& work) {
    std::binary_semaphore isDone(0);
    MainLoop::post([&] {
        work();
        isDone.release();
    });
    isDone.acquire();
}

// The middle of the foremost view in sight with that text.
std::optional<CGPoint> placeOf(const Ref<UIView>& view, const UIWindow& window, const CGRect& around,
                               const QString& text) {
    if (view->isHidden() || view->alpha() < 0.01) return std::nullopt;
    const CGRect place = view->convertTo(&window, view->bounds());
    const CGRect part = view->clipsToBounds() ? around.intersection(place) : around;
    if (part.isNull() || part.isEmpty()) return std::nullopt;
    const auto below = view->subviews();
    for (auto child = below.rbegin(); child != below.rend(); ++child) {
        if (const auto found = placeOf(*child, window, part, text)) return found;
    }
    const CGRect seen = part.intersection(place);
    const bool isIt = view->accessibilityLabel() == text || view->accessibilityValue() == text;
    return isIt && !seen.isNull() ? std::optional(CGPoint{seen.midX(), seen.midY()}) : std::nullopt;
}

std::string answerWhere(const QString& text) {
    std::optional<CGPoint> point;
    onMainLoop([&] {
        const auto top = topController();
        const Ref<UIWindow> window = top ? top->view()->window() : nullptr;
        if (window) point = placeOf(window, *window, window->bounds(), text);
    });
    return point ? std::to_string(int(point->x)) + ' ' + std::to_string(int(point->y)) : "nowhere";
}

struct Stillness {
    std::mutex lock;
    // By the clock, and what of that the main loop worked: the rest it waited for locks, or for a core.
    double longest = 0, work = 0;
};

void watch() {
    static Stillness stillness;
    clockid_t main{};
    pthread_getcpuclockid(pthread_self(), &main);
    std::thread([main] {
        while (true) {
            const double begin = seconds(CLOCK_MONOTONIC), worked = seconds(main);
            onMainLoop([] {});
            const double stood = seconds(CLOCK_MONOTONIC) - begin, work = seconds(main) - worked;
            {
                const std::lock_guard guard(stillness.lock);
                stillness.longest = std::max(stillness.longest, stood);
                stillness.work = std::max(stillness.work, work);
            }
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
        }
    }).detach();
    std::thread([] {
        for (std::string question; std::getline(std::cin, question);) {
            if (question == "stillness") {
                const std::lock_guard guard(stillness.lock);
                std::cout << stillness.longest * 1000 << ' ' << stillness.work * 1000 << std::endl;
                stillness.longest = stillness.work = 0;
            } else {
                std::cout << answerWhere(QString::fromStdString(question)) << std::endl;
            }
        }
    }).detach();
}

} // namespace

Q_COREAPP_STARTUP_FUNCTION(watch)
