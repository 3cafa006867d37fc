#include "Vantile/subtitles/tool/LanguageViewController.h"

#include "Vantile/subtitles/tool/localeForSubtitles.h"
#include "platform/foundation/Localized.h"
#include "platform/ui/UIButton.h"

#include <algorithm>

using namespace Qt::StringLiterals;

LanguageViewController::LanguageViewController()
    : pickerView(make<UIPickerView>())
    , doneButton(make<UIButton>(UIButtonConfiguration::plain(), localized("doneToolbarTitle"))) {}

LanguageViewController::~LanguageViewController() = default;

void LanguageViewController::viewDidLoad() {
    view()->setBackgroundColor(UIColor::named(u"toolbarBackgroundColor"_s));
    doneButton->addTarget(this, &LanguageViewController::donePressed, UIControlEvents::touchUpInside);
    view()->addSubview(pickerView);
    view()->addSubview(doneButton);
    pickerView->setDelegate(this);
    const auto& locales = allLocals();
    const auto chosen = std::ranges::find(locales, localeForSubtitles());
    if (chosen != locales.end()) pickerView->selectRow(int(chosen - locales.begin()), 0, true);
}

void LanguageViewController::viewDidLayoutSubviews() {
    constexpr double top = 12, bar = 44, margin = 8;
    const CGSize room = view()->bounds().size;
    const double width = doneButton->intrinsicContentSize().width;
    doneButton->setFrame({room.width - width - margin, top, width, bar});
    pickerView->setFrame({0, top + bar, room.width, room.height - top - bar});
}

int LanguageViewController::numberOfRows(const UIPickerView&, int) {
    return int(allLocals().size());
}

QString LanguageViewController::titleForRow(const UIPickerView&, int row, int) {
    return Locale::current().localizedName(allLocals()[std::size_t(row)].identifier()).value_or(QString());
}

void LanguageViewController::donePressed() {
    if (!allLocals().empty()) setLocaleForSubtitles(allLocals()[std::size_t(pickerView->selectedRow())]);
    if (const auto told = delegate.lock()) told->languageDidChange();
    dismiss(true);
}
