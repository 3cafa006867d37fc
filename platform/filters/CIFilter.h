#pragma once

#include "platform/filters/CIImage.h"
#include "platform/graphics/UIColor.h"

#include <QString>

#include <initializer_list>
#include <variant>
#include <vector>

struct CIVector {
    double x = 0, y = 0, z = 0, w = 0;

    bool operator==(const CIVector&) const = default;
};

// A filter by its name ("CIGaussianBlur") with parameters by their keys ("inputRadius"). Each filter is also a function
// of its own, in the headers of this folder.
class CIFilter {
public:
    struct Value : std::variant<double, CGPoint, CGRect, CIVector, CGAffineTransform, UIColor, Ref<CIImage>> {
        using variant::variant;
        Value(int number)
            : variant(double(number)) {}
    };
    struct Parameter {
        QString key;
        Value value;
    };

    explicit CIFilter(const QString& name, std::initializer_list<Parameter> parameters = {});

    const QString& name() const { return name_; }

    void setValue(const QString& key, Value value);
    // Nothing when the key has no value, or one of another type.
    template <class T>
    const T* value(const QString& key) const {
        const Value* found = find(key);
        return found ? std::get_if<T>(found) : nullptr;
    }

    // Nothing when no filter has the name or a picture is missing. Other parameters have defaults.
    Ref<CIImage> outputImage() const;

private:
    const Value* find(const QString& key) const;

    QString name_;
    std::vector<Parameter> parameters;
};
