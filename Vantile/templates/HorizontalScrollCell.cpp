/*
 * A table row with a title, an optional author link and a sideways list of template pictures.
 * configure() copies the model, takes its preview projects into data and reloads the list, whose
 * data source and delegate are the row itself. Counts, sizes and cells then go by positions in
 * data. Taps on pictures and on the see-all button are handed to the handlers that the owner sets,
 * while the author button opens its link from here.
 */
#include "Vantile/templates/HorizontalScrollCell.h"

#include "PellamFoundation/BlurHash.h"
#include "Vantile/templates/templateFileURL.h"
#include "platform/foundation/Localized.h"
#include "platform/foundation/OpenURL.h"
#include "platform/foundation/URL.h"
#include "platform/graphics/UIImage.h"
#include "platform/ui/RemoteImageView.h"
#include "platform/ui/UIButton.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double margin = 20, spacing = 12, pictureHeight = 200, headerHeight = 46;
const QString templateCell = u"TemplateCell"_s;

// A record may name any size.
double widthOf(const ProjectModel& project, double height) {
    // Keeps the proportions at the given height: 1080 by 1920 at 200 is 112.5 wide. If either side
    // is zero or negative the result is a square, which also avoids a division by zero.
    return project.width > 0 && project.height > 0 ? double(project.width) / double(project.height) * height : height;
}

Ref<UIButton> textButton(double size, const UIColor& color) {
    UIButtonConfiguration look = UIButtonConfiguration::plain();
    look.font = UIFont::system(size, UIFont::Weight::medium);
    look.foregroundColor = color;
    // With no insets and no minimum size, the pins apply to the text itself and not to padding
    // around it.
    look.contentInsets = {};
    look.minimumSize = {};
    return make<UIButton>(look);
}

} // namespace

TemplateCell::TemplateCell()
    : imageView(make<RemoteImageView>()) {
    imageView->setContentMode(UIViewContentMode::scaleAspectFill);
    imageView->setClipsToBounds(true);
    imageView->setBackgroundColor(UIColor::gray(1, 0.06));
    imageView->layer()->setCornerRadius(16);
    imageView->setFrame(contentView()->bounds());
    // Lets the picture follow the content view to its later sizes; the frame set above is only
    // that of the moment of construction.
    imageView->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    contentView()->addSubview(imageView);
}

void TemplateCell::configure(const ProjectModel& project) {
    const auto url = templateFileURL(project, project.previewUrl);
    if (!url) return;
    constexpr double hashHeight = 32, mostWidth = 1024;
    // A very wide record would ask for a huge decoded picture, and a very narrow one for a picture
    // without width: 10 by 1000 gives 0.32, which is floored to 0 and raised to 1.
    const double hashWidth = std::clamp(std::floor(widthOf(project, hashHeight)), 1.0, mostWidth);
    imageView->load(*url, decodeBlurHash(project.blurhash, {hashWidth, hashHeight}));
}

HorizontalScrollCell::HorizontalScrollCell()
    : collectionView(make<UICollectionView>(CGRect(), make<UICollectionViewFlowLayout>()))
    , headerTitleLabel(make<UILabel>())
    , authorButton(textButton(13, UIColor::named("secondaryLabel"))) {
    setSelectionStyle(SelectionStyle::none);
    // An inset this large pushes the separator out of the row, so none is seen.
    setSeparatorInset({0, std::numeric_limits<double>::max(), 0, 0});

    headerTitleLabel->setFont(UIFont::system(21, UIFont::Weight::semibold));
    headerTitleLabel->setTextColor(UIColor::white());
    const auto seeAllButton = textButton(16, UIColor::named("systemOrange").withAlphaComponent(0.8));
    seeAllButton->setTitle(localized("button.seeAll"));
    // The handler is looked up at the tap, so the owner may set or replace it after construction.
    seeAllButton->on(UIControlEvents::touchUpInside, [this] {
        if (headerActionHandler) headerActionHandler();
    });
    authorButton->on(UIControlEvents::touchUpInside, [this] { openAuthorPage(); });
    headerTitleLabel->pin(Anchor::left, margin);
    // A long title ends 8 before the see-all button instead of running under it.
    headerTitleLabel->pin(Anchor::right, *seeAllButton, Anchor::left, -8);
    headerTitleLabel->pin(Anchor::top, 2);
    seeAllButton->pin(Anchor::right, -margin);
    seeAllButton->pin(Anchor::top, 5);
    authorButton->pin(Anchor::left, margin);
    authorButton->pin(Anchor::top, *headerTitleLabel, Anchor::bottom, 1);
    for (const Ref<UIView>& part :
         {Ref<UIView>(headerTitleLabel), Ref<UIView>(seeAllButton), Ref<UIView>(authorButton)})
        contentView()->addSubview(part);

    const auto layout = as<UICollectionViewFlowLayout>(collectionView->collectionViewLayout());
    layout->setScrollDirection(UICollectionViewFlowLayout::ScrollDirection::horizontal);
    layout->setMinimumInteritemSpacing(spacing);
    layout->setMinimumLineSpacing(spacing);
    collectionView->setContentInset({0, margin, 0, margin});
    collectionView->showsHorizontalScrollIndicator = false;
    collectionView->registerCell<TemplateCell>(templateCell);
    collectionView->dataSource = this;
    collectionView->delegate = this;
    collectionView->pin(Anchor::left);
    collectionView->pin(Anchor::right);
    // The top 46 are left to title and author; with the 200 of the list, the row needs a height of
    // 246.
    collectionView->pin(Anchor::top, headerHeight);
    collectionView->pin(Anchor::height, pictureHeight);
    contentView()->addSubview(collectionView);
}

void HorizontalScrollCell::configure(const BaseModel& next) {
    model = next;
    data = model.previewProjects();
    headerTitleLabel->setText(model.displayTitle());
    const auto link = model.authorLink();
    authorButton->setHidden(!link);
    if (link) authorButton->setTitle(link->author);
    collectionView->reloadData();
    // The left inset of 20 makes -20 the resting position, not 0. Without this, a reused row would
    // keep the place to which its former model was scrolled.
    collectionView->setContentOffset({-margin, 0});
}

void HorizontalScrollCell::openAuthorPage() {
    // The link is read from the model at the tap; if its text gives no URL, nothing happens.
    const auto link = model.authorLink();
    const auto url = link ? urlFromText(link->authorUrl) : std::nullopt;
    if (url) openURL(*url);
}

int HorizontalScrollCell::numberOfItems(UICollectionView&, int) {
    return int(data.size());
}

Ref<UICollectionViewCell> HorizontalScrollCell::cellForItem(UICollectionView& list, IndexPath item) {
    const auto cell = list.dequeueReusableCell<TemplateCell>(templateCell);
    cell->configure(*data[std::size_t(item.item)]);
    return cell;
}

CGSize HorizontalScrollCell::sizeForItem(UICollectionView&, const UICollectionViewFlowLayout&, IndexPath item) {
    return {widthOf(*data[std::size_t(item.item)], pictureHeight), pictureHeight};
}

void HorizontalScrollCell::didSelectItem(UICollectionView&, IndexPath item) {
    if (actionHandler) actionHandler(item);
}
