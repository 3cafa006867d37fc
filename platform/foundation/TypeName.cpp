#include "platform/foundation/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

QString unqualifiedName(const std::type_info& type) {
    const char* mangled = type.name();
    const std::unique_ptr<char, void (*)(void*)> readable(abi::__cxa_demangle(mangled, nullptr, nullptr, nullptr),
                                                          &std::free);
    const QString name = QString::fromLatin1(readable ? readable.get() : mangled);
    const auto parameters = name.indexOf(u'<');
    const auto scope = name.lastIndexOf(QLatin1String("::"), parameters < 0 ? -1 : parameters);
    return scope < 0 ? name : name.mid(scope + 2);
}
