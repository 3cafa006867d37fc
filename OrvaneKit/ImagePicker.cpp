/*
 * Builds a document picker for pictures and films and hands its answers to closures. imagePicker
 * turns the allowed bits into a list of types and sets didPick through updateWithHandler, which
 * puts an ImagePickerAnswers behind the picker as its delegate. When files are chosen, that object
 * makes a PickedMedia of each by mediaIn, and metaDataOf adds size and camera details where the
 * picture can be read.
 */
#include "OrvaneKit/ImagePicker.h"

#include "OrvaneKit/Callback.h"
#include "OrvaneKit/DelegateWrapper.h"
#include "platform/graphics/CameraDetails.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/UIDocumentPickerViewController.h"

#include <QFile>

using namespace Qt::StringLiterals;

namespace {

// The type of a file is the last part of each name.
const QStringList& imageTypes() {
    static const QStringList types{u"public.png"_s,  u"public.jpg"_s, u"public.jpeg"_s, u"public.heic"_s,
                                   u"public.webp"_s, u"public.gif"_s, u"public.tif"_s,  u"public.tiff"_s};
    return types;
}

const QStringList& movieTypes() {
    static const QStringList types{u"public.mp4"_s, u"public.m4v"_s, u"public.mov"_s, u"public.webm"_s,
                                   u"public.mkv"_s};
    return types;
}

std::map<QString, Value> metaDataOf(const QString& path, const UIImage& image) {
    // What a camera writes down stands before the picture.
    constexpr qint64 headSize = 256 * 1024;
    QFile file(path);
    // A file that does not open gives no camera details, but the sizes below are still set, for
    // they come from the image.
    auto details = file.open(QFile::ReadOnly) ? cameraDetails(file.read(headSize)) : std::map<QString, Value>();
    // Points times scale: 100.5 points at scale 2 are 201 pixels. Set after the camera's details,
    // it replaces an entry of the same name.
    details[u"PixelWidth"_s] = int(std::lround(image.size().width * image.scale()));
    details[u"PixelHeight"_s] = int(std::lround(image.size().height * image.scale()));
    return details;
}

PickedMedia mediaIn(const QUrl& file) {
    // The ending decides: IMG_1.MOV becomes public.mov and is a film. Whatever is not in
    // movieTypes, even a name without a dot, is tried as a picture.
    const QString type = QLatin1String("public.") + file.fileName().section(u'.', -1).toLower();
    if (movieTypes().contains(type)) return {.type = MediaFilter::video, .file = file, .movieUrl = file};
    PickedMedia media{.file = file, .originalImage = UIImage::fromFile(file.toLocalFile())};
    if (media.originalImage) media.metaData = metaDataOf(file.toLocalFile(), *media.originalImage);
    return media;
}

class ImagePickerAnswers : public Object, public UIDocumentPickerDelegate {
public:
    ImagePickerControllerDelegate on;

    void documentPickerDidPickDocuments(UIDocumentPickerViewController&, const std::vector<QUrl>& files) override {
        for (const QUrl& file : files)
            tell(on.didFinishPickingMedia, mediaIn(file));
    }
    void documentPickerWasCancelled(UIDocumentPickerViewController&) override { tell(on.didCancel); }
};

using Wrapper = DelegateWrapper<UIDocumentPickerViewController, ImagePickerAnswers>;

} // namespace

Ref<UIDocumentPickerViewController>
imagePicker(unsigned allowed, std::function<void(const PickedMedia&, UIDocumentPickerViewController&)> didPick) {
    QStringList types;
    if (allowed & MediaFilter::image) types << imageTypes();
    if (allowed & MediaFilter::video) types << movieTypes();
    const auto picker = make<UIDocumentPickerViewController>(types);
    // This handler runs before updateWithHandler returns, so it may borrow didPick and the picker;
    // the closure that stays behind has to own didPick, hence the move.
    updateWithHandler(*picker, [&](ImagePickerControllerDelegate& on) {
        on.didFinishPickingMedia =
            weakly(picker.get(), [didPick = std::move(didPick)](UIDocumentPickerViewController& self,
                                                                const PickedMedia& media) { didPick(media, self); });
    });
    return picker;
}

UIDocumentPickerViewController& updateWithHandler(UIDocumentPickerViewController& picker,
                                                  const std::function<void(ImagePickerControllerDelegate&)>& handler) {
    handler(Wrapper::obtain(picker, [&](auto& delegate) { picker.delegate = &delegate; })->on);
    return picker;
}

void clearClosureDelegates(UIDocumentPickerViewController& picker) {
    // A delegate that the caller has set directly is cleared too.
    Wrapper::remove(picker);
    picker.delegate = nullptr;
}
