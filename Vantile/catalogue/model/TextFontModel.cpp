#include "Vantile/catalogue/model/TextFontModel.h"

#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/PlainFileName.h"
#include "platform/graphics/UIFont.h"

using namespace Qt::StringLiterals;

namespace {

std::map<QString, Ref<TextFontModel>>& modelsByFontName() {
    static auto& models = *new std::map<QString, Ref<TextFontModel>>();
    return models;
}

} // namespace

void TextFontModel::fields(Coder& c) {
    c.required("fontFileName", fontFileName);
    if (c.isReading() && !plainFileName(fontFileName))
        throw c.corrupted(u"The font is not a file in the folder of its item."_s, "fontFileName");
    c.lenient("lineHeightMultiple", lineHeightMultiple);
    c.lenient("isCustom", isCustom);
    FontModel::fields(c);
    if (c.isReading() && isCustom) blendmodeAvailable = false;
}

void TextFontModel::refreshDownloadState() {
    // Before anybody hears that it is here, and writes with it.
    registerFont();
    FontModel::refreshDownloadState();
}

std::optional<QUrl> TextFontModel::fontFileURL() const {
    return resourceURL(fontFileName);
}

std::vector<ItemFile> TextFontModel::initialFileList() const {
    return fullFileList();
}

std::vector<ItemFile> TextFontModel::fullFileList() const {
    if (!proto) return {};
    return {{*plistFileURL(), id + u'/' + id + u".plist"_s}, {*fontFileURL(), id + u'/' + fontFileName}};
}

void TextFontModel::registerFont() {
    const auto url = fontFileURL();
    if (!url) return;
    try {
        if (const auto registered = UIFont::registerFont(FileManager::read(*url), id)) {
            fontName = *registered;
            modelsByFontName()[*registered] = this;
        }
    } catch (const Error&) {
        // A font that cannot be read stays unknown, and its texts are set in the system's.
    }
}

const std::map<QString, Ref<TextFontModel>>& TextFontModel::registeredFonts() {
    return modelsByFontName();
}
