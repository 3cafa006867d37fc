/*
 * Gives the names of the item's two notifications their one definition.
 */
#include "platform/media/AVPlayerItem.h"

const QString AVPlayerItem::didPlayToEndTimeNotification = "AVPlayerItemDidPlayToEndTimeNotification";
const QString AVPlayerItem::newAccessLogEntryNotification = "AVPlayerItemNewAccessLogEntry";
