/*
 * Pins down how addresses are read from text, joined, given a query, split and opened, comparing
 * the encoded form where escapes matter. Tables pair each input with its expected output, so a new
 * case is a new row. The last test swaps the program's browser for one that records, and puts the
 * former one back at its end.
 */
#include "platform/foundation/URL.h"

#include "platform/foundation/OpenURL.h"

namespace {

TEST(URL, IsReadFromTextOrRefused) {
    struct Case {
        const char* text;
        const char* expected; // none: no address
    };
    // Existing escapes such as %2F stay as they are, and so does a plus, while a space, a
    // non-ASCII letter and a lone % are escaped. A relative path passes; empty text, a port that
    // is no number and an unclosed bracket give none.
    for (const auto& [text, expected] : std::initializer_list<Case>{
             {"https://h/a b?q=é", "https://h/a%20b?q=%C3%A9"},
             {"https://h/a%2Fb%20c?sig=%2B%3D+", "https://h/a%2Fb%20c?sig=%2B%3D+"},
             {"https://h/100%", "https://h/100%25"},
             {"previews/1.png", "previews/1.png"},
             {"", nullptr},
             {"https://h:port/", nullptr},
             {"https://[::1/", nullptr},
         }) {
        const auto url = urlFromText(QString::fromUtf8(text));
        ASSERT_EQ(url.has_value(), expected != nullptr) << text;
        if (url) EXPECT_EQ(absoluteString(*url), QString::fromUtf8(expected));
    }
}

TEST(URL, JoinsBasePrefixAndPathWhateverSlashesTheyCarry) {
    struct Case {
        const char* base;
        const char* prefix;
        const char* path;
        const char* expected;
    };
    // Each seam gets one slash, a doubled one inside the path shrinks to one, and the path's last
    // one is dropped. With an empty path, the prefix "/" still leaves its slash at the end.
    for (const auto& each : std::initializer_list<Case>{
             {"https://h/x", "/api/v2/", "/projects/search", "https://h/x/api/v2/projects/search"},
             {"https://h/x/", "api/v2", "projects/search/", "https://h/x/api/v2/projects/search"},
             {"https://h", "", "/projects//search", "https://h/projects//search"},
             {"https://h/x", "api/v2", "", "https://h/x/api/v2"},
             {"https://h/x", "/", "", "https://h/x/"},
         }) {
        const auto url =
            joined(QUrl(QString::fromUtf8(each.base)), QString::fromUtf8(each.prefix), QString::fromUtf8(each.path));
        ASSERT_TRUE(url);
        EXPECT_EQ(absoluteString(*url), QString::fromUtf8(each.expected));
    }
}

TEST(URL, EncodesQueryItemsWholeAndKeepsTheirOrder) {
    // The old query is replaced, not extended. Values count as plain text, so %41 becomes %2541
    // and does not turn into A. A null string still writes its equals sign, while nullopt writes
    // the bare name.
    const QUrl url = withQuery(QUrl("https://h/feed?old=1"),
                               {{"q", "a+b & c=d/é~%41"}, {"empty", QString()}, {"none", std::nullopt}});
    EXPECT_EQ(url.toEncoded(), "https://h/feed?q=a%2Bb%20%26%20c%3Dd%2F%C3%A9~%2541&empty=&none");
}

TEST(URL, DecodesTheLastPathComponentSoThatItMayHoldASlash) {
    // The path is split before it is decoded: "..%2Fb" is one component and comes out as "../b",
    // so the result may hold separators.
    const std::pair<const char*, const char*> cases[] = {{"https://h/a/%D0%BC%20x.zip?n=1/2", "м x.zip"},
                                                         {"https://h/a/", "a"},
                                                         {"https://h/", ""},
                                                         {"https://h", ""},
                                                         {"https://h/a/..%2Fb", "../b"}};
    for (const auto& [text, expected] : cases) {
        EXPECT_EQ(lastPathComponent(QUrl(QString::fromLatin1(text))), QString::fromUtf8(expected)) << text;
    }
}

TEST(URL, OnlyWebPagesAreOpened) {
    std::vector<QUrl> opened;
    const auto former = replaceBrowser([&](const QUrl& url) {
        opened.push_back(url);
        return true;
    });
    for (const char* refused :
         {"", "file:///etc/passwd", "javascript:alert(1)", "stories-app://share", "https:///x", "www.h.org"}) {
        EXPECT_FALSE(canOpenURL(QUrl(refused))) << refused;
        EXPECT_FALSE(openURL(QUrl(refused)));
    }
    EXPECT_TRUE(openURL(QUrl("HTTPS://h/a?b")));
    // One entry proves that no refused address reached the browser; QUrl has lowered the scheme's
    // case.
    EXPECT_EQ(opened, std::vector{QUrl("https://h/a?b")});
    replaceBrowser(former);
}

} // namespace
