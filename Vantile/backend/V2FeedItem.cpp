#include "Vantile/backend/V2FeedItem.h"

#include "platform/foundation/Coder.h"
#include "platform/foundation/DecodingError.h"

using namespace Qt::StringLiterals;

namespace {

// A type of its own, so that the error about an unknown one names its place.
struct FeedItemType {
    QString text;
};

void code(Coder& c, FeedItemType& type) {
    c.value(type.text);
    if (type.text != u"gallery" && type.text != u"tag") throw c.corrupted(u"Unknown feed item type: "_s + type.text);
}

} // namespace

void fields(Coder& c, V2FeedItem& item) {
    FeedItemType type;
    c.required("type", type);
    if (type.text == u"tag") {
        c.required("data", item.emplace<V2Tag>());
    } else {
        c.required("data", item.emplace<V2Gallery>());
    }
}
