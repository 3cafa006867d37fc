#include "platform/declarative/RemoteImage.h"

#include "platform/declarative/Animation.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/Shape.h"
#include "platform/declarative/Stack.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/RemotePictures.h"

namespace {

struct Picture {
    QUrl url;
    QString symbol;

    struct State : ObservableObject {
        explicit State(const Picture& picture)
            : image(RemotePictures::recent(picture.url)) {}
        Published<Ref<UIImage>> image;

        Task<> load(QUrl from) {
            image = RemotePictures::recent(from);
            if (image.get() || !from.isValid()) co_return;
            try {
                const Ref<UIImage> next = co_await RemotePictures::load(from);
                if (next) withAnimation(Animation::easeOut(0.2), [this, next] { image = next; });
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
