/*
 * Builds five small stories out of pictures, words and shapes that appear as a step number rises.
 * Each builder depends on step alone and keeps no state: it makes the whole card for that step,
 * and what is not due yet is left out, so a rise of step sets off the transitions of the
 * newcomers. Places are shares of the card, which part and handArrow turn into points. demoCards
 * joins each builder to its number of steps.
 */
#include "Vantile/onboarding/flow/DemoCards.h"

#include "Vantile/onboarding/flow/FlowStyle.h"
#include "Vantile/onboarding/flow/MotionFonts.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/Localized.h"
#include "platform/graphics/NSAttributedString.h"

#include <array>
#include <numbers>

using namespace Qt::StringLiterals;

namespace {

// The card has this fixed size in points. Angles are written in degrees and multiplied by degree,
// since rotation takes radians: -6 * degree is about -0.105.
constexpr double width = 272, height = 484, degree = std::numbers::pi / 180;

Transition growing() {
    return Transition::scaled(0).combined(Transition::fade());
}
Transition sliding(const Alignment& edge) {
    return Transition::move(edge).combined(Transition::fade());
}

// In parts of the card, and only from its step on.
View part(bool isShown, const Transition& transition, double x, double y, const View& view) {
    // Before its step the view is absent, not just transparent; that is what lets the transition
    // play when the step arrives. The place is the middle of the view: 0.5 and 0.1 give the point
    // 136, 48.4.
    return when(isShown, [&] { return view.position(x * width, y * height).transition(transition); });
}

View card(Views parts) {
    return ZStack(std::move(parts)).frame(width, height);
}

View photo(const char* asset, double darken) {
    // The empty colour takes the size on offer and the picture lies over it, so a picture of
    // another shape is cut and cannot stretch the card. darken is the opacity of a black layer on
    // top; 0 leaves the picture as it is.
    return View(UIColor())
        .overlay(View(FlowPicture{QString::fromLatin1(asset)}))
        .clipped()
        .overlay(View(UIColor::gray(0, darken)));
}

View written(const char* key, double size) {
    return Text(key).font(MotionFonts::font({"Caveat-Regular", true}, size));
}

// A curve as if drawn by hand, in parts of the card.
View handArrow(CGPoint from, CGPoint ctrl, CGPoint to) {
    // The shares become points only once the shape knows its area: on a whole card 0.3, 0.32 is
    // 81.6, 154.88. ctrl bends the curve towards itself, but the line does not pass through it.
    const auto path = [=](const CGRect& area) {
        const auto at = [&](CGPoint part) {
            return CGPoint{area.minX() + part.x * area.size.width, area.minY() + part.y * area.size.height};
        };
        CGPath curve;
        curve.move(at(from));
        curve.addQuadCurve(at(to), at(ctrl));
        return curve;
    };
    return Shape(path)
        .stroke(UIColor::white(), {.lineWidth = 2.4, .cap = LineCap::round, .join = LineJoin::round})
        .shadow(2, {}, UIColor::gray(0, 0.45));
}

// Step 1 brings the greeting, steps 2 to 4 a note each with its arrow, step 5 the farewell. One
// more note would need the farewell, and the 5 in demoCards, moved on by one.
View quilo(int step) {
    struct Note {
        const char* text;
        CGPoint center, from, ctrl, to;
    };
    constexpr std::array notes{
        Note{"27 y.o. fashion girl\nliving in Warsaw", {0.28, 0.24}, {0.3, 0.32}, {0.34, 0.43}, {0.44, 0.46}},
        Note{"content creator\n& part-time SMM", {0.27, 0.66}, {0.27, 0.78}, {0.44, 0.8}, {0.52, 0.64}},
        Note{"and always\ncraving matcha 🍵", {0.76, 0.48}, {0.74, 0.57}, {0.66, 0.6}, {0.58, 0.55}}};
    const auto dark = [](const View& words, double opacity) { return words.shadow(4, {}, UIColor::gray(0, opacity)); };
    Views parts{photo("V5TplQuilo", 0.14),
                part(step >= 1, growing(), 0.5, 0.1, dark(written("Hi! I'm Quilo 😊💕", 28), 0.5))};
    for (int i = 0; i < int(notes.size()); ++i) {
        const Note& note = notes[std::size_t(i)];
        const View words =
            written(note.text, 18).textAlignment(NSTextAlignment::center).fixedSize().padding({0, 0, 0, 6});
        // Notes count from 0 and the greeting has step 1, so note 0 waits for step 2 and note 2
        // for step 4.
        parts.push_back(part(step >= i + 2, Transition::fade(), note.center.x, note.center.y, dark(words, 0.6)));
        // The arrow does not go through part: its points are already measured on the whole card,
        // and a position would shift the entire drawing.
        parts.push_back(when(step >= i + 2,
                             [&] { return handArrow(note.from, note.ctrl, note.to).transition(Transition::fade()); }));
    }
    parts.push_back(part(step >= 5, growing(), 0.8, 0.88, dark(written("xoxo", 34), 0.5)));
    return card(parts).foreground(UIColor::white());
}

View talk(int step) {
    const auto line = [](const char* key, double size) {
        return Text(key).font(MotionFonts::font({"Unbounded-Regular"}, size));
    };
    const View heading =
        VStack(Leading, -10,
               {line("Let's", 34).italic(), line("talk", 64), line("about", 26).italic().padding({0, 30, 0, 0})})
            .fixedSize()
            .foreground(UIColor::white())
            .shadow(6, {}, UIColor::gray(0, 0.3));

    const UIColor pink = flowColor(0xF23D9E);
    const View oval = Ellipse()
                          .fill(pink)
                          .overlay(Ellipse().stroke(flowColor(0x2A1020), {.lineWidth = 2.5}))
                          .shadow(8, {0, 4}, UIColor::gray(0, 0.25));
    // The lips are laid on after the rotation and so stay upright while the sticker leans.
    const View sticker = Text(u"loving yourself"_s)
                             .font(MotionFonts::font({"CocoGothicPro-Bold"}, 22))
                             .foreground(UIColor::white())
                             .fixedSize()
                             .padding(26, 16)
                             .background(oval)
                             .rotation(-6 * degree)
                             .overlay(Text("💋").font(UIFont::system(34)).offset(-6, -26), TopTrailing);

    Views rows;
    for (const char* text : {"keeping promises to yourself", "walking away from what drains you",
                             "doing things alone w/o overthinking", "taking care of yourself before burnout"}) {
        // Top alignment keeps the dot at the first line when the text wraps; its padding of 6
        // lowers it to about the middle of that line.
        rows.push_back(HStack(
            Top, 8,
            {Circle().fill(pink).frame(6, 6).padding({6, 0, 0, 0}),
             Text(QString::fromLatin1(text)).font(UIFont::system(13, UIFontWeight::semibold)).foreground(pink)}));
    }
    const View list = VStack(Leading, 6, rows)
                          .padding(14)
                          .background(RoundedRectangle(6).fill(UIColor::white()))
                          .overlay(Text("🌸").font(UIFont::system(30)).offset(-16, -18), TopLeading);
    return card({photo("V5TplTalk", 0.05), part(step >= 1, sliding(Leading), 0.3, 0.2, heading),
                 part(step >= 2, growing(), 0.6, 0.55, sticker), part(step >= 3, sliding(Bottom), 0.52, 0.82, list)});
}

// Only a drawing of a player: the times are plain texts, and progress is a number of its own that
// is not computed from them. compact picks the smaller measures, so both forms share one layout.
struct GlassMusicPlayer {
    const char* title;
    const char* artist;
    const char* elapsed;
    const char* remaining;
    double progress;
    bool compact;

    View body() const {
        // The compact value comes first: pick(38, 46) is 38 in the compact form and 46 otherwise.
        const auto pick = [this](double small, double regular) { return compact ? small : regular; };
        const auto text = [](const char* words, double size, UIFontWeight weight, double white) {
            return Text(QString::fromUtf8(words))
                .font(UIFont::system(size, weight))
                .foreground(UIColor::gray(1, white));
        };
        const View names =
            VStack(Leading, 2,
                   {text(title, pick(12, 15), UIFontWeight::bold, 1).lineLimit(compact ? 2 : 1).minimumScaleFactor(0.8),
                    text(artist, pick(10, 13), UIFontWeight::regular, 0.55).lineLimit(1)});
        const View header = HStack(12, {art(pick(38, 46)), names, Spacer(4),
                                        Symbol(u"waveform"_s)
                                            .font(UIFont::system(pick(13, 15), UIFontWeight::semibold))
                                            .foreground(UIColor::gray(1, 0.7))});
        // The width less the padding on both sides: 190 - 2 * 11 = 168, or 244 - 2 * 14 = 216. It
        // has to change together with the padding and the frame at the end of this method.
        const double track = pick(190 - 22, 244 - 28);
        // On a track of 216 a progress of 0.28 makes the white part 60.48 wide. The knob moves
        // 55.98, less by half its own 9 points, so that its middle sits on that end. Progress has
        // to lie between 0 and 1 to keep it on the track.
        const View bar =
            ZStack(Leading, {Capsule().fill(UIColor::gray(1, 0.22)).frame(track, 4),
                             Capsule().fill(UIColor::white()).frame(track * progress, 4),
                             Circle().fill(UIColor::white()).frame(9, 9).offset(track * progress - 4.5, 0)})
                .frame({}, 9);
        const View times = HStack(
            {text(elapsed, 10, UIFontWeight::medium, 0.55), Spacer(), text(remaining, 10, UIFontWeight::medium, 0.55)});
        const View controls = HStack({Symbol(u"backward.fill"_s), Spacer(),
                                      Symbol(u"pause.fill"_s).font(UIFont::system(pick(20, 24), UIFontWeight::heavy)),
                                      Spacer(), Symbol(u"forward.fill"_s), Spacer(), Symbol(u"airplayaudio"_s)})
                                  .font(UIFont::system(pick(16, 19), UIFontWeight::semibold))
                                  .foreground(UIColor::white())
                                  .padding(4, 0);
        const Shape outline = RoundedRectangle(22);
        return VStack(pick(8, 14), {header, VStack(4, {bar, times}), controls})
            .padding(pick(11, 14))
            .frame(pick(190, 244))
            .background(Material(UIBlurEffect::Style::systemUltraThinMaterialDark)
                            .clipShape(outline)
                            .overlay(outline.stroke(UIColor::gray(1, 0.12))))
            .shadow(16, {0, 8}, UIColor::gray(0, 0.3));
    }

    // Nine squares.
    static View art(double side) {
        constexpr std::array colors{0xFF5E7E, 0xFFB454, 0x5AC8FA, 0xAF7BFF, 0xFF7BD5,
                                    0x4CD964, 0xFF9F45, 0x5E8BFF, 0xFF5E7E};
        Views rows;
        for (std::size_t row = 0; row < 3; ++row) {
            Views cells;
            // Row 1 takes the colours 3, 4 and 5. The array holds ints, hence the cast for
            // flowColor. A side of 46 gives squares of about 15.3.
            for (std::size_t i = row * 3; i < row * 3 + 3; ++i)
                cells.push_back(View(flowColor(unsigned(colors[i]))).frame(side / 3, side / 3));
            rows.push_back(HStack(0, cells));
        }
        return VStack(0, rows).clipShape(RoundedRectangle(7));
    }
};

View friday(int step) {
    const UIFont small = UIFont::system(15, UIFontWeight::bold), large = MotionFonts::font({"Comfortaa-Light"}, 26);
    NSAttributedString title(localized("friday"), {.font = large, .foregroundColor = UIColor::white()});
    title.append(NSAttributedString(localized("mood"), {.font = small, .foregroundColor = flowColor(0xE03B3B)}));
    const GlassMusicPlayer player{"Warm rain", "The Porch", "0:57", "-2:29", 0.28, false};
    return card(
        {photo("V5TplFriday", 0.12),
         part(step >= 1, Transition::fade(), 0.5, 0.42, Text(title).font(large).shadow(5, {}, UIColor::gray(0, 0.5))),
         part(step >= 2, sliding(Bottom), 0.5, 0.76, player)});
}

// The border is drawn inside the frame, so it covers the edge of the picture and the print keeps
// its size: 0.46 across is 125.12 points, whatever the border.
View print(const char* asset, double across, double down, double border) {
    const Shape frame = Rectangle();
    return photo(asset, 0).frame(across * width, down * height).overlay(frame.strokeBorder(UIColor::white(), border));
}

View collageGlass(int step) {
    // Middles of a grid of two by two. Prints of 0.46 by 0.44 leave about 10.9 points between the
    // columns and 14.5 between the rows.
    constexpr std::array<CGPoint, 4> places{{{0.25, 0.25}, {0.75, 0.25}, {0.25, 0.72}, {0.75, 0.72}}};
    Views parts{View(flowColor(0xDFDFDC))};
    for (int i = 0; i < int(places.size()); ++i) {
        const CGPoint place = places[std::size_t(i)];
        // Print i comes at step i + 1, so the fourth shares step 4 with the caption, and the
        // player follows alone at step 5.
        parts.push_back(part(step > i, Transition::fade(), place.x, place.y, print("V5TplGlasses", 0.46, 0.44, 4)));
    }
    const View caption = written("main character era ✩", 20)
                             .foreground(flowColor(0x1A1A1A))
                             .padding(12, 5)
                             .background(Capsule().fill(UIColor::white()).shadow(4, {0, 2}, UIColor::gray(0, 0.15)))
                             .rotation(-3 * degree);
    const View player = View(GlassMusicPlayer{"and the whole street", "was humming along", "1:12", "-2:04", 0.4, true})
                            .overlay(Text("❤️").font(UIFont::system(30)).offset(8, -14), TopTrailing);
    parts.push_back(part(step >= 4, growing(), 0.5, 0.06, caption));
    parts.push_back(part(step >= 5, growing(), 0.5, 0.5, player));
    return card(parts);
}

View collagePark(int step) {
    const auto laid = [](double across, double down, double angle) {
        return print("V5TplPark", across, down, 5).shadow(6, {0, 3}, UIColor::gray(0, 0.18)).rotation(angle * degree);
    };
    const auto leaf = [](double size, double angle) {
        return Text("🍃").font(UIFont::system(size)).rotation(angle * degree);
    };
    const UIColor ink = flowColor(0x2A2A2A);
    const View title = Text(localized("weekend ") + localized("✨"))
                           .font(MotionFonts::font({"BebasNeuePro-Bold"}, 46))
                           .foreground(ink)
                           .shadow(4, {}, UIColor::gray(1, 0.6));
    const View date = VStack(-2, {Text("JUL").font(UIFont::system(11, UIFontWeight::black)),
                                  Text("19").font(UIFont::system(20, UIFontWeight::black))})
                          .foreground(UIColor::white())
                          .padding(10, 6)
                          .background(RoundedRectangle(10).fill(flowColor(0xE8657F)))
                          .rotation(6 * degree);
    const View caption = written("golden hour 🌅", 24).foreground(ink).rotation(-3 * degree);
    // Step 1 lays the large print, step 2 two smaller ones over it, and everything else arrives
    // together at step 3.
    const bool isLast = step >= 3;
    return card({View(flowColor(0xEAEAE2)), part(step >= 1, growing(), 0.5, 0.34, laid(0.62, 0.5, -2)),
                 part(step >= 2, growing(), 0.66, 0.66, laid(0.5, 0.42, 3)),
                 part(step >= 2, growing(), 0.3, 0.72, laid(0.42, 0.36, -4)),
                 part(isLast, Transition::fade(), 0.1, 0.16, leaf(54, -20)),
                 part(isLast, Transition::fade(), 0.9, 0.9, leaf(60, 150)), part(isLast, growing(), 0.5, 0.08, title),
                 part(isLast, growing(), 0.84, 0.2, date), part(isLast, Transition::fade(), 0.42, 0.93, caption)});
}

} // namespace

const std::vector<DemoCard>& demoCards() {
    // Built at the first call and kept until the program ends, so the reference stays valid. Each
    // number equals the highest step its function asks for, as quilo ends with step >= 5; the two
    // have to change together.
    static const std::vector<DemoCard> cards{{5, quilo}, {3, talk}, {2, friday}, {5, collageGlass}, {3, collagePark}};
    return cards;
}
