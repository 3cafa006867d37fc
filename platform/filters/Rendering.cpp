/*
 * Decides which intermediate results of an image are worth storing, works those out in order of
 * dependence and then answers reads of any area. Plan numbers the steps from the inputs up, then
 * goes back from the last one to find the area and the readers of each. The constructor fills
 * `kept` accordingly and drops a result after its last use. A read takes the stored result if
 * there is one; otherwise it calls the recipe, which reads its own inputs through Sources and so
 * comes back here.
 */
#include "platform/filters/Rendering.h"

#include "platform/filters/Tiles.h"

#include <atomic>
#include <climits>

namespace filters {

namespace {

struct Step {
    const CIImage* image;
    // What later steps look at of it.
    Area wanted{};
    int readers = 0;
    bool isKept = false;
    // The last step that looks at it, if it is kept.
    int lastReader = 0;
};

// Every step once, each after all that it looks at.
class Plan {
public:
    Plan(const CIImage& image, const Area& area) {
        add(image);
        steps.back().wanted = area.intersection(Area::covering(image.extent()));
        steps.back().lastReader = INT_MAX;
        // Backwards, so that all readers of a step have added their areas and counts before its
        // own turn comes.
        for (int number = int(steps.size()) - 1; number >= 0; --number)
            ask(number);
    }

    std::vector<Step> steps;

private:
    int add(const CIImage& image) {
        // An image used in several places gets one step, in which the wishes of all its readers
        // come together.
        if (const auto known = numbers.find(&image); known != numbers.end()) return known->second;
        for (const auto& input : image.recipe().inputs)
            add(*input);
        const int number = int(steps.size());
        steps.push_back({&image});
        numbers[&image] = number;
        return number;
    }

    void ask(int number) {
        Step& step = steps[std::size_t(number)];
        const Recipe& recipe = step.image->recipe();
        step.isKept = !step.wanted.isEmpty() &&
                      (recipe.effort == Recipe::Effort::atOnce ||
                       (recipe.effort == Recipe::Effort::inTiles && step.readers > 1 && !recipe.inputs.empty()));
        for (std::size_t i = 0; i < recipe.inputs.size(); ++i) {
            const CIImage& image = *recipe.inputs[i];
            Step& input = steps[std::size_t(numbers[&image])];
            const Area area = recipe.looksAt ? recipe.looksAt(step.wanted, i) : step.wanted;
            if (!step.wanted.isEmpty())
                input.wanted = input.wanted.union_(area.intersection(Area::covering(image.extent())));
            // A kept step reads its input once, any other one again for each of its own readers.
            // Two plain steps with one reader each that share an input give it a count of 2, so it
            // is kept if it has inputs itself. The last step has no readers but still counts as
            // one.
            input.readers += (step.isKept ? 1 : std::max(step.readers, 1)) + (recipe.looksAgain ? 1 : 0);
            // A step that is not kept is drawn only when its readers are, so its input has to last
            // as long as they need it.
            input.lastReader = std::max(input.lastReader, step.isKept ? number : step.lastReader);
        }
    }

    std::unordered_map<const CIImage*, int> numbers;
};

} // namespace

Rendering::Rendering(const CIImage& image, const Area& area) {
    const Plan plan(image, area);
    for (int number = 0; number < int(plan.steps.size()); ++number) {
        const Step& step = plan.steps[std::size_t(number)];
        if (!step.isKept) continue;
        const Recipe& recipe = step.image->recipe();
        kept.emplace(step.image, recipe.effort == Recipe::Effort::atOnce
                                     ? recipe.draw(step.wanted, Sources(recipe, *this, Form::light))
                                     : readAll(*step.image, step.wanted, Form::light));
        for (const Step& earlier : plan.steps) {
            if (earlier.lastReader == number) kept.erase(earlier.image);
        }
    }
}

Pixels Rendering::read(const CIImage& image, const Area& area, Form form) const {
    Pixels pixels = readAny(image, area, form);
    pixels.convert(form);
    return pixels;
}

Pixels Rendering::readAny(const CIImage& image, const Area& area, Form wanted) const {
    const Recipe& recipe = image.recipe();
    const Area inside = area.intersection(Area::covering(recipe.extent));
    if (inside.isEmpty()) return Pixels::clear(area, Form::painted);

    const auto known = kept.find(&image);
    // A kept result covers only the planned area, so a step must not read more of an input than
    // its `looksAt` has told.
    Pixels pixels =
        known != kept.end() ? known->second.part(inside) : recipe.draw(inside, Sources(recipe, *this, wanted));
    if (inside == area) return pixels;

    Pixels result = Pixels::clear(area, pixels.form());
    result.isData = pixels.isData;
    result.copy(pixels);
    return result;
}

Pixels Rendering::readAll(const CIImage& image, const Area& area, Form form) const {
    if (kept.contains(&image)) return read(image, area, form);
    Pixels result(area, form);
    // Tiles end on several threads, hence the atomics. One tile that is not opaque decides for the
    // whole, and so does one with data.
    std::atomic<bool> isOpaque = true, isData = false;
    inTiles(area, tileWidth, tileHeight, [&](const Area& tile) {
        const Pixels pixels = read(image, tile, form);
        result.copy(pixels);
        if (!pixels.isOpaque) isOpaque = false;
        if (pixels.isData) isData = true;
    });
    result.isOpaque = isOpaque;
    result.isData = isData;
    return result;
}

Pixels Sources::read(std::size_t input, const Area& area) const {
    return rendering.readAny(*recipe.inputs[input], area, wanted);
}

Pixels Sources::read(std::size_t input, const Area& area, Form form) const {
    return rendering.read(*recipe.inputs[input], area, form);
}

Pixels Sources::readAll(std::size_t input, const Area& area, Form form) const {
    return rendering.readAll(*recipe.inputs[input], area, form);
}

} // namespace filters
