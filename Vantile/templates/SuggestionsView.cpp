#include "Vantile/templates/SuggestionsView.h"

#include "OrvaneKit/ColorTexts.h"
#include "Vantile/templates/CachedAsyncImage.h"
#include "Vantile/templates/CatalogueParts.h"
#include "Vantile/templates/FormatFilterOption.h"
#include "Vantile/templates/ImageCache.h"
#include "platform/declarative/Animation.h"
#include "platform/declarative/Button.h"
#include "platform/declarative/Chips.h"
#include "platform/declarative/ForEach.h"
#include "platform/declarative/ScreenRoom.h"
#include "platform/declarative/Shape.h"
#include "platform/declarative/Stack.h"
#include "platform/declarative/Text.h"

#include <array>
#include <cmath>
#include <numbers>

using namespace Qt::StringLiterals;

namespace {

constexpr std::size_t collapsedTagsLimit = 18;
constexpr std::array fallbackTags{"minimal",  "neon",         "gradient",     "retro",      "vintage",      "sale",
                                  "big sale", "black friday", "cyber monday", "travel",     "summer vibes", "beach",
                                  "sunset",   "food",         "coffee",       "restaurant", "menu",         "music",
                                  "festival", "party",        "event"};

GradientFill fromCorner(const UIColor& first, const UIColor& last) {
    return {.colors = {first, last}, .start = {0, 0}, .end = {1, 1}};
}

View heading(const char* key) {
    return Text(key).font(UIFont::system(16, UIFontWeight::semibold)).padding(20, 0);
}

View formatTile(const FormatFilterOption& format) {
    constexpr double height = 62;
    const Shape outline = RoundedRectangle(14);
    return Text(QString::fromLatin1(format.ratioLabel))
        .font(UIFont::system(13, UIFontWeight::medium))
        .frame(std::clamp(format.ratioValue * height, 48.0, 124.0), height)
        .background(outline.fill(fromCorner(UIColor::gray(1, 0.16), UIColor::gray(1, 0.06)))
                        .overlay(outline.stroke(UIColor::gray(1, 0.24))));
}

View previewTile(const TemplateProject& project, double width) {
    return View(CachedAsyncImage{.addresses = imageAddresses(project.previewUrl),
                                 .blurhash = project.blurhash,
                                 .aspectRatio = 0.75,
                                 .content = [](const View& image) { return image.scaledToFill(); },
                                 .placeholder = [] { return View(UIColor(0.22, 0.23, 0.26)); }})
        .frame(width, std::round(width * 74 / 56))
        .clipShape(RoundedRectangle(13))
        .shadow(3, {0, 2}, UIColor::gray(0, 0.18));
}

// A folder: a tab with the number of templates, and a body from which the first of them look out.
struct PopularCollectionCardView {
    PopularCollectionItem item;
    bool isLarge = false;

    View body() const {
        const QString count = QString::number(item.itemCount);
        constexpr std::array tabWidths{102.0, 102.0, 116.0, 126.0, 136.0}; // by the number of digits
        const double tabWidth = tabWidths[std::min(std::size_t(count.size()), tabWidths.size()) - 1];
        const View tab =
            RoundedRectangle(20).fill(fromCorner({0.14, 0.14, 0.16}, {0.1, 0.1, 0.12})).frame(tabWidth, 58);
        const View front = RoundedRectangle(24)
                               .fill(fromCorner({0.22, 0.22, 0.24}, {0.19, 0.19, 0.21}))
                               .frame(width(), height() - 22)
                               .padding({22, 0, 0, 0});
        const View header = HStack({Text(u'+' + count).font(UIFont::system(11, UIFontWeight::semibold)), Spacer(),
                                    Text(u"•••"_s).font(UIFont::system(13, UIFontWeight::semibold))})
                                .foreground(UIColor::gray(1, 0.7))
                                .padding({5, 12, 17, 12})
                                .frame(width(), 58, TopLeading);
        return ZStack(TopLeading, {tab, front})
            .overlay(header, TopLeading)
            .overlay(contents(), TopLeading)
            .frame(width(), height());
    }
    double width() const { return isLarge ? 280 : 178; }
    double height() const { return isLarge ? 206 : 160; }

    View contents() const {
        constexpr std::array leaning{-12.0, -4.0, 5.0, 12.0};
        Views tiles;
        for (std::size_t i = 0; i < std::min(item.previewProjects.size(), leaning.size()); ++i)
            tiles.push_back(
                previewTile(item.previewProjects[i], isLarge ? 90 : 56).rotation(leaning[i] * std::numbers::pi / 180));
        return VStack(Leading, 2,
                      {Text(item.title)
                           .font(UIFont::system(16, UIFontWeight::semibold))
                           .lineLimit(2)
                           .fillWidth(Leading)
                           .frame({}, 44, TopLeading),
                       HStack(isLarge ? -32 : -20, std::move(tiles)).fillWidth(Leading)})
            .padding({32, 10, 10, 10});
    }
};

View collections(const std::vector<PopularCollectionItem>& items,
                 const std::function<void(const PopularCollectionItem&)>& onTap) {
    if (items.empty()) {
        const Shape outline = RoundedRectangle(22);
        const View placeholder =
            outline.fill(UIColor::gray(1, 0.08)).overlay(outline.stroke(UIColor::gray(1, 0.12))).frame(168, 148);
        return HStack(12, {placeholder, placeholder});
    }
    const bool isWide = isScreenWide();
    const auto card = [onTap, isWide](const PopularCollectionItem& item) {
        return Button(PopularCollectionCardView{item, isWide}, [onTap, item] { onTap(item); })
            .buttonStyle(ButtonStyle::plain)
            .accessibilityLabel(item.title);
    };
    return HStack(12, {ForEach(items, card)});
}

View tagChip(const PopularTagItem& tag) {
    const UIColor color = tag.backgroundHex ? argbColor(*tag.backgroundHex) : UIColor::white();
    const auto [ground, edge] = tag.backgroundHex ? std::pair(0.24, 0.42) : std::pair(0.12, 0.15);
    return Text(tag.title)
        .font(UIFont::system(14, UIFontWeight::medium))
        .lineLimit(1)
        .minimumScaleFactor(0.85)
        .padding(12, 8)
        .background(
            Capsule().fill(color.withAlphaComponent(ground)).overlay(Capsule().stroke(color.withAlphaComponent(edge))));
}

std::vector<PopularTagItem> displayTags(const std::vector<PopularTagItem>& popular) {
    if (!popular.empty()) return popular;
    std::vector<PopularTagItem> tags;
    for (const char* text : fallbackTags) {
        const QString title = QString::fromLatin1(text);
        tags.push_back({.id = u"fallback-"_s + title, .title = title, .query = title});
    }
    return tags;
}

} // namespace

View SuggestionsView::body(const Ref<State>& s) const {
    Views formats;
    for (const FormatFilterOption& format : FormatFilterOption::all)
        formats.push_back(Button(formatTile(format), [tap = onTapFormat, id = format.id] { tap(id); }));

    std::vector<PopularTagItem> tags = displayTags(popularTags);
    const bool isLong = tags.size() > collapsedTagsLimit;
    if (isLong && !s->isShowingAllTags) tags.resize(collapsedTagsLimit);
    Views chips;
    for (const PopularTagItem& tag : tags)
        chips.push_back(Button(tagChip(tag), [tap = onTapTag, tag] { tap(tag); }).id(tag.id));
    const View toggle = when(isLong, [&] {
        return Button(Text(s->isShowingAllTags ? "search.tags.showLess" : "search.tags.showMore")
                          .font(UIFont::system(14, UIFontWeight::semibold))
                          .foreground(catalogueOrange())
                          .padding(14, 8)
                          .background(CatalogueButtonGround(12)),
                      [s] {
                          withAnimation(Animation::easeInOut(0.2), [&] { s->isShowingAllTags = !s->isShowingAllTags; });
                      })
            .padding(20, 0);
    });

    return VStack(Leading, 16,
                  {heading("search.formats"), SidewaysRow(HStack(12, std::move(formats)), 4, 4),
                   heading("search.popularCollections"),
                   SidewaysRow(collections(popularCollections, onTapCollection), 8, 6), heading("search.popularTags"),
                   WrappingRow(10, 10, std::move(chips)).fillWidth(Leading).padding(20, 0), toggle})
        .foreground(UIColor::white())
        .buttonStyle(ButtonStyle::plain);
}
