#include "Vantile/templates/ShippedComponents.h"

#include "Vantile/templates/TemplateConversion.h"
#include "platform/foundation/Bundle.h"
#include "platform/foundation/Coder.h"
#include "platform/foundation/FileManager.h"
#include "platform/foundation/Locale.h"

std::vector<Ref<ProjectModel>> shippedComponents(V2ProjectType type) {
    const QString language = isRussianLanguage() ? QStringLiteral("ru") : QStringLiteral("en");
    const auto list = Bundle::main().url(QStringLiteral("projects"), QStringLiteral("json"),
                                         QStringLiteral("components/") + language);
    if (!list) return {};
    auto projects = decodeJSON<std::vector<V2Project>>(FileManager::read(*list));
    std::erase_if(projects, [type](const V2Project& project) { return project.projectType != type; });
    const auto models = makeProjectModels(projects);
    for (const Ref<ProjectModel>& model : models)
        model->folder = list->adjusted(QUrl::RemoveFilename);
    return models;
}
