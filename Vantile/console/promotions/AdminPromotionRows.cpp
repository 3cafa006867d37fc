/*
 * Builds the two list rows that stand for a promotion, a full one and a compact one. Both take
 * optional fields with a fallback, read the gallery's title from the titles that the view model's
 * fetches learn, and lay out a label. The label then goes to link(), which makes the row open the
 * detail view. Nothing is loaded or changed here.
 */
#include "Vantile/console/promotions/AdminPromotionRows.h"

#include "Vantile/console/AdminParts.h"
#include "Vantile/console/promotions/AdminPromotionDetailView.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"

using namespace Qt::StringLiterals;

namespace {

using Source = PromotionsAPI::PromotionSourceType;

QString text(const char* key, const FormatArgument& argument) {
    return format(localized(QString::fromLatin1(key)), {argument});
}

// The action runs after the row has been built, so it holds its own copies of the promotion and
// the Ref instead of the references passed in.
View link(const View& label, const Promotion& promotion, const Ref<AdminPromotionsViewModel>& model) {
    return NavigationLink(label, [promotion, model] { return AdminPromotionDetailView{promotion, model}; });
}

} // namespace

View AdminPromotionRowView(const Promotion& promotion, const Ref<AdminPromotionsViewModel>& model) {
    // An absent name is treated like an empty one, and the gallery's title then takes its place.
    const QString name = promotion.name.value_or(QString()), gallery = (*model->galleryTitles)[promotion.galleryId];
    const Source source = promotion.sourceType.value_or(Source::manual);
    const bool isYearly = promotion.repeatAnnually.value_or(false);
    AdminRow row{
        .title = name.isEmpty() ? gallery : name,
        .chips = {StatusChip(text("admin.promotions.row.position", promotion.position), AdminColor::purple()),
                  StatusChip(text("admin.promotions.row.priority", promotion.priority.value_or(0)), AdminColor::blue()),
                  StatusChip(title(source), source == Source::holiday ? AdminColor::orange() : AdminColor::gray())}};
    if (isYearly)
        row.chips.push_back(StatusChip(localized("admin.promotions.row.repeatAnnually"), AdminColor::orange()));
    row.chips.push_back(
        StatusChip(activityText(promotion), promotion.isActive ? AdminColor::green() : AdminColor::gray()));
    // Without a name the gallery is already the title, and a caption would show it twice.
    if (!name.isEmpty()) row.captions << gallery;
    // A yearly promotion lists its ranges joined by commas; another one shows the first, so of
    // three ranges one is seen. front() relies on the check for an empty list.
    if (const QStringList ranges = promotionRangeTexts(promotion); !ranges.isEmpty())
        row.captions << text("admin.promotions.row.range", isYearly ? ranges.join(u", "_s) : ranges.front());
    if (const QString holiday = promotion.holidayKey.value_or(QString()); !holiday.isEmpty())
        row.captions << text("admin.promotions.row.holiday", holiday);
    return link(row, promotion, model);
}

View AdminPromotionCompactRow(const Promotion& promotion, const Ref<AdminPromotionsViewModel>& model) {
    const UIColor quiet = UIColor::named(u"secondaryLabel"_s);
    const QString name = promotion.name.value_or(QString());
    const View lines =
        VStack(Leading, 2,
               {when(!name.isEmpty(), [&] { return Text(name).font(Subheadline).lineLimit(1); }),
                Text((*model->galleryTitles)[promotion.galleryId]).font(Caption2).foreground(quiet).lineLimit(1)});
    const View label =
        HStack(12, {Text(format(u"#%lld"_s, {promotion.position})).font(Caption).foreground(quiet), lines, Spacer(),
                    Text(format(u"P%lld"_s, {promotion.priority.value_or(0)})).font(Caption2).foreground(quiet)});
    return link(label.foreground(UIColor::named(u"label"_s)), promotion, model);
}
