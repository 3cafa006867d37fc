#include "RemoveBG/RemoveBG.h"

#include "platform/foundation/Bundle.h"

#include <QUrl>

using namespace Qt::StringLiterals;

namespace {

QString inputName() {
    return u"input1"_s;
}
QString outputName() {
    return u"2169"_s;
}

// Without the resource this is a place where there is nothing, and loading says so.
QUrl locationOfModel() {
    return removeBGBundle().url(u"RemoveBG"_s, u"mlmodelc"_s).value_or(QUrl());
}

} // namespace

const Bundle& removeBGBundle() {
    static const Bundle bundle = Bundle::ofModule(u"RemoveBG_RemoveBG"_s);
    return bundle;
}

std::set<QString> RemoveBGInput::featureNames() const {
    return {inputName()};
}

MLFeatureValue RemoveBGInput::featureValue(const QString& name) const {
    return name == inputName() ? MLFeatureValue{.multiArray = input1, .imageBuffer = {}} : MLFeatureValue();
}

RemoveBGOutput::RemoveBGOutput(const Ref<MLMultiArray>& feature2169)
    : provider(make<MLDictionaryFeatureProvider>(
          std::map<QString, MLFeatureValue>{{outputName(), {.multiArray = feature2169, .imageBuffer = {}}}})) {}

Ref<MLMultiArray> RemoveBGOutput::feature2169() const {
    const auto value = provider->featureValue(outputName()).multiArray;
    if (!value) throw Error(u"RemoveBG"_s, 2, u"The model gave no mask."_s);
    return value;
}

Ref<RemoveBG> RemoveBG::load(const MLModelConfiguration& configuration) {
    return load(locationOfModel(), configuration);
}

Ref<RemoveBG> RemoveBG::load(const QUrl& location, const MLModelConfiguration& configuration) {
    return make<RemoveBG>(MLModel::load(location, configuration));
}

void RemoveBG::load(const MLModelConfiguration& configuration, Completion completion) {
    load(locationOfModel(), configuration, std::move(completion));
}

void RemoveBG::load(const QUrl& location, const MLModelConfiguration& configuration, Completion completion) {
    MLModel::load(location, configuration,
                  [completion = std::move(completion)](const Ref<MLModel>& model, const std::optional<Error>& error) {
                      completion(model ? make<RemoveBG>(model) : nullptr, error);
                  });
}

Task<Ref<RemoveBG>> RemoveBG::loadLater(MLModelConfiguration configuration) {
    co_return co_await loadLater(locationOfModel(), configuration);
}

Task<Ref<RemoveBG>> RemoveBG::loadLater(QUrl location, MLModelConfiguration configuration) {
    co_return make<RemoveBG>(co_await MLModel::loadLater(std::move(location), configuration));
}

Ref<RemoveBGOutput> RemoveBG::prediction(const Ref<RemoveBGInput>& input, const MLPredictionOptions& options) const {
    return make<RemoveBGOutput>(model->prediction(input, options));
}

Ref<RemoveBGOutput> RemoveBG::prediction(const Ref<MLMultiArray>& input1) const {
    return prediction(make<RemoveBGInput>(input1));
}

Ref<RemoveBGOutput> RemoveBG::prediction(MLShapedArray input1) const {
    return prediction(make<RemoveBGInput>(std::move(input1)));
}

Task<Ref<RemoveBGOutput>> RemoveBG::predictionLater(Ref<RemoveBGInput> input, MLPredictionOptions options) const {
    co_return co_await onPool(
        [model = model, input, options] { return make<RemoveBGOutput>(model->prediction(input, options)); });
}

std::vector<Ref<RemoveBGOutput>> RemoveBG::predictions(const std::vector<Ref<RemoveBGInput>>& inputs,
                                                       const MLPredictionOptions& options) const {
    std::vector<Ref<RemoveBGOutput>> outputs;
    outputs.reserve(inputs.size());
    for (const auto& answer : model->predictions({inputs.begin(), inputs.end()}, options))
        outputs.push_back(make<RemoveBGOutput>(answer));
    return outputs;
}
