"""Teaches a network which points belong to the thing that somebody clicked: teach.py FOLDER STATE OUT.onnx MINUTES

A lesson is a photo with several things that touch or cover each other, and a click on one of them. FOLDER holds what `make`
gathered. STATE keeps the network as it learns; a second run goes on from there, the first one from a network that knows 80 kinds
of things.
"""
import collections
import math
import os
import sys
from pathlib import Path

import cv2
import numpy as np
import torch
import torch.nn.functional as F
from torch import nn

sys.path.append(str(Path(__file__).parent.parent / 'things'))
import learn
from learn import between, blocks, blurred, chance, rising, step, toned, wider, with_whole
from trunk import Trunk

SIDE = 256
SMALL = .6  # of the time, lessons are smaller: quicker, and good enough to begin with
CLICKS = 5
LEARNERS = 4
NEAR = .025  # how wide the point of a click is, as a part of the picture


class Likeness(nn.Module):
    """Compares each part of the picture with the clicked one."""

    def __init__(self, width, inner):
        super().__init__()
        self.clicked, self.each = nn.Conv2d(width, inner, 1), nn.Conv2d(width, inner, 1)
        self.answer = nn.Conv2d(inner, width, 1)
        nn.init.zeros_(self.answer.weight)
        nn.init.zeros_(self.answer.bias)

    def forward(self, x, click):
        there = F.adaptive_avg_pool2d(x * click, 1) * (1 / (2 * math.pi * NEAR ** 2))
        return x + self.answer(torch.tanh(self.clicked(there)) * self.each(x))


class Network(nn.Module):
    """Takes red, green and blue, where the click is, how near each point is to it, and the box of the thing, if that is known.
    What it sees in a picture serves for many clicks. Answers with half as many points a side."""

    widths = 24, 48, 64, 96, 128

    def __init__(self, path):
        super().__init__()
        self.trunk = Trunk(path)
        self.take = nn.ModuleList(step(a, b, 1, 1) for a, b in zip((16, 24, 32, 88, 480), self.widths))
        self.joined = step(128, self.widths[1], 1, 1)
        self.told = nn.ModuleList(nn.Conv2d(3, width, 3, 1, 1) for width in self.widths)
        self.alike = nn.ModuleList(Likeness(width, 64) for width in self.widths[1:])
        self.up = nn.ModuleList(step(b, a, 1, 1) for a, b in zip(self.widths, self.widths[1:]))
        self.think = nn.ModuleList(blocks(width, count) for width, count in zip(self.widths, (0, 1, 2, 3, 1)))
        self.whole = nn.Sequential(nn.Conv2d(self.widths[-1], self.widths[-1], 1), nn.ReLU(), nn.Conv2d(self.widths[-1], self.widths[-1], 1))
        self.last, self.answer = step(self.widths[0], 16), nn.Conv2d(16, 1, 3, 1, 1)

    def see(self, colors):
        with torch.set_grad_enabled(self.training and self.trunk.training):
            *parts, joined = self.trunk(colors * 255.)
        seen = [take(part) for take, part in zip(self.take, parts)]
        seen[1] = seen[1] + self.joined(joined)
        return seen

    def thing(self, seen, told):
        x = None
        for i in reversed(range(5)):
            here = F.avg_pool2d(told, 2 << i)
            own = seen[i] + self.told[i](here)
            x = F.relu(own if x is None else own + wider(self.up[i](x)))
            if i > 0:
                x = self.alike[i - 1](x, here[:, :1])
            x = self.think[i](x)
            if i == 4:
                x = with_whole(self, x)
        return self.answer(F.relu(self.last(x)))

    def forward(self, picture):
        return self.thing(self.see(picture[:, :3]), picture[:, 3:])


PERSON = 8  # how often people are shown, at the least


def photos(name):
    """Of any size."""
    data, start, found = np.memmap(f'{sys.argv[1]}/{name}', np.uint8, 'r'), 0, []
    for shape in np.load(f'{sys.argv[1]}/{name}.npy'):
        end = start + int(np.prod(shape))
        found.append(data[start:end].reshape(shape))
        start = end
    return found


def things(name):
    """Those of `make-lessons`, with straight colours."""
    found = []
    for thing in learn.raw(name, 256, 5):
        covers = thing[..., 3:4].astype(np.float32)
        color = thing[..., 2::-1] * (255 / np.maximum(covers, 1))
        x, y, wide, high = cv2.boundingRect(thing[..., 3])
        if wide > 30 and high > 30:
            found.append(np.dstack([np.minimum(color, 255), covers]).astype(np.uint8)[y:y + high, x:x + wide])
    return found


def real():
    """Whole photos with what they are about, as wide as they are; and those that show several things apart from each other."""
    found, several, people = [], [], []
    shapes = np.loadtxt(f'{sys.argv[1]}/cut.txt', int, ndmin=2)
    for photo, (often, wide, high) in zip(learn.raw('cut.raw', 384, 4), shapes):
        scale = 384 / max(wide, high)
        size = max(64, round(wide * scale)), max(64, round(high * scale))
        photo = cv2.resize(np.array(photo[..., [2, 1, 0, 3]]), size, interpolation=cv2.INTER_AREA)
        (found if often else several).extend([photo] * max(1, often))
        if often >= PERSON:
            people.append(alone(photo))
    return found, several, people


def alone(photo):
    x, y, wide, high = cv2.boundingRect((photo[..., 3] > 100).astype(np.uint8))
    return photo[y:y + high, x:x + wide]


def any_of(found):
    return found[learn.rng.integers(len(found))]


def piece(photo, least=.35):
    """A part of a photo, as large as a lesson."""
    side = learn.side
    high, wide = photo.shape[:2]
    part, form = between(least, 1), math.exp(between(-.25, .25))
    h, w = (min(size, max(40, int(min(high, wide) * part * f))) for size, f in ((high, form), (wide, 1 / form)))
    y, x = learn.rng.integers(0, high - h + 1), learn.rng.integers(0, wide - w + 1)
    found = cv2.resize(np.ascontiguousarray(photo[y:y + h, x:x + w]), (side, side), interpolation=cv2.INTER_AREA if h > side else cv2.INTER_LINEAR)
    return np.ascontiguousarray(found[:, ::-1]) if chance(.5) else found


def any_thing():
    kind = learn.rng.random()
    if kind > .82:
        return human()
    found = any_of(cut if kind < .5 else persons if kind < .56 else models if kind < .74 else drawn)
    return dressed(found) if chance(.15) else found


def human():
    """Rather bright: the models stand in the dark."""
    found = np.array(any_of(humans))
    found[..., :3] = np.minimum(found[..., :3] * between(1.2, 3), 255)
    return found


def close(found, size):
    """Where somebody stands of whom the picture shows head and shoulders, or half."""
    high, wide = found.shape[:2]
    half = size * high / max(high, wide) / 2
    return between(.1, .9), max(between(.02, .35) + half, 1.02 - half)


def dressed(found):
    """A part of it in another colour, or with a pattern: coats, lids, labels."""
    high, wide = found.shape[:2]
    line = np.linspace(-1, 1, high)[:, None] if chance(.7) else np.linspace(-1, 1, wide)[None]
    bend = np.sin(np.linspace(0, between(1, 7), wide if line.shape[1] == 1 else high)) * between(0, .2)
    edge = line - between(-.5, .5) + (bend[None] if line.shape[1] == 1 else bend[:, None])
    part = np.clip(edge * (1 if chance(.5) else -1) * max(high, wide) / 3 + .5, 0, 1)[..., None]
    light = found[..., :3].mean(2, keepdims=True) / 128
    cloth = learn.rng.random(3) * 255
    if chance(.4):
        cloth = cv2.resize(piece(any_of(grounds), .1), (wide, high)) * between(.5, 1.2)
    color = np.clip(cloth * (.4 + .6 * light), 0, 255)
    result = found.copy()
    result[..., :3] = found[..., :3] + (color - found[..., :3]) * part
    return result


def laid(found, size, middle, turn, mirrored, stretch):
    """A thing somewhere in the picture: bytes."""
    side = learn.side
    high, wide = found.shape[:2]
    scale = size * side / max(high, wide)
    cosine, sine = scale * math.cos(turn), scale * math.sin(turn)
    matrix = np.array([[cosine * stretch, -sine, 0], [sine * stretch, cosine, 0]])
    if mirrored:
        matrix[:, 0] *= -1
    matrix[:, 2] = np.array(middle) * side - matrix[:, :2] @ [wide / 2, high / 2]
    if scale < .6:
        found = blurred(found, .35 / scale)
    return cv2.warpAffine(found, matrix, (side, side), flags=cv2.INTER_LINEAR)


def shape_of(found, size, turn, mirrored, stretch):
    """Seen from afar, in the middle of a field of 96 points; the picture has 48."""
    high, wide = found.shape[:2]
    scale = size * 48 / max(high, wide)
    cosine, sine = scale * math.cos(turn), scale * math.sin(turn)
    matrix = np.array([[cosine * stretch, -sine, 0], [sine * stretch, cosine, 0]])
    if mirrored:
        matrix[:, 0] *= -1
    matrix[:, 2] = 48 - matrix[:, :2] @ [wide / 2, high / 2]
    return cv2.warpAffine(np.ascontiguousarray(found[..., 3]), matrix, (96, 96), flags=cv2.INTER_AREA) > 100


def beside(others, shape, wanted):
    """Where a thing touches others: from outside towards one of their points, until it covers as much as is wanted."""
    ys, xs = np.nonzero(others)
    which = learn.rng.integers(len(ys))
    goal = np.array([ys[which], xs[which]], float)
    way = between(-math.pi, math.pi) if chance(.4) else between(-.5, .5) + (0 if chance(.5) else math.pi)
    there, best = np.argwhere(shape) - 48, goal
    points = shape.sum()
    for far in np.arange(60, -1, -2.):
        best = goal + far * np.array([math.sin(way), math.cos(way)])
        place = (there + best).astype(int)
        inside = place[((place >= 0) & (place < 48)).all(1)]
        if others[inside[:, 0], inside[:, 1]].sum() > wanted * points:
            break
    return best[::-1] / 48


def scene():
    """A picture, and what can be seen of each thing in it."""
    side = learn.side
    masks, isPlain = [], False
    if chance(.4):
        while True:
            isSeveral = chance(.08)
            found = piece(any_of(several if isSeveral else whole), .7)
            part = (found[..., 3] > 127).mean()
            if .02 < part < .85:
                break
        picture = toned(np.ascontiguousarray(found[..., :3]), .5).astype(np.float32)
        masks.append(found[..., 3].astype(np.float32) / 255)
        if isSeveral:
            number, labels = cv2.connectedComponents((found[..., 3] > 127).astype(np.uint8))
            masks = [masks[0] * (labels == k) for k in range(1, number)]
        count, isPlain = int(learn.rng.choice((0, 1, 2), p=(.45, .4, .15))), True
    else:
        isPlain = chance(.25)
        if isPlain:
            edge = rising((learn.across * between(-1, 1) + learn.down * between(-1, 1) + between(-.5, .5)) * between(.5, 30))[..., None]
            first, second = (learn.rng.random(3) * between(.3, 1) for _ in range(2))
            picture = (first * edge + np.clip(first * between(.5, 1.3) + (second - first) * between(0, .5), 0, 1) * (1 - edge)).astype(np.float32)
            if chance(.5):
                grain = piece(any_of(grounds), .1).astype(np.float32) / 255
                picture = picture * (1 + between(.05, .5) * (grain / max(.1, float(grain.mean())) - 1))
        else:
            isPlain = chance(.35)
            picture = toned(piece(any_of(surfaces), .15) if isPlain else piece(any_of(grounds), .2), .8).astype(np.float32)
        if chance(.5):
            picture = blurred(picture, between(.5, 6) * side / 256)
        count = int(learn.rng.choice((1, 2, 3, 4), p=(.25, .45, .2, .1)))
    isGroup = chance(.25)
    isClose = isGroup and chance(.65)
    light, last = between(0, .5) if chance(.5) else .5, None
    size = between(.3, 1.1)
    for _ in range(count):
        if isGroup:
            found = any_of(people) if isClose and chance(.4) else human()
        else:
            found = last if last is not None and chance(.35) else any_thing()
        last = found
        isSmall = bool(masks) and not isGroup and chance(.3)
        own = size * (between(.2, .6) if isSmall else math.exp(between(-.5, .3)))
        turn = between(-.3, .3) if chance(.85) or isClose else between(-3, 3)
        if isClose:
            high, wide = found.shape[:2]
            own = between(1.3, 2.8) if high > 1.7 * wide else between(.6, 1.3)
            turn /= 3
        how = own, turn, chance(.5), between(.85, 1.18)
        if isClose:
            middle = close(found, own)
        elif masks and chance(.85):
            others = cv2.resize(np.max(masks, 0), (48, 48), interpolation=cv2.INTER_AREA) > .4
            shape = shape_of(found, *how)
            wanted = 1.1 if isSmall and chance(.5) else between(0, .12) if chance(.6) else between(.1, .6) if chance(.6) else 1.1
            middle = beside(others, shape, wanted) if others.any() and shape.any() else (.5, .5)
        else:
            middle = between(.2, .8), between(.25, .85)
        laidOut = laid(found, own, middle, *how[1:])
        color = toned(np.ascontiguousarray(laidOut[..., :3]), light)
        covers = laidOut[..., 3].astype(np.float32) / 255
        if chance(.25):  # light from one side
            color = color * np.clip(1 + (learn.across * between(-1, 1) + learn.down * between(-1, 1)) * .5, .3, 1.5)[..., None]
        if chance(.6):
            away = int(between(0, .05) * side), int(between(-.05, .05) * side)
            shadow = blurred(np.roll(covers, away, (0, 1)), between(1.5, 9) * side / 256)
            picture = picture * (1 - shadow * between(.1, .6))[..., None]
        covers = blurred(covers, between(.2, .9))
        picture = picture + (np.clip(color, 0, 1) - picture) * covers[..., None]
        masks = [mask * (1 - covers) for mask in masks] + [covers]
    picture = toned((np.clip(picture, 0, 1) * 255).astype(np.uint8), .5)
    if chance(.5):
        picture = blurred(picture, between(0, 1.1))
    first = learn.rng.integers(learn.noise.size - picture.size)
    picture = picture + learn.noise[first:first + picture.size].reshape(picture.shape) * between(0, .03)
    if chance(.06):
        picture = np.repeat(picture.mean(2, keepdims=True), 3, 2)
    picture = (np.clip(picture, 0, 1) * 255).astype(np.uint8)
    if chance(.3):
        picture = cv2.imdecode(cv2.imencode('.jpg', picture, [cv2.IMWRITE_JPEG_QUALITY, int(between(40, 95))])[1], cv2.IMREAD_COLOR)
    seen = [(mask * 255).astype(np.uint8) for mask in masks if (mask > .5).mean() > .006]
    return picture, seen, isPlain


def click(mask):
    """People click in the middle of a thing, more or less."""
    inside = cv2.distanceTransform(cv2.copyMakeBorder((mask > 127).astype(np.uint8), 1, 1, 1, 1, cv2.BORDER_CONSTANT), cv2.DIST_L2, 3)[1:-1, 1:-1]
    ys, xs = np.nonzero(inside > (.45 if chance(.6) else .12) * inside.max())
    which = learn.rng.integers(len(ys))
    return xs[which], ys[which]


def clicked(place):
    """What the network is told about a click: where it is, and how near each point."""
    line = np.arange(learn.side, dtype=np.float32)
    far = ((line[None] - place[0]) ** 2 + (line[:, None] - place[1]) ** 2) / learn.side ** 2
    return np.stack([np.exp(far / (-2 * NEAR ** 2)), np.exp(np.sqrt(far) * -4)]).astype(np.float32)


def box(mask, masks, place):
    """That of the thing, as others would draw it; or nothing. On the ground it is somebody else's."""
    result = np.zeros(mask.shape, np.float32)
    if chance(.5):
        return result
    near = [mask] if mask.any() else masks
    for one in near:
        x, y, wide, high = cv2.boundingRect((one > 127).astype(np.uint8))
        left, top, right, bottom = (int(at + learn.rng.normal() * .05 * size) for at, size in ((x, wide), (y, high), (x + wide, wide), (y + high, high)))
        if left <= place[0] < right and top <= place[1] < bottom:
            result[max(0, top):max(0, bottom), max(0, left):max(0, right)] = 1
            break
    return result


known = collections.deque(maxlen=600)


def lessons(count, clicks):
    """A third of the pictures is new. The others were seen a while ago; the clicks are always new."""
    fresh = [scene() for _ in range(count if len(known) < 150 else max(1, count // 3))]
    known.extend(fresh)
    scenes = fresh + [known[i] for i in learn.rng.integers(len(known), size=count - len(fresh))]
    pictures, told, wanted = [], [], []
    for picture, masks, isPlain in scenes:
        mirror = slice(None, None, -1 if chance(.5) else 1)
        pictures.append(picture[:, mirror, ::-1].transpose(2, 0, 1).astype(np.float32) / 255)
        for _ in range(clicks):
            if masks and not (isPlain and chance(.2)):
                mask = any_of(masks)
                place = click(mask)
            else:
                ground = 255 - np.max([np.zeros(picture.shape[:2], np.uint8), *masks], 0)
                mask = np.zeros_like(ground)
                place = click(ground) if (ground > 127).any() else (0, 0)
            told.append(np.concatenate([clicked(place), box(mask, masks, place)[None]])[:, :, mirror])
            wanted.append(mask[:, mirror].astype(np.float32) / 255)
    weights = np.stack([1 + 4 * np.abs(cv2.blur(np.ascontiguousarray(mask), (15, 15)) - mask) for mask in wanted])
    pictures, told = (torch.from_numpy(np.stack(k)).contiguous(memory_format=torch.channels_last) for k in (pictures, told))
    return pictures, told, *(F.avg_pool2d(torch.from_numpy(np.stack(k))[:, None], 2) for k in (wanted, weights))


def teach(network, mean, seconds, seed, state, out, rate, trunk):
    """One of several who share the weights. Nobody waits for another."""
    network.trunk.train(trunk > 0)
    own = [weights for name, weights in network.named_parameters() if not name.startswith('trunk')]
    optimizer = torch.optim.AdamW([{'params': own}, {'params': list(network.trunk.parameters())}], weight_decay=1e-3)
    good = .3
    for count, part in learn.practice(network, mean, seconds, seed, lambda: f'overlap with the lessons {good:.3f}',
                                      lambda: save(mean, state, out)):
        wanted = 192 if part < SMALL else SIDE
        if wanted != len(learn.down):
            learn.set_side(wanted)
            known.clear()
        pictures, told, masks, weights = lessons(8, CLICKS)
        now = min(1, (count + 1) / 100) * (.5 + .5 * math.cos(math.pi * part)) + .01
        optimizer.param_groups[0]['lr'], optimizer.param_groups[1]['lr'] = rate * now, trunk * now
        with torch.autocast('cpu', torch.bfloat16):
            seen = [k.repeat_interleave(CLICKS, 0) for k in network.see(pictures)]
            answer = network.thing(seen, told)
        loss, right = learn.missed(answer.float(), masks, weights)
        learn.improve(network, optimizer, loss, 2.)
        good += (right - good) / min(count + 1, 50)


def save(network, state, out):
    learn.keep(network, state)
    learn.export(learn.Answering(network), (6, SIDE), out)


def main():
    _, _, state, out, minutes, *rates = sys.argv
    network = Network(f'{sys.argv[1]}/package/models/centernet.json').to(memory_format=torch.channels_last)
    if os.path.exists(state):
        network.load_state_dict(torch.load(state))
    rate, trunk = (float(k) for k in (rates or (2e-3, 0)))
    learn.together(teach, LEARNERS, network, float(minutes), state, out, rate, trunk)


if __name__ == '__main__':
    grounds, surfaces = photos('grounds.raw'), photos('surfaces.raw')
    whole, several, people = real()
    cut, models, drawn = [alone(k) for k in whole], things('things.raw'), things('drawn.raw')
    persons, humans = things('persons.raw'), things('humans.raw')
    main()
