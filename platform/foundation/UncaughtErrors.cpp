#include "platform/foundation/UncaughtErrors.h"

#include "platform/foundation/Logging.h"
#include "platform/foundation/MainLoop.h"

using namespace Qt::StringLiterals;

namespace {

std::function<void(const Error&)>& teller() {
    static std::function<void(const Error&)> tell;
    return tell;
}

Error plainError(const std::exception_ptr& error) {
    try {
        std::rethrow_exception(error);
    } catch (const Error& known) {
        return known;
    } catch (const std::exception& other) {
        return {u"Exception"_s, 1, QString::fromUtf8(other.what())};
    } catch (...) {
        return {u"Exception"_s, 2, u"unknown error"_s};
    }
}

} // namespace

void reportUncaught(const std::exception_ptr& error) {
    const Error reason = plainError(error);
    print(u"Nobody was there for an error: "_s + reason.localizedDescription());
    MainLoop::post([reason] {
        if (const auto tell = teller()) tell(reason);
    });
}

void tellUncaughtErrors(std::function<void(const Error&)> tell) {
    teller() = std::move(tell);
}
