/*
 * The form that makes or changes a tag, with the conversions between typed colour texts and
 * colours. Plain fields are edited in the form payload and translations in their own rows;
 * payload() joins the two at the moment of saving. The preview reads the same state, so it follows
 * the typing before anything is saved.
 */
#include "Vantile/console/tags/AdminTagEditorSheet.h"

#include "OrvaneKit/ColorTexts.h"
#include "Vantile/admin/trimmedNonEmpty.h"
#include "Vantile/console/AdminTitles.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

using State = AdminTagEditorSheet::State;
using Payload = AdminTagEditorPayload;

// Shared by the pickers and the preview, so that a missing or unreadable colour text looks the
// same in both.
const UIColor usualText = UIColor::white(), usualBackground{0.22, 0.22, 0.24};

View colorField(const char* name, const Binding<QString>& text, const UIColor& usual) {
    // The text is the one source of truth: the picker's colour is parsed from it on reading and
    // written back as hex on choosing. A half-typed text shows the usual colour but is left as it
    // is.
    const Binding<UIColor> color([text, usual] { return tagColor(text.get()).value_or(usual); },
                                 [text](const UIColor& chosen) { text.set(tagColorText(chosen)); });
    return HStack(12, {TextField(name, text),
                       ColorPicker({}, color, false).accessibilityLabel(localized(QString::fromLatin1(name)))});
}

View preview(const State& s) {
    const View tag =
        Text(s.previewTitle())
            .font(UIFont::system(16, UIFontWeight::semibold))
            .lineLimit(1)
            .foreground(tagColor(s.form->colorText).value_or(usualText))
            .padding(12, 8)
            .background(RoundedRectangle(12).fill(tagColor(s.form->colorBackground).value_or(usualBackground)))
            .overlay(RoundedRectangle(12).strokeBorder(UIColor::gray(1, 0.16)));
    const View name = Text("admin.tags.editor.preview").font(Caption).foreground(UIColor::named(u"secondaryLabel"_s));
    return VStack(Leading, 8, {name, tag}).fillWidth(Leading).padding(0, 4);
}

} // namespace

std::optional<UIColor> tagColor(const QString& text) {
    QString digits = text.trimmed().remove(u'#');
    // The ASCII test must come first, since std::isxdigit is undefined for values that don't fit
    // an unsigned char.
    const auto isDigit = [](QChar letter) { return letter.unicode() < 0x80 && std::isxdigit(letter.unicode()); };
    if (!std::ranges::all_of(digits, isDigit)) return std::nullopt;
    // Short forms double each digit: "#f80" becomes "ff8800", and "f80c" becomes "ff8800cc". Other
    // lengths go to hexColor unchanged.
    if (digits.size() == 3 || digits.size() == 4) {
        QString doubled;
        for (const QChar digit : std::as_const(digits))
            doubled += QString(2, digit);
        digits = doubled;
    }
    return hexColor(u'#' + digits);
}

QString tagColorText(const UIColor& color) {
    // To the nearest byte.
    constexpr double half = 0.5 / 255;
    // Half a byte step turns cutting off into rounding: 0.5 is 127.5 of 255, becomes 128 and is
    // written 80. Opacity is dropped because the colour is rebuilt from three channels.
    return hexString({color.red() + half, color.green() + half, color.blue() + half}).toUpper();
}

// The rows are built from the member tag, so tag must stay declared before them. A new tag starts
// with one English row and an otherwise default form.
State::State(const AdminTagEditorSheet& sheet)
    : tag(sheet.tag)
    , translationRows(tag ? translationFields(tag->translationsMap)
                          : AdminTranslationFields{makeTranslationField(u"en"_s)}) {
    if (tag) form = Payload::of(*tag);
}

QString State::previewTitle() const {
    QString title = form->name.trimmed();
    // The first text that isn't blank wins: with a blank name and the rows "" and "Cats", the
    // title is "Cats".
    for (const AdminTranslationField& row : translationRows.get()) {
        if (title.isEmpty()) title = row.value.trimmed();
    }
    if (title.isEmpty()) title = localized("admin.tags.row.noName");
    return withEmoji(trimmedNonEmpty(form->emoji), title);
}

Payload State::payload() const {
    Payload payload = form;
    // The form still carries the translations it was opened with, so the rows must replace them
    // here or edits to them would be lost.
    payload.translations = translationsFrom(translationRows);
    return payload;
}

View AdminTagEditorSheet::body(const Ref<State>& s) const {
    const Binding<Payload> form(s->form);
    const View main =
        Section("admin.tags.editor.mainSection",
                {TextField("admin.tags.editor.name", form[&Payload::name]),
                 TextField("admin.tags.editor.emoji", form[&Payload::emoji]),
                 colorField("admin.tags.editor.colorText", form[&Payload::colorText], usualText),
                 colorField("admin.tags.editor.colorBackground", form[&Payload::colorBackground], usualBackground),
                 preview(*s), Toggle("admin.tags.editor.hidden", form[&Payload::hidden])});
    const View add = Button("admin.tags.editor.addTranslation", [s] {
        s->translationRows.modify([](AdminTranslationFields& rows) { rows.push_back(makeTranslationField()); });
    });
    const View translations =
        Section("admin.tags.editor.translationsSection",
                {AdminTranslationRows(s->translationRows, "admin.tags.editor.lang",
                                      "admin.tags.editor.translationValue", "admin.tags.editor.noTranslations")});
    // The tag kept in the state decides between changing and creating, and it goes along as the
    // starting point of the change.
    const auto save = [s, model = model] {
        return s->tag ? model->update(*s->tag, s->payload()) : model->create(s->payload());
    };
    return FormSheet(tag ? "admin.tags.editor.updateTitle" : "admin.tags.editor.createTitle",
                     trimmedNonEmpty(s->form->name).has_value(), save, {main, Section(View(), {add}), translations},
                     AnyValue(std::tuple(s->form.get(), s->translationRows.get())));
}
