#pragma once

#include "Vantile/document/ElementImages.h"
#include "Vantile/document/ModelPlaceble.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Latest.h"
#include "platform/foundation/Value.h"

#include <optional>
#include <vector>

class EditorGroupModel;
class ImageCreator;
class ItemAdditionalInfo;
class ItemIdentifiable;
class SubtitlesData;
class UIImage;

// One thing on a page: a photo, a clip, a text, a sticker, a drawing or a backdrop. What it shows is its `item`, how it
// shows it are its settings, and the pictures made of both are ready for the canvas.
//
// The element watches its item and its settings. A change of either is reported by `isModified`, with the state before
// it in `previousStableVersion`.
class EditorPreviewModel final : public ModelPlaceble {
public:
    // To be read from a file. It watches itself only from `setupSubscriptions` on.
    EditorPreviewModel();
    // With the identity of another one.
    EditorPreviewModel(const QString& id, const QString& undoID);
    EditorPreviewModel(const Ref<ItemIdentifiable>& item, const Ref<ItemAdditionalInfo>& additionalInfo,
                       const CATransform3D& transform, const CGRect& normFrame);
    ~EditorPreviewModel() override;

    Published<Ref<ItemIdentifiable>> item;
    Published<Ref<ItemAdditionalInfo>> additionalInfo;
    // In whose space frame and transform are expressed.
    Weak<EditorGroupModel> group;
    // Deleted, or an undo has led back to before it. To be asked by whatever took a while.
    bool isGone() const;

    bool operator==(const EditorPreviewModel& other) const { return id == other.id; }

    // Undo finds an element by it. Snapshots share it, copies do not.
    QString undoID;

    // Where the element is on the canvas, its group included.
    CATransform3D globalTransform() const;
    CGRect globalFrame() const;
    // The frame grown to a square, as seen on the canvas, around the same centre.
    CGRect globalSquareFrame() const;
    // Width / height of what it shows. Texts and drawings have one once they have a picture.
    std::optional<double> aspectRatio() const;

    // Pictures. They are made in the background and put in place on the main loop; hidden elements keep only their
    // thumbnails.

    // With the size of the whole, and as large as the canvas shows it. Neither has more pixels than a canvas needs.
    Ref<UIImage> baseImage;
    Ref<UIImage> realtimeImage;
    // With blur, noise and colour filter: what the canvas shows.
    Published<Ref<UIImage>> realtimeFinalImage;
    // For lists, without and with filters.
    Ref<UIImage> thumbnailImage();
    Ref<UIImage> thumbnailFinalImage();

    // So much smaller than wanted are the letters of a text that would be wider than the canvas, as long as nobody
    // gives its frame another width.
    double narrowing() const;
    void setNarrowing(double by);
    // The filters that the settings ask for now.
    ElementFilters filters() const;
    // Shadows and outlines are stored in points of the first two. People set them in parts of what they see, so that
    // the same number looks the same on every photo: a point in a panel is so many stored ones.
    struct LookScale {
        double shadow = 1;
        double outline = 1;
    };
    const LookScale& lookScale() const { return measured; }

    // Makes a new base image, of the given item or of the element's own. Without an item nothing happens while the old
    // image is still right.
    void regenerateImage(const Ref<ItemIdentifiable>& item, bool async);
    void applyImage(const Ref<UIImage>& image);
    void releaseImages();
    // Frees what can be made again when the element is next shown. Nobody sees it now.
    void letGoOfImages();
    bool hasLetGoOfImages() const { return hasLetGo; }
    // The first picture takes a while.
    bool isSlowToShow() const;
    bool isMakingImages() const { return regenerations.isBusy(); }
    // Whoever sizes it next needs the picture of what it is now. One that came later would size it once more.
    void completeImage();
    // What the picture shows is about to change, though nothing tells of that any more.
    void expectOtherImage() { previousAdditionalInfo = nullptr; }
    // The picture of an item with this element's settings, for exports at another scale than 1.
    Ref<UIImage> makeImage(const Ref<ItemIdentifiable>& item, double scale = 1) const;

    // Changes and undo

    // Begins to watch item and settings. Whatever was set before is no change.
    void setupSubscriptions();
    bool isReady() const { return isReady_; }
    // What the element was before the change under way; nothing outside of changes.
    Ref<EditorPreviewModel> previousStableVersion;
    // Whether the edit under way has changed anything so far.
    bool isEdited();
    // For what the page records itself, such as the new times of its elements when clips change.
    template <class Change>
    void changeUnrecorded(Change change) {
        const bool wasReady = std::exchange(isReady_, false);
        change();
        isReady_ = wasReady;
    }
    // For files that get another name or folder: the element looks as before.
    template <class Change>
    void changeFiles(Change change) {
        const auto made = previousAdditionalInfo;
        change();
        previousAdditionalInfo = made;
    }

    // The element as undo needs it: from before the change under way, or as it is now. It keeps both ids. Steps share
    // it as long as the element stays the same, so nobody may change it.
    Ref<EditorPreviewModel> makeSnapshot() const;
    // A copy of one's own of what is now, also during changes.
    Ref<EditorPreviewModel> currentVersion() const;
    // An element of its own, apart from the id, which callers replace.
    Ref<EditorPreviewModel> copy() const;
    // Becomes what the snapshot says, without reporting a change. The item stays unless asked for.
    void restore(const Ref<EditorPreviewModel>& snapshot, bool includingItem);
    // Looks like the other, but says and shows what it did before.
    void applyStyle(const Ref<EditorPreviewModel>& other);

    // A copy that needs no file of its source when `detached`. Clips are shared, not copied.
    static Ref<ItemIdentifiable> copyItem(const Ref<ItemIdentifiable>& item, bool detached);

    // All items whose files belong to the element.
    std::vector<Ref<ItemIdentifiable>> resourceItems() const;

    void fields(Coder& c);
    // Old files know places in points. To be called when the size of their canvas is known.
    void deriveLegacyFrame(CGSize canvasSize);

    QString description() const;

    // Kept here for the views of the element.
    const Ref<SubtitlesData>& subtitlesData();
    Ref<ImageCreator> generator;
    std::vector<Token> frameSubscriptions;
    double rowHeight = 200;
    CGPoint tempToolbarOffset;

private:
    void changeStateDidSet(EditorPreviewModelState old);
    void markAsUpdated();
    void modernizeSubtitles();

    struct Images {
        Ref<UIImage> base;
        Ref<UIImage> realtime;
        Ref<UIImage> final;
        ElementFilters filters;
    };
    // Of a new base image. The work is done when it is called, on any thread.
    std::function<Images(const Ref<UIImage>&)> imagesOfBase() const;
    void install(const Images& images);
    void remeasureLook(const LookScale& from, const LookScale& to);
    // Says whether that changed anything.
    bool fitFrame(CGSize oldSize, CGSize newSize);
    void regenerateAsync(const Ref<ItemIdentifiable>& source);
    void scheduleFilterPass(const ElementFilters& filters);

    bool isReady_ = false;
    mutable Weak<EditorPreviewModel> latestSnapshot;
    Value record() const;
    Value written; // of a snapshot
    // Of a text without a picture, such as a snapshot: the size of the one that its frame fits. A text that was just
    // changed still has the frame of the picture before.
    std::optional<CGSize> framedPicture;
    struct Narrowed {
        double width = 0, by = 1;
    };
    std::optional<Narrowed> narrowed;
    Weak<EditorGroupModel> editedFolder; // together with this text
    Ref<SubtitlesData> madeSubtitlesData;
    std::vector<Token> subscriptions;
    Token itemSubscription;
    std::optional<CGRect> legacyBounds;
    std::optional<CGPoint> legacyCenter;

    LookScale measured; // by the last pictures
    // The settings with which the base image was made.
    Ref<ItemAdditionalInfo> previousAdditionalInfo;
    Ref<UIImage> madeThumbnail;
    Ref<UIImage> madeFinalThumbnail;

    DispatchQueue regenQueue{"editorpreview.regen", QualityOfService::userInitiated};
    Latest<Ref<ItemIdentifiable>> regenerations;
    int installedImages = 0; // so far
    bool hasLetGo = false;
    DispatchQueue filterWorkQueue{"editorpreview.filterWork", QualityOfService::userInitiated};
    Latest<ElementFilters> filterPasses;
};
