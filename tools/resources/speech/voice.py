#!/usr/bin/env python3
"""Takes the numbers of the network that hears voices out of its ONNX file.

tools/resources/speech/voice.py silero_vad_v6.onnx resources/speech/voice.bin
"""
import array
import sys

INIT, GRAPH, NODE, ATTRIBUTE_TENSOR, ATTRIBUTE_GRAPH = 5, 7, 1, 5, 6
NUMBERS = (
    ["stft.forward_basis_buffer"]
    + [f"encoder.{i}.reparam_conv.{part}" for i in range(4) for part in ("weight", "bias")]
    + [f"decoder.rnn.{part}" for part in ("weight_ih", "weight_hh", "bias_ih", "bias_hh")]
    + ["decoder.decoder.2.weight", "decoder.decoder.2.bias"]
)


def varint(data, at):
    value = shift = 0
    while True:
        byte = data[at]
        at += 1
        value |= (byte & 127) << shift
        shift += 7
        if byte < 128:
            return value, at


def fields(data):
    at = 0
    while at < len(data):
        key, at = varint(data, at)
        kind = key & 7
        if kind == 0:
            value, at = varint(data, at)
        else:
            length, at = varint(data, at) if kind == 2 else ({5: 4, 1: 8}[kind], at)
            value = data[at : at + length]
            at += length
        yield key >> 3, value


def tensor(data):
    """Its name and its numbers."""
    name, numbers = "", b""
    for field, value in fields(data):
        if field == 8:
            name = value.decode()
        elif field in (4, 9):
            numbers += value
    return name, numbers


def collect(graph, found):
    for field, value in fields(graph):
        if field == INIT:
            name, numbers = tensor(value)
            found.setdefault(name, numbers)
        if field != NODE:
            continue
        node = list(fields(value))
        output = next((text.decode() for part, text in node if part == 2), "")
        for attribute in (text for part, text in node if part == 5):
            for part, inner in fields(attribute):
                if part == ATTRIBUTE_TENSOR:
                    found.setdefault(output, tensor(inner)[1])
                elif part == ATTRIBUTE_GRAPH:
                    collect(inner, found)


def main(source, target):
    found = {}
    with open(source, "rb") as file:
        for field, value in fields(file.read()):
            if field == GRAPH:
                collect(value, found)
    # The half that is for 16,000 samples a second.
    by_name = {
        name.split("__Inline_0__")[-1]: numbers for name, numbers in found.items() if "then_branch__Inline_0__" in name
    }
    numbers = array.array("f")
    for name in NUMBERS:
        numbers.frombytes(by_name[name])
    with open(target, "wb") as file:
        file.write(numbers.tobytes())


main(*sys.argv[1:])
