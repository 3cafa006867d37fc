// What is said in a recording, a sentence a line: start and end in seconds, then the text.
//     vantile-listener MODEL SOUND LANGUAGE
// SOUND holds samples of 32-bit floats, 16,000 a second and nothing else. LANGUAGE is a code like "de".
//     vantile-listener --languages
// tells all codes. `tools/speech` builds it.
#include <ggml-backend.h>
#include <whisper.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string_view>
#include <thread>
#include <vector>

namespace {

constexpr int rate = 16000;

std::vector<float> readSound(const char* path) {
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    std::vector<float> sound(file ? std::size_t(file.tellg()) / sizeof(float) : 0);
    file.seekg(0);
    file.read(reinterpret_cast<char*>(sound.data()), std::streamsize(sound.size() * sizeof(float)));
    return sound;
}

bool isSilent(const std::vector<float>& sound, double start, double end) {
    // Where nothing is heard, the engine may invent words.
    constexpr double silence = 0.001;
    const auto sampleAt = [&](double time) { return std::min(sound.size(), std::size_t(std::max(0.0, time) * rate)); };
    double sum = 0;
    for (std::size_t i = sampleAt(start); i < sampleAt(end); ++i)
        sum += double(sound[i]) * double(sound[i]);
    return sum <= silence * silence * double(sampleAt(end) - sampleAt(start));
}

// The engine hears half a minute at a time. Before the next one, the sentences of the last are ready.
struct Listener {
    const std::vector<float>& sound;
    int told = 0;

    void tell(whisper_context* engine) {
        for (; told < whisper_full_n_segments(engine); ++told) {
            const double start = double(whisper_full_get_segment_t0(engine, told)) / 100,
                         end = double(whisper_full_get_segment_t1(engine, told)) / 100;
            if (!isSilent(sound, start, end))
                std::printf("%.2f %.2f %s\n", start, end, whisper_full_get_segment_text(engine, told));
        }
        std::fflush(stdout);
    }
};

} // namespace

int main(int count, char** arguments) {
    if (count == 2 && arguments[1] == std::string_view("--languages")) {
        for (int i = 0; i <= whisper_lang_max_id(); ++i)
            std::puts(whisper_lang_str(i));
        return 0;
    }
    if (count != 4) return std::fputs("vantile-listener MODEL SOUND LANGUAGE, or --languages\n", stderr), 2;
    whisper_log_set([](ggml_log_level, const char*, void*) {}, nullptr);
    if (whisper_lang_id(arguments[3]) < 0) return std::fprintf(stderr, "Unknown language %s\n", arguments[3]), 1;

    // Those for each kind of processor lie beside this program.
    ggml_backend_load_all_from_path(std::filesystem::canonical("/proc/self/exe").parent_path().c_str());
    whisper_context_params how = whisper_context_default_params();
    how.use_gpu = false;
    how.flash_attn = true;
    whisper_context* const engine = whisper_init_from_file_with_params(arguments[1], how);
    if (!engine) return std::fprintf(stderr, "%s is no speech model\n", arguments[1]), 1;

    whisper_full_params task = whisper_full_default_params(WHISPER_SAMPLING_GREEDY);
    task.n_threads = std::clamp(int(std::thread::hardware_concurrency()) / 2, 1, 8);
    task.language = whisper_is_multilingual(engine) ? arguments[3] : "en";
    task.print_progress = task.print_timestamps = false;
    task.suppress_nst = true; // no notes such as "[Music]"
    task.n_max_text_ctx = 0;  // so that a mistake cannot feed itself
    std::vector<float> sound = readSound(arguments[2]);
    sound.resize(std::max(sound.size(), std::size_t(rate)));
    Listener listener{sound};
    task.encoder_begin_callback_user_data = &listener;
    task.encoder_begin_callback = [](whisper_context* engine, whisper_state*, void* listener) {
        static_cast<Listener*>(listener)->tell(engine);
        return true;
    };
    const int failure = whisper_full(engine, task, sound.data(), int(sound.size()));
    listener.tell(engine);
    whisper_free(engine);
    return failure ? 1 : 0;
}
