/*
 * Checks that a network file in the documents directory answers before the other ways of finding a
 * subject, and that those step in when it finds nothing or cannot be read. A tiny ONNX graph is
 * put together node by node, and its bytes are written to the path in that directory. The photo
 * has a large blue disc and a small one whose colour varies, so the disc that shows up in the mask
 * tells who answered.
 */
#include "platform/foundation/FileManager.h"
#include "platform/graphics/CGImage.h"
#include "platform/vision/SubjectMask.h"
#include "tests/support/TemporaryHome.h"

#include <QDir>
#include <QFloat16>
#include <QPainter>

#include <gtest/gtest.h>
#include <onnx/onnx_pb.h>

namespace {

using onnx::TensorProto;

// The numbers are stored as they lie in memory, so Number must be the type that the ONNX type code
// names, and the shape must multiply to their count. The weights below are 1 × 3 × 2 × 2 = 12
// numbers of two bytes, 24 bytes in all.
template <typename Number>
void fill(TensorProto& tensor, const char* name, int type, std::initializer_list<int> shape,
          const std::vector<Number>& numbers) {
    tensor.set_name(name);
    tensor.set_data_type(type);
    for (const int size : shape)
        tensor.add_dims(size);
    tensor.set_raw_data(numbers.data(), numbers.size() * sizeof(Number));
}

// Nodes are linked by name alone: an input names a graph input, an initializer or the output of
// another node. ONNX wants them sorted, so call this in the order of the calculation. The node
// belongs to the graph, and the reference is for adding attributes.
onnx::NodeProto& add(onnx::GraphProto& graph, const char* type, std::initializer_list<const char*> inputs,
                     const char* output) {
    auto& node = *graph.add_node();
    node.set_op_type(type);
    for (const char* input : inputs)
        node.add_input(input);
    node.add_output(output);
    return node;
}

void set(onnx::NodeProto& node, const char* name, std::initializer_list<int> numbers) {
    auto& attribute = *node.add_attribute();
    attribute.set_name(name);
    attribute.set_type(onnx::AttributeProto::INTS);
    for (const int number : numbers)
        attribute.add_ints(number);
}

// Built like the large networks that people install - half precision, sizes that are worked out, several answers -
// but all it sees is what is red.
QByteArray networkForRed() {
    onnx::ModelProto model;
    model.set_ir_version(7);
    model.add_opset_import()->set_version(13);
    auto& graph = *model.mutable_graph();
    graph.set_name("red");
    const auto describe = [](onnx::ValueInfoProto& value, const char* name, int channels) {
        value.set_name(name);
        auto& type = *value.mutable_type()->mutable_tensor_type();
        type.set_elem_type(TensorProto::FLOAT);
        for (const int size : {1, channels, 1024, 1024})
            type.mutable_shape()->add_dim()->set_dim_value(size);
    };
    describe(*graph.add_input(), "input", 3);
    describe(*graph.add_output(), "mask", 1);
    describe(*graph.add_output(), "other", 1);

    std::vector<qfloat16> weights;
    // Four equal numbers fill the 2 × 2 kernel of one channel, since the shape puts channels
    // before rows and columns. With the bias, a block of one colour scores 32 × (r - g - b) - 20,
    // so its chance passes one half only where r exceeds g + b by more than .625.
    for (const float weight : {8.f, -8.f, -8.f})
        weights.insert(weights.end(), 4, qfloat16(weight));
    fill(*graph.add_initializer(), "weights", TensorProto::FLOAT16, {1, 3, 2, 2}, weights);
    fill(*graph.add_initializer(), "bias", TensorProto::FLOAT16, {1}, std::vector{qfloat16(-20)});

    add(graph, "Cast", {"input"}, "half");
    // Kernel and stride are both 2, so the blocks do not overlap and 1024 points a side become
    // 512. That is why a Resize has to follow.
    auto& convolution = add(graph, "Conv", {"half", "weights", "bias"}, "small");
    set(convolution, "kernel_shape", {2, 2});
    set(convolution, "strides", {2, 2});
    add(graph, "Shape", {"half"}, "shape");
    auto& constant = *add(graph, "Constant", {}, "side").add_attribute();
    constant.set_name("value");
    constant.set_type(onnx::AttributeProto::TENSOR);
    fill(*constant.mutable_t(), "", TensorProto::INT64, {2}, std::vector<qint64>{1024, 1024});
    add(graph, "Concat", {"shape", "side"}, "size");
    // The empty names stand for optional inputs that are left out, because Resize takes the sizes
    // as its fourth.
    auto& resize = add(graph, "Resize", {"small", "", "", "size"}, "full");
    for (const auto& [name, value] :
         {std::pair("mode", "linear"), std::pair("coordinate_transformation_mode", "pytorch_half_pixel")}) {
        auto& attribute = *resize.add_attribute();
        attribute.set_name(name);
        attribute.set_type(onnx::AttributeProto::STRING);
        attribute.set_s(value);
    }
    add(graph, "Sigmoid", {"full"}, "chances");
    add(graph, "Cast", {"chances"}, "mask");
    // ONNX has no operator of this name. The first case passes only if this second answer does not
    // keep the mask from being worked out.
    add(graph, "Unknown", {"small"}, "other");
    return QByteArray::fromStdString(model.SerializeAsString());
}

// A large blue disc, and a small one of that colour beside it.
Ref<CGImage> discs(const QColor& small) {
    QImage photo(900, 600, QImage::Format_RGB32);
    photo.fill(QColor(150, 160, 140));
    QPainter painter(&photo);
    painter.setPen(Qt::NoPen);
    painter.setBrush(QColor(20, 40, 130));
    painter.drawEllipse(QPoint(400, 300), 190, 190);
    // In the colour of the ground this disc cannot be seen, and the photo shows the blue one
    // alone.
    painter.setBrush(small);
    painter.drawEllipse(QPoint(800, 300), 60, 60);
    painter.end();
    return make<CGImage>(photo);
}

} // namespace

TEST(InstalledNetwork, IsAskedFirstAndTheOthersWhereItHasNoAnswer) {
    // Has to exist before the documents directory is asked for, and lasts until the test ends.
    const TemporaryHome home;
    const QDir documents(FileManager::documentDirectory().toLocalFile());
    ASSERT_TRUE(documents.mkpath("vision"));
    const QUrl file = QUrl::fromLocalFile(documents.filePath("vision/subject.onnx"));
    const QByteArray network = networkForRed();
    const struct {
        const char* what;
        QByteArray file;
        QColor small;
        // Just one of the two is true in each case, so a mask that joined both answers would fail.
        bool seesSmall, seesLarge;
    } cases[] = {{"it sees the red disc", network, Qt::red, true, false},
                 {"nothing is red", network, QColor(150, 160, 140), false, true},
                 {"a file that ends early", network.left(network.size() / 2), QColor(150, 160, 140), false, true},
                 {"no network", "no network", QColor(150, 160, 140), false, true}};
    for (const auto& [what, bytes, small, seesSmall, seesLarge] : cases) {
        SCOPED_TRACE(what);
        FileManager::write(bytes, file);
        const auto mask = subjectMask(discs(small));
        ASSERT_TRUE(mask);
        // The network works on a square of 1024, but the mask must have the photo's own size.
        ASSERT_EQ(mask->width(), 900);
        ASSERT_EQ(mask->height(), 600);
        const auto at = [&](int x, int y) { return int(mask->pixels().constScanLine(y)[x]); };
        EXPECT_EQ(at(800, 300) > 250, seesSmall);
        EXPECT_EQ(at(400, 300) > 250, seesLarge);
        // This is 100 above the centre of the small disc, whose radius is 60, so it is ground in
        // each case.
        EXPECT_LT(at(800, 200), 5);
        EXPECT_LT(at(30, 30), 5);
    }
}
