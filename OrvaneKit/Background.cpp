#include "OrvaneKit/Background.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Logging.h"

void Background(std::function<void()> task) {
    DispatchQueue::global(QualityOfService::userInitiated).async([task = std::move(task)] {
        try {
            task();
        } catch (const std::exception& error) {
            print(QStringLiteral("error in background thread:") + QString::fromUtf8(error.what()));
        }
    });
}
