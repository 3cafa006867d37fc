#include "PellamComponents/NumberInputAlert.h"

#include "PellamComponents/TransparentHostingController.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Format.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UIKey.h"
#include "platform/ui/UIWindow.h"

#include <algorithm>
#include <cmath>

using namespace Qt::StringLiterals;

namespace {

// In a wide window it is no wider than a question.
constexpr double widestCard = 400, cardMargin = 32, cardRadius = 22, partRadius = 10, buttonRadius = 12;
constexpr std::size_t fewestColumns = 2, mostColumns = 4;

// A hair below a whole number is that number: 0.29 is shown as 29 percent, not as 28.
constexpr double hair = 1e-6;

std::int64_t whole(double number) {
    constexpr double largest = 9e18;
    return std::abs(number) < largest ? std::int64_t(number) : 0;
}

std::int64_t shown(double value, double multiplier) {
    const double product = value * multiplier;
    return whole(product + std::copysign(hair, product));
}

// Nothing but digits and perhaps a sign.
std::optional<double> wholeNumber(const QString& text) {
    const QStringView digits = QStringView(text).mid(text.startsWith(QLatin1Char('+')) || text.startsWith('-') ? 1 : 0);
    const auto isDigit = [](QChar each) { return each >= QLatin1Char('0') && each <= QLatin1Char('9'); };
    if (digits.isEmpty() || !std::all_of(digits.begin(), digits.end(), isDigit)) return {};
    bool fits = false;
    const qint64 number = text.toLongLong(&fits);
    return fits ? std::optional(double(number)) : std::nullopt;
}

UIColor gray(double strength) {
    return UIColor::named(u"systemGray"_s).withAlphaComponent(strength);
}

UIColor accent() {
    return UIColor::named(u"premium_subtitles"_s);
}

View quickValueGrid(const std::vector<std::int64_t>& values, const std::function<void(std::int64_t)>& choose) {
    const std::size_t columns = std::clamp(values.size(), fewestColumns, mostColumns);
    Views buttons;
    for (const std::int64_t value : values) {
        const View label = Text(QString::number(value))
                               .font(Headline)
                               .foreground(accent())
                               .padding(0, 8)
                               .fillWidth()
                               .background(RoundedRectangle(partRadius).fill(gray(0.2)));
        buttons.push_back(Button(label, [choose, value] { choose(value); }));
    }
    return LazyVGrid(std::vector<GridItem>(columns), 8, buttons);
}

View answer(const char* title, const UIColor& color, const UIColor& surface, const std::function<void()>& action) {
    const View label = Text(title).font(Headline).foreground(color).padding(16, 13).fillWidth().background(
        RoundedRectangle(buttonRadius).fill(surface));
    return Button(label, action);
}

// Esc gives the safe answer, as in all alerts.
class NumberInputController final : public TransparentHostingController {
public:
    using TransparentHostingController::TransparentHostingController;

    bool keyPressed(const UIKey& key) override {
        if (key.code != UIKey::Code::escape) return TransparentHostingController::keyPressed(key);
        dismiss(true);
        return true;
    }
};

} // namespace

NumberInputAlert::State::State(const NumberInputAlert& alert) {
    if (!alert.initialValue) return;
    const std::int64_t number = shown(*alert.initialValue, alert.valueMultiplier);
    // Half a second has no whole number of its own, and the card must not begin with a mistake.
    if (alert.lowestNumber() <= number && number <= alert.highestNumber()) text = QString::number(number);
}

std::int64_t NumberInputAlert::lowestNumber() const {
    return whole(std::ceil(minValue * valueMultiplier - hair));
}

std::int64_t NumberInputAlert::highestNumber() const {
    return whole(std::floor(maxValue * valueMultiplier + hair));
}

namespace {

View heading(const QString& title, const QString& message) {
    return VStack(6, {Text(title).font(Headline).textAlignment(NSTextAlignment::center),
                      Text(message).font(Subheadline).foreground(gray(1)).textAlignment(NSTextAlignment::center)});
}

// With a cross that empties it, and what is wrong below.
View entry(const Ref<NumberInputAlert::State>& s, const QByteArray& placeholder, bool isWrong, const Action& confirm) {
    const UIColor red = UIColor::named(u"systemRed"_s);
    const View field = HStack({
        TextField(placeholder.constData(), s->text).font(Subheadline).focused(s->hasFocus).onSubmit(confirm),
        Button(Symbol(u"xmark.circle.fill"_s).font(UIFont::system(14)).foreground(gray(1)),
               [s] { s->text = QString(); })
            .opacity(s->text->isEmpty() ? 0 : 1),
    });
    return VStack(
        Leading, 8,
        {
            field.padding(12, 10)
                .background(RoundedRectangle(partRadius).fill(isWrong ? red.withAlphaComponent(0.18) : gray(0.2)))
                .overlay(RoundedRectangle(partRadius)
                             .strokeBorder(isWrong ? red : UIColor::clear(), 1.5)
                             .allowsHitTesting(false)),
            when(isWrong, [&] { return Text("slider.value_out_of_range").font(Caption).foreground(red); }),
        });
}

} // namespace

View NumberInputAlert::body(const Ref<State>& s) const {
    const std::vector<FormatArgument> bounds{lowestNumber(), highestNumber()};
    const QString& typed = s->text.get();
    const auto number = wholeNumber(typed);
    const double entered = number.value_or(0) / valueMultiplier;
    const bool isValid = number && minValue <= entered && entered <= maxValue;
    const bool isWrong = !isValid && !typed.isEmpty();

    const auto close = [dismiss = env().dismiss] { dismiss(); };
    const auto confirm = [s, onConfirm = onConfirm, close, isValid, entered] {
        // The Return key ends writing, but another number is to follow.
        if (!isValid) return DispatchQueue::main().async([s] { s->hasFocus = true; });
        if (onConfirm) onConfirm(entered);
        close();
    };

    std::vector<std::int64_t> quick;
    for (const double value : quickValues)
        quick.push_back(shown(value, valueMultiplier));

    const QByteArray placeholder = format(localized("slider.value_placeholder"), bounds).toUtf8();
    const View card =
        VStack(
            16,
            {
                heading(title, message.isEmpty() ? format(localized("slider.enter_value_message"), bounds) : message),
                when(!quick.empty(),
                     [&] {
                         return quickValueGrid(quick, [s](std::int64_t value) { s->text = QString::number(value); });
                     }),
                entry(s, placeholder, isWrong, confirm),
                HStack(12,
                       {
                           answer("common.cancel_button", UIColor::white(), gray(0.3), close),
                           answer("common.ok_button", UIColor::black(), accent(), confirm).disabled(!isValid),
                       }),
            })
            .foreground(UIColor::white())
            .buttonStyle(ButtonStyle::plain)
            .padding()
            .frame({.maxWidth = widestCard})
            .background(RoundedRectangle(cardRadius)
                            .fill(UIColor::named(u"toolbarBackgroundColor"_s))
                            .shadow(24, {0, 16}, UIColor::gray(0, 0.5))
                            .overlay(RoundedRectangle(cardRadius).strokeBorder(UIColor::gray(1, 0.12), 0.5)))
            .padding(cardMargin, 0)
            .animation(Animation::easeInOut(0.15), isWrong);
    return ZStack({View(UIColor::gray(0, 0.4)), card}).onAppear([s] { s->hasFocus = true; });
}

void present(const NumberInputAlert& alert) {
    const auto window = UIWindow::key();
    const auto root = window ? window->rootViewController() : nullptr;
    if (!root) return;
    const auto controller = make<NumberInputController>(alert);
    controller->setModalPresentationStyle(UIModalPresentationStyle::overFullScreen);
    root->present(controller, true);
}
