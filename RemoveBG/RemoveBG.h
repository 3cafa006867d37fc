#pragma once

#include "platform/vision/MLModel.h"
#include "platform/vision/MLMultiArray.h"

class Bundle;

// The background-removal model, as its makers see it: a picture of 320 × 320 goes in (`CoreMLProcessing` makes it), and
// a number for each of its points comes out, 0 for ground and 1 for subject.

class RemoveBGInput final : public MLFeatureProvider {
public:
    explicit RemoveBGInput(const Ref<MLMultiArray>& input1)
        : input1(input1) {}
    explicit RemoveBGInput(MLShapedArray input1)
        : RemoveBGInput(make<MLMultiArray>(std::move(input1))) {}

    Ref<MLMultiArray> input1;

    std::set<QString> featureNames() const override;
    MLFeatureValue featureValue(const QString& name) const override;
};

class RemoveBGOutput final : public MLFeatureProvider {
public:
    explicit RemoveBGOutput(const Ref<MLFeatureProvider>& provider)
        : provider(provider) {}
    explicit RemoveBGOutput(const Ref<MLMultiArray>& feature2169);

    // Throws when another model answered, which has no such numbers.
    Ref<MLMultiArray> feature2169() const;
    MLShapedArray feature2169ShapedArray() const { return feature2169()->shapedArray(); }

    std::set<QString> featureNames() const override { return provider->featureNames(); }
    MLFeatureValue featureValue(const QString& name) const override { return provider->featureValue(name); }

private:
    const Ref<MLFeatureProvider> provider;
};

class RemoveBG final : public Object {
public:
    using Completion = std::function<void(const Ref<RemoveBG>& model, const std::optional<Error>& error)>;

    explicit RemoveBG(const Ref<MLModel>& model)
        : model(model) {}

    // All throw, or report, what `MLModel::load` does. Without a location: the model that comes with the program.
    static Ref<RemoveBG> load(const MLModelConfiguration& configuration = {});
    static Ref<RemoveBG> load(const QUrl& location, const MLModelConfiguration& configuration = {});
    static void load(const MLModelConfiguration& configuration, Completion completion);
    static void load(const QUrl& location, const MLModelConfiguration& configuration, Completion completion);
    static Task<Ref<RemoveBG>> loadLater(MLModelConfiguration configuration = {});
    static Task<Ref<RemoveBG>> loadLater(QUrl location, MLModelConfiguration configuration = {});

    Ref<RemoveBGOutput> prediction(const Ref<RemoveBGInput>& input, const MLPredictionOptions& options = {}) const;
    Ref<RemoveBGOutput> prediction(const Ref<MLMultiArray>& input1) const;
    Ref<RemoveBGOutput> prediction(MLShapedArray input1) const;
    // In the background.
    Task<Ref<RemoveBGOutput>> predictionLater(Ref<RemoveBGInput> input, MLPredictionOptions options = {}) const;
    std::vector<Ref<RemoveBGOutput>> predictions(const std::vector<Ref<RemoveBGInput>>& inputs,
                                                 const MLPredictionOptions& options = {}) const;

    const Ref<MLModel> model;
};

const Bundle& removeBGBundle();
