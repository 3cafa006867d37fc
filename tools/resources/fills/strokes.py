"""Teaches a network what of somebody's paint has to go: strokes.py FOLDER STATE OUT.onnx MINUTES TRUNK [FASTEST]

It sees a photo and the paint on it. Who takes something away paints with a wide brush, over the thing and what is beside it, and
misses some. In a lesson the thing is laid onto the photo, so what has changed there is known. FOLDER and STATE are as for `teach.py`;
without STATE it goes on from OUT.onnx.
"""
import math
import os
import sys

import cv2
import numpy as np
import torch
import torch.nn.functional as F
from torch import nn

import teach
import learn
from learn import between, blocks, blurred, chance, clouds, rising, step, toned, wider, with_whole
from teach import any_of, placed
from trunk import Trunk

SIDE = 192
LEARNERS = 2
STRIDES = 2, 4, 8, 16, 32


class Network(nn.Module):
    """Joins what the trunk knows about the photo with the paint, in ever coarser steps. Answers with half as many points a side."""

    widths, known = (16, 32, 64, 96, 128), (16, 24, 32, 88, 480)

    def __init__(self, path):
        super().__init__()
        widths = self.widths
        self.trunk = Trunk(path)
        self.down = nn.ModuleList(step(a, b, 2, 5 if a == 4 else 3) for a, b in zip((4, *widths), widths))
        self.learned = nn.ModuleList(step(a, b, 1, 1) for a, b in zip(self.known, widths))
        self.think = nn.ModuleList(blocks(width, count) for width, count in zip(widths, (0, 1, 2, 2, 2)))
        self.whole = nn.Sequential(nn.Conv2d(widths[-1], widths[-1], 1), nn.ReLU(), nn.Conv2d(widths[-1], widths[-1], 1))
        self.up = nn.ModuleList(step(b, a, 1, 1) for a, b in zip(widths, widths[1:]))
        self.join = nn.ModuleList(blocks(width, count) for width, count in zip(widths, (0, 1, 1, 1)))
        self.answer = nn.Conv2d(widths[0], 1, 3, 1, 1)

    def forward(self, picture):
        """Takes red, green, blue and the paint, from 0 to 1."""
        return self.answered(picture, self.trunk(picture[:, :3] * 255, STRIDES))

    def answered(self, picture, known):
        x, seen = picture * 2 - 1, []
        for known, down, learned, think in zip(known, self.down, self.learned, self.think):
            x = think(F.relu(down(x) + learned(known)))
            seen.append(x)
        x = with_whole(self, x)
        for i in reversed(range(len(seen) - 1)):
            x = self.join[i](F.relu(wider(self.up[i](x)) + seen[i]))
        return self.answer(x)


def color():
    """Nearly black or white most often, as cables, poles and letters are."""
    return np.full(3, between(0, 1)) * [between(.85, 1.1) for _ in range(3)] if chance(.6) else learn.rng.random(3)


def line():
    """A leash, a cable, a stick, a twig, a trail in the sky."""
    size, shape = 2 * teach.SIDE, np.zeros((2 * teach.SIDE, 2 * teach.SIDE), np.uint8)
    wide, t = max(2, int(2 * teach.SIDE * math.exp(between(math.log(.005), math.log(.04))))), np.linspace(0, 1, 30)[:, None]
    middle, reach, turn = learn.rng.uniform(.35, .65, 2) * size, between(.15, .45) * size, between(0, 2 * math.pi)
    for _ in range(1 if chance(.75) else learn.rng.integers(2, 5)):
        away = reach * np.array([math.cos(turn), math.sin(turn)])
        ends = middle - away, middle + away
        bends = [middle + learn.rng.normal(0, reach * .6, 2) * (chance(.6)) for _ in range(2)]
        way = ends[0] * (1 - t) ** 3 + 3 * bends[0] * t * (1 - t) ** 2 + 3 * bends[1] * t ** 2 * (1 - t) + ends[1] * t ** 3
        cv2.polylines(shape, [np.int32(way * 16)], False, 255, wide, cv2.LINE_AA, 4)
        turn += between(-1, 1)
    light = blurred(shape.astype(np.float32) / 255, wide / 3) ** between(0, 3)  # round, as a cable is
    colors = color() * (light[..., None] if chance(.5) else 1) * (1 + .4 * cv2.resize(clouds(12), (size, size)))[..., None]
    if chance(.15):  # smoke, a trail
        shape = blurred(shape, wide * between(.3, .6))
    small = cv2.resize(np.dstack([np.clip(colors, 0, 1) * 255, shape]).astype(np.uint8), (teach.SIDE, teach.SIDE), interpolation=cv2.INTER_AREA).astype(np.float32) / 255
    return small[..., :3], small[..., 3]


def print_on(picture):
    """Letters, a flat drawing or a stain: they have the light of what they are on."""
    shape, kind = np.zeros((teach.SIDE, teach.SIDE), np.uint8), learn.rng.random()
    if kind < .5:
        font, scale, bold = int(learn.rng.integers(0, 8)), between(.5, 2.5) * teach.SIDE / 192, int(between(1, 7))
        height = int(24 * scale) + bold
        lines = learn.rng.integers(1, 4)
        for i in range(lines):
            text = ''.join(learn.rng.choice(list('ABCDEFGHIKLMNOPRSTUVWXYZabcdeghiklmnoprstu0123456789'), learn.rng.integers(2, 9)))
            (wide, _), _ = cv2.getTextSize(text, font, scale, bold)
            cv2.putText(shape, text, ((teach.SIDE - wide) // 2, teach.SIDE // 2 + int((i - lines / 2 + .8) * height)), font, scale, 255, bold, cv2.LINE_AA)
        matrix = cv2.getRotationMatrix2D((teach.SIDE / 2, teach.SIDE / 2), between(-30, 30), 1)
        matrix[:, 2] += learn.rng.uniform(-.15, .15, 2) * teach.SIDE
        shape = cv2.warpAffine(shape, matrix, (teach.SIDE, teach.SIDE)).astype(np.float32) / 255
        colors = color()
    elif kind < .75:
        colors, shape = placed(between(.2, .6), teach.SIDE * learn.rng.uniform(.35, .65, 2))
        colors = colors if chance(.5) else color()
    else:
        middle = learn.rng.uniform(-.3, .3, 2)
        far = np.hypot(learn.down - middle[0], learn.across - middle[1]) / between(.1, .5)
        shape = rising((1 + clouds(20) * between(0, .6) - far) * between(4, 40)) * between(.3, 1)
        colors = color() * .8
    light = cv2.cvtColor(picture, cv2.COLOR_RGB2GRAY)
    light = light / max(.05, float((light * shape).sum() / max(1e-3, shape.sum())))
    return np.clip(colors * light[..., None], 0, 1).astype(np.float32), (shape * between(.7, 1)).astype(np.float32)


def shadow(shape):
    """What stands throws it over the ground, what lies has it at its rim."""
    if chance(.3):
        x, y, wide, high = cv2.boundingRect((shape > .5).astype(np.uint8))
        foot = y + high * between(.9, 1)
        lean, long = between(-1, 1), between(-.5, .5)
        matrix = np.float64([[1, -lean, lean * foot], [0, long, foot * (1 - long)]])
        return blurred(cv2.warpAffine(shape, matrix, (teach.SIDE, teach.SIDE)), between(.5, 5)) * between(.15, .6)
    away = tuple(int(teach.SIDE * between(-.04, .04)) for _ in range(2))
    return blurred(np.roll(shape, away, (0, 1)), teach.SIDE * between(.004, .035)) * between(.1, .6)


def laid(picture, colors, shape, shadows=.6):
    if chance(shadows):
        picture = picture * (1 - shadow(shape))[..., None]
    shape = shape[..., None]
    return (picture * (1 - shape) + colors * shape).astype(np.float32)


def disc(radius):
    return cv2.getStructuringElement(cv2.MORPH_ELLIPSE, (2 * int(radius) + 1,) * 2)


def stroked(there):
    """A hand goes from one part that is not red yet to the next. For something thin the brush is several times too wide."""
    paint, depth = np.zeros((teach.SIDE, teach.SIDE), np.uint8), cv2.distanceTransform(there, cv2.DIST_L2, 3)
    deep = float(np.percentile(depth[there > 0], 97))
    radius = min(max(deep * math.exp(between(-.9, 1.4)), teach.SIDE * between(.015, .06)), teach.SIDE * .12)
    core = (depth >= min(deep, radius) * between(.3, .9)).astype(np.uint8)
    enough, shake, hand = between(0, .15) * core.sum(), radius * between(0, .5), None
    for _ in range(60):
        left = np.argwhere((core > 0) & (paint == 0))
        if len(left) <= enough:
            break
        some = left[learn.rng.integers(len(left), size=12)]
        point = some[0] if hand is None else some[np.hypot(*(some - hand).T).argmin()]
        point = point + learn.rng.normal(0, shake, 2)
        begin = point if hand is None or np.hypot(*(point - hand)) > 5 * radius else hand
        cv2.line(paint, tuple(int(k) for k in begin[::-1]), tuple(int(k) for k in point[::-1]), 255, max(2, int(2 * radius)))
        hand = point
    return paint


def paint_over(there):
    x, y, wide, high = cv2.boundingRect(there.astype(np.uint8))
    if max(wide, high) < .35 * teach.SIDE and chance(.45):  # one dab, much wider than the thing
        radius = min(math.hypot(wide, high) * between(.45, 1.6), .28 * teach.SIDE)
        middle = np.array([x + wide / 2, y + high / 2]) + learn.rng.uniform(-.3, .3, 2) * radius
        return cv2.circle(np.zeros((teach.SIDE, teach.SIDE), np.uint8), tuple(map(int, middle)), int(radius), 255, -1)
    if chance(.15):  # quickly, and a little too small all round
        inner = cv2.erode(there.astype(np.uint8), disc(teach.SIDE * between(.005, .03)))
        if inner.sum() > .6 * there.sum():
            return inner
    paint = stroked(there.astype(np.uint8)) if chance(.75) else teach.covered(there.astype(np.float32))
    return cv2.dilate(paint, disc(teach.SIDE * between(0, .05))) if chance(.5) else paint


def beside(there, size):
    """Somewhere along the outline of a thing."""
    rim = np.argwhere(cv2.dilate(there.astype(np.uint8), disc(teach.SIDE * size * between(.2, .6))) - there)
    return any_of(rim)[::-1] if len(rim) else learn.rng.uniform(0, teach.SIDE, 2)


def dish(size, middle):
    """A cup, a plate, a wheel: its rim has a colour of its own."""
    shapes, sides = np.zeros((2, teach.SIDE, teach.SIDE), np.uint8), teach.SIDE * size * np.array([1, between(.4, 1) if chance(.5) else 1])
    for shape, part in zip(shapes, (1, between(.7, .97))):
        cv2.ellipse(shape, (tuple(map(float, middle)), tuple(map(float, sides * part)), between(-20, 20)), 255, -1, cv2.LINE_AA)
    whole, inner = shapes.astype(np.float32) / 255
    return teach.surface() * (1 - inner[..., None]) + teach.surface() * inner[..., None], whole


def things_on(picture):
    """Lays on what will go: what it looks like then, and where something is."""
    kind, there, before = learn.rng.random(), np.zeros((teach.SIDE, teach.SIDE), bool), picture
    for _ in range(1 if chance(.85) else 2):
        if kind < .28:
            colors, shape = line()
        elif kind < .48:
            colors, shape = print_on(picture)
        else:
            colors, shape = placed(math.exp(between(-2.7, -.35)), teach.SIDE * learn.rng.uniform(.3, .7, 2))
        picture = laid(picture, colors, shape, 0 if .28 <= kind < .48 else .6)
        there |= shape > .3
    return picture, there, (np.abs(picture - before).max(2) > .045) | there & (np.abs(picture - before).max(2) > .02)


def whole(real):
    """Who paints on a part of a thing, or of a wall, wants all of the paint to go."""
    picture, there = (teach.photo(), None) if chance(.5) else real()
    paint = teach.painted()
    if there is not None:
        paint = paint * cv2.erode(there.astype(np.uint8), disc(2))
    return picture, paint, paint > 0


def real():
    """A photo with the thing that it is about."""
    found, size = any_of(known), teach.SIDE
    form = int(384 * between(.6, 1))
    x, y = learn.rng.integers(0, 385 - form, 2)
    piece = cv2.resize(np.array(found[y:y + form, x:x + form]), (size, size), interpolation=cv2.INTER_AREA)
    if chance(.5):
        piece = np.ascontiguousarray(piece[:, ::-1])
    return toned(np.ascontiguousarray(piece[..., 2::-1]), .6).astype(np.float32), piece[..., 3] > 127


def attempt():
    kind = learn.rng.random()
    if kind < .1:
        return whole(real)
    if kind < .25:
        picture, there = real()
        if there.mean() > .45 or there.mean() < .01:
            return None
        return picture, paint_over(there), there
    picture = teach.photo() if chance(.75) else teach.room()
    others = []
    for _ in range(learn.rng.integers(0, 4) if chance(.5) else 0):
        colors, shape = placed(between(.15, .8), teach.SIDE * learn.rng.uniform(0, 1, 2)) if chance(.85) else line()
        picture = laid(picture, colors, shape)
        others.append(shape > .5)
    seen, there, goes = things_on(picture)
    if chance(.55):  # something that touches it, or stands before it
        size, kind = between(.15, 1.1), learn.rng.random()
        if kind < .75:
            colors, shape = (placed if kind < .5 else dish)(size, beside(there, size))
        else:
            colors, shape = teach.box() if kind < .92 else line()
        seen = laid(seen, colors, shape)
        there, goes = there & (shape < .5), goes & (shape < .5)
        others.append(shape > .5)
    if there.sum() < 12:
        return None
    paint = paint_over(there)
    # Who covers most of something means that, too.
    if any((other & ~there & (paint > 0)).sum() > .45 * max(1, (other & ~there).sum()) for other in others):
        return None
    return seen, paint, goes


def finished(picture):
    """Nothing may tell what was laid on: all of it has the same blur, grain and compression."""
    if chance(.5):
        picture = blurred(picture, between(0, 1))
    first = learn.rng.integers(learn.noise.size - picture.size)
    picture = picture + learn.noise[first:first + picture.size].reshape(picture.shape) * between(0, .03)
    picture = (np.clip(picture, 0, 1) * 255).astype(np.uint8)
    if chance(.4):
        picture = cv2.imdecode(cv2.imencode('.jpg', picture, [cv2.IMWRITE_JPEG_QUALITY, int(between(45, 95))])[1], cv2.IMREAD_COLOR)
    return picture


def lesson():
    """A picture with paint, what goes, and how much each point counts."""
    while True:
        found = attempt()
        if found is None:
            continue
        picture, paint, goes = found
        paint = paint > 0
        if .006 < paint.mean() < .5 and (goes & paint).sum() > 8:
            break
    # Of something large only the painted part goes.
    if (goes & paint).sum() < .6 * goes.sum():
        goes = goes & paint
    near = cv2.dilate(paint.astype(np.uint8), disc(teach.SIDE * .05)) > 0
    return np.dstack([finished(picture)[..., ::-1], paint * np.uint8(255)]), goes, np.where(paint, 1, np.where(near, .6, .03)).astype(np.float32)


class Lessons:
    """Each comes back some times. The trunk is asked only once: it doesn't learn on."""

    def __init__(self, network):
        self.trunk, self.all = network.trunk, []

    def more(self, count):
        seen, goes, weights = (np.stack(k) for k in zip(*(lesson() for _ in range(count))))
        goes, weights = (F.avg_pool2d(torch.from_numpy(k.astype(np.float32))[:, None], 2) for k in (goes, weights))
        seen = torch.from_numpy(seen).permute(0, 3, 1, 2).float().div(255).contiguous(memory_format=torch.channels_last)
        with torch.no_grad(), torch.autocast('cpu', torch.bfloat16):
            known = self.trunk(seen[:, :3] * 255, STRIDES)
        self.all.extend(zip(seen.to(torch.bfloat16), goes, weights, *(part.to(torch.bfloat16) for part in known)))
        del self.all[:-700]

    def some(self, count, fresh):
        self.more(fresh if len(self.all) > 100 else count)
        chosen = [*self.all[-fresh:], *(any_of(self.all) for _ in range(count - fresh))]
        seen, goes, weights, *known = (torch.stack(part).contiguous(memory_format=torch.channels_last) for part in zip(*chosen))
        return seen.float(), goes, weights, known


def missed(seen, goes, weights):
    wrong = (F.binary_cross_entropy_with_logits(seen, goes, reduction='none') * weights).sum((1, 2, 3)) / weights.sum((1, 2, 3))
    chances = torch.sigmoid(seen)
    common = (chances * goes * weights).sum((1, 2, 3))
    apart = 1 - (common + 5) / (((chances + goes) * weights).sum((1, 2, 3)) - common + 5)
    return wrong.mean() + apart.mean(), 1 - float(apart.mean())


def learn_on(network, mean, seconds, seed, state, out, fastest):
    network.trunk.requires_grad_(False)
    optimizer = torch.optim.AdamW([weight for weight in network.parameters() if weight.requires_grad], weight_decay=1e-3)
    lessons, good = Lessons(network), .3
    for count, part in learn.practice(network, mean, seconds, seed, lambda: f'overlap {good:.3f}', lambda: save(mean, state, out)):
        if (side := 128 if part < .1 else SIDE) != teach.SIDE:  # quicker, and good enough to begin with
            set_side(side)
            lessons = Lessons(network)
        seen, goes, weights, known = lessons.some(16, 4)
        optimizer.param_groups[0]['lr'] = fastest * min(1, (count + 1) / 100) * (.5 + .5 * math.cos(math.pi * part)) + 1e-5
        with torch.autocast('cpu', torch.bfloat16):
            answer = network.answered(seen, known)
        loss, right = missed(answer.float(), goes, weights)
        learn.improve(network, optimizer, loss, 2.)
        good += (right - good) / min(count + 1, 50)


def save(network, state, out):
    learn.keep(network, state)
    learn.export(learn.Answering(network), (4, 256), out)


def set_side(side):
    teach.SIDE = side
    learn.set_side(side)


def main():
    _, _, state, out, minutes, trunk, *rest = sys.argv
    network = Network(trunk).to(memory_format=torch.channels_last)
    if os.path.exists(state):
        network.load_state_dict(torch.load(state))
    elif os.path.exists(out):
        learn.take_back(network, out, torch.from_numpy(np.stack([lesson()[0] for _ in range(48)])).permute(0, 3, 1, 2) / 255)
    learn.together(learn_on, LEARNERS, network, float(minutes), state, out, float(rest[0]) if rest else 2e-3)


set_side(SIDE)
if __name__ == '__main__':
    teach.gather('humans.raw')
    known = learn.raw('cut.raw', 384, 4)
    main()
