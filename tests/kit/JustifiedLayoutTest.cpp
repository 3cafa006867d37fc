/*
 * Tests the layout that fills rows of pictures to the full width, first as plain arithmetic on
 * sizes, then through the data source that applies it to a collection view. Expected numbers
 * contain the factor 0.999, by which the layout stays a little below the exact width. The layout
 * on its own leaves 10 points between items, the data source 14 until told otherwise.
 */
#include "justified-layout/QorFlexibleCollectionViewDataSource.h"
#include "platform/ui/UICollectionView.h"
#include "tests/support/ScreenDriver.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace Qt::StringLiterals;

namespace {

constexpr double rounding = 1e-9;

class Picture : public DataSourceItem {
public:
    explicit Picture(CGSize natural)
        : natural(natural) {}
    CGSize size() const override { return natural; }

private:
    const CGSize natural;
};

// Unequal counts end this helper before it reads past the shorter list; the calling test goes on.
void expectSizes(const std::vector<CGSize>& sizes, const std::vector<CGSize>& expected) {
    ASSERT_EQ(sizes.size(), expected.size());
    for (std::size_t i = 0; i < sizes.size(); ++i) {
        EXPECT_NEAR(sizes[i].width, expected[i].width, rounding) << i;
        EXPECT_NEAR(sizes[i].height, expected[i].height, rounding) << i;
    }
}

} // namespace

TEST(JustifiedLayoutTest, rowsFillTheWidthAndTheLastOneStandsAtTheLimit) {
    const QorFlexibleLayout layout;
    // One square across 330 points would be higher than the limit of 300, so two share a row: (330
    // - 10) / 2 * 0.999 = 159.84. The fifth is left alone and gets the limit itself. Only the two
    // filled rows are counted.
    const CGSize full{159.84, 159.84}, open{300, 300};
    const auto squares = layout.justifiedRows(std::vector<CGSize>(5, {100, 100}), 330, 300, 800);
    expectSizes(squares.sizes, {full, full, full, full, open});
    EXPECT_EQ(squares.rows.size(), 2u);

    // Few items may be as high as half the view.
    const auto few = layout.justifiedRows({{200, 100}, {100, 200}}, 330, 300, 200);
    expectSizes(few.sizes, {{200, 100}, {50, 100}});
    EXPECT_TRUE(few.rows.empty());

    // One height for all shapes of a row.
    const auto mixed = layout.justifiedRows({{300, 100}, {100, 100}, {1, 1}, {1, 1}, {1, 1}}, 410, 100, 0).sizes;
    // At height 100 the first two need 300 + 10 + 100 = 410, exactly the width. The factor makes
    // the height 99.9.
    expectSizes({mixed[0], mixed[1]}, {{299.7, 99.9}, {99.9, 99.9}});
}

TEST(JustifiedLayoutTest, whateverTheItemsAreTheirSizesCanBeShown) {
    const double nan = std::nan(""), infinity = HUGE_VAL;
    // Zero, negative, infinite and undefined sides, combined with widths down to below zero. Each
    // size must still be finite and not negative.
    const std::vector<CGSize> odd{{0, 0}, {100, 0}, {0, 100}, {nan, 10}, {-3, 10}, {infinity, 1}, {1, infinity}};
    for (const double width : {330.0, 5.0, 0.0, -50.0})
        for (const CGSize size : QorFlexibleLayout().justifiedRows(odd, width, 300, 800).sizes) {
            EXPECT_TRUE(std::isfinite(size.width) && size.width >= 0) << width;
            EXPECT_TRUE(std::isfinite(size.height) && size.height >= 0) << width;
        }
    EXPECT_TRUE(QorFlexibleLayout().justifiedRows({}, 330, 300, 800).sizes.empty());
}

TEST(JustifiedLayoutTest, theDataSourceFollowsItsSettings) {
    auto view = make<UICollectionView>(CGRect(0, 0, 390, 844), make<UICollectionViewFlowLayout>());
    const auto source = make<QorFlexibleCollectionViewDataSource>(view, u"Project"_s);
    source->setMargin({16, 16, 100, 16});
    // Six references to one and the same picture.
    source->setDataItems(std::vector<Ref<DataSourceItem>>(6, make<Picture>(CGSize(100, 100))));
    EXPECT_EQ(view->contentInset(), UIEdgeInsets(16, 16, 100, 16));
    // Margins of 16 on both sides leave 358 of 390 points.
    EXPECT_NEAR(source->cellSizes().front().width, (358 - 14) / 2.0 * 0.999, rounding);

    source->setSpacing(16);
    EXPECT_NEAR(source->cellSizes().front().width, (358 - 16) / 2.0 * 0.999, rounding);
    // Two in a row would be about 171 high, above the new limit of 120, so it takes three, with
    // two gaps of 16.
    source->setMaximumRowHeight(120);
    EXPECT_NEAR(source->cellSizes().front().width, (358 - 32) / 3.0 * 0.999, rounding);
    // 195 is half the view's width and is not accepted. The spacing falls back to 14, not to the
    // 16 set before.
    source->setSpacing(195);
    EXPECT_EQ(source->spacing(), 14);

    // The source does not keep the view alive. Once it is gone, new items no longer change the
    // sizes, and the six old ones remain.
    view = nullptr;
    source->setDataItems({});
    EXPECT_EQ(source->cellSizes().size(), 6u);
}
