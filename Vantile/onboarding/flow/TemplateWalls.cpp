#include "Vantile/onboarding/flow/TemplateWalls.h"

#include "Vantile/onboarding/flow/FlowStyle.h"
#include "Vantile/onboarding/flow/PellamOnboardingTemplates.h"
#include "Vantile/templates/CachedAsyncImage.h"
#include "Vantile/templates/ImageCache.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/Localized.h"

View TemplatePreviewCard::body() const {
    constexpr double ratio = 9.0 / 16;
    const Shape outline = RoundedRectangle(12);
    const View own = FlowPicture{templatePreviewName(index)};
    View picture = own;
    if (!projects.empty()) {
        const TemplateProject& project = projects[std::size_t(index) % projects.size()];
        picture = CachedAsyncImage{.addresses = imageAddresses(project.previewUrl),
                                   .blurhash = project.blurhash,
                                   .aspectRatio = ratio,
                                   .content = [](const View& image) { return image.scaledToFill(); },
                                   .placeholder = [own] { return own; }};
    }
    return View(UIColor()).scaledToFit(ratio).overlay(picture).clipShape(outline).overlay(
        outline.stroke(UIColor::gray(1, 0.06)));
}

Task<> TemplatesScreen::State::wait() {
    co_await Task<>::sleepQuietly(0.35);
    showServer = true;
}

View TemplatesScreen::body(const Ref<State>& s) const {
    constexpr int columns = 3, ownCards = 18;
    constexpr double gap = 10;
    const auto& popular = PellamOnboardingTemplates::shared()->projects.get();
    const std::vector<TemplateProject> projects = s->showServer ? popular : std::vector<TemplateProject>();
    const int count = projects.empty() ? ownCards : int(projects.size());

    Views rows;
    for (int first = 0; first < count; first += columns) {
        Views cards;
        for (int i = first; i < first + columns; ++i) {
            const View card = i < count
                                  ? View(TemplatePreviewCard{i, projects}).shadow(10, {0, 8}, UIColor::gray(0, 0.5))
                                  : View(UIColor()).scaledToFit(9.0 / 16);
            cards.push_back(card.fillWidth());
        }
        rows.push_back(HStack(gap, cards));
    }
    const View words =
        VStack(Leading, 0,
               {FlowTitle{localized("pellam.templates.title"), localized("pellam.templates.title.accent")}.sized(26),
                flowSubtitle("pellam.templates.sub", bodyFont(13.5), UIColor::gray(1, 0.74)).padding({10, 0, 0, 0}),
                View(CTAButton{.title = localized("pellam.cta.next"), .action = onNext}).padding({18, 0, 0, 0})});
    return ZStack(
               Bottom,
               {View(flowInk()).ignoresSafeArea(),
                ScrollView(Axis::vertical, VStack(gap, rows).padding({14, 16, 220, 16}), false),
                View(flowFade(flowInk(), {{0.4, 0}, {0.64, 0.7}, {0.86, 1}})).ignoresSafeArea().allowsHitTesting(false),
                words.fillWidth(Leading).padding({0, flowMargin, 12, flowMargin})})
        .onAppear([s]() -> Task<> { return s->wait(); });
}
