/*
 * Stores a colour as a keyed archive in a binary property list and reads it back. The function
 * code serves both directions: it makes the archive before the bytes go through the coder, or
 * takes it apart after they have come out. In the archive, objects refer to each other by their
 * place in one list, which unarchive follows from the root to the colour and on to its class.
 */
#include "platform/foundation/Coder.h"
#include "platform/foundation/DecodingError.h"
#include "platform/foundation/PropertyList.h"
#include "platform/graphics/UIColor.h"

using namespace Qt::StringLiterals;

namespace {

Value object(std::initializer_list<Value::Member> members) {
    std::vector<Value::Member> all(members);
    return Value::object(all);
}

Value list(std::initializer_list<Value> entries) {
    std::vector<Value> all(entries);
    return Value::list(all);
}

Value reference(int number) {
    // The number is a place in the list "$objects".
    return object({{"CF$UID", number}});
}

// Phones write colours like this, and read them.
QByteArray archive(const UIColor& color) {
    // With two components the colour is a gray, and its red serves as the white.
    const Value record = color.numberOfComponents() == 2 ? object({{"UIColorComponentCount", 2},
                                                                   {"UIWhite", color.red()},
                                                                   {"UIAlpha", color.alpha()},
                                                                   {"$class", reference(2)}})
                                                         : object({{"UIColorComponentCount", 4},
                                                                   {"UIRed", color.red()},
                                                                   {"UIGreen", color.green()},
                                                                   {"UIBlue", color.blue()},
                                                                   {"UIAlpha", color.alpha()},
                                                                   {"$class", reference(2)}});
    const Value type = object({{"$classname", "UIColor"}, {"$classes", list({"UIColor", "NSObject"})}});
    // The order of "$objects" must fit the references: 0 is "$null", 1 the record that the root
    // names, 2 the class that the record names.
    return writePropertyList(object({{"$version", 100000},
                                     {"$archiver", "NSKeyedArchiver"},
                                     {"$top", object({{"root", reference(1)}})},
                                     {"$objects", list({"$null", record, type})}}),
                             PropertyListForm::binary);
}

std::optional<UIColor> unarchive(const QByteArray& data) {
    const Value archive = readPropertyList(data);
    const auto referred = [&](const Value& reference) {
        const auto objects = archive["$objects"].entries();
        const auto number = reference["CF$UID"].integer().value_or(-1);
        // A reference that is missing or leads outside of the list gives an empty value, so that
        // the check of the class below fails.
        return number >= 0 && std::size_t(number) < objects.size() ? objects[std::size_t(number)] : Value();
    };
    const Value color = referred(archive["$top"]["root"]);
    const Value type = referred(color["$class"]);
    const auto classes = type["$classes"].entries();
    // The whole list of classes is searched, so an archived subclass that names UIColor among its
    // ancestors is accepted, too.
    if (std::find(classes.begin(), classes.end(), Value("UIColor")) == classes.end()) return std::nullopt;

    const double alpha = color["UIAlpha"].real().value_or(1);
    // White goes first: if it is there, red, green and blue are not looked at.
    if (const auto white = color["UIWhite"].real()) return UIColor::gray(*white, alpha);
    const auto red = color["UIRed"].real(), green = color["UIGreen"].real(), blue = color["UIBlue"].real();
    return red && green && blue ? std::optional(UIColor(*red, *green, *blue, alpha)) : std::nullopt;
}

} // namespace

void code(Coder& c, UIColor& color) {
    if (c.isWriting() && color.isPattern()) throw EncodingError({}, u"A pattern cannot be stored as a colour"_s);
    // When reading, this starts empty and is filled by the tuple.
    QByteArray data = c.isWriting() ? archive(color) : QByteArray();
    c.tuple(data);
    if (c.isWriting()) return;
    const auto read = unarchive(data);
    // Thrown before the assignment, so a failed read leaves the colour as it was.
    if (!read) throw c.corrupted(u"Not an archive of a colour"_s);
    color = *read;
}
