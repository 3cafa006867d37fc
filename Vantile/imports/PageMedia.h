#pragma once

class EditorModel;
class EditorPreviewModel;
struct PhotoStickerURL;
struct PickedAsset;

// Fills the page, behind everything else. Throws when the file cannot be taken, and is false when it holds no picture;
// the page is as before then.
bool setBackgroundMedia(EditorModel& page, const PickedAsset& media);

// Another photo in the place of that of a photo sticker, in its colour and cropped to its shape. False when it cannot
// be read; the sticker is as before then.
bool replacePhoto(EditorPreviewModel& element, const PhotoStickerURL& photo);
