#pragma once

#include "platform/foundation/Task.h"
#include "platform/vision/MLFeatureProvider.h"

#include <optional>

class QUrl;

// Nothing can be chosen on this computer: models run on all cores.
struct MLModelConfiguration {};
struct MLPredictionOptions {};

// Answers a question that its maker taught it. A model is a folder whose `model.json` says which of our engines works
// it out: {"engine": "subject"}.
class MLModel : public Object {
public:
    using Engine = std::function<Ref<MLFeatureProvider>(const MLFeatureProvider& input)>;
    using Completion = std::function<void(const Ref<MLModel>& model, const std::optional<Error>& error)>;

    explicit MLModel(Engine engine)
        : engine(std::move(engine)) {}

    // Throws when the folder is missing or holds no model that this program knows.
    static Ref<MLModel> load(const QUrl& location, const MLModelConfiguration& configuration = {});
    // In the background. The first answers there, the second on the main loop.
    static void load(const QUrl& location, const MLModelConfiguration& configuration, Completion completion);
    static Task<Ref<MLModel>> loadLater(QUrl location, MLModelConfiguration configuration = {});

    // On the caller's thread. Throws when an input is missing, has another shape, or has no answer.
    Ref<MLFeatureProvider> prediction(const Ref<MLFeatureProvider>& input, const MLPredictionOptions& = {}) const {
        return engine(*input);
    }
    // One answer for each input, in their order.
    std::vector<Ref<MLFeatureProvider>> predictions(const std::vector<Ref<MLFeatureProvider>>& batch,
                                                    const MLPredictionOptions& options = {}) const;

private:
    const Engine engine;
};
