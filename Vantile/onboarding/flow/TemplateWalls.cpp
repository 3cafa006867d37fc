/*
 * Sets a wall of template previews behind the words of the templates page, as a grid to scroll or
 * as a marquee that moves by itself. The page picks the list, the wall works out its columns from
 * the width, and each card gets an index together with the whole list. An empty list is a normal
 * case: the cards then show the flow's own pictures, chosen by the same index.
 */
#include "Vantile/onboarding/flow/TemplateWalls.h"

#include "Vantile/onboarding/flow/FlowStyle.h"
#include "Vantile/onboarding/flow/PellamOnboardingTemplates.h"
#include "Vantile/templates/CachedAsyncImage.h"
#include "Vantile/templates/ImageCache.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/columnsFor.h"

View TemplatePreviewCard::body() const {
    constexpr double ratio = 9.0 / 16;
    const Shape outline = RoundedRectangle(12);
    // Stands in when there are no projects, and also as the placeholder while a project's image
    // loads.
    const View own = FlowPicture{templatePreviewName(index)};
    View picture = own;
    if (!projects.empty()) {
        // The index may run past the end and starts over: with 56 projects, index 56 shows the
        // first again. The marquee relies on this to fill its last row.
        const TemplateProject& project = projects[std::size_t(index) % projects.size()];
        picture = CachedAsyncImage{.addresses = imageAddresses(project.previewUrl),
                                   .blurhash = project.blurhash,
                                   .aspectRatio = ratio,
                                   .content = [](const View& image) { return image.scaledToFill(); },
                                   .placeholder = [own] { return own; }};
    }
    // An empty view sets the size of 9 to 16 and the picture is laid over it, so an image that
    // overfills its place is clipped and can't change the layout.
    return View(UIColor()).scaledToFit(ratio).overlay(picture).clipShape(outline).overlay(
        outline.stroke(UIColor::gray(1, 0.06)));
}

Task<> TemplatesScreen::State::wait() {
    // Until this is over, the wall keeps to its own pictures even if the projects are already
    // there.
    co_await Task<>::sleepQuietly(0.35);
    showServer = true;
}

namespace {

constexpr double gap = 10, side = 16, above = 14;

int columnsIn(double width) {
    constexpr double usualCard = 240;
    return columnsFor(width, 3, usualCard);
}

View grid(const std::vector<TemplateProject>& projects, int columns) {
    constexpr int ownCards = 18;
    const int count = projects.empty() ? ownCards : int(projects.size());
    Views rows;
    for (int first = 0; first < count; first += columns) {
        Views cards;
        for (int i = first; i < first + columns; ++i) {
            // Blanks fill up the last row so that its cards stay as wide as the others. With 56
            // projects in three columns, row 19 has two cards and one blank.
            const View card = i < count
                                  ? View(TemplatePreviewCard{i, projects}).shadow(10, {0, 8}, UIColor::gray(0, 0.5))
                                  : View(UIColor()).scaledToFit(9.0 / 16);
            cards.push_back(card.fillWidth());
        }
        rows.push_back(HStack(gap, cards));
    }
    // The 220 points at the end let the last row be scrolled up from behind the words and the
    // button.
    return ScrollView(Axis::vertical, VStack(gap, rows).padding({above, side, 220, side}), false);
}

// Two equal blocks, one below the other: where the second one begins, the first begins anew.
struct MarqueeTemplates {
    std::vector<TemplateProject> projects;

    struct State : ObservableObject {
        Published<double> offsetY = 0.0;
    };

    View body(const Ref<State>& s) const {
        return GeometryReader([s, projects = projects](CGSize size) {
            const int columns = columnsIn(size.width), leastCards = 4 * columns;
            constexpr double secondsPerLoop = 26;
            const double inner = size.width - 2 * side;
            // A width of 376 with three columns leaves 344 inside; less two gaps, that gives cards
            // of 108 by 192.
            const double width = (inner - gap * (columns - 1)) / columns, height = width * 16 / 9;
            // Rounds up to full rows and takes at least four: 56 projects in three columns make 19
            // rows, and five projects make 4, with cards repeated.
            const int rowCount = (std::max(int(projects.size()), leastCards) + columns - 1) / columns;
            Views rows;
            // The remainder makes the second block repeat the indices of the first: with 19 rows,
            // row 19 shows the cards of row 0.
            for (int row = 0; row < 2 * rowCount; ++row) {
                Views cards;
                for (int column = 0; column < columns; ++column)
                    cards.push_back(
                        View(TemplatePreviewCard{row % rowCount * columns + column, projects}).frame(width, height));
                rows.push_back(HStack(gap, cards));
            }
            // The way is one block with a gap for each row, including the one between the blocks.
            // At its end the second block stands exactly where the first began, so the jump back
            // to 0 can't be seen.
            const auto rise = [s, way = (gap + height) * rowCount, isStill = env().reduceMotion] {
                // Set back without animation first. If the page appears again with the offset
                // still at the end, there would otherwise be no change to animate.
                s->offsetY = 0.0;
                if (way > 0 && !isStill)
                    withAnimation(Animation::linear(secondsPerLoop).repeatForever(false), [&] { s->offsetY = -way; });
            };
            // The stack is much taller than the frame, so it is aligned at the top and runs out
            // below. The mask comes after the offset and therefore stays in place while the cards
            // move through it.
            return VStack(gap, rows)
                .frame(inner, size.height - above, Top)
                .offset(0, s->offsetY)
                .padding({above, side, 0, side})
                .mask(View(flowFade(UIColor::black(), {{0, 0}, {0.08, 1}, {0.78, 1}, {1, 0}})))
                .onAppear(rise);
        });
    }
};

} // namespace

View TemplatesScreen::body(const Ref<State>& s) const {
    const auto& popular = PellamOnboardingTemplates::shared()->projects.get();
    // Projects are shown only when the wait is over and the catalogue has answered; until both are
    // so, the list is empty.
    const std::vector<TemplateProject> projects = s->showServer ? popular : std::vector<TemplateProject>();
    const View wall = mode == Mode::grid
                          ? GeometryReader([projects](CGSize size) { return grid(projects, columnsIn(size.width)); })
                          : View(MarqueeTemplates{projects}).ignoresSafeArea();
    const View words =
        VStack(Leading, 0,
               {FlowTitle{localized("pellam.templates.title"), localized("pellam.templates.title.accent")}.sized(26),
                flowSubtitle("pellam.templates.sub", bodyFont(13.5), UIColor::gray(1, 0.74)).padding({10, 0, 0, 0}),
                View(CTAButton{.title = localized("pellam.cta.next"), .action = onNext}).padding({18, 0, 0, 0})});
    // The fade covers the wall but lets touches through, or the grid could not be scrolled where
    // the two overlap.
    return ZStack(
               Bottom,
               {View(flowInk()).ignoresSafeArea(), wall,
                View(flowFade(flowInk(), {{0.4, 0}, {0.64, 0.7}, {0.86, 1}})).ignoresSafeArea().allowsHitTesting(false),
                words.fillWidth(Leading).padding({0, flowMargin, 12, flowMargin})})
        .onAppear([s]() -> Task<> { return s->wait(); });
}
