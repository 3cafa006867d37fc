"""Teaches a network how photos go on where something is taken away: teach.py FOLDER STATE OUT.onnx MINUTES [FASTEST]

It sees a photo with a hole, and says which colours to expect there, and how far they may be off. A lesson is a photo or a painted
room, with things of its own. FOLDER holds what `photos.py` gathered. STATE keeps the network as it learns; a second run goes on
from there; FASTEST is its first rate. `make` does all of it.
"""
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
from learn import between, blocks, blurred, chance, clouds, coarser, rising, step, toned, wider, with_whole

SIDE = 128
LEARNERS = 4
# How many points a side are taken together when colours are compared. Of fine texture only the mean can be told.
SCALES = 1, 4, 16


class Recall(nn.Module):
    """Tells for each part of the picture which known parts look as it should, and takes their colours."""

    def __init__(self, width, side, inner=32):
        super().__init__()
        self.side = side
        self.ask, self.offer = nn.Conv2d(width + 2, inner, 1), nn.Conv2d(width + 2, inner, 1)

    def forward(self, x, picture):
        parts = F.avg_pool2d(picture, self.side)
        known = parts[:, 3:]
        colors = (parts[:, :3] / (torch.cat([known] * 3, 1) + 1e-3)).flatten(2)
        count, _, high, wide = x.shape
        line = torch.linspace(-1, 1, high)
        place = torch.stack((line[:, None].expand(high, wide), line[None].expand(high, wide)))[None].expand(count, 2, high, wide)
        x = torch.cat((x, place.to(x.dtype)), 1)
        asked = torch.cat((self.ask(x), torch.ones(count, 1, high, wide)), 1).flatten(2).transpose(1, 2)
        offered = torch.cat((self.offer(x), torch.log(known + 1e-4)), 1).flatten(2)
        likeness = torch.softmax(torch.matmul(asked, offered), 2)
        return torch.matmul(likeness, colors.transpose(1, 2)).transpose(1, 2).reshape(count, 3, high, wide)


class Far(nn.Module):
    """Looks along lines that end at the hole, and begin again behind it."""

    def __init__(self, width, reaches):
        super().__init__()
        self.first = nn.ModuleList(nn.Conv2d(width, width, 3, 1, reach, reach, bias=False) for reach in reaches)
        self.norm = nn.ModuleList(nn.BatchNorm2d(width) for _ in reaches)
        self.second = nn.ModuleList(nn.Conv2d(width, width, 3, 1, 1) for _ in reaches)
        for change in self.second:  # at first it changes nothing
            nn.init.zeros_(change.weight)
            nn.init.zeros_(change.bias)

    def forward(self, x):
        for first, norm, second in zip(self.first, self.norm, self.second):
            x = F.relu(x + second(F.relu(norm(first(x)))))
        return x


class Network(nn.Module):
    """Colours that run in from the rim or come from elsewhere, and what has to change about them. Answers with half as many
    points a side."""

    widths = 32, 64, 128, 192

    def __init__(self):
        super().__init__()
        widths = self.widths
        self.first = step(4, widths[0] - 3, 2, 5)
        self.down = nn.ModuleList(step(a, b, 2) for a, b in zip(widths, widths[1:]))
        self.think = nn.ModuleList(blocks(width, count) for width, count in zip(widths[1:], (1, 2, 5)))
        self.whole = nn.Sequential(nn.Conv2d(widths[-1], widths[-1], 1), nn.ReLU(), nn.Conv2d(widths[-1], widths[-1], 1))
        self.up = nn.ModuleList(step(b, a, 1, 1) for a, b in zip(widths, widths[1:]))
        self.join = nn.ModuleList(blocks(width, count) for width, count in zip(widths, (0, 1, 2)))
        self.far = nn.ModuleList((Far(widths[1], (2, 4, 8)), Far(widths[2], (2, 4))))
        self.recall = nn.ModuleList((Recall(widths[1], 4), Recall(widths[2], 8)))
        self.recalled = nn.ModuleList(nn.Conv2d(3, width, 1) for width in widths[1:3])
        self.last = step(widths[0], widths[0])
        self.fromElsewhere = nn.Conv2d(widths[0], 2, 3, 1, 1)
        self.answer = nn.Conv2d(widths[0], 3 + len(SCALES), 3, 1, 1)

    def forward(self, picture):
        """Takes red, green and blue, black in the hole, and what is known: 1, or 0 in the hole."""
        plain = run_in(picture)
        x = torch.cat((F.relu(self.first(picture * 2 - 1)), plain * 2 - 1), 1)
        seen = [x, *coarser(self, x)]
        x, colors = with_whole(self, seen[-1]), []
        for i in reversed(range(len(seen) - 1)):
            x = self.join[i](F.relu(wider(self.up[i](x)) + seen[i]))
            if i:
                x = self.far[i - 1](x)
                colors.append(self.recall[i - 1](x, picture))
                x = x + self.recalled[i - 1](colors[-1])
        x = F.relu(self.last(x))
        answer, parts = self.answer(x), torch.sigmoid(self.fromElsewhere(x))
        result = plain
        for part, there in zip(parts.split(1, 1), (wider(wider(colors[0])), wider(colors[1]))):
            result = result + torch.cat([part] * 3, 1) * (there - result)
        return torch.cat((result + answer[:, :3], answer[:, 3:] - 2), 1)


def run_in(picture):
    """From the mean of all to ever smaller parts: what a part does not know comes from the larger one."""
    colors, known = (F.avg_pool2d(part, 2) for part in (picture[:, :3], torch.cat([picture[:, 3:]] * 3, 1)))
    sizes = [(colors, known)]
    while sizes[-1][0].shape[2] > 1:
        sizes.append(tuple(F.avg_pool2d(part, 2) for part in sizes[-1]))
    colors, known = sizes.pop()
    plain = colors / (known + 1e-3)
    for colors, known in reversed(sizes):
        coarse = wider(plain)
        plain = colors + coarse - known * coarse
    return plain


def missed(answer, pictures, holes):
    """By how much the colours are off, and how unlikely that is, in nats a point."""
    off = surprise = 0
    for i, scale in enumerate(SCALES):
        share = F.avg_pool2d(holes, scale)
        there = share + 1e-4
        wanted, expected, spread = (F.avg_pool2d(values * holes, scale) / there for values in (pictures, answer[:, :3], answer[:, 3 + i:4 + i]))
        spread = spread.clamp(-5.5, 1)
        error = (wanted - expected).abs().mean(1, keepdim=True)
        # Otherwise the plain walls, of which it is sure, would have all its attention.
        unlikely = error.detach() * torch.exp(-spread) + spread
        error, unlikely = (((values * share).sum((1, 2, 3)) / there.sum((1, 2, 3))).mean() for values in (error, unlikely))
        off, surprise = off + error / len(SCALES), surprise + unlikely / len(SCALES)
    return off, surprise


def pictures():
    """Photos of any size."""
    data, found, start = np.memmap(f'{sys.argv[1]}/photos.raw', np.uint8, 'r'), [], 0
    for shape in np.load(f'{sys.argv[1]}/photos.raw.npy'):
        end = start + int(np.prod(shape))
        found.append(data[start:end].reshape(shape))
        start = end
    return found


def things(name):
    """Those of `make-lessons`, with straight colours."""
    for found in learn.raw(name, 256, 5):
        covers = found[..., 3:4].astype(np.float32)
        color = found[..., 2::-1] * (255 / np.maximum(covers, 1))
        x, y, wide, high = cv2.boundingRect(found[..., 3])
        yield np.dstack([np.minimum(color, 255), covers]).astype(np.uint8)[y:y + high, x:x + wide]


def any_of(found):
    return found[learn.rng.integers(len(found))]


def photo():
    """A part of one, in another light."""
    whole = photos[learn.rng.choice(len(photos), p=shares)]
    high, wide = whole.shape[:2]
    part = math.exp(between(math.log(min(1, 170 / min(high, wide))), 0))
    form = math.exp(between(-.4, .4))
    h, w = (min(size, int(size * part * f)) for size, f in ((high, form), (wide, 1 / form)))
    y, x = learn.rng.integers(0, high - h + 1), learn.rng.integers(0, wide - w + 1)
    piece = cv2.resize(np.array(whole[y:y + h, x:x + w]), (SIDE, SIDE), interpolation=cv2.INTER_AREA if h > SIDE else cv2.INTER_LINEAR)
    if chance(.5):
        piece = piece[:, ::-1]
    return toned(np.ascontiguousarray(piece), .6).astype(np.float32)


def pattern():
    """Tiles, planks, checks, a printed cloth: what repeats, seen from somewhere."""
    size, cells, kind = 2 * SIDE, learn.rng.integers(2, 12, 2), learn.rng.random()
    one, other = (learn.rng.random(3) * between(.3, 1) if chance(.5) else np.full(3, between(.05, 1)) for _ in range(2))
    down, across = np.mgrid[:size, :size] / size
    across = across * cells[0] + (.5 * (np.floor(down * cells[1]) % 2) if kind > .8 else 0)
    down = down * cells[1] if kind < .9 else 0 * down
    if .4 <= kind < .55:
        cell = cv2.resize(photo(), (size // int(cells[0]) + 1,) * 2)
        flat = np.tile(cell, (int(cells[0]) + 1, int(cells[0]) + 1, 1))[:size, :size]
    else:
        part = (np.floor(across) + np.floor(down)) % 2
        if kind > .55:  # all alike, with seams
            wide = between(.02, .15)
            each = learn.rng.normal(0, between(0, .12), (64, 64))
            part = np.where((across % 1 < wide) | (down % 1 < wide), 1, each[np.floor(down).astype(int), np.floor(across).astype(int)])
        flat = one + (other - one) * part[..., None]
    corners = np.float32([(0, 0), (size, 0), (size, size), (0, size)])
    near = corners / 2 + learn.rng.uniform(-.35, .35, (4, 2)) * SIDE
    middle = near.mean(0)
    turn, scale = between(-3, 3) if chance(.5) else between(-.2, .2), between(1, 2)
    near = (near - middle) @ np.array([[math.cos(turn), -math.sin(turn)], [math.sin(turn), math.cos(turn)]]) * scale + middle
    matrix = cv2.getPerspectiveTransform(corners, near.astype(np.float32))
    return cv2.warpPerspective(np.clip(flat, 0, 1).astype(np.float32), matrix, (SIDE, SIDE), flags=cv2.INTER_AREA, borderMode=cv2.BORDER_REFLECT)


def surface():
    """A wall, a table, paper: one colour, with light from one side, and perhaps a grain."""
    color = np.full(3, between(.1, 1)) * [between(.75, 1.1) for _ in range(3)]
    if chance(.25):
        color = learn.rng.random(3)
    light = 1 + between(0, .35) * (learn.across * between(-1, 1) + learn.down * between(-1, 1)) + between(0, .06) * clouds(6)
    plain = color * light[..., None]
    if chance(.12):
        plain = pattern() * light[..., None]
    elif chance(.25):
        strength = between(.1, .8)
        grain = photo()
        plain = plain * (1 - strength + strength * grain / max(.1, float(grain.mean())))
    return np.clip(plain, 0, 1).astype(np.float32)


def cover(picture, shape, color):
    """Lays something on the picture that throws a shadow."""
    if chance(.6):
        away = int(between(-4.5, 4.5)), int(between(-4.5, 4.5))
        shadow = blurred(np.roll(shape, away, (0, 1)), between(.5, 4.5))
        picture = picture * (1 - between(.1, .6) * shadow)[..., None]
    shape = shape[..., None]
    return (picture * (1 - shape) + color * shape).astype(np.float32)


def room():
    """Walls, tables, frames, cables: large plain parts with sharp edges."""
    picture = surface()
    for _ in range(learn.rng.integers(0, 3)):
        edge = (learn.down - between(-.8, .8) - between(-.3, .3) * learn.across) * (1 if chance(.7) else -1)
        if chance(.35):
            edge = edge.T
        picture = cover(picture, np.clip(edge * SIDE / 2 + .5, 0, 1).astype(np.float32), surface())
    for _ in range(learn.rng.integers(0, 6)):
        shape = np.zeros((SIDE, SIDE), np.uint8)
        middle, size, turn = learn.rng.uniform(0, SIDE, 2), learn.rng.uniform(4, 65, 2), between(-90, 90) if chance(.3) else between(-4, 4)
        kind = learn.rng.random()
        if kind < .6:
            corners = cv2.boxPoints((tuple(map(float, middle)), tuple(map(float, size)), turn))
            corners = corners + learn.rng.uniform(-1, 1, (4, 2)) * size.min() * (.2 if chance(.3) else 0)
            cv2.fillPoly(shape, [np.int32(corners * 16)], 255, cv2.LINE_AA, 4)
            if chance(.3):
                inner = (corners - corners.mean(0)) * between(.6, .95) + corners.mean(0)
                cv2.fillPoly(shape, [np.int32(inner * 16)], 0, cv2.LINE_AA, 4)
        elif kind < .8:
            cv2.ellipse(shape, (tuple(map(float, middle)), tuple(map(float, size)), turn), 255, -1 if chance(.6) else int(1 + between(0, 6)), cv2.LINE_AA)
        else:
            ends = learn.rng.uniform(-.1, 1.1, (2, 2)) * SIDE
            bend = learn.rng.uniform(0, SIDE, 2) * between(0, 1) + ends.mean(0) * between(0, 1)
            t = np.linspace(0, 1, 30)[:, None]
            way = ends[0] * (1 - t) ** 2 + 2 * bend * t * (1 - t) + ends[1] * t ** 2
            cv2.polylines(shape, [np.int32(way * 16)], False, 255, int(1 + between(0, 5)), cv2.LINE_AA, 4)
        picture = cover(picture, shape.astype(np.float32) / 255, surface() if chance(.7) else photo())
    return blurred(picture, between(.15, .6))


def placed(size, middle, thing=None):
    """A thing somewhere in the picture: colours and shape."""
    found = np.array(any_of(cut) if thing is None else thing)
    high, wide = found.shape[:2]
    scale, turn = size * SIDE / max(high, wide), between(-.3, .3) if chance(.8) else between(-3, 3)
    cosine, sine = scale * math.cos(turn), scale * math.sin(turn)
    matrix = np.array([[cosine, -sine, 0], [sine, cosine, 0]])
    if chance(.5):
        matrix[:, 0] *= -1
    matrix[:, 2] = middle - matrix[:, :2] @ [wide / 2, high / 2]
    found[..., :3] = (toned(np.ascontiguousarray(found[..., :3]), .6) * 255).astype(np.uint8)
    if scale < .6:
        found = blurred(found, .35 / scale)
    result = cv2.warpAffine(found, matrix, (SIDE, SIDE), flags=cv2.INTER_LINEAR).astype(np.float32) / 255
    return result[..., :3], result[..., 3]


def painted():
    """As somebody paints over a thing: strokes, blots, outlines, boxes."""
    while True:
        hole = np.zeros((SIDE, SIDE), np.uint8)
        reach = .2 if chance(.7) else .5
        middle = SIDE * learn.rng.uniform(.5 - reach, .5 + reach, 2)
        size = SIDE * between(.12, .55)
        kind = learn.rng.random()
        if kind < .3:
            point, way, width = middle.copy(), between(-3.2, 3.2), int(2.5 + size * between(.1, .6))
            points = []
            for _ in range(learn.rng.integers(2, 9)):
                points.append(point.copy())
                way += learn.rng.normal() * (1 if chance(.6) else 3)
                point += size * between(.2, .6) * np.array([math.cos(way), math.sin(way)])
            cv2.polylines(hole, [np.int32(points)], False, 255, width)
        elif kind < .6:
            angles = np.sort(learn.rng.uniform(0, 2 * math.pi, learn.rng.integers(5, 14)))
            far = size / 2 * learn.rng.uniform(.5, 1.2, angles.size) * between(.8, 1.2)
            flat = between(.4, 1) if chance(.5) else 1
            points = np.stack([np.cos(angles) * far * flat, np.sin(angles) * far], 1)
            turn = between(0, 3)
            points = points @ np.array([[math.cos(turn), -math.sin(turn)], [math.sin(turn), math.cos(turn)]]) + middle
            cv2.fillPoly(hole, [np.int32(points)], 255)
            hole = (cv2.GaussianBlur(hole, (0, 0), between(.5, 3)) > 127).astype(np.uint8) * 255
        elif kind < .75:
            sides = size * learn.rng.uniform(.3, 1, 2)
            cv2.fillPoly(hole, [np.int32(cv2.boxPoints((tuple(map(float, middle)), tuple(map(float, sides)), between(-10, 10))))], 255)
        else:
            hole = (placed(size / SIDE, middle)[1] > .5).astype(np.uint8) * 255
            hole = cv2.dilate(hole, cv2.getStructuringElement(cv2.MORPH_ELLIPSE, (1 + int(between(1, 10)),) * 2))
        if .008 < hole.mean() / 255 < .4:
            return hole


def with_remains(picture, hole):
    """The brush missed some of the thing's rim, or of its shadow. That is no part of the answer."""
    color = np.full(3, between(0, .35)) if chance(.6) else learn.rng.random(3)
    reach = 1 + int(between(0, 3.5) if chance(.8) else between(3, 11))
    around = cv2.dilate(hole, cv2.getStructuringElement(cv2.MORPH_ELLIPSE, (2 * reach + 1,) * 2))
    strength = blurred(around.astype(np.float32) / 255, reach / 2.5) * between(.15, 1 if reach < 4 else .5)
    if chance(.7):
        strength = strength * rising((clouds(40) + between(-.5, .7)) * 6)
    return picture + (color - picture) * strength[..., None]


def covered(shape):
    """Nobody paints along an outline: the brush takes some of the ground, and misses some of the thing."""
    there = (shape > .3).astype(np.uint8) * 255
    kind = learn.rng.random()
    if kind < .15:
        x, y, wide, high = cv2.boundingRect(there)
        there[y:y + high, x:x + wide] = 255
    elif kind < .4:
        outline = cv2.findNonZero(there)
        if outline is not None:
            cv2.fillConvexPoly(there, cv2.convexHull(outline), 255)
    there = cv2.dilate(there, cv2.getStructuringElement(cv2.MORPH_ELLIPSE, (1 + int(between(0, 11)),) * 2))
    return np.roll(there, (int(between(-2, 2)), int(between(-2, 2))), (0, 1)) if chance(.4) else there


def box():
    """A book, a screen, a table."""
    shape = np.zeros((SIDE, SIDE), np.uint8)
    middle, sides, turn = (tuple(map(float, learn.rng.uniform(low, high, 2))) for low, high in ((0, SIDE), (15, 90), (-20, 20)))
    cv2.fillPoly(shape, [np.int32(cv2.boxPoints((middle, sides, turn[0])) * 16)], 255, cv2.LINE_AA, 4)
    return surface(), shape.astype(np.float32) / 255


def lesson():
    picture = photo() if chance(.68) else room()
    kind, same, size = learn.rng.random(), any_of(cut), between(.15, .45)
    for _ in range(learn.rng.integers(4, 12) if kind < .1 else learn.rng.integers(1, 4) if kind < .5 else 0):
        if kind < .1:  # berries, cups, people: many of one kind
            color, shape = placed(size * between(.8, 1.2), SIDE * (.5 + learn.rng.normal(0, .25, 2)), same)
        else:
            color, shape = placed(between(.12, .7), learn.rng.uniform(0, SIDE, 2))
        picture = cover(picture, shape, color)
    picture = np.clip(picture, 0, 1).astype(np.float32)
    hole = None
    if chance(.75):
        reach = .2 if chance(.7) else .5
        middle = SIDE * learn.rng.uniform(.5 - reach, .5 + reach, 2)
        color, shape = placed(size * between(.8, 1.2), middle, same) if kind < .1 else placed(between(.12, .65), middle)
        seen, hole = cover(picture, shape, color), covered(shape)
        if chance(.5):  # something before it, which nobody paints on
            color, shape = placed(between(.15, .8), learn.rng.uniform(0, SIDE, 2)) if chance(.5) else box()
            hole[shape > .3] = 0
            seen, picture = (part + (color - part) * shape[..., None] for part in (seen, picture))
    if hole is None or not .008 < hole.mean() / 255 < .4:
        hole = painted()
        seen = with_remains(picture, hole) if chance(.35) else picture
    first = learn.rng.integers(learn.noise.size - picture.size)
    seen = seen + learn.noise[first:first + picture.size].reshape(picture.shape) * between(0, .02)
    known = (hole == 0)[..., None]
    return np.concatenate([np.clip(seen, 0, 1)[..., ::-1] * known, known], 2).astype(np.float32), picture[..., ::-1].astype(np.float32), hole.astype(np.float32) / 255


def lessons(count):
    """With what lies around the holes, where the brush may have missed something."""
    seen, wanted, holes = (torch.from_numpy(np.stack(k)) for k in zip(*(lesson() for _ in range(count))))
    seen, wanted = (k.permute(0, 3, 1, 2).contiguous(memory_format=torch.channels_last) for k in (seen, wanted))
    wanted, holes = F.avg_pool2d(wanted, 2), F.avg_pool2d(holes[:, None], 2)
    reach = 6
    return seen, wanted, holes, F.max_pool2d(holes, 2 * reach + 1, 1, reach) * (holes == 0)


def teach(network, mean, seconds, seed, state, out, fastest):
    optimizer = torch.optim.AdamW(network.parameters(), weight_decay=1e-3)
    usual = 0
    for count, part in learn.practice(network, mean, seconds, seed, lambda: f'off by {usual[0]:.4f}, surprise {usual[1]:.3f}',
                                      lambda: save(mean, state, out), .98):
        seen, wanted, holes, rims = lessons(16)
        optimizer.param_groups[0]['lr'] = fastest * min(1, (count + 1) / 30) * (.5 + .5 * math.cos(math.pi * part)) + 1e-5
        with torch.autocast('cpu', torch.bfloat16):
            answer = network(seen)
        off, surprise = missed(answer.float(), wanted, holes)
        loss = 15 * off + surprise + .2 * sum(missed(answer.float(), wanted, rims))
        learn.improve(network, optimizer, loss, 1.)
        usual += (np.array([float(off), float(surprise)]) - usual) / min(count + 1, 50)


def save(network, state, out):
    learn.keep(network, state)
    learn.export(network, (4, SIDE), out)


def gather(*more):
    """The photos, and the things that are laid onto them."""
    global photos, cut, shares
    photos, cut = pictures(), [thing for name in ('things.raw', 'drawn.raw', *more) for thing in things(name)]
    shares = np.array([min(k.shape[:2]) for k in photos], float)  # the larger, the more parts to see
    shares /= shares.sum()


def main():
    _, _, state, out, minutes, *rest = sys.argv
    network = Network().to(memory_format=torch.channels_last)
    if os.path.exists(state):
        network.load_state_dict(torch.load(state))
    learn.together(teach, LEARNERS, network, float(minutes), state, out, float(rest[0]) if rest else 1.5e-3)


learn.set_side(SIDE)
if __name__ == '__main__':
    gather()
    main()
