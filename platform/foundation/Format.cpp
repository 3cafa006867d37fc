#include "platform/foundation/Format.h"

#include "platform/foundation/Placeholder.h"

QString format(const QString& text, const std::vector<FormatArgument>& arguments, const Locale& locale) {
    const auto placeholders = Placeholder::in(text);
    const auto isPercentSign = [](const Placeholder& each) { return each.conversion == u'%'; };
    const auto hasArgument = [&](const Placeholder& each) { return each.argumentIndex < arguments.size(); };
    const bool allFit = std::ranges::all_of(placeholders, [&](const Placeholder& each) {
        return isPercentSign(each) || (hasArgument(each) && each.accepts(arguments[each.argumentIndex]));
    });

    QString result;
    qsizetype cursor = 0;
    for (const Placeholder& each : placeholders) {
        result += QStringView(text).sliced(cursor, each.begin - cursor);
        cursor = each.end;
        if (isPercentSign(each)) {
            result += u'%';
        } else if (!hasArgument(each)) {
            result += QStringView(text).sliced(each.begin, each.end - each.begin);
        } else {
            const FormatArgument& argument = arguments[each.argumentIndex];
            result += allFit ? each.fill(argument, locale) : plainText(argument);
        }
    }
    result += QStringView(text).sliced(cursor);
    return result;
}
