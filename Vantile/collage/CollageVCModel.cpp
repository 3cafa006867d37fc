#include "Vantile/collage/CollageVCModel.h"

#include "OrvaneKit/Haptics.h"
#include "PellamComponents/ToastView.h"
#include "PellamFoundation/HexColors.h"
#include "PellamFoundation/Setting.h"
#include "Vantile/collage/CollageFavoritesService.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/Logging.h"
#include "platform/foundation/URLSession.h"

#include <QUrl>

using namespace Qt::StringLiterals;

CollageVCModel::CollageVCModel(const CollageItem& item, CGSize canvasSize)
    : item(item)
    , canvasSize(canvasSize)
    , color(rgb(0x7F7F7F))
    , isInFavorites(CollageFavoritesService::shared()->contains(item.id)) {}

void CollageVCModel::toggleCorners() {
    constexpr double round = 20;
    Vibrate(VibroStyle::medium);
    const bool isRound = canvasCorner == 0.0;
    canvasCorner = isRound ? round : 0.0;
    const auto toast = make<ToastView>();
    toast->setTitle(localized(isRound ? u"collage_vc_corner_on"_s : u"collage_vc_corner_off"_s));
    toast->setDismisTimer();
    toast->showNotification();
}

void CollageVCModel::toggleFavorite() {
    const auto& service = CollageFavoritesService::shared();
    service->toggle(item.id);
    isInFavorites = service->contains(item.id);
}

void reportCollageExport(qint64 layout) {
    const QString address = setting("VANTILE_COLLAGE_REPORTS");
    if (address.isEmpty()) return;
    const URLRequest request(
        QUrl(address + u"/collages/collages/exported?collage_item_id="_s + QString::number(layout)));
    URLSession::shared()->dataTask(
        request, DispatchQueue::main(), [](const URLReply&, const std::optional<URLError>& error) {
            if (error) print("The use of a layout could not be reported: " + error->localizedDescription());
        });
}
