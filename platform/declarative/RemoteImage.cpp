#include "platform/declarative/RemoteImage.h"

#include "platform/declarative/Animation.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/Shape.h"
#include "platform/declarative/Stack.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/URLSession.h"
#include "platform/graphics/UIImage.h"

#include <list>

namespace {

// The pictures that were shown last, so that a list which scrolls back need not load them again.
class RecentPictures {
public:
    static Ref<UIImage> find(const QUrl& url) {
        const auto known =
            std::find_if(all().begin(), all().end(), [&](const auto& entry) { return entry.first == url; });
        if (known == all().end()) return nullptr;
        all().splice(all().begin(), all(), known);
        return known->second;
    }
    static void add(const QUrl& url, const Ref<UIImage>& image) {
        all().emplace_front(url, image);
        if (all().size() > most) all().pop_back();
    }

private:
    static constexpr std::size_t most = 200;
    static std::list<std::pair<QUrl, Ref<UIImage>>>& all() {
        static auto& pictures = *new std::list<std::pair<QUrl, Ref<UIImage>>>;
        return pictures;
    }
};

struct Picture {
    QUrl url;
    QString symbol;

    struct State : ObservableObject {
        explicit State(const Picture& picture)
            : image(RecentPictures::find(picture.url)) {}
        Published<Ref<UIImage>> image;

        Task<> load(QUrl from) {
            if (const Ref<UIImage> known = RecentPictures::find(from)) {
                image = known;
                co_return;
            }
            image = nullptr;
            if (!from.isValid()) co_return;
            try {
                QByteArray data;
                if (from.isLocalFile()) {
                    data = co_await onPool([from] { return FileManager::read(from); });
                } else {
                    data = (co_await URLSession::shared()->data(URLRequest(from))).data;
                }
                const Ref<UIImage> next = co_await onPool([data] { return UIImage::fromData(data); });
                if (!next) co_return;
                RecentPictures::add(from, next);
                withAnimation(Animation::easeOut(0.2), [this, next] { image = next; });
            } catch (const Error&) {
                // The sign stays.
            }
        }
    };

    View body(const Ref<State>& s) const {
        const View shown = s->image.get() ? Image(s->image.get(), ImageSize::resizable).scaledToFill()
                                          : Symbol(symbol).foreground(UIColor::named(QStringLiteral("tertiaryLabel")));
        return View(UIColor::gray(1, 0.06)).overlay(shown).clipped().task(url, [s, url = url] { return s->load(url); });
    }
};

} // namespace

View RemoteImage(const QUrl& url, const QString& symbol) {
    return Picture{url, symbol};
}
