#include "Vantile/templates/TemplatesColorPickerView.h"

#include "Vantile/templates/CatalogueParts.h"
#include "Vantile/templates/ColorPickerViewModel.h"
#include "Vantile/templates/HueSlider.h"
#include "Vantile/templates/TemplatesGrid.h"
#include "platform/declarative/Button.h"
#include "platform/declarative/Image.h"
#include "platform/declarative/Shape.h"
#include "platform/declarative/Stack.h"

using namespace Qt::StringLiterals;

namespace {

constexpr double headerHeight = 72;
constexpr double restBeforeSearch = 0.45;

struct PickerState : ObservableObject {
    // The finger may still be on its way. What was found last stays until it rests.
    Task<> follow(UIColor color) {
        if (color == searchedColor) co_return;
        if (searchedColor) co_await Task<>::sleep(restBeforeSearch);
        searchedColor = color;
        Task<>::start([model = viewModel, color] { return model->search(color); });
    }

    const Ref<ColorPickerViewModel> viewModel = make<ColorPickerViewModel>();
    Published<UIColor> selectedColor = UIColor::named(u"systemOrange"_s);
    std::optional<UIColor> searchedColor;
};

// Floats over the grid, which fades out beneath it.
struct Header {
    Ref<PickerState> s;

    View body() const {
        const auto black = [](double alpha) { return UIColor::gray(0, alpha); };
        const View fade = GradientFill{.colors = {black(0.95), black(0.75), black(0)}}
                              .body()
                              .frame({}, headerHeight + 80)
                              .ignoresSafeArea()
                              .allowsHitTesting(false);
        return View(HueSlider{s->selectedColor})
            .frame({}, 24)
            .padding({6, 12, 0, 12})
            .frame({}, headerHeight, Top)
            .background(fade)
            .task(s->selectedColor, [s = s, color = s->selectedColor.get()] { return s->follow(color); });
    }
};

struct Picker {
    using State = PickerState;

    View body(const Ref<State>& s) const {
        const View close =
            Button(BarSymbol(u"xmark"_s, 15), [dismiss = env().dismiss] { dismiss(); }).accessibilityLabel(u"xmark"_s);
        const View grid = TemplatesGrid{.list = s->viewModel, .insets = {headerHeight + 12, 12, 12, 12}};
        return onBlack(ZStack(Top, {grid, Header{s}})).navigationTitle("nav.color").toolbar(Trailing, {close});
    }
};

} // namespace

View TemplatesColorPickerView::body() const {
    return Picker();
}
