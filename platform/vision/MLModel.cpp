/*
 * Looks up the engine that a folder's `model.json` names and wraps that function in a model. Both
 * ways to load in the background run the plain one, so all three accept and refuse the same
 * folders.
 */
#include "platform/vision/MLModel.h"

#include "platform/foundation/DispatchQueue.h"
#include "platform/vision/RemovalModel.h"
#include "platform/vision/SubjectModel.h"

#include <QFile>
#include <QJsonDocument>
#include <QJsonObject>
#include <QUrl>

using namespace Qt::StringLiterals;

Ref<MLModel> MLModel::load(const QUrl& location, const MLModelConfiguration&) {
    static const std::map<QString, Engine> engines{{u"subject"_s, subjectModel}, {u"removal"_s, removalModel}};

    QFile file(location.toLocalFile() + u"/model.json"_s);
    // A file that does not open gives empty text, and that or broken JSON gives an empty object.
    // The engine's name is then empty and not in the table, so it ends in the same throw as an
    // unknown one.
    const QByteArray text = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    const auto engine = engines.find(QJsonDocument::fromJson(text).object().value(u"engine").toString());
    if (engine == engines.end()) {
        throw Error(u"MLModel"_s, 0, u"There is no usable model in \"%1\"."_s.arg(location.fileName()));
    }
    return make<MLModel>(engine->second);
}

void MLModel::load(const QUrl& location, const MLModelConfiguration& configuration, Completion completion) {
    DispatchQueue::global().async([location, configuration, completion = std::move(completion)] {
        // Stays null when the load throws an `Error`, so the completion gets either a model or a
        // failure.
        Ref<MLModel> model;
        std::optional<Error> failure;
        try {
            model = load(location, configuration);
        } catch (const Error& error) {
            failure = error;
        }
        completion(model, failure);
    });
}

// Both are taken by value, because the coroutine may still run when the caller's own are gone.
Task<Ref<MLModel>> MLModel::loadLater(QUrl location, MLModelConfiguration configuration) {
    co_return co_await onPool([location, configuration] { return load(location, configuration); });
}

std::vector<Ref<MLFeatureProvider>> MLModel::predictions(const std::vector<Ref<MLFeatureProvider>>& batch,
                                                         const MLPredictionOptions& options) const {
    std::vector<Ref<MLFeatureProvider>> answers;
    answers.reserve(batch.size());
    // The first input that throws ends the batch, and the answers before it are lost.
    for (const auto& input : batch)
        answers.push_back(prediction(input, options));
    return answers;
}
