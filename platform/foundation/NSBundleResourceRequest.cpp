/*
 * Answers whether the bundle holds a folder for each requested tag, by looking on a global queue
 * and calling the completion there. Both ways of asking rely on missingTag and set the fraction to
 * 1 before they report success; after a failure it stays as it was.
 */
#include "platform/foundation/NSBundleResourceRequest.h"

#include "platform/foundation/DispatchQueue.h"

using namespace Qt::StringLiterals;

void NSBundleResourceRequest::conditionallyBeginAccessingResources(std::function<void(bool isAvailable)> completion) {
    DispatchQueue::global().async([self = Ref(this), completion = std::move(completion)] {
        const bool isAvailable = !self->missingTag();
        if (isAvailable) self->fractionCompleted = 1.0;
        completion(isAvailable);
    });
}

void NSBundleResourceRequest::beginAccessingResources(std::function<void(std::optional<Error>)> completion) {
    DispatchQueue::global().async([self = Ref(this), completion = std::move(completion)] {
        if (const auto tag = self->missingTag()) {
            const QString description = u"The resources called \"%1\" are not installed."_s.arg(*tag);
            return completion(Error(u"NSBundleResourceRequest"_s, 1, description));
        }
        self->fractionCompleted = 1.0;
        completion(std::nullopt);
    });
}

std::optional<QString> NSBundleResourceRequest::missingTag() const {
    // The set is sorted, so of several missing tags the first in that order is named. Without any
    // tags nothing is missing.
    const auto missing = std::ranges::find_if(tags, [&](const QString& tag) { return !bundle.hasFolder(tag); });
    return missing == tags.end() ? std::nullopt : std::optional(*missing);
}
