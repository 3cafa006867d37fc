// The settings of the tests, before anything reads them. Nobody lives at these addresses.

#include <QtGlobal>

namespace {

const bool areSet = [] {
    qputenv("VANTILE_API_GE", "https://ge.test/");
    qputenv("VANTILE_API_US", "https://us.test/");
    qputenv("VANTILE_API_KEY", "key");
    qputenv("VANTILE_ASSETS",
            "https://1.test/ https://2.test/ https://3.test/ https://4.test/ https://5.test/ https://6.test/");
    return true;
}();

} // namespace
