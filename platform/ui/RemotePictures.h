#pragma once

#include "platform/foundation/Object.h"
#include "platform/foundation/Task.h"

#include <QUrl>

#include <optional>

class UIImage;

// Pictures from the web. The last ones are kept in memory, and as many as fit into 100 MB in the caches folder.
namespace RemotePictures {

// The memory of all pictures from outside, whoever loads them: 100 of them, and 100 MB at most. Any thread.
Ref<UIImage> recent(const QString& key);
void remember(const QString& key, const Ref<UIImage>& picture);

// Nothing if it is not in memory.
Ref<UIImage> recent(const QUrl& url);
// Where it lies, if it was loaded before.
std::optional<QUrl> storedFile(const QUrl& url);
// From where it is the nearest. Files of this computer are read. Nothing when it is no picture; throws an Error when it
// cannot be had.
Task<Ref<UIImage>> load(QUrl url);

} // namespace RemotePictures
