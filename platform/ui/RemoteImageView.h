#pragma once

#include "platform/foundation/Task.h"
#include "platform/ui/UIImageView.h"

class UIActivityIndicatorView;

// Shows a picture from the web as soon as it is there.
class RemoteImageView final : public UIImageView {
public:
    RemoteImageView();
    ~RemoteImageView() override;

    // The placeholder stays when there is no picture.
    void load(const std::optional<QUrl>& url, const Ref<UIImage>& placeholder);

    void layoutSubviews() override;

private:
    static Task<> show(Weak<RemoteImageView> view, QUrl url);

    const Ref<UIActivityIndicatorView> indicator;
    TaskHandle loading;
};
