/*
 * Plays an endless round of five photo arrangements. A table holds every cell as a share of the
 * stage, CollageLayoutView turns the shares into framed and clipped pictures, and State::play()
 * sets the pace. The two published values are all that joins timing and drawing: play() writes
 * them, body() hands them to the collage and lights the matching bar in the indicator.
 */
#include "Vantile/onboarding/flow/MotionCollageScene.h"

#include "Vantile/onboarding/flow/FlowStyle.h"
#include "Vantile/onboarding/flow/MotionScaffold.h"
#include "platform/declarative/declarative.h"

#include <array>

namespace {

// Cells in parts of the whole.
using Cells = std::vector<CGRect>;

// The cells of each layout fill the unit square without overlap, such as columns of 0.6 and 0.4.
// The table is static, so references into it stay valid.
const std::vector<Cells>& layouts() {
    constexpr double third = 1.0 / 3;
    static const std::vector<Cells> all{
        {{0, 0, 0.5, 0.5}, {0.5, 0, 0.5, 0.5}, {0, 0.5, 0.5, 0.5}, {0.5, 0.5, 0.5, 0.5}},
        {{0, 0, 0.6, 1}, {0.6, 0, 0.4, 0.5}, {0.6, 0.5, 0.4, 0.5}},
        {{0, 0, 1, third}, {0, third, 1, third}, {0, 2 * third, 1, third}},
        {{0, 0, 1, 0.6}, {0, 0.6, third, 0.4}, {third, 0.6, third, 0.4}, {2 * third, 0.6, third, 0.4}},
        {{0, 0, 0.5, third},
         {0.5, 0, 0.5, third},
         {0, third, 0.5, third},
         {0.5, third, 0.5, third},
         {0, 2 * third, 0.5, third},
         {0.5, 2 * third, 0.5, third}}};
    return all;
}

constexpr std::array photos{"V5TplPark", "V5TplQuilo", "V5TplGlasses", "V5TplFriday", "V5TplTalk", "Before2"};

struct CollageLayoutView {
    int layout;
    bool shown;

    View body() const {
        return GeometryReader([layout = layout, shown = shown](CGSize size) {
                   constexpr double divider = 4;
                   Views cells;
                   const Cells& all = layouts()[std::size_t(layout)];
                   for (std::size_t i = 0; i < all.size(); ++i) {
                       // Taking 4 off the size and adding 2 to the offset leaves 4 points between
                       // neighbours and 2 at the rim. At a width of 300, two half cells are 146
                       // wide and start at 2 and 152. A tiny stage gives 0, not a negative size.
                       const CGRect& cell = all[i];
                       const double width = std::max(0.0, size.width * cell.width() - divider);
                       const double height = std::max(0.0, size.height * cell.height() - divider);
                       cells.push_back(
                           View(UIColor())
                               .frame(width, height)
                               .overlay(View(FlowPicture{QString::fromLatin1(photos[i % photos.size()])}))
                               .clipShape(RoundedRectangle(10))
                               .opacity(shown ? 1 : 0)
                               .scale(shown ? 1 : 0.7)
                               .offset(divider / 2 + size.width * cell.minX(), divider / 2 + size.height * cell.minY())
                               .animation(Animation::spring(0.5, 0.75).after(double(i) * 0.06), shown));
                   }
                   return ZStack(TopLeading, cells).frame(size.width, size.height, TopLeading);
               })
            .scaledToFit(0.82)
            .frame({.maxWidth = std::numeric_limits<double>::infinity(),
                    .maxHeight = std::numeric_limits<double>::infinity()});
    }
};

} // namespace

Task<> MotionCollageScene::State::play() {
    while (true) {
        for (int i = 0; i < int(layouts().size()); ++i) {
            // Hidden before the layout changes, so that the new cells have a state to spring in
            // from. Cell i starts i * 0.06 s late, the sixth after 0.3 s.
            shown = false;
            withAnimation(Animation::easeInOut(0.4), [&] { layout = i; });
            co_await Task<>::sleep(0.2);
            withAnimation(Animation::spring(0.5, 0.75), [this] { shown = true; });
            co_await Task<>::sleep(2);
        }
    }
}

View MotionCollageScene::body(const Ref<State>& s) const {
    const int layout = s->layout;
    // The id makes each layout a view of its own, so the old collage fades out instead of its
    // cells being reused for the next.
    const View collage =
        View(CollageLayoutView{layout, s->shown}).padding({84, 18, 250, 18}).id(layout).transition(Transition::fade());
    const View indicator = HStack(4, {ForEach(int(layouts().size()), [layout](int i) {
                                      return Capsule().fill(UIColor::gray(1, i == layout ? 1 : 0.3)).frame(14, 3);
                                  })});
    return MotionFullBleedScaffold(idx, total, {"pellam.v5.collage", "pellam.cta.next", onNext},
                                   ZStack({View(flowColor(0x0E0E12)), collage}), indicator)
        .task([s] { return s->play(); });
}
