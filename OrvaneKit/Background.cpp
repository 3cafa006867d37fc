/*
 * Hands a task to a shared queue and logs the text of a standard exception there, since the caller
 * has gone on and cannot catch it.
 */
#include "OrvaneKit/Background.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Logging.h"

using namespace Qt::StringLiterals;

void Background(std::function<void()> task) {
    DispatchQueue::global(QualityOfService::userInitiated).async([task = std::move(task)] {
        try {
            task();
        } catch (const std::exception& error) {
            print(u"error in background thread:"_s + QString::fromUtf8(error.what()));
        }
    });
}
