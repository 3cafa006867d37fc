// The tables of texts in resources/strings, against each other and against the code that asks for them.

#include "tests/support/SourceTree.h"

#include <QDirIterator>
#include <QFile>
#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>
#include <QRegularExpression>

#include <map>
#include <set>

namespace {

using Texts = std::map<std::string, std::string>; // form of a count ("" without one) → text
using Table = std::map<std::string, Texts>;

// How code names a text; the first bracket is the key. Keys that are put together from parts cannot be found.
const char* const namesOfTexts[] = {
    R"re(\blocalized\w*\(\s*(?:QStringLiteral\(|QLatin1String\()?u?"((?:[^"\\\n]|\\.)+)"(?:_s)?\s*[),](?!\s*\+))re",
    R"re("((?:common|fontList|generation|mainview|menu|projects|subtitles|viewer)\.[\w.]*[A-Za-z0-9])")re",
};

// What stands before the language in a file's name: "kit-" and "en" make kit-en.json, the empty
// one makes en.json.
const std::vector<std::string> tables = {"", "kit-", "photo-editor-"};

// The languages to check, each with the exact forms a counted text must have. English is listed
// too, so its own forms are checked as well.
const std::map<std::string, std::set<std::string>> formsOfCount = {
    {"en", {"one", "other"}},
    {"ru", {"one", "few", "many", "other"}},
};

// Texts that code continues right behind the last letter, as it does with titles that have an accent.
const std::set<std::string> continuedTexts = {"viewer.max_duration_tutorial_title"};

// Paths are joined to this without a separator, so it has to end in a slash.
const QString root = inSourceTree({});

QByteArray contents(const QString& path) {
    QFile file(path);
    EXPECT_TRUE(file.open(QIODevice::ReadOnly)) << path.toStdString();
    return file.readAll();
}

// A plain string becomes one text under the form "". An object such as {"one": ..., "other": ...}
// becomes one text for each form.
Table table(const std::string& name) {
    const auto json = contents(root + "resources/strings/" + name.c_str() + ".json");
    QJsonParseError error;
    const auto entries = QJsonDocument::fromJson(json, &error).object();
    EXPECT_EQ(error.error, QJsonParseError::NoError) << name << " at byte " << error.offset;
    // A parsed object holds a key only once, so a repeated key shows only in the raw bytes. This
    // counts lines that start with exactly two blanks and a quote; the forms of a count are
    // indented deeper and do not match.
    EXPECT_EQ(json.count("\n  \""), entries.size()) << name << " has a key twice, or two in one line";

    Table table;
    for (auto entry = entries.begin(); entry != entries.end(); ++entry) {
        auto& texts = table[entry.key().toStdString()];
        if (entry->isString()) texts[""] = entry->toString().toStdString();
        const auto forms = entry->toObject();
        for (auto form = forms.begin(); form != forms.end(); ++form) {
            texts[form.key().toStdString()] = form->toString().toStdString();
        }
    }
    return table;
}

// "1@ 2d " for a format that takes a text and a number, in whatever order it uses them.
std::string arguments(const std::string& format) {
    // The first group is the explicit position, if there is one, the second the conversion. Both
    // "%@ has %d" and "%2$d of %1$@" give "1@ 2d ".
    static const QRegularExpression placeholder(
        R"re(%(?:(\d+)\$)?[-+#0]*\d*(?:\.\d+)?(?:hh|h|ll|l|q)?([@dDuUxXoOfFeEgGcCsSpaA%]))re");
    std::map<int, char> kinds;
    int next = 1;
    for (const auto& match : placeholder.globalMatch(QString::fromStdString(format))) {
        const char conversion = match.captured(2)[0].toLatin1();
        // "%%" prints a percent sign and takes no argument. The pattern still has to match it, or
        // the second sign of "%%d" would begin a placeholder.
        if (conversion == '%') continue;
        const int position = match.captured(1).isEmpty() ? next++ : match.captured(1).toInt();
        // Conversions of one family count as equal and lengths are ignored, so "%lld" and "%u" are
        // both d. The map puts the arguments in order of position, whatever their order in the
        // sentence.
        kinds[position] = strchr("dDuUxXoO", conversion) ? 'd' : strchr("fFeEgGaA", conversion) ? 'f' : conversion;
    }
    std::string result;
    for (const auto& [position, kind] : kinds) {
        result += std::to_string(position) + kind + ' ';
    }
    return result;
}

// Looks at both ends of the text, and only for spaces, not tabs or line breaks.
bool endsInBlanks(const std::string& text) {
    return text.starts_with(' ') || text.ends_with(' ');
}

TEST(Strings, EveryLanguageHasTheSameTextsWithTheSameArguments) {
    for (const auto& name : tables) {
        const auto english = table(name + "en");
        for (const auto& [language, forms] : formsOfCount) {
            const auto translated = table(name + language);
            // This direction finds keys that English lacks; the loop after it finds keys that the
            // translation lacks.
            for (const auto& [key, texts] : translated) {
                EXPECT_TRUE(english.count(key)) << name << language << " alone has " << key;
            }
            for (const auto& [key, original] : english) {
                SCOPED_TRACE(name + language + ": " + key);
                const auto found = translated.find(key);
                if (found == translated.end()) {
                    ADD_FAILURE() << "no such text";
                    continue;
                }
                // A key that is a format itself tells what its callers pass.
                const auto wanted = arguments(arguments(key).empty() ? original.rbegin()->second : key);
                std::set<std::string> present;
                for (const auto& [form, text] : found->second) {
                    present.insert(form);
                    EXPECT_EQ(text.empty(), original.begin()->second.empty());
                    // The wanted arguments come from the key if it has placeholders, otherwise
                    // from the last English form in alphabetical order, which is "other" for a
                    // count. So "one" has to use the number too.
                    EXPECT_EQ(arguments(text), wanted) << text;
                    // A blank at the edge is easily a slip. It is accepted if the key has one, if
                    // the text is listed as continued, or if English has a second key with
                    // ".accent" added.
                    if (endsInBlanks(text)) {
                        EXPECT_TRUE(endsInBlanks(key) || continuedTexts.count(key) || english.count(key + ".accent"));
                    }
                }
                // A text that is plain in English must be plain everywhere. A counted one needs
                // just the forms of its language: Russian with only "one" and "other" fails.
                EXPECT_EQ(present, original.count("") ? std::set<std::string>{""} : forms);
            }
        }
    }
}

TEST(Strings, EveryTextThatCodeNamesIsThere) {
    std::set<std::string> keys;
    for (const auto& name : tables) {
        for (const auto& [key, texts] : table(name + "en")) {
            keys.insert(key);
        }
    }
    // The first pattern takes the first argument of calls that begin with "localized". The second
    // takes literals with certain beginnings wherever they stand, so a key that is handed on
    // before it is looked up is found too.
    const std::vector<QRegularExpression> patterns(std::begin(namesOfTexts), std::end(namesOfTexts));
    // The end sign inside the lookahead limits the exclusion to whole names: "tools" is left out,
    // "toolset" would be searched.
    const QRegularExpression rooms("^(?!(build|tests|bench|tools|resources|docs)$)");
    for (const auto& room : QDir(root).entryList(QDir::Dirs | QDir::NoDotAndDotDot).filter(rooms)) {
        QDirIterator files(root + room, {"*.cpp", "*.h"}, QDir::Files, QDirIterator::Subdirectories);
        while (files.hasNext()) {
            const auto path = files.next();
            const auto code = QString::fromUtf8(contents(path));
            for (const auto& pattern : patterns) {
                for (const auto& match : pattern.globalMatch(code)) {
                    // The match is still source text with its escapes. As the only string of a
                    // JSON array it gets them decoded by the parser, which works for those that
                    // both notations share, such as \n and \".
                    const auto literal = QString("[\"" + match.captured(1) + "\"]").toUtf8();
                    const auto key = QJsonDocument::fromJson(literal)[0].toString().toStdString();
                    EXPECT_TRUE(keys.count(key)) << path.mid(root.size()).toStdString() << " names \"" << key
                                                 << "\": add it to en.json and ru.json in resources/strings";
                }
            }
        }
    }
}

} // namespace
