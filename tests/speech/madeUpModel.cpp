/*
 * Writes a complete model file into memory, whose weights are made by rule so that a decoder says
 * a given text whatever it hears. The text becomes a row of tokens, and each position in that row
 * gets a random mark. The same mark goes into the position's embedding and into the embedding of
 * the token that should follow, so that the two match best. The other weights are neutral: zeros,
 * and ones for the norms. The writer only appends, so the order of the calls is the layout of the
 * file.
 */
#include "tests/speech/madeUpModel.h"

#include <cmath>
#include <cstdint>
#include <cstring>
#include <functional>
#include <map>
#include <random>
#include <vector>

namespace {

constexpr int state = 96, heads = 6, layers = 4, soundFrames = 1500, textLength = 448, bands = 80;
// Tokens: texts come first, then the engine's own signs.
constexpr int vocabulary = 51865, endOfText = 50257, english = 50259, zeroSeconds = 50364, blank = 220,
              firstWord = 1000;

using Values = std::function<float(std::size_t)>;

// Ordinary numbers only; too small ones become 0.
std::uint16_t half(float value) {
    std::uint32_t bits = 0;
    std::memcpy(&bits, &value, sizeof bits);
    // The exponent's bias changes from 127 to 15, hence 112. For 1.0 it is 127 - 112 = 15, which
    // gives 0x3C00. The fraction is cut from 23 bits to 10, not rounded.
    const int exponent = int(bits >> 23 & 255) - 112;
    return exponent <= 0 ? 0 : std::uint16_t((bits >> 16 & 0x8000) | unsigned(exponent << 10) | (bits >> 13 & 1023));
}

class Writer {
public:
    void number(std::int32_t value) { file.append(reinterpret_cast<const char*>(&value), sizeof value); }
    void text(const QByteArray& text) {
        number(int(text.size()));
        file += text;
    }
    // `weights` are stored as halves.
    void tensor(const QByteArray& name, const std::vector<int>& size, bool isWeight, const Values& value) {
        // The sides and the length of the name come before the name, and the numbers last. No
        // total is stored: a reader gets it as the product of the sides.
        number(int(size.size()));
        number(int(name.size()));
        number(isWeight);
        std::size_t count = 1;
        for (const int side : size) {
            number(side);
            count *= std::size_t(side);
        }
        file += name;
        // The first side runs fastest: with {state, n}, index i is component i % state of row i /
        // state. The functions handed in below count on this.
        for (std::size_t i = 0; i < count; ++i) {
            const float whole = value(i);
            const std::uint16_t part = half(whole);
            file.append(isWeight ? reinterpret_cast<const char*>(&part) : reinterpret_cast<const char*>(&whole),
                        isWeight ? sizeof part : sizeof whole);
        }
    }

    QByteArray file;
};

float zero(std::size_t) {
    return 0;
}
float one(std::size_t) {
    return 1;
}

void addBlock(Writer& writer, const QByteArray& name, bool isDecoder) {
    // A decoder block has a second attention, which looks at the sound; its tensors have the same
    // shapes as the first.
    for (const char* attention : isDecoder ? std::vector{"attn", "cross_attn"} : std::vector{"attn"}) {
        const QByteArray part = name + attention;
        writer.tensor(part + "_ln.weight", {state}, false, one);
        writer.tensor(part + "_ln.bias", {state}, false, zero);
        writer.tensor(part + ".query.weight", {state, state}, true, zero);
        writer.tensor(part + ".query.bias", {state}, false, zero);
        // The key has weights but no bias, unlike query, value and out.
        writer.tensor(part + ".key.weight", {state, state}, true, zero);
        for (const char* kind : {".value", ".out"}) {
            writer.tensor(part + kind + ".weight", {state, state}, true, zero);
            writer.tensor(part + kind + ".bias", {state}, false, zero);
        }
    }
    writer.tensor(name + "mlp_ln.weight", {state}, false, one);
    writer.tensor(name + "mlp_ln.bias", {state}, false, zero);
    writer.tensor(name + "mlp.0.weight", {state, 4 * state}, true, zero);
    writer.tensor(name + "mlp.0.bias", {4 * state}, false, zero);
    writer.tensor(name + "mlp.2.weight", {4 * state, state}, true, zero);
    writer.tensor(name + "mlp.2.bias", {state}, false, zero);
}

} // namespace

QByteArray madeUpModel(const QStringList& words, double end) {
    // What follows each position: the language, the task, when it begins, the words, when it ends.
    std::vector<int> said{english, 0, zeroSeconds};
    // Word i is token 1000 + i. With the five signs around them, the words have to fit into the
    // 448 positions, so there may be 443 at most.
    for (int i = 0; i < words.size(); ++i)
        said.push_back(firstWord + i);
    // Time tokens go in steps of 0.02 s: an end at 2.5 s is 125 steps, so token 50364 + 125 =
    // 50489.
    said.push_back(zeroSeconds + int(std::lround(end * 50)));
    said.push_back(endOfText);

    Writer writer;
    // The sound half and the text half get the same width, heads and layers.
    for (const int value : {0x67676d6c, vocabulary, soundFrames, state, heads, layers, textLength, state, heads, layers,
                            bands, 1, bands, 201})
        writer.number(value);
    // A table of 80 times 201 numbers, all zero; four zero bytes are the same as an integer and as
    // a float.
    for (int i = 0; i < bands * 201; ++i)
        writer.number(0);
    // The count of texts, then as many texts. Tokens from 50257 on get none.
    writer.number(endOfText);
    for (int i = 0; i < endOfText; ++i) {
        const bool isWord = i >= firstWord && i < firstWord + words.size();
        // Words carry the blank before them, so the texts join into a sentence. The filler "?"
        // with a number keeps each unused text different.
        writer.text(i == blank ? QByteArray(" ")
                    : isWord   ? " " + words[i - firstWord].toUtf8()
                               : "?" + QByteArray::number(i));
    }

    // Each position bears a mark of its own, which is that of the token that follows.
    std::mt19937 random(1);
    // Marks are rows of 96 signs. One multiplied with itself sums to 96, while two different ones
    // nearly cancel out. The fixed seed gives the same marks in each run.
    std::vector<std::vector<float>> marks(said.size(), std::vector<float>(state));
    for (auto& mark : marks) {
        for (float& value : mark)
            value = random() & 1 ? 1.f : -1.f;
    }
    std::map<int, std::vector<float>> tokens;
    for (std::size_t i = 0; i < said.size(); ++i) {
        auto& token = tokens[said[i]];
        // New rows are filled with zeros, while a row already there is kept. With `end` 0 the
        // beginning and the end are one token, which then gathers both marks.
        token.resize(state);
        // Scaled so that a mark of ones and its token give 96 * 20 / 96 = 20, far above the rest.
        // Token 0 is left at zero, so it is favoured nowhere.
        for (std::size_t j = 0; j < state && said[i]; ++j)
            token[j] += marks[i][j] * 20 / state;
    }

    writer.tensor("encoder.positional_embedding", {state, soundFrames}, false, zero);
    writer.tensor("encoder.conv1.weight", {3, bands, state}, true, zero);
    writer.tensor("encoder.conv1.bias", {1, state}, false, zero);
    writer.tensor("encoder.conv2.weight", {3, state, state}, true, zero);
    writer.tensor("encoder.conv2.bias", {1, state}, false, zero);
    writer.tensor("encoder.ln_post.weight", {state}, false, one);
    writer.tensor("encoder.ln_post.bias", {state}, false, zero);
    // The factor 10 makes the position outweigh the embedding of the token standing there, whose
    // components are about 0.2 in size.
    writer.tensor("decoder.positional_embedding", {state, textLength}, false,
                  [&](std::size_t i) { return i / state < marks.size() ? 10 * marks[i / state][i % state] : 0; });
    writer.tensor("decoder.token_embedding.weight", {state, vocabulary}, true, [&](std::size_t i) {
        const auto token = tokens.find(int(i / state));
        return token == tokens.end() ? 0 : token->second[i % state];
    });
    writer.tensor("decoder.ln.weight", {state}, false, one);
    writer.tensor("decoder.ln.bias", {state}, false, zero);
    for (const char* part : {"encoder", "decoder"}) {
        for (int layer = 0; layer < layers; ++layer)
            addBlock(writer, part + (".blocks." + QByteArray::number(layer) + '.'), *part == 'd');
    }
    return writer.file;
}
