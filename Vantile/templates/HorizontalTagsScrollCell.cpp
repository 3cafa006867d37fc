/*
 * A table row of coloured tag titles that asks for more tags when its end comes into view.
 * configure() sets the row model whose data the list shows; an empty one is filled by a first
 * request, and willDisplayCell() asks again at the last item. loadMoreTags() lets one request run
 * at a time, and add() appends the answer to the model it was asked for, so the tags live in that
 * model and not in the cell. onChange then tells the owner.
 */
#include "Vantile/templates/HorizontalTagsScrollCell.h"

#include "OrvaneKit/ColorTexts.h"
#include "Vantile/templates/TemplatesNetwork.h"
#include "Vantile/templates/TitleCell.h"
#include "Vantile/templates/UIHorizontalTagsCollectionViewLayout.h"
#include "platform/foundation/Logging.h"
#include "platform/ui/UILabel.h"

using namespace Qt::StringLiterals;

namespace {

constexpr qint64 limit = 30;
constexpr double margin = 16, titleMargin = 16;
const QString titleCell = u"TitleCell"_s;

UIFont titleFont() {
    return UIFont::system(14);
}

// The offset is the number of tags already held, so a page of up to 30 continues where the last
// one ended.
Ref<OldTemplatesSearchModel> searchModel(qint64 offset) {
    auto search = make<OldTemplatesSearchModel>();
    search->offset = offset;
    search->limit = limit;
    search->lang = templatesLanguage();
    search->full = false;
    search->filterOptions = make<OldTemplatesFilterOptions>();
    search->filterOptions->notEmpty = true;
    search->filterOptions->noFeed = false;
    return search;
}

} // namespace

HorizontalTagsScrollCell::HorizontalTagsScrollCell()
    : collectionView(make<UICollectionView>(CGRect(), make<UIHorizontalTagsCollectionViewLayout>())) {
    setSelectionStyle(SelectionStyle::none);
    setSeparatorInset({0, std::numeric_limits<double>::max(), 0, 0});
    const auto layout = as<UIHorizontalTagsCollectionViewLayout>(collectionView->collectionViewLayout());
    // One label, kept by the closure, measures the titles in the same font that the cells use. A
    // text 40.3 wide gives 41 + 32 = 73.
    layout->widthForItem = [this, measure = make<UILabel>()](IndexPath item) {
        measure->setFont(titleFont());
        measure->setText(row->data[std::size_t(item.item)]->displayTitle());
        return std::ceil(measure->intrinsicContentSize().width) + 2 * titleMargin;
    };
    collectionView->setContentInset({0, margin, 0, margin});
    collectionView->showsHorizontalScrollIndicator = false;
    collectionView->registerCell<TitleCell>(titleCell);
    collectionView->dataSource = this;
    collectionView->delegate = this;
    collectionView->setFrame(contentView()->bounds());
    collectionView->setAutoresizingMask(UIViewAutoresizing::flexibleSize);
    contentView()->addSubview(collectionView);
}

void HorizontalTagsScrollCell::configure(const Ref<OldTemplatesTagHorizontalModel>& next) {
    row = next;
    if (row->data.empty()) loadMoreTags();
    collectionView->reloadData();
    collectionView->setContentOffset({-margin, 0});
}

int HorizontalTagsScrollCell::numberOfItems(UICollectionView&, int) {
    // The list may ask before the first configure(), when there is no row yet.
    return row ? int(row->data.size()) : 0;
}

Ref<UICollectionViewCell> HorizontalTagsScrollCell::cellForItem(UICollectionView& list, IndexPath item) {
    const OldTemplatesTagModel& tag = *row->data[std::size_t(item.item)];
    const auto cell = list.dequeueReusableCell<TitleCell>(titleCell);
    cell->titleLabel->setText(tag.displayTitle());
    cell->titleLabel->setFont(titleFont());
    if (const auto color = hexColor(tag.colorText)) cell->titleLabel->setTextColor(*color);
    if (const auto color = hexColor(tag.colorBackground)) cell->setBackgroundColor(*color);
    return cell;
}

void HorizontalTagsScrollCell::didSelectItem(UICollectionView& list, IndexPath item) {
    // Clears the selection, so that the same tag can be tapped again.
    list.selectItem({}, false);
    if (actionHandler) actionHandler(row->data[std::size_t(item.item)]);
}

void HorizontalTagsScrollCell::willDisplayCell(UICollectionView&, UICollectionViewCell&, IndexPath item) {
    if (row->loadData && item.item + 1 == int(row->data.size())) loadMoreTags();
}

void HorizontalTagsScrollCell::loadMoreTags() {
    // Either the last answer was empty or one is still on its way.
    if (isAllDataDisplayed || isUpdating) return;
    isUpdating = true;
    // Holds the row as it is now, since configure() may give the cell another one before the
    // answer comes.
    Task<>::start([self = Ref(this), asking = row]() -> Task<> {
        try {
            self->add(asking,
                      co_await TemplatesNetwork::shared()->searchTags(searchModel(qint64(asking->data.size()))));
        } catch (const Error& error) {
            // Without this, one failed request would block all later ones.
            self->isUpdating = false;
            print(u"Error fetching projects: "_s + error.localizedDescription());
        }
    });
}

void HorizontalTagsScrollCell::add(const Ref<OldTemplatesTagHorizontalModel>& to,
                                   const std::vector<Ref<OldTemplatesTagModel>>& tags) {
    isUpdating = false;
    // Only an empty page counts as the end, so a short one is still followed by another request.
    isAllDataDisplayed = tags.empty();
    const auto append = [&] { to->data.insert(to->data.end(), tags.begin(), tags.end()); };
    // The list shows this row, so its data and its items have to change within one batch. The
    // paths are counted before append(): with 30 tags held and 2 new ones they are 30 and 31.
    if (to == row) {
        collectionView->performBatchUpdates([&] {
            std::vector<IndexPath> added;
            for (std::size_t i = 0; i < tags.size(); ++i)
                added.emplace_back(int(to->data.size() + i));
            append();
            collectionView->insertItems(added);
        });
    } else {
        // The list now shows another row, so no items are inserted, but the tags are kept in
        // theirs.
        append();
    }
    if (onChange) onChange();
}
