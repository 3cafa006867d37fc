#pragma once

#include "platform/foundation/Object.h"

#include <QString>

#include <map>
#include <set>

class CVPixelBuffer;
class MLMultiArray;

// What goes into a model or comes out of it under one name: one of the two.
struct MLFeatureValue {
    Ref<MLMultiArray> multiArray;
    Ref<CVPixelBuffer> imageBuffer;

    bool operator==(const MLFeatureValue&) const = default;
};

class MLFeatureProvider : public Object {
public:
    virtual std::set<QString> featureNames() const = 0;
    // Empty for a name that it does not have.
    virtual MLFeatureValue featureValue(const QString& name) const = 0;
};

class MLDictionaryFeatureProvider final : public MLFeatureProvider {
public:
    explicit MLDictionaryFeatureProvider(std::map<QString, MLFeatureValue> values)
        : values(std::move(values)) {}

    std::set<QString> featureNames() const override {
        std::set<QString> names;
        for (const auto& [name, value] : values)
            names.insert(name);
        return names;
    }
    MLFeatureValue featureValue(const QString& name) const override {
        const auto found = values.find(name);
        return found == values.end() ? MLFeatureValue() : found->second;
    }

private:
    const std::map<QString, MLFeatureValue> values;
};
