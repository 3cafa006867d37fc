#include "Vantile/document/ElementPictures.h"

#include <atomic>

namespace {
std::atomic<std::shared_ptr<const ElementPictures>> current;
} // namespace

void ElementPictures::install(std::shared_ptr<const ElementPictures> pictures) {
    current = std::move(pictures);
}

std::shared_ptr<const ElementPictures> ElementPictures::installed() {
    return current;
}
