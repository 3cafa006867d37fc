/*
 * Shows seven pages that are all derived from one published number, `pageIndex`. Continue raises
 * it in `goOn`, the body is made anew from it, and the change handler reports the step and starts
 * the film that belongs to the page. Page 0 is a still picture, 1 to 4 share one player, and 5 and
 * 6 show cards sized by the measured height of the media area. Continue on the last page calls the
 * finishing callback instead.
 */
#include "Vantile/onboarding/ProjectOnboardingView.h"

#include "PellamComponents/AnimatedCloudView.h"
#include "PellamComponents/CustomVideoPlayer.h"
#include "Vantile/onboarding/Onboarding.h"
#include "Vantile/onboarding/VideoPlayerManager.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/Clock.h"
#include "platform/foundation/Localized.h"

#include <array>

using namespace Qt::StringLiterals;

namespace {

// What stands before the words of each page.
constexpr std::array icons{"",
                           "rectangle.split.2x2",
                           "pencil",
                           "plus.app.fill",
                           "person.and.background.dotted",
                           "square.and.arrow.up.fill",
                           "doc.fill"};
// The icons decide how many pages there are, so a further icon also needs its own
// `newOnboardingText`. Pages after `lastFilm` show cards.
constexpr int pages = int(icons.size()), lastFilm = 4;
constexpr double filmShape = 5.0 / 3;

struct Pages {
    std::function<void()> onboardingDidFinish;

    struct State : ObservableObject {
        Published<int> pageIndex = 0;
        // When Continue last counted.
        std::optional<Date> scrollTime;
        // Kept in the state and not in the body, so the same player survives each time the body is
        // made.
        const Ref<VideoPlayerManager> playerManager = make<VideoPlayerManager>(1);
        // Of what the media have.
        Published<double> height = 0.0;
    };

    View body(const Ref<State>& s) const {
        const int page = s->pageIndex;
        const View header =
            VStack(Leading, 8,
                   {Text("Pellam").font(UIFont::system(34).expanded()).luminosityStyle(), PageControl{pages, page}})
                .padding()
                .fillWidth(Leading);
        // A view keeps its identity while its id stays the same. Going from page 2 to 3 keeps the
        // player view and changes its film, while going from 4 to 5 replaces it with the cards.
        // The plain colour beneath fills the area, so the measured height is that of the room
        // available and not that of the cards, which are sized from it.
        const View media = ZStack({View(UIColor()), mediaOf(page, s).id(page <= 0          ? 0
                                                                        : page <= lastFilm ? 1
                                                                                           : 2)})
                               .onFrameChange([s](const CGRect& frame) { s->height = frame.height(); });
        const View next = Button(Text("common.continue_button")
                                     .font(UIFont::system(17, UIFont::Weight::medium))
                                     .luminosityStyle()
                                     .frame(300, 84)
                                     .background(Material(UIBlurEffect::Style::systemMaterialDark))
                                     .clipShape(Capsule()),
                                 [s, finish = onboardingDidFinish] { goOn(*s, finish); })
                              .buttonStyle(ButtonStyle::plain);
        return ZStack({AnimatedCloudView{60}, VStack(8, {header, media, caption(page), next}).padding({0, 0, 16, 0})})
            .onAppear([] { reportOnboardingStep(1); })
            .onChange(page, [s] {
                // Steps count from 1, so page 6 is reported as step 7. Page 0 is never changed to,
                // which is why its step is reported on appearing.
                const int now = s->pageIndex;
                reportOnboardingStep(now + 1);
                if (now <= lastFilm) s->playerManager->play(now);
            });
    }

    static void goOn(State& s, const std::function<void()>& finish) {
        const Date now = Clock::current().now();
        // Drops presses that come within a second of the last one that counted. Of presses at 0,
        // 0.6 and 1.2 seconds the first and the third count, because the dropped one doesn't renew
        // the time. This covers the finishing press too.
        if (s.scrollTime && now.timeIntervalSince(*s.scrollTime) <= 1) return;
        s.scrollTime = now;
        // Page 6 is the last: 6 + 1 = 7. Stopping here keeps the index within `icons`.
        if (s.pageIndex + 1 == pages) return finish();
        withAnimation([&] { s.pageIndex = s.pageIndex + 1; });
    }

    static View caption(int page) {
        const QString key = u"newOnboardingText%1"_s.arg(page + 1);
        const View words = Text(localized(key))
                               .font(UIFont::system(30))
                               .textAlignment(NSTextAlignment::center)
                               .lineLimit(2)
                               .minimumScaleFactor(0.5);
        // Page 0 has an empty name, so its words stand without a symbol.
        const QString icon = QString::fromLatin1(icons[std::size_t(page)]);
        return HStack(10, {when(!icon.isEmpty(), [&] { return Symbol(icon).font(UIFont::system(26)); }), words})
            .luminosityStyle()
            .padding(20, 0)
            .frame({.minHeight = 76});
    }

    static View mediaOf(int page, const Ref<State>& s) {
        if (page == 0) return Image("onboarding0", ImageSize::resizable).scaledToFit().luminosityStyle().padding(8, 0);
        if (page <= lastFilm) {
            return View(CustomVideoPlayer{.player = s->playerManager->player,
                                          .autoloop = false,
                                          .videoGravity = AVLayerVideoGravity::resizeAspect})
                .scaledToFit(filmShape)
                .clipShape(RoundedRectangle(14))
                .allowsHitTesting(false);
        }
        // A card is 9 wide to 16 high: a height of 480 gives 270. Until the area has been measured
        // the height is 0, and so is the width.
        const double width = s->height * 810 / 1440;
        const bool isSpread = page > lastFilm + 1;
        const auto card = [](const char* name, double wide) {
            return Image(name, ImageSize::resizable).scaledToFit().frame(wide);
        };
        // On page 5 the lower cards lie exactly behind the final one. On page 6, with a width of
        // 270, they shrink to 238 and move 278 to either side, which leaves a gap of 278 - 135 -
        // 119 = 24 at any width. Both pages have the same id, so the cards can slide from one
        // arrangement to the other.
        const double lower = isSpread ? width - 32 : width, way = isSpread ? width + 8 : 0;
        return ZStack({card("onboardingAdd", lower).offset(-way, 0), card("onboardingAdd", lower).offset(way, 0),
                       card("onboardingFinal", width)});
    }
};

} // namespace

View ProjectOnboardingView::body() const {
    return Pages{onboardingDidFinish};
}

// Draws a row of dots with the current one in white. The animation is tied to `pageIndex`, so a
// new page eases the colours over. An index outside the count would leave every dot grey.
View PageControl::body() const {
    return HStack(8, {ForEach(count,
                              [page = pageIndex](int index) {
                                  const View dot = Circle().body().frame(12, 12);
                                  return index == page ? dot.foreground(UIColor::white())
                                                       : dot.luminosityStyle(UIColor::named(u"systemGray"_s));
                              })})
        .animation(Animation::easeOut(), pageIndex);
}
