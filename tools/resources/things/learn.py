"""Teaches a small network to see the thing that a photo is about: learn.py FOLDER START.onnx OUT.onnx MINUTES CROPPED OUTDOORS

Each lesson is a photo that never was: a thing stands on a ground of its own, with floor, shadow, light, blur and noise.
FOLDER holds what `make-lessons` made. CROPPED is the part of the lessons in which half of the thing is out of the picture. OUTDOORS is
the part of the things that are houses, plants, vehicles and kites.
`make` does all of it.
"""
import copy
import math
import multiprocessing
import sys
import time

import numpy as np
import onnx
import torch
import torch.nn.functional as F
from onnx import numpy_helper

SIDE = 256
LEARNERS = 2


class Network(torch.nn.Module):
    """Runs the graph of the file itself, so that the file keeps its form. The last sigmoid is left out."""

    def __init__(self, path):
        super().__init__()
        self.model = onnx.load(path)
        self.weights = torch.nn.ParameterDict()
        self.constants = {}
        for tensor in self.model.graph.initializer:
            values = torch.tensor(numpy_helper.to_array(tensor).copy())
            if values.dtype == torch.float32 and values.numel() and tensor.name[0] in 'wb':
                self.weights[tensor.name] = torch.nn.Parameter(values)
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


rng = np.random.default_rng(1)


def places(side):
    return torch.meshgrid(torch.linspace(-1, 1, side), torch.linspace(-1, 1, side), indexing='ij')


down, across = places(SIDE)


def between(low, high):
    return float(rng.uniform(low, high))


def chance(part):
    return rng.random() < part


def raw(name, side, depth):
    return np.memmap(f'{sys.argv[1]}/{name}', np.uint8, 'r').reshape(-1, side, side, depth)


def one_of(pictures):
    return torch.from_numpy(np.array(pictures[rng.integers(len(pictures))])).permute(2, 0, 1).float() / 255


def blurred(picture, sigma):
    if sigma < .3:
        return picture
    reach = math.ceil(2.5 * sigma)
    kernel = torch.exp(-torch.arange(-reach, reach + 1).float() ** 2 / (2 * sigma * sigma))
    kernel = (kernel / kernel.sum()).repeat(len(picture), 1, 1, 1)
    wide = F.conv2d(F.pad(picture[None], (reach, reach, 0, 0), mode='replicate'), kernel, groups=len(kernel))
    return F.conv2d(F.pad(wide, (0, 0, reach, reach), mode='replicate'), kernel.transpose(2, 3), groups=len(kernel))[0]


def toned(picture, strength):
    """Another light: brightness, contrast, tint and strength of the colours."""
    picture = picture.clamp(0, 1) ** (2 ** between(-.5 * strength, .5 * strength))
    tint = torch.tensor([between(1 - .2 * strength, 1 + .2 * strength) for _ in range(3)]).view(3, 1, 1)
    picture = picture * tint * between(1 - .25 * strength, 1 + .2 * strength) + between(-.06, .06) * strength
    grey = picture.mean(0, keepdim=True)
    return (grey + (picture - grey) * between(1 - .5 * strength, 1 + .5 * strength)).clamp(0, 1)


def ground(side):
    down, across = places(side)
    if chance(.12):  # a wall, a cloth, the sky: one colour that runs into another
        edge = torch.sigmoid((across * between(-1, 1) + down * between(-1, 1) + between(-.5, .5)) * between(.5, 3))
        first, second = (torch.rand(3, 1, 1) * between(.3, 1) for _ in range(2))
        return first * edge + (second if chance(.4) else first * between(.5, 1.3)).clamp(0, 1) * (1 - edge)
    size = int(between(160, 640))
    y, x = rng.integers(0, 641 - size, 2)
    picture = one_of(grounds)[None, :, y:y + size, x:x + size]
    picture = F.interpolate(picture, (side, side), mode='bilinear', align_corners=False, antialias=True)[0]
    if chance(.5):
        picture = picture.flip(2)
    return toned(picture[[2, 0, 1]] if chance(.12) else picture, 1.2)


def thing():
    """Colours as far as they cover, how far, and what is there."""
    kind = rng.random()
    if chance(outdoors):
        found = one_of(shapes)
        found = torch.cat([torch.minimum(found[:3] * between(1, 2), found[3:4]), found[3:]])
    elif kind < .62:
        found = one_of(things)
    elif kind < .92:
        found = one_of(drawn)
        if chance(.6):  # drawings are flat: give them a surface
            found = torch.cat([(found[:3] * between(.4, 1) + found[:3] * ground(SIDE) * between(.4, 1.4)).clamp(0, 1), found[3:]])
    else:  # a blot of another ground
        down, across = places(SIDE)
        noise = F.interpolate(torch.randn(1, 1, *rng.integers(3, 7, 2)), (SIDE, SIDE), mode='bicubic')[0]
        shape = torch.sigmoid((noise * .35 + .55 - (down ** 2 + across ** 2)[None]) * 30)
        return torch.cat([ground(SIDE) * shape, shape, shape])
    if found[4].mean() and chance(.25 + .3 * outdoors):  # fur, wood, cloth, leaves
        strength = between(.2, .8)
        found = torch.cat([found[:3] * (1 - strength) + found[:3] * ground(SIDE) * strength * 2, found[3:]]).clamp(0, 1)
    return found


def placed(found, size, x, y, turn):
    cosine, sine = math.cos(turn), math.sin(turn)
    u, v = (across - x) / size, (down - y) / size
    wide = (cosine * u + sine * v) / between(.8, 1.25) * (1 if chance(.5) else -1)
    return F.grid_sample(found[None], torch.stack([wide, cosine * v - sine * u], -1)[None], align_corners=False)[0]


def lesson():
    picture = ground(len(down))
    if chance(.45):  # a floor, a table
        floor = torch.sigmoid((down - between(-.5, .7) - between(-.25, .25) * across) * between(15, 120))[None]
        picture = picture * (1 - floor) + ground(len(down)) * floor
    if chance(.3):  # what stands about, out of focus
        for _ in range(rng.integers(1, 5)):
            other = placed(thing(), between(.2, .8), between(-1, 1), between(-1, .7), between(-.3, .3))
            picture = toned(other[:3], .7) * other[3:4] + picture * (1 - other[3:4])
        picture = blurred(picture, between(2, 8))
    elif chance(.5):
        picture = blurred(picture, between(.5, 7))
    mask = torch.zeros(1, *down.shape)
    count = 1 if chance(.82) else int(rng.integers(2, 4))
    for _ in range(count):
        size = (between(.3, 1.1) if chance(.55) else between(1, 2.2)) if count == 1 else between(.3, .7)
        wide = .4 * max(1, size) if count == 1 else .6
        turn = between(-.35, .35) if chance(.8) else between(-3, 3)
        x, y = between(-wide, wide), between(-.75 * wide, 1.25 * wide)
        if count == 1 and chance(cropped):  # half of it, a car that drives out of the picture
            size = between(.9, 2)
            x, y = between(.4, 1) * size * (1 if chance(.5) else -1), between(-.3, .3) * size
        if count == 1 and chance(.5 * outdoors):  # most of the picture, as one photographs a plant or a house
            size, x, y = between(.7, 1.4), between(-.3, .3), between(-.2, .5)
        elif count == 1 and chance(.1 * outdoors):  # high in the sky
            size, x, y = between(.1, .3), between(-.9, .9), between(-.9, .9)
        found = placed(thing(), size, x, y, turn)
        covers, there = found[3:4], found[4:5]
        color = toned(found[:3] / covers.clamp(min=.02), .7) * covers
        if chance(.6):
            shadow = torch.roll(covers, (int(between(0, 14)), int(between(-14, 14))), (1, 2))
            picture = picture * (1 - blurred(shadow, between(2, 10)) * between(.1, .6))
        soft = between(.2, .9)
        picture = blurred(color, soft) + picture * (1 - blurred(covers, soft))
        mask = torch.maximum(mask, there)
    if chance(.1 * outdoors):  # trees before a house
        for _ in range(rng.integers(1, 4)):
            other = placed(thing(), between(.3, .7), between(-1, 1), between(.9, 1.3), between(-.3, .3))
            picture = toned(other[:3], .7) * other[3:4] + picture * (1 - other[3:4])
            mask = mask * (1 - other[4:5])
    picture = blurred(toned(picture, .8), between(0, 1.1) if chance(.6) else 0)
    picture = picture + torch.randn(3, *down.shape) * between(0, .03)
    return (picture.mean(0, keepdim=True).repeat(3, 1, 1) if chance(.1) else picture).clamp(0, 1), mask


def learn(network, mean, began, seconds, seed, out):
    """One of several who share the weights. Nobody waits for another."""
    global rng, down, across
    rng = np.random.default_rng(seed)
    torch.manual_seed(seed)
    torch.set_num_threads(1)
    optimizer = torch.optim.AdamW(network.parameters(), weight_decay=1e-4)
    step = 0
    while (part := (time.time() - began) / seconds) < 1:
        down, across = places(160 if part < .65 else SIDE)  # quicker, and good enough to begin with
        pictures, masks = (torch.stack(k) for k in zip(*(lesson() for _ in range(16))))
        optimizer.param_groups[0]['lr'] = 7e-4 * min(1, step / 20) * (.5 + .5 * math.cos(math.pi * part)) + 1e-5
        seen = network(pictures)
        chances = torch.sigmoid(seen)
        common = (chances * masks).sum((1, 2, 3))
        missed = 1 - (common + 1) / ((chances + masks).sum((1, 2, 3)) - common + 1)
        loss = F.binary_cross_entropy_with_logits(seen, masks) + missed.mean()
        optimizer.zero_grad()
        loss.backward()
        torch.nn.utils.clip_grad_norm_(network.parameters(), 2.)
        optimizer.step()
        step += 1
        if seed:
            continue
        keep = min(.98, (1 + step) / (10 + step))
        with torch.no_grad():
            for name in mean.weights:
                mean.weights[name].mul_(keep).add_(network.weights[name], alpha=1 - keep)
        if step % 20 == 0:
            print(step, f'{time.time() - began:.0f} s, overlap with the lessons {1 - float(missed.mean()):.2f}', flush=True)
            mean.save(out)
    if not seed:
        mean.save(out)


def main():
    _, _, start, out, minutes, _, _ = sys.argv
    network = Network(start)
    mean = copy.deepcopy(network)  # the mean of the way is better than its end
    network.share_memory()
    learners = [multiprocessing.Process(target=learn, args=(network, mean, time.time(), float(minutes) * 60, seed, out))
                for seed in range(LEARNERS)]
    for learner in learners:
        learner.start()
    for learner in learners:
        learner.join()


if __name__ == '__main__':
    cropped, outdoors = map(float, sys.argv[5:7])
    things, drawn, shapes = (raw(f'{name}.raw', SIDE, 5) for name in ('things', 'drawn', 'shapes'))
    grounds = raw('grounds.raw', 640, 3)
    main()
