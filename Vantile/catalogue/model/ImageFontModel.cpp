#include "Vantile/catalogue/model/ImageFontModel.h"

#include "Vantile/catalogue/model/ResourceLocations.h"
#include "animated-image/ZqImage.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/PlainFileName.h"
#include "platform/foundation/Text.h"

#include <QHash>

using namespace Qt::StringLiterals;

void ImageFontModel::fields(Coder& c) {
    c.required("kerning", kerning);
    c.lenientNullable("widths", widths);
    c.lenientNullable("indent", indent);
    c.lenient("reverse", reverse);
    c.lenient("useLetterBack", useLetterBack);
    FontModel::fields(c);
}

Ref<ZqImage> ImageFontModel::previewImage() const {
    return tintedPromoImage();
}

QString ImageFontModel::lettersImageName() const {
    return id + (testPNG && !animated ? u".png"_s : u".webp"_s);
}

std::optional<QUrl> ImageFontModel::lettersImageURL() const {
    return resourceURL(lettersImageName());
}

std::vector<ItemFile> ImageFontModel::fullFileList() const {
    if (!proto) return {};
    std::vector<ItemFile> files{{*lettersImageURL(), id + u'/' + lettersImageName()}};
    if (useLetterBack) files.push_back({*letterBackURL(), letterBackPath(id)});
    return files;
}

void AnimatedImageFontModel::fields(Coder& c) {
    c.lenientNullable("frameCount", frameCount);
    c.lenientNullable("timeShift", timeShift);
    c.lenientNullable("animationDelay", animationDelay);
    ImageFontModel::fields(c);
    if (!c.isReading()) return;
    for (const QString& letter : characters(letters)) {
        if (!plainFileName(letterFileName(letter))) throw c.corrupted(u"A letter cannot name a file."_s, "letters");
    }
}

std::vector<ItemFile> AnimatedImageFontModel::fullFileList() const {
    std::vector<ItemFile> files;
    for (const QString& letter : characters(letters)) {
        const QString file = letterFileName(letter);
        if (const auto url = resourceURL(file); url && letter != u" ") files.push_back({*url, id + u'/' + file});
    }
    return files;
}

QString AnimatedImageFontModel::letterFileName(const QString& letter) {
    static const QHash<QString, QString> names{
        {u"~"_s, u"tilda"_s},
        {u"!"_s, u"exclamationmark"_s},
        {u"@"_s, u"at"_s},
        {u"#"_s, u"hash"_s},
        {u"$"_s, u"dollar"_s},
        {u"€"_s, u"eu"_s},
        {u"₽"_s, u"rub"_s},
        {u"₤"_s, u"pound"_s},
        {u"¥"_s, u"yen"_s},
        {u"%"_s, u"percent"_s},
        {u"^"_s, u"caret"_s},
        {u"&"_s, u"ampersand"_s},
        {u"*"_s, u"asterisk"_s},
        {u"("_s, u"leftparenthesis"_s},
        {u")"_s, u"rightparenthesis"_s},
        {u"_"_s, u"underscore"_s},
        {u"+"_s, u"plus"_s},
        {u"{"_s, u"leftcurlybrace"_s},
        {u"}"_s, u"rightcurlybrace"_s},
        {u"]"_s, u"rightsquare"_s},
        {u"\\"_s, u"backslash"_s},
        {u"/"_s, u"forwardslash"_s},
        {u":"_s, u"colon"_s},
        {u"\""_s, u"quote"_s},
        {u";"_s, u"semicolon"_s},
        {u"´"_s, u"apostrophe"_s},
        {u"<"_s, u"lessthan"_s},
        {u">"_s, u"greaterthan"_s},
        {u"?"_s, u"questionmark"_s},
        {u","_s, u"comma"_s},
        {u"."_s, u"dot"_s},
        {u"Й"_s, u"ee"_s},
        {u"Ё"_s, u"eo"_s},
        {u"й"_s, u"ee_low"_s},
        {u"ё"_s, u"eo_low"_s},
        {u"`"_s, u"acute"_s},
        {u"-"_s, u"dash"_s},
        {u"="_s, u"equals"_s},
        {u"|"_s, u"pipe"_s},
        {u"["_s, u"leftsquare"_s},
    };
    const char16_t first = letter.size() == 1 ? letter[0].unicode() : u'\0';
    const bool isLowerCase = (first >= u'a' && first <= u'z') || (first >= u'а' && first <= u'я');
    return names.value(letter, isLowerCase ? letter + u"_low"_s : letter) + u".webp"_s;
}
