"""Teaches a network to see the thing that a photo is about: learn.py FOLDER NETWORK.onnx MINUTES

Most lessons are photos that never were: a thing stands on a ground of its own, with floor, shadow, light, blur and noise.
FOLDER holds what `make-lessons` made, and the trunk. The network goes on from its file; without one, that for subjects begins
anew. `make` does all of it.
"""
import collections
import copy
import math
import multiprocessing
import os
import sys
import time

import cv2
import numpy as np
import onnx
import torch
import torch.nn.functional as F
from onnx import TensorProto, numpy_helper
from torch import nn

from trunk import Trunk

SIDE = 256
LEARNERS = 2


def step(before, after, stride=1, size=3):
    return nn.Sequential(nn.Conv2d(before, after, size, stride, size // 2, bias=False), nn.BatchNorm2d(after))


class Block(nn.Module):
    def __init__(self, width):
        super().__init__()
        self.first, self.second = step(width, width), step(width, width)

    def forward(self, x):
        return F.relu(x + self.second(F.relu(self.first(x))))


def blocks(width, count):
    return nn.Sequential(*(Block(width) for _ in range(count)))


def coarser(network, x):
    """What a network sees in ever coarser steps."""
    seen = []
    for down, think in zip(network.down, network.think):
        x = think(F.relu(down(x)))
        seen.append(x)
    return seen


def with_whole(network, x):
    """With an eye on all of the picture."""
    return x * torch.sigmoid(network.whole(F.adaptive_avg_pool2d(x, 1)))


class Network(nn.Module):
    """Joins what a trunk that knows things sees at each stride, from the coarsest to the points. The last sigmoid is in the file only."""

    seen = (16, 24 + 128, 32, 88, 480)
    widths = (16, 32, 48, 64, 96)

    def __init__(self, trunk):
        super().__init__()
        self.trunk = Trunk(trunk)
        widths = self.widths
        self.take = nn.ModuleList(step(a, b, 1, 1) for a, b in zip(self.seen, widths))
        self.whole = nn.Sequential(nn.Conv2d(widths[-1], widths[-1], 1), nn.ReLU(), nn.Conv2d(widths[-1], widths[-1], 1))
        self.up = nn.ModuleList(step(b, a, 1, 1) for a, b in zip(widths, widths[1:]))
        self.join = nn.ModuleList(blocks(width, count) for width, count in zip(widths, (1, 1, 1, 2, 2)))
        self.fine, self.last = step(3, 8), step(widths[0], 8)
        self.answer = nn.Conv2d(8, 1, 3, 1, 1)

    def take_up(self, path):
        held = {tensor.name.removeprefix('network.'): numpy_helper.to_array(tensor).astype(np.float32)
                for tensor in onnx.load(path).graph.initializer}
        own = self.state_dict()
        self.load_state_dict(own | {name: torch.from_numpy(held[name].copy()) for name in own if name in held})

    def forward(self, picture):
        parts = self.trunk(picture * 255)
        parts[1] = torch.cat((parts[1], parts.pop()), 1)
        seen = [take(part) for take, part in zip(self.take, parts)]
        x = self.join[-1](with_whole(self, F.relu(seen[-1])))
        for i in reversed(range(len(seen) - 1)):
            x = self.join[i](F.relu(wider(self.up[i](x)) + seen[i]))
        return self.answer(F.relu(wider(self.last(x)) + self.fine(picture * 4 - 2)))


def wider(x):
    return F.interpolate(x, scale_factor=2, mode='bilinear', align_corners=False)


class Answering(nn.Module):
    def __init__(self, network):
        super().__init__()
        self.network = network

    def forward(self, picture):
        return torch.sigmoid(self.network(picture))


class Small(nn.Module):
    """`things.onnx`: runs the graph of its file, which keeps its form. The last sigmoid is left out."""

    def __init__(self, path):
        super().__init__()
        self.model = onnx.load(path)
        self.weights = nn.ParameterDict()
        self.constants = {}
        for tensor in self.model.graph.initializer:
            values = torch.tensor(numpy_helper.to_array(tensor).copy())
            if values.dtype == torch.float32 and values.numel() and tensor.name[0] in 'wb':
                self.weights[tensor.name] = nn.Parameter(values)
            else:
                self.constants[tensor.name] = values

    def forward(self, picture):
        graph = self.model.graph
        values = {graph.input[0].name: picture}
        for node in graph.node:
            given = [values[k] if k in values else self.weights[k] if k in self.weights else self.constants[k]
                     for k in node.input if k in values or k in self.weights or k in self.constants]
            options = {a.name: list(a.ints) or (a.f if a.type == 1 else a.i) for a in node.attribute}
            values[node.output[0]] = self.step(node, given, options)
        return values[graph.output[0].name]

    def step(self, node, given, options):
        kind = node.op_type
        if kind == 'Conv':
            top, left, bottom, right = options.get('pads', [0] * 4)
            return F.conv2d(F.pad(given[0], (left, right, top, bottom)), *given[1:], stride=options.get('strides', 1),
                            dilation=options.get('dilations', 1), groups=options.get('group', 1))
        if kind == 'ConvTranspose':
            return F.conv_transpose2d(*given, stride=options['strides'])
        if kind == 'Sigmoid':
            return given[0] if node.output[0] == self.model.graph.output[0].name else torch.sigmoid(given[0])
        if kind == 'HardSigmoid':
            return (given[0] * options['alpha'] + options['beta']).clamp(0, 1)
        if kind == 'Resize':
            return F.interpolate(given[0], scale_factor=2, mode='bilinear', align_corners=False)
        return {'Relu': lambda: F.relu(given[0]), 'Mul': lambda: given[0] * given[1], 'Add': lambda: given[0] + given[1],
                'GlobalAveragePool': lambda: given[0].mean((2, 3), keepdim=True)}[kind]()

    def save(self, path):
        for tensor in self.model.graph.initializer:
            if tensor.name in self.weights:
                tensor.CopyFrom(numpy_helper.from_array(self.weights[tensor.name].detach().numpy(), tensor.name))
        onnx.save(self.model, path)


def halve(tensor):
    if tensor.data_type == TensorProto.FLOAT:
        tensor.CopyFrom(numpy_helper.from_array(numpy_helper.to_array(tensor).astype(np.float16), tensor.name))


def save(network, out):
    network.save(out) if isinstance(network, Small) else export(Answering(network), (3, SIDE), out, learnsOn=True)


def keep(network, state):
    torch.save(network.state_dict(), state + '.new')
    os.replace(state + '.new', state)


def export(network, size, out, opset=11, learnsOn=False):
    """The file has half precision, which is half the size. One that learns on has all weights under their names."""
    network = copy.deepcopy(network).eval().to(memory_format=torch.contiguous_format)
    begun = out + '.new'
    torch.onnx.export(network, torch.zeros(1, *size, size[-1]), begun, opset_version=opset, input_names=['picture'], output_names=['answer'],
                      training=torch.onnx.TrainingMode.PRESERVE if learnsOn else torch.onnx.TrainingMode.EVAL)
    model = onnx.load(begun)
    graph = model.graph
    factors = {name for node in graph.node if node.op_type == 'Resize' for name in node.input[1:]}
    for tensor in graph.initializer:
        halve(tensor)
    for node in graph.node:
        if node.op_type == 'Constant' and node.output[0] not in factors:
            halve(node.attribute[0].t)
    for value in (graph.input[0], graph.output[0]):
        value.type.tensor_type.elem_type = TensorProto.FLOAT16
    del graph.value_info[:]
    onnx.save(model, begun)
    os.replace(begun, out)


def take_back(network, path, pictures):
    """Gives a network that has lost its state the weights of its file, where a step and its norm are one. The norms learn what is
    usual from some pictures. What has no steps of its own, such as a trunk, stays as it is."""
    graph = onnx.load(path).graph
    values = {tensor.name: torch.from_numpy(numpy_helper.to_array(tensor).astype(np.float32)) for tensor in graph.initializer}
    kept = iter([node.input[1:] for node in graph.node if node.op_type == 'Conv' and '/trunk/' not in node.name])
    offset = None

    def fill(conv, _):
        nonlocal offset
        weight, offset = (values[name] for name in next(kept))
        conv.weight.copy_(weight)
        if conv.bias is not None:
            conv.bias.copy_(offset)

    def follow_usual(norm, given):
        mean, spread = given[0].mean((0, 2, 3)), given[0].var((0, 2, 3))
        norm.running_mean.copy_(mean)
        norm.running_var.copy_(spread)
        norm.weight.copy_(torch.sqrt(spread + norm.eps))
        norm.bias.copy_(offset + mean)

    hooks = [part.register_forward_pre_hook(fill if isinstance(part, nn.Conv2d) else follow_usual)
             for part in network.modules() if isinstance(part, (nn.Conv2d, nn.BatchNorm2d))]
    with torch.no_grad():
        network.eval()(pictures)
        network.train()
    for hook in hooks:
        hook.remove()


rng = np.random.default_rng(1)
noise = rng.standard_normal(1 << 21, np.float32)
side = SIDE
down = across = np.zeros(0)


def set_side(points):
    global side, down, across
    side = points
    line = np.linspace(-1, 1, points, dtype=np.float32)
    down, across = np.repeat(line[:, None], points, 1), np.repeat(line[None], points, 0)


def between(low, high):
    return float(rng.uniform(low, high))


def chance(part):
    return rng.random() < part


def raw(name, size, depth):
    return np.memmap(f'{sys.argv[1]}/{name}', np.uint8, 'r').reshape(-1, size, size, depth)


def one_of(pictures):
    return np.array(pictures[rng.integers(len(pictures))])


def blurred(picture, sigma):
    return picture if sigma < .3 else cv2.GaussianBlur(picture, (0, 0), sigma, borderType=cv2.BORDER_REPLICATE)


def rising(values):
    return .5 + .5 * np.tanh(values / 2)


def clouds(finest, roughness=.5):
    """Noise that is coarse and fine at once, from about -1 to 1."""
    result, strength, cells = np.zeros((side, side), np.float32), 1., int(rng.integers(2, 5))
    while cells < finest:
        result += strength * cv2.resize(rng.standard_normal((cells, cells)).astype(np.float32), (side, side), interpolation=cv2.INTER_CUBIC)
        strength, cells = strength * roughness, cells * 2
    return result * .7


def ridge():
    """A line with peaks and small teeth, as far lands have it."""
    result, cells = np.zeros(side, np.float32), int(rng.integers(2, 6))
    rough, strength = between(.35, .8), 1.
    while cells < side / 2:
        result += strength * np.interp(np.linspace(0, cells, side), np.arange(cells + 1), rng.standard_normal(cells + 1))
        strength, cells = strength * rough, cells * 2
    return result[None]


def toned(picture, strength):
    """Bytes in another light: brightness, contrast, tint and strength of the colours."""
    line = (np.arange(256, dtype=np.float32) / 255) ** (2 ** between(-.5 * strength, .5 * strength))
    line = line * between(1 - .25 * strength, 1 + .2 * strength) + between(-.06, .06) * strength
    tints = np.diag([between(1 - .2 * strength, 1 + .2 * strength) for _ in range(3)])
    colors = between(1 - .5 * strength, 1 + .5 * strength)
    mixed = (colors * np.eye(3) + (1 - colors) / 3) @ tints
    return np.clip(cv2.transform(cv2.LUT(picture, line.astype(np.float32)), mixed), 0, 1)


def wallpaper():
    """Dots or stripes."""
    cells, wide = rng.integers(4, 24), between(.1, .35)
    u, v = (across + 1) * cells / 2, (down + 1) * cells / 2
    u = u + .5 * (np.floor(v) % 2) * chance(.5)
    there = np.hypot(u % 1 - .5, v % 1 - .5) - wide if chance(.6) else np.abs(u % 1 - .5) - wide
    first, second = (rng.random(3, np.float32) * .5 + between(0, .5) for _ in range(2))
    part = rising(there * side / cells * 2)[..., None] * between(.15, 1)
    return (first + (second - first) * part) * (1 + across * between(-.2, .2) + down * between(-.2, .2))[..., None]


def ground():
    if chance(.1):
        return wallpaper().astype(np.float32)
    kind = rng.random()
    if kind < .1:  # a wall, a cloth: one colour that runs into another
        edge = rising((across * between(-1, 1) + down * between(-1, 1) + between(-.5, .5)) * between(.5, 3))[..., None]
        first, second = (rng.random(3, np.float32) * between(.3, 1) for _ in range(2))
        return first * edge + (second if chance(.4) else np.clip(first * between(.5, 1.3), 0, 1)) * (1 - edge)
    if kind < .2:  # the sky, with clouds or without
        high, low = np.array([between(.05, .5), between(.25, .7), between(.5, 1)]), np.array([between(.5, 1), between(.6, 1), between(.7, 1)])
        part = np.clip(.5 + down * between(0, .6), 0, 1)[..., None]
        white = rising((clouds(60, .6) + between(-2, .5)) * between(1, 6))[..., None] * between(0, 1)
        return np.clip((high * (1 - part) + low * part) * (1 - white) + white * between(.7, 1), 0, 1).astype(np.float32)
    size = int(between(160, 640))
    y, x = rng.integers(0, 641 - size, 2)
    picture = np.array(grounds[rng.integers(len(grounds)), y:y + size, x:x + size])
    picture = cv2.resize(picture, (side, side), interpolation=cv2.INTER_AREA if size > side else cv2.INTER_LINEAR)
    if chance(.5):
        picture = picture[:, ::-1]
    return toned(np.ascontiguousarray(picture[..., rng.permutation(3)] if chance(.07) else picture), .9)


def solid(drawings):
    """Without those that are lines alone: what they enclose would count as ground."""
    def isSolid(there):
        points = (there > 127).astype(np.uint8)
        outlines, _ = cv2.findContours(points, cv2.RETR_EXTERNAL, cv2.CHAIN_APPROX_NONE)
        return points.sum() > .7 * sum(map(cv2.contourArea, outlines))
    return drawings[[i for i in range(len(drawings)) if isSolid(np.array(drawings[i, ..., 4]))]]


def alone(photo):
    """What a photo is about, without its ground, stored as models are."""
    there = photo[..., 3:]
    x, y, wide, high = cv2.boundingRect((there > 127).astype(np.uint8))
    piece = np.dstack([photo[..., :3] * (there / 255.), there, there])[y:y + high, x:x + wide].astype(np.uint8)
    scale = 248 / max(wide, high)
    size = max(1, round(wide * scale)), max(1, round(high * scale))
    left, top = (256 - size[0]) // 2, (256 - size[1]) // 2
    result = np.zeros((256, 256, 5), np.uint8)
    for part in (slice(0, 3), slice(3, 5)):
        result[top:top + size[1], left:left + size[0], part] = cv2.resize(np.ascontiguousarray(piece[..., part]), size, interpolation=cv2.INTER_AREA)
    return result


def thing():
    """Colours as far as they cover, how far, and what is there: bytes."""
    kind, painted = rng.random(), .6
    if kind < .5:
        found = one_of(shapes if kind < .38 else things)
    elif kind < .66:
        found = one_of(humans)
    elif kind < .92:
        found, painted = one_of(cut), .1
    else:
        found = one_of(drawn)
    if painted > .1:  # models are dark
        found[..., :3] = np.minimum(found[..., :3] * between(1, 2), found[..., 3:4])
    if chance(painted):  # fur, wood, cloth, leaves; and drawings are flat
        strength = between(.1, .7)
        skin = cv2.resize(ground(), (256, 256))
        color = found[..., :3] * ((1 - strength) + strength * 2 * skin)
        found[..., :3] = np.minimum(color, found[..., 3:4])
    return found


def blot():
    """A rock, a bush, a shadow: a piece of another ground."""
    y, x = np.mgrid[-1:1:256j, -1:1:256j]
    rough = cv2.resize(rng.standard_normal((int(rng.integers(3, 9)),) * 2), (256, 256), interpolation=cv2.INTER_CUBIC)
    shape = rising((rough * .35 + .5 - (y ** 2 + x ** 2)) * 30)[..., None]
    return (np.concatenate([cv2.resize(ground(), (256, 256)) * shape, shape, shape], 2) * 255).astype(np.uint8)


def placed(found, size, x, y, turn):
    """Of the whole picture: straight colours, how far they cover, and what is there."""
    scale, wide = size * side / 256, between(.8, 1.25) * (1 if chance(.5) else -1)
    cosine, sine = scale * math.cos(turn), scale * math.sin(turn)
    matrix = np.array([[cosine * wide, -sine, 0], [sine * wide, cosine, 0]])
    middle = np.array([(x + 1) * side / 2, (y + 1) * side / 2])
    matrix[:, 2] = middle - matrix[:, :2] @ [128, 128]
    if scale < .6:
        found = blurred(found, .35 / scale)
    color = cv2.warpAffine(np.ascontiguousarray(found[..., :3]), matrix, (side, side), flags=cv2.INTER_LINEAR)
    covers = cv2.warpAffine(np.ascontiguousarray(found[..., 3:]), matrix, (side, side), flags=cv2.INTER_LINEAR).astype(np.float32) / 255
    straight = np.minimum(color / np.maximum(covers[..., :1], .02), 255).astype(np.uint8)
    return straight, covers[..., :1], covers[..., 1:]


def stand(picture, mask, size, x, y, turn, isSubject=True, what=thing):
    color, covers, there = placed(what(), size, x, y, turn)
    color = toned(color, .7)
    if chance(.3):  # light from one side
        color = color * np.clip(1 + (across * between(-1, 1) + down * between(-1, 1)) * .6, .2, 1.6)[..., None]
    if chance(.55):
        shadow = np.roll(covers[..., 0], (int(between(0, 14)), int(between(-14, 14))), (0, 1))
        picture = picture * (1 - blurred(shadow, between(2, 10)) * between(.1, .6))[..., None]
    soft = between(.2, .9)
    covers = blurred(covers, soft).reshape(side, side, 1)
    picture = np.clip(color, 0, 1) * covers + picture * (1 - covers)
    return picture, np.maximum(mask, there) if isSubject else mask * (1 - there)


def lesson():
    picture, mask = ground(), np.zeros((side, side, 1), np.float32)
    if chance(.06):  # a place, and nothing else
        return (np.clip(picture, 0, 1) * 255).astype(np.uint8), mask
    heights = rng.uniform(-.7, .8, int(rng.choice((0, 1, 1, 1, 2, 3))))
    for height in sorted(heights):  # a floor, a table, hills, trees far away
        edge = ridge() * (between(0, .25) if chance(.6) else 0)
        land = rising((down - height - between(-.25, .25) * across - edge) * between(15, 150))[..., None]
        picture = picture * (1 - land) + ground() * land
    if chance(.2):  # what lies about, as sharp as what the photo is about
        for _ in range(rng.integers(1, 3)):
            picture, _ = stand(picture, mask, between(.2, .9), between(-1, 1), between(0, 1), between(-.3, .3), what=blot)
    if chance(.3):  # what stands about, out of focus
        for _ in range(rng.integers(1, 5)):
            picture, _ = stand(picture, mask, between(.2, .8), between(-1, 1), between(-1, .7), between(-.3, .3))
        picture = blurred(picture, between(2, 8) * side / 256)
    elif chance(.4):
        picture = blurred(picture, between(.5, 7) * side / 256)
    kind = rng.random()
    if kind < .03:  # nothing
        pass
    elif kind < .13:
        for _ in range(rng.integers(2, 4)):
            picture, mask = stand(picture, mask, between(.3, .7), between(-.6, .6), between(-.5, .7), between(-.35, .35))
    elif kind < .28:  # half of it, a car that drives out of the picture
        size = between(.9, 2)
        picture, mask = stand(picture, mask, size, between(.4, 1) * size * (1 if chance(.5) else -1), between(-.3, .5) * size, between(-.3, .3))
    elif kind < .5:  # most of the picture, as one photographs a plant or a house
        picture, mask = stand(picture, mask, between(.7, 1.5), between(-.3, .3), between(-.2, .6), between(-.2, .2))
    else:
        size = between(.25, 1.) if chance(.6) else between(1, 1.8)
        reach = .4 * max(1, size)
        turn = between(-.35, .35) if chance(.8) else between(-3, 3)
        picture, mask = stand(picture, mask, size, between(-reach, reach), between(-.75 * reach, 1.25 * reach), turn)
    if chance(.08):  # trees before a house
        for _ in range(rng.integers(1, 4)):
            picture, mask = stand(picture, mask, between(.3, .7), between(-1, 1), between(.9, 1.3), between(-.3, .3), False)
    picture = toned((np.clip(picture, 0, 1) * 255).astype(np.uint8), .8)
    if chance(.6):
        picture = blurred(picture, between(0, 1.1))
    first = rng.integers(noise.size - picture.size)
    picture = picture + noise[first:first + picture.size].reshape(picture.shape) * between(0, .03)
    if chance(.15):  # other surfaces, same outlines: what is painted by a computer should not look like it
        size = int(rng.choice((1, 3, 5)))
        kernels = rng.standard_normal((3, size, size)).astype(np.float32) / size
        strange = sum(cv2.filter2D(picture[..., i:i + 1] * rng.standard_normal(3).astype(np.float32), -1, kernels[i]) for i in range(3))
        strange = (strange - strange.mean()) / (strange.std() + .01) * .25 + .5
        picture = picture + (strange - picture) * between(.2, .9)
    if chance(.1):
        picture = np.repeat(picture.mean(2, keepdims=True), 3, 2)
    picture = (np.clip(picture, 0, 1) * 255).astype(np.uint8)
    if chance(.3):
        picture = cv2.imdecode(cv2.imencode('.jpg', picture, [cv2.IMWRITE_JPEG_QUALITY, int(between(40, 95))])[1], cv2.IMREAD_COLOR)
    return picture, mask


def photo():
    """A piece of a real one, in another light."""
    found = one_of(photos)
    wide, high = (int(384 * between(.5, 1)) for _ in range(2))
    x, y = int(rng.integers(385 - wide)), int(rng.integers(385 - high))
    piece = cv2.resize(found[y:y + high, x:x + wide], (side, side), interpolation=cv2.INTER_AREA)
    if chance(.5):
        piece = piece[:, ::-1]
    picture = toned(np.ascontiguousarray(piece[..., :3]), .7) + noise[:side * side * 3].reshape(side, side, 3) * between(0, .02)
    return (np.clip(picture, 0, 1) * 255).astype(np.uint8), piece[..., 3:].astype(np.float32) / 255


def isClear(picture, mask):
    """Nobody could see black on black."""
    there = (mask > .5).astype(np.uint8)
    if not there.any():
        return True
    around = cv2.dilate(there, np.ones((21, 21))) - there[..., 0]
    inside, outside = cv2.meanStdDev(picture, mask=there), cv2.meanStdDev(picture, mask=around)
    return sum(np.abs(a - b).max() for a, b in zip(inside, outside)) > 30


def clearLesson():
    for _ in range(4):
        picture, mask = photo() if chance(.42) else lesson()
        if isClear(picture, mask):
            break
    return picture, mask


known = collections.deque(maxlen=400)


def lessons(count):
    """A third of them is new. The others were seen a while ago, and may come back as mirror images."""
    fresh = [clearLesson() for _ in range(count if len(known) < 200 else count // 3)]
    known.extend(fresh)
    old = [known[i] for i in rng.integers(len(known), size=count - len(fresh))]
    pictures, masks = (np.stack(k) for k in zip(*fresh, *((a[:, ::-1], b[:, ::-1]) if chance(.5) else (a, b) for a, b in old)))
    # Points near an outline count more, and those of what is thin.
    weights = np.stack([1 + 4 * np.abs(cv2.blur(mask, (15, 15)) - mask[..., 0]) for mask in masks])
    return (torch.from_numpy(pictures).permute(0, 3, 1, 2).float().div(255).contiguous(memory_format=torch.channels_last),
            torch.from_numpy(masks[..., 0]).float()[:, None].contiguous(), torch.from_numpy(weights).float()[:, None])


def missed(seen, masks, weights):
    chances = torch.sigmoid(seen)
    wrong = (F.binary_cross_entropy_with_logits(seen, masks, reduction='none') * weights).sum((1, 2, 3)) / weights.sum((1, 2, 3))
    common = (chances * masks * weights).sum((1, 2, 3))
    apart = 1 - (common + 20) / (((chances + masks) * weights).sum((1, 2, 3)) - common + 20)
    return wrong.mean() + apart.mean(), 1 - float(apart.mean())


def improve(network, optimizer, loss, most):
    optimizer.zero_grad()
    loss.backward()
    torch.nn.utils.clip_grad_norm_(network.parameters(), most)
    optimizer.step()


def follow(mean, network, keep):
    """The mean of the way is better than its end."""
    with torch.no_grad():
        for own, other in zip(mean.state_dict().values(), network.state_dict().values()):
            if own.dtype == torch.float32:
                own.mul_(keep).add_(other, alpha=1 - keep)


def together(learn, learners, network, minutes, *others):
    mean = copy.deepcopy(network)
    network.share_memory()
    processes = [multiprocessing.Process(target=learn, args=(network, mean, minutes * 60, seed, *others)) for seed in range(learners)]
    for process in processes:
        process.start()
    for process in processes:
        process.join()


def practice(network, mean, seconds, seed, tell, save, slowest=.99):
    """For one of several learners who share the weights, and wait for nobody: the number of each lesson, and how much of the time is
    over. The first of them keeps the mean of the network, tells how it goes, and saves."""
    global rng
    rng = np.random.default_rng(seed + int(time.time()))
    cv2.setNumThreads(1)
    torch.set_num_threads(1)
    count, began = 0, time.time()
    while (part := (time.time() - began) / seconds) < 1:
        yield count, part
        count += 1
        if seed:
            continue
        follow(mean, network, min(slowest, (1 + count) / (10 + count)))
        if count % 25 == 0:
            print(count, f'{time.time() - began:.0f} s, {tell()}', flush=True)
        if count % 100 == 0:
            save()
    if not seed:
        save()


def learn(network, mean, seconds, seed, out):
    set_side(SIDE)
    # What the trunk knows already should not get lost.
    trunk = [weights for name, weights in network.named_parameters() if name.startswith('trunk')]
    others = [weights for name, weights in network.named_parameters() if not name.startswith('trunk')]
    optimizer = torch.optim.AdamW([{'params': trunk, 'part': .15}, {'params': others, 'part': 1}], weight_decay=1e-3)
    good = .3
    for count, part in practice(network, mean, seconds, seed, lambda: f'overlap with the lessons {good:.3f}', lambda: save(mean, out)):
        pictures, masks, weights = lessons(16)
        for group in optimizer.param_groups:
            group['lr'] = group['part'] * (4e-4 * min(1, (count + 1) / 50) * (.5 + .5 * math.cos(math.pi * part)) + 1e-5)
        with torch.autocast('cpu', torch.bfloat16):
            seen = network(pictures)
        loss, right = missed(seen.float(), masks, weights)
        improve(network, optimizer, loss, 2.)
        good += (right - good) / 50


def main():
    _, folder, path, minutes = sys.argv
    if os.path.basename(path) == 'things.onnx':
        network = Small(path)
    else:
        network = Network(f'{folder}/centernet.json').to(memory_format=torch.channels_last)
        if os.path.exists(path):
            network.take_up(path)
    together(learn, LEARNERS, network, float(minutes), path)


if __name__ == '__main__':
    things, drawn, shapes, humans = (raw(f'{name}.raw', 256, 5) for name in ('things', 'drawn', 'shapes', 'humans'))
    drawn, grounds, photos = solid(drawn), raw('grounds.raw', 640, 3), raw('photos.raw', 384, 4)
    cut = np.stack([alone(photo) for photo in photos])
    main()
