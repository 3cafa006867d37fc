/*
 * Moves a pile of photos through timed steps on the main queue until the first photo of each
 * cluster lies in a collage. On appearing, start() makes one observable photo for each image and
 * schedules the whole run in advance. A step gives a photo a new Pose inside an animation, and
 * Photo draws whatever the pose says. Disappearing cancels the steps still to come.
 */
#include "Vantile/onboarding/ClusteredExplosionView.h"

#include "PellamFoundation/Images.h"
#include "platform/declarative/declarative.h"
#include "platform/foundation/DispatchQueue.h"
#include "platform/foundation/Random.h"
#include "platform/ui/UIScreen.h"

#include <numbers>
#include <random>

using namespace Qt::StringLiterals;

namespace {

constexpr double photoWidth = 150, degree = std::numbers::pi / 180;

struct Pose {
    // In points, before scaling.
    CGPoint offset, removeOffset{0, -20};
    // In degrees.
    double angle = 0;
    double removeScale = 1, removeOpacity = 1;

    bool operator==(const Pose&) const = default;
};

struct ClusteredPhoto : ObservableObject {
    ClusteredPhoto(const Ref<UIImage>& image, std::size_t clusterID, bool isFirstOfCluster)
        : image(image)
        , clusterID(clusterID)
        , isFirst(isFirstOfCluster) {}

    const Ref<UIImage> image;
    const std::size_t clusterID;
    // Ends in the collage.
    const bool isFirst;
    Published<Pose> pose{Pose()};

    // The change works on a copy that is assigned once, so all its fields move in the same
    // animation. Fields it leaves alone keep their values from earlier steps.
    void move(const Animation& animation, const std::function<void(Pose&)>& change) {
        Pose next = pose.get();
        change(next);
        withAnimation(animation, [&] { pose = next; });
    }
};

// The low end must not lie above the high one.
double between(double low, double high) {
    SystemRandomNumberGenerator random;
    return std::uniform_real_distribution(low, high)(random);
}

struct Photo {
    Ref<ClusteredPhoto> photo;

    View body() const {
        const Pose& pose = photo->pose.get();
        // The offset is multiplied by this as well. A step that wants a distance on screen
        // therefore divides by its scale first: 60 points at scale 0.4 are stored as 150. The
        // removeOffset is not divided, so its usual 20 points upwards shrink to 8 there.
        const double scale = pose.removeScale;
        return Image(photo->image, ImageSize::resizable)
            .frame(photoWidth, photoWidth / aspectRatio(photo->image))
            .clipShape(RoundedRectangle(14))
            .rotation(pose.angle * degree)
            .scale(scale)
            .offset((pose.offset.x + pose.removeOffset.x) * scale, (pose.offset.y + pose.removeOffset.y) * scale)
            .opacity(pose.removeOpacity);
    }
};

struct Explosion {
    ClusteredExplosionView view;

    struct State : ObservableObject {
        Published<std::vector<Ref<ClusteredPhoto>>> photos;
        Published<bool> finished = false;
        std::size_t clusters = 0;
        // What is still to come; it ends with the appearance.
        std::vector<DispatchWorkItem> steps;

        // The steps of a run hold a bare pointer to this state, so they must not outlive it.
        ~State() override { stop(); }

        void start(const ClusteredExplosionView& view) {
            // Steps left from an earlier run look up the photos when they fire and would otherwise
            // disturb the new pile.
            stop();
            // Empty clusters count too: they add no photo but keep their share of the circle.
            clusters = view.imageClusters.size();
            std::vector<Ref<ClusteredPhoto>> all;
            for (std::size_t cluster = 0; cluster < clusters; ++cluster) {
                // The first is found by comparing with the front image, so a cluster that holds
                // that same image twice has two firsts.
                for (const auto& image : view.imageClusters[cluster])
                    all.push_back(make<ClusteredPhoto>(image, cluster, image == view.imageClusters[cluster].front()));
            }
            photos = all;
            finished = false;
            if (view.useAlternateAnimation) {
                sort(view.baseDelay);
            } else {
                explode(view.baseDelay);
            }
        }
        void stop() {
            for (const auto& step : std::exchange(steps, {}))
                step.cancel();
        }

        void after(double seconds, std::function<void()> step) {
            steps.push_back(DispatchQueue::main().asyncAfter(seconds, std::move(step)));
        }

        // The topmost flies first.
        void explode(double delay) {
            const auto& all = photos.get();
            // Later photos lie higher in the stack and get the shorter wait. With 20 photos and a
            // delay of 0.3, the last one leaves at 0.4 seconds and the one at the bottom at 2.3.
            for (std::size_t i = 0; i < all.size(); ++i)
                after(delay + double(all.size() - i) * 0.1, [this, photo = all[i]] { explode(*photo); });
            // Counted from the last departure, at 2.3 seconds in the example above: the others
            // vanish at 3.5 and the collage forms at 4.5.
            const double kept = delay + double(all.size()) * 0.1 + 1.2;
            after(kept, [this] { keepFirsts(); });
            after(kept + 1, [this] { layOutCollage(); });
        }
        void explode(ClusteredPhoto& photo) const {
            constexpr double scale = 0.7;
            // Each cluster has its own direction. With five of them they are 72 degrees apart, so
            // cluster 2 heads for 144, give or take 20, and its photos stay together. There is no
            // division by zero, as a photo only exists where there is a cluster.
            const double direction = (360.0 / double(clusters) * double(photo.clusterID) + between(-20, 20)) * degree;
            const double distance = between(120, 200);
            photo.move(Animation::spring(0.7, 0.8), [&](Pose& pose) {
                pose.removeScale = scale;
                pose.offset = {distance * std::cos(direction) / scale, distance * std::sin(direction) / scale};
                pose.angle = between(-25, 25);
            });
        }
        void keepFirsts() const {
            for (const auto& photo : photos.get()) {
                if (photo->isFirst) continue;
                // The offset and angle from the explosion stay. As the offset is scaled too, a
                // photo 140 points out, stored as 200, draws in to 80 while it shrinks, fades and
                // rises.
                photo->move(Animation::easeInOut(0.5), [](Pose& pose) {
                    pose.removeOffset = {0, -100};
                    pose.removeScale = 0.4;
                    pose.removeOpacity = 0;
                });
            }
        }

        void sort(double delay) {
            constexpr double pace = 0.62;
            const auto& all = photos.get();
            int kept = 0;
            // Runs from the top of the pile downwards. The test comes before the decrement because
            // the index is unsigned and could not go below zero. The delay grows after each round,
            // so behind the loop it is already one pace past the last photo.
            for (std::size_t i = all.size(); i-- > 0; delay += pace) {
                const auto& photo = all[i];
                after(delay, [photo] {
                    // Firsts go to the right and stay visible. The others go left, where the bin
                    // is, and fade. At scale 0.5 the 300 points become 150 on screen.
                    const double side = photo->isFirst ? 1 : -1;
                    photo->move(Animation::easeInOut(0.25), [&](Pose& pose) {
                        pose.offset = {side * 300, 0};
                        pose.angle = side * 25;
                        pose.removeScale = 0.5;
                        pose.removeOpacity = photo->isFirst ? 1 : 0;
                    });
                });
                // Waits for the 0.25 seconds of the move to the side. The place is handed out now,
                // while scheduling, so the row fills from the left in the order in which the
                // photos leave the pile.
                if (photo->isFirst) after(delay + 0.25, [photo, place = kept++] { putInRow(*photo, place); });
            }
            // With 20 photos and a delay of 0.3, the last one moves at 12.08 seconds, the delay
            // then stands at 12.7, and the collage follows at 12.9.
            after(delay + 0.2, [this] { layOutCollage(); });
        }
        static void putInRow(ClusteredPhoto& photo, int place) {
            // The side is the photo's width on screen, 150 at scale 0.4, so a change to one of
            // them needs the other.
            constexpr double side = 60, gap = 8, below = 175, scale = 0.4;
            // Offsets count from the middle, so half the screen is taken off. On a screen 390
            // wide, place 0 lies at -157 and place 1 at -89.
            const double x = side / 2 + gap + (side + gap) * place - UIScreen::main().bounds().width() / 2;
            photo.move(Animation::easeInOut(0.25), [&](Pose& pose) {
                pose.offset = {x / scale, below / scale};
                pose.removeScale = scale;
                pose.angle = 0;
            });
        }

        // Two large ones above three small ones.
        void layOutCollage() {
            struct Place {
                double scale, width, y;
                // In widths and gaps from the middle.
                double x;
            };
            // Each width is photoWidth at that scale: 120 for 0.8 and 90 for 0.6. The large ones
            // are the first and the last entry, so of five clusters the outer two get them, at 64
            // points left and right of the middle.
            constexpr Place places[]{
                {0.8, 120, -50, -0.5}, {0.6, 90, 92, -1}, {0.6, 90, 92, 0}, {0.6, 90, 92, 1}, {0.8, 120, -50, 0.5}};
            constexpr double gap = 8;
            // Takes the bin away in the alternate way.
            finished = true;
            std::size_t kept = 0;
            for (const auto& photo : photos.get()) {
                if (!photo->isFirst) continue;
                // Beyond five, the rest share place 1, which keeps the index within the table.
                const Place& place = places[kept < std::size(places) ? kept : 1];
                ++kept;
                photo->move(Animation::spring(0.6, 0.85), [&](Pose& pose) {
                    pose.offset = {place.x * (place.width + gap) / place.scale, place.y / place.scale};
                    pose.angle = 0;
                    pose.removeScale = place.scale;
                    pose.removeOpacity = 1;
                });
            }
        }
    };

    View body(const Ref<State>& s) const {
        // Each view is tied to its photo object, so it goes on animating the same photo when the
        // list is drawn again.
        const View photos = ZStack({ForEach(
            s->photos.get(), [](const Ref<ClusteredPhoto>& photo) { return Identity(photo); },
            [](const Ref<ClusteredPhoto>& photo) { return Photo{photo}; })});
        const View bin = when(view.useAlternateAnimation && !s->finished, [] {
            return HStack({Symbol("trash")
                               .foreground(UIColor::white())
                               .padding()
                               .background(Circle().fill(UIColor::named(u"systemRed"_s))),
                           Spacer()})
                .padding();
        });
        return ZStack({View(UIColor()), photos, bin})
            .frame({}, 400)
            .onAppear([s, view = view] { s->start(view); })
            .onDisappear([s] { s->stop(); });
    }
};

} // namespace

View ClusteredExplosionView::body() const {
    return Explosion{*this};
}
