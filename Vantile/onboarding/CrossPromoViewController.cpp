/*
 * Shows a declarative promotion page inside a view controller: moving sample photos, two texts, a
 * button that opens the address from the settings, and a cross that dismisses the page. The
 * animation flag is read once in viewDidLoad() and handed down, so the photos and the reported
 * event agree on which way was shown. A caller asks hasAddress() beforehand, which looks at the
 * same setting the button opens.
 */
#include "Vantile/onboarding/CrossPromoViewController.h"

#include "OrvaneKit/Texts.h"
#include "PellamComponents/AnimatedCloudView.h"
#include "PellamFoundation/Setting.h"
#include "PellamFoundation/views/Views.h"
#include "Vantile/app/AnalyticsProvider.h"
#include "Vantile/onboarding/ClusteredExplosionView.h"
#include "platform/declarative/UIHostingController.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/URL.h"
#include "platform/foundation/UserDefaults.h"
#include "platform/graphics/UIImage.h"

using namespace Qt::StringLiterals;

namespace {

// The name of the setting, not the address itself. Both hasAddress() and openStore() look it up
// afresh.
constexpr auto address = "VANTILE_SORVENNA";
constexpr int clusters = 5, picturesInCluster = 4;

// The result has five clusters in any case. A picture that is missing or can't be loaded is left
// out, so a cluster may be shorter or empty.
std::vector<std::vector<Ref<UIImage>>> samplePhotos() {
    std::vector<std::vector<Ref<UIImage>>> all(clusters);
    for (int cluster = 0; cluster < clusters; ++cluster) {
        for (int number = 1; number <= picturesInCluster; ++number) {
            // File names count from 1: cluster 0 with number 1 is photo1_1.jpeg in the images
            // folder.
            const auto file = Bundle::main().url(u"photo%1_%2"_s.arg(cluster + 1).arg(number), u"jpeg"_s, u"images"_s);
            const auto photo = file ? UIImage::fromFile(file->toLocalFile()) : nullptr;
            if (photo) all[std::size_t(cluster)].push_back(photo);
        }
    }
    return all;
}

struct CrossPromoView {
    bool useAlternateAnimation;
    std::function<void()> closeHandler;

    View body() const {
        const View texts = VStack(20, {Text("sorvennaPromo.title")
                                           .font(UIFont::system(32, UIFont::Weight::heavy, UIFont::Design::rounded))
                                           .lineLimit(2)
                                           .minimumScaleFactor(0.5),
                                       Text("sorvennaPromo.subtitle")
                                           .font(fontOf(Title3).withDesign(UIFont::Design::rounded))
                                           .lineSpacing(2)
                                           .fixedSize(false, true)})
                               .allowsTightening()
                               .textAlignment(NSTextAlignment::center)
                               .foreground(UIColor::white())
                               .fillWidth();
        const UIColor orange = UIColor::named(u"systemOrange"_s);
        const UIColor pink = UIColor::named(u"systemPink"_s);
        const View label = Text("try")
                               .font(UIFont::system(17, UIFont::Weight::semibold, UIFont::Design::rounded))
                               .foreground(UIColor::white())
                               .padding()
                               .fillWidth()
                               .background(GradientFill{.colors = {orange, pink}, .start = {0, 0.5}, .end = {1, 0.5}})
                               .clipShape(RoundedRectangle(30));
        // The button takes a copy of the flag, so its action doesn't depend on this view value
        // still being there.
        const View words = VStack(20, {Spacer(), texts, Spacer(),
                                       Button(label, [isAlternate = useAlternateAnimation] { openStore(isAlternate); })
                                           .buttonStyle(ButtonStyle::plain)
                                           .frame({.maxWidth = 400})
                                           .padding(20, 0),
                                       Spacer()})
                               .padding(20, 0);
        // The pictures are loaded again whenever body() runs. Nothing moves for the first 0.3
        // seconds.
        const View photos = ClusteredExplosionView{samplePhotos(), useAlternateAnimation, 0.3}.body();
        const View close =
            Button(Symbol("xmark")
                       .font(UIFont::system(17))
                       .frame(44, 44)
                       .background(Material(UIBlurEffect::Style::systemThinMaterialDark).clipShape(Circle())),
                   closeHandler)
                .buttonStyle(ButtonStyle::plain)
                .accessibilityLabel(localized("common.close_button"));
        // Later entries lie on top: the clouds are at the back, and the cross comes last so that
        // flying photos can't cover it.
        return ZStack(Top,
                      {AnimatedCloudView{60}, VStack(20, {photos, words}), HStack({close, Spacer()}).padding(16, 8)});
    }

    static void openStore(bool isAlternate) {
        // Reported before the address is opened, since that may take the person out of the app.
        AnalyticsProvider::reportEvent("Sorvena", isAlternate ? "Tinder" : "Explosion");
        openAsURL(setting(address));
    }
};

} // namespace

bool CrossPromoViewController::hasAddress() {
    // Only tells whether the setting can be read as a URL, not whether anything answers there.
    return urlFromText(setting(address)).has_value();
}

void CrossPromoViewController::viewDidLoad() {
    const bool isAlternate = UserDefaults::standard().bool_(u"sorvennaAlternateAnimation"_s);
    // The controller keeps the host, and the host keeps the view with its close handler. A strong
    // reference back to the controller would close that circle and keep all of them alive.
    const auto host = make<UIHostingController>(
        CrossPromoView{isAlternate, weakly(this, [](CrossPromoViewController& self) { self.dismiss(true); })});
    addChild(host);
    // The view goes in between addChild() and didMoveToParent(), the order UIKit expects for a
    // child controller.
    view()->addSubview(host->view());
    fillSuperview(*host->view());
    host->didMoveToParent(this);
}
