/*
 * Shows a remembered picture or the placeholder at once, and fetches what is missing in a task of
 * its own. load() cancels the task before it, and show() holds the view weakly while it waits, so
 * a view can be reused or go away in the middle of loading.
 */
#include "platform/ui/RemoteImageView.h"

#include "platform/graphics/UIImage.h"
#include "platform/ui/RemotePictures.h"
#include "platform/ui/UIActivityIndicatorView.h"

using namespace Qt::StringLiterals;

RemoteImageView::RemoteImageView()
    : indicator(make<UIActivityIndicatorView>(UIColor::named(u"secondaryLabel"_s))) {
    addSubview(indicator);
}

RemoteImageView::~RemoteImageView() {
    loading.cancel();
}

void RemoteImageView::load(const std::optional<QUrl>& url, const Ref<UIImage>& placeholder) {
    loading.cancel();
    const Ref<UIImage> known = url ? RemotePictures::recent(*url) : nullptr;
    setImage(known ? known : placeholder);
    if (known || !url) return indicator->stopAnimating();
    // A local file gets no spinner, as nothing has to come over the net.
    if (!url->isLocalFile()) indicator->startAnimating();
    loading = Task<>::start([view = Weak<RemoteImageView>(this), url = *url] { return show(view, url); });
}

Task<> RemoteImageView::show(Weak<RemoteImageView> weak, QUrl url) {
    constexpr double fadeSeconds = 0.25;
    Ref<UIImage> picture;
    try {
        picture = co_await RemotePictures::load(url);
    } catch (const CancellationError&) {
        throw;
    } catch (const Error&) {
        // It is asked for again when it is to be seen again.
    }
    const Ref<RemoteImageView> view = weak.lock();
    // A cancelled task must not touch the view: the spinner and the picture may belong to a newer
    // load() by then.
    if (!view || Task<>::isCancelled()) co_return;
    view->indicator->stopAnimating();
    if (picture) crossDissolve(view, fadeSeconds, [view, picture] { view->setImage(picture); });
}

void RemoteImageView::layoutSubviews() {
    UIImageView::layoutSubviews();
    const CGSize size = indicator->intrinsicContentSize();
    indicator->setFrame(
        {(bounds().width() - size.width) / 2, (bounds().height() - size.height) / 2, size.width, size.height});
}
