#include "Vantile/items/TextCase.h"

#include <QString>

QString cased(const QString& text, TextCase textCase) {
    switch (textCase) {
    case TextCase::normal:
        return text;
    case TextCase::uppercase:
        return text.toUpper();
    case TextCase::lowercase:
        return text.toLower();
    }
    return text;
}
