#pragma once

#include "platform/photos/PHImageManager.h"
#include "platform/ui/UIView.h"

class PHAsset;

// Asks for the picture of something in the photo library. Subclasses say how large it has to be, and show it.
class PhotoView : public UIView {
public:
    using UIView::UIView;
    ~PhotoView() override;

    const Ref<PHAsset>& asset() const { return shown; }
    void setAsset(const Ref<PHAsset>& asset);

protected:
    // In pixels. Nothing stands for a thumbnail.
    virtual CGSize targetSize() const { return {}; }
    virtual void imageDidLoad(const Ref<UIImage>& image) = 0;
    // Again, for another size.
    void loadImage();

private:
    void cancelRequest();

    Ref<PHAsset> shown;
    PHImageRequestID request = 0;
};
