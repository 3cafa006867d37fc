/*
 * Rewrites an ONNX network, whose weights may be in half precision, as one of single precision
 * with a fixed input side, and hands it to OpenCV. Rewriting first notes which node makes which
 * answer, then walks back from the output to find the nodes needed, and then copies these in their
 * old order. On the way casts are skipped by renaming inputs, and the width of each answer is
 * tracked, since a Resize to a fixed size has to become one by a factor.
 */
#include "platform/vision/FloatNetwork.h"

#include "platform/foundation/Bundle.h"
#include "platform/foundation/Error.h"

#include <QFile>
#include <QUrl>

#include <onnx/onnx_pb.h>

#include <cstring>
#include <limits>
#include <map>
#include <set>

using namespace Qt::StringLiterals;

namespace {

using onnx::GraphProto;
using onnx::NodeProto;
using onnx::TensorProto;

[[noreturn]] void refuse(const char* reason) {
    throw Error(u"Vision"_s, 2, u"This is no network for cutting out: %1"_s.arg(reason));
}

void makeFloat(TensorProto& tensor) {
    if (tensor.data_type() != TensorProto::FLOAT16) return;
    std::string halves = tensor.raw_data();
    cv::Mat floats;
    // The matrix only wraps the bytes, so the copy in `halves` has to live until the conversion is
    // done. Six bytes are three values and become twelve bytes.
    cv::Mat(1, int(halves.size() / 2), CV_16F, halves.data()).convertTo(floats, CV_32F);
    tensor.set_raw_data(floats.data, floats.total() * sizeof(float));
    tensor.set_data_type(TensorProto::FLOAT);
}

int number(const NodeProto& node, std::string_view name, int fallback) {
    for (const auto& attribute : node.attribute())
        if (attribute.name() == name) return int(attribute.ints_size() > 0 ? attribute.ints(0) : attribute.i());
    return fallback;
}

class Rewriting {
public:
    explicit Rewriting(GraphProto& graph)
        : graph(graph) {
        if (graph.input_size() == 0 || graph.output_size() == 0) refuse("it has no input or no output.");
        for (const NodeProto& node : graph.node()) {
            // A cast is noted as a way from its output back to its input, which is what source()
            // follows.
            if (node.input_size() > 0 && node.op_type() == "Cast") sources[node.output(0)] = node.input(0);
            for (const auto& output : node.output())
                makers[output] = &node;
        }
    }

    GraphProto result(int side) {
        const std::string& input = graph.input(0).name();
        const std::string answer = source(graph.output(0).name());
        findNeeded(answer);

        GraphProto made;
        made.set_name("subject");
        const auto& shape = graph.input(0).type().tensor_type().shape();
        const auto taught = shape.dim_size() == 4 ? shape.dim(3).dim_value() : 0;
        sides[input] = taught > 0 ? double(taught) : 1024;
        // The old order has to stay: ONNX wants makers before users, and add() needs the width of
        // an input before that of its output.
        for (const NodeProto& node : graph.node())
            if (needed.contains(&node)) add(node, made);

        std::set<std::string> used;
        // Collected from the rewritten nodes, as their inputs have new names. Weights that only
        // dropped nodes used are left behind.
        for (const NodeProto& node : made.node())
            used.insert(node.input().begin(), node.input().end());
        for (TensorProto& tensor : *graph.mutable_initializer()) {
            if (!used.contains(tensor.name())) continue;
            makeFloat(tensor);
            // Moves the weights out without a copy and leaves the given graph without them, so a
            // result can be made only once.
            made.add_initializer()->Swap(&tensor);
        }
        const auto channels = shape.dim_size() == 4 ? int(shape.dim(1).dim_value()) : 0;
        describe(*made.add_input(), input, channels > 0 ? channels : 3, side);
        describe(*made.add_output(), answer, 1, side);
        return made;
    }

private:
    // Casts only lead from one precision to the other: nothing is left of them.
    const std::string& source(const std::string& name) const {
        const std::string* found = &name;
        // A chain without a loop passes each cast once at most. With two casts the third look
        // finds the end, and needing more means going round in a circle.
        for (std::size_t i = 0; i <= sources.size(); ++i) {
            const auto before = sources.find(*found);
            if (before == sources.end()) return *found;
            found = &before->second;
        }
        refuse("it refers to itself.");
    }

    static bool hasWorkedOutSize(const NodeProto& node) { return node.op_type() == "Resize" && node.input_size() == 4; }

    void findNeeded(const std::string& answer) {
        std::vector<std::string> open{answer};
        while (!open.empty()) {
            const auto maker = makers.find(open.back());
            open.pop_back();
            // A name without a maker is an input or a weight. A node met before is not followed
            // again, which also ends the walk if the graph has a loop.
            if (maker == makers.end() || !needed.insert(maker->second).second) continue;
            const NodeProto& node = *maker->second;
            // Of a Resize with a size only the picture is followed, so the nodes that work out its
            // size drop out of the new graph.
            for (int i = 0; i < (hasWorkedOutSize(node) ? 1 : node.input_size()); ++i)
                open.push_back(source(node.input(i)));
        }
    }

    // The last number of a size that is joined from the batch and a constant.
    double targetSide(const NodeProto& resize) const {
        const auto joined = makers.find(source(resize.input(3)));
        if (joined == makers.end() || joined->second->input_size() < 2) refuse("a size is missing.");
        const auto constant = makers.find(source(joined->second->input(1)));
        if (constant == makers.end() || constant->second->attribute_size() == 0) refuse("a size is missing.");
        const TensorProto& size = constant->second->attribute(0).t();
        // ONNX keeps such numbers either in a typed list or as raw bytes. From the bytes the last
        // eight are copied, which needs no alignment.
        if (size.int64_data_size() > 0) return double(size.int64_data(size.int64_data_size() - 1));
        qint64 last = 0;
        if (size.raw_data().size() < sizeof(last)) refuse("a size is missing.");
        std::memcpy(&last, size.raw_data().data() + size.raw_data().size() - sizeof(last), sizeof(last));
        return double(last);
    }

    void add(const NodeProto& original, GraphProto& made) {
        NodeProto node = original;
        for (auto& input : *node.mutable_input())
            input = source(input);
        for (auto& attribute : *node.mutable_attribute())
            if (attribute.has_t()) makeFloat(*attribute.mutable_t());

        double side = node.input_size() > 0 ? sides[node.input(0)] : 0;
        if (node.op_type() == "Conv" || node.op_type() == "MaxPool") {
            const int kernel = number(node, "kernel_shape", 1), dilation = number(node, "dilations", 1);
            // The usual formula for a sliding window. From 1024 with kernel 3, padding 1 and
            // stride 2 it is (1024 + 2 - 2 - 1) / 2 = 511.5, rounded down and plus one 512. The
            // first padding stands for both sides.
            const double steps =
                (side + 2 * number(node, "pads", 0) - dilation * (kernel - 1) - 1) / number(node, "strides", 1);
            side = (number(node, "ceil_mode", 0) ? std::ceil(steps) : std::floor(steps)) + 1;
        } else if (hasWorkedOutSize(node)) {
            const double target = targetSide(original);
            if (side <= 0 || target <= 0) refuse("a size is missing.");
            // A fixed size fits only the width the network was taught with; a factor fits every
            // width. An answer of 32 that is brought to 64 gets 2, and with a smaller input the
            // same node makes 8 of 4.
            const std::array factors{1.f, 1.f, float(target / side), float(target / side)};
            side = target;
            TensorProto& scales = *made.add_initializer();
            scales.set_name(node.output(0) + "_factors");
            scales.set_data_type(TensorProto::FLOAT);
            scales.add_dims(int(factors.size()));
            scales.set_raw_data(factors.data(), sizeof(factors));
            const std::string input = node.input(0);
            node.clear_input();
            // Resize takes picture, region, factors: the empty name leaves out the region. The
            // picture's name was copied because clearing the inputs destroys it.
            for (const auto& name : {input, std::string(), scales.name()})
                node.add_input(name);
        }
        // Nodes of other kinds pass on the width of their first input unchanged.
        for (const auto& output : node.output())
            sides[output] = side;
        made.add_node()->Swap(&node);
    }

    static void describe(onnx::ValueInfoProto& value, const std::string& name, int channels, int side) {
        value.set_name(name);
        auto& type = *value.mutable_type()->mutable_tensor_type();
        type.set_elem_type(TensorProto::FLOAT);
        for (const int size : {1, channels, side, side})
            type.mutable_shape()->add_dim()->set_dim_value(size);
    }

    GraphProto& graph;
    std::map<std::string, std::string> sources;
    std::map<std::string, const NodeProto*> makers;
    std::set<const NodeProto*> needed;
    // How wide each answer is for the pictures that the network was taught with.
    std::map<std::string, double> sides;
};

} // namespace

std::string floatNetwork(const QByteArray& bytes, int side) {
    onnx::ModelProto original, made;
    const bool isWhole = bytes.size() <= std::numeric_limits<int>::max() &&
                         original.ParseFromArray(bytes.constData(), int(bytes.size()));
    if (!isWhole) refuse("it cannot be read.");
    *made.mutable_graph() = Rewriting(*original.mutable_graph()).result(side);
    made.set_ir_version(7);
    // The nodes keep their attributes, so they must mean the same in operator set 13.
    made.add_opset_import()->set_version(13);
    return made.SerializeAsString();
}

cv::dnn::Net shippedNetwork(const QString& name, int side) {
    const auto url = Bundle::main().url(name, u"onnx"_s, u"vision"_s);
    QFile file(url ? url->toLocalFile() : QString());
    // A missing file gives no bytes, and these are refused later for having no input, so it needs
    // no case of its own.
    const QByteArray bytes = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    cv::dnn::Net network;
    try {
        const std::string floats = floatNetwork(bytes, side);
        network = cv::dnn::readNetFromONNX(floats.data(), floats.size());
    } catch (const std::exception&) {
        // A network left empty here leads to the Error below, which says by name which one failed.
        network = {};
    }
    if (network.empty()) throw Error(u"Vision"_s, 1, u"The network \"%1\" cannot be read."_s.arg(name));
    return network;
}
