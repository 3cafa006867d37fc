#include "Vantile/export/runExport.h"

#include "platform/foundation/Timer.h"
#include "platform/media/AVAssetExportSession.h"

Task<> runExport(Ref<AVAssetExportSession> session, std::function<void(double done)> progress) {
    constexpr double interval = 0.25;
    const auto timer = make<Timer>(interval, Timer::repeating, [session, progress] { progress(session->progress()); });
    co_await continuation<>([&](const Continuation<>& end) {
        end.onCancel([session] { session->cancelExport(); });
        session->exportAsynchronously([end] { end.resume(); });
    });
    timer->invalidate();
}
