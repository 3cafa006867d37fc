"""Teaches a network to tell which of several ways to fill a hole looks best: judge.py FOLDER STATE OUT.onnx MINUTES

A lesson is one of `teach.py`, with its hole filled in every way that the program knows (`make-attempts`). The network learns which is
nearest to what had been there. FOLDER holds what `photos.py` gathered, and gets the lessons. STATE keeps the network as it learns; a
second run goes on from there. `make` does all of it.
"""
import copy
import math
import multiprocessing
import os
import subprocess
import sys
import time

import cv2
import numpy as np
import torch
import torch.nn.functional as F
from torch import nn

import teach
from teach import chance, learn, step
from trunk import Trunk

# Of the pictures, and of what the network sees of them.
SIDE, SEEN = 208, 128
MAKERS = 3
TRUNK = 'trunk/package/models/centernet.json'


class Judge(nn.Module):
    """Takes red, green, blue of a picture, its hole, how certain it is what to expect there, and that: all from 0 to 255."""

    widths = 48, 64, 96

    def __init__(self, trunk):
        super().__init__()
        widths = self.widths
        self.trunk = Trunk(trunk)
        self.first = nn.Sequential(step(8, 16, 2), nn.ReLU(), step(16, 24, 2), nn.ReLU())
        self.known = nn.ModuleList(nn.Conv2d(a, b, 1) for a, b in zip((24, 32, 88), widths))
        self.down = nn.ModuleList(step(a, b, 1 if b == widths[0] else 2) for a, b in zip((24, *widths), widths))
        self.think = nn.ModuleList(step(width, width) for width in (*widths, widths[-1]))
        self.answer = nn.Sequential(nn.Conv2d(widths[-1], 64, 1), nn.ReLU(), nn.Conv2d(64, 1, 1))

    def forward(self, view, seen=None):
        """What the trunk has `seen` may be known already."""
        small = view * (1 / 255.)
        off = (small[:, :3] - small[:, 5:]) * small[:, 4:5]
        x = self.first(torch.cat((small[:, :5], off), 1))
        for known, down, think, seen in zip(self.known, self.down, self.think, seen or self.trunk(view[:, :3], (4, 8, 16))):
            x = F.relu(down(x) + known(seen * .1))
            x = F.relu(x + think(x))
        x = F.relu(x + self.think[-1](x))
        return self.answer(x.mean((2, 3), keepdim=True))


def wrong(trunk, views):
    """How far each picture is from the first, as the eye sees it: what it shows, colours, and how rough they are."""
    pictures, hole = views[:, :3], (views[:1, 3:4] > 127).float()

    def over(values):
        there = F.adaptive_avg_pool2d(hole, values.shape[2:])
        return (values[1:] * there).sum((1, 2, 3)) / there.sum()

    def apart(values):
        return (values - values[:1]).pow(2).sum(1, keepdim=True)

    def mean(values, side):
        return F.avg_pool2d(values, side, max(1, side // 3), side // 2, count_include_pad=False)

    result = 0
    for seen in trunk(pictures, (4, 8, 16)):
        plain = 25  # otherwise a clear sky would be full of differences
        seen = seen / (seen.pow(2).sum(1, keepdim=True).sqrt() + plain)
        # What has only moved a little matters less.
        moved = mean(seen, 5) if seen.shape[2] > 8 else seen
        result = result + .25 * over(apart(seen)) + .5 * over(apart(moved))
    contrast = 12 + (pictures[:1] * (1 - hole)).std()
    size = float(hole.sum().sqrt())
    for part, weight in ((.15, 1), (.4, 1)):
        colors = mean(pictures, 1 + 2 * max(1, round(part * size / 2)))
        result = result + weight * over((colors - colors[:1]).abs().mean(1, keepdim=True)) / contrast
    # A branch in the middle of a wall is small, and still what everybody sees first.
    fine = mean(pictures, 3)
    result = result + over((fine - fine[:1]).pow(2).mean(1, keepdim=True)).sqrt() / contrast
    gray = fine.mean(1, keepdim=True)
    edges = F.pad((gray[..., 1:, 1:] - gray[..., :-1, :-1]).abs() + (gray[..., 1:, :-1] - gray[..., :-1, 1:]).abs(), (0, 1, 0, 1))
    rough = torch.log(mean(edges, 1 + 2 * max(2, round(.08 * size))) + 1.5)
    change = rough - rough[:1]
    return result + .4 * over(change.abs()) + .8 * over(F.relu(change))


def make_attempts(path, count, seed):
    """The first picture of a lesson is what had been there, with all that the network sees. Of the others only the colours differ."""
    learn.rng = np.random.default_rng(seed)
    cv2.setNumThreads(1)
    tool = subprocess.Popen(['../release/make-attempts'], stdin=subprocess.PIPE, stdout=subprocess.PIPE)
    with open(path, 'wb') as out:
        for _ in range(count):
            seen, truth, hole = teach.lesson()
            truth = np.where(hole[..., None] > 0, truth, seen[..., :3])
            for picture in seen[..., 2::-1], truth[..., ::-1], hole:
                tool.stdin.write((picture * 255).astype(np.uint8).tobytes())
            tool.stdin.flush()
            views = tool.stdout.read(1)
            found = np.frombuffer(tool.stdout.read(views[0] * SEEN * SEEN * 8), np.uint8).reshape(-1, SEEN, SEEN, 8)
            out.write(views + found[0].tobytes() + found[1:, ..., :3].tobytes())
    tool.stdin.close()


def lessons(path):
    data, start, size = np.memmap(path, np.uint8, 'r'), 0, SEEN * SEEN
    while start < len(data):
        count, first = int(data[start]), start + 1 + size * 8
        end = first + (count - 1) * size * 3
        if count > 2:
            yield data[start + 1:first].reshape(SEEN, SEEN, 8), data[first:end].reshape(-1, SEEN, SEEN, 3)
        start = end


def views(truth, fills):
    result = np.repeat(truth[None], len(fills) + 1, 0)
    result[1:, ..., :3] = fills
    return torch.from_numpy(result).permute(0, 3, 1, 2).float().contiguous(memory_format=torch.channels_last)


def in_another_light(seen):
    light = torch.from_numpy(learn.rng.uniform(.7, 1.25) * learn.rng.uniform(.9, 1.1, (1, 3, 1, 1))).float()
    seen = torch.cat(((seen[:, :3] * light).clamp(0, 255), seen[:, 3:5], (seen[:, 5:] * light).clamp(0, 255)), 1)
    return seen.flip(3) if chance(.5) else seen


def loss(answers, flaws):
    """Of two, the better one should win; and it is bad to choose one that is far from the best."""
    won, better = answers[:, None] - answers, flaws[:, None] - flaws
    pairs = F.softplus(-won) * better.clamp(0, 1)
    return 2 * pairs.sum() / len(flaws) + 3 * (torch.softmax(-answers, 0) * (flaws - flaws.min())).sum()


def main():
    _, folder, state, out, minutes = sys.argv
    paths = [f'{folder}/attempts-{i}.raw' for i in range(MAKERS)]
    if not os.path.exists(paths[-1]):
        makers = [multiprocessing.Process(target=make_attempts, args=(path, 600, i)) for i, path in enumerate(paths)]
        for maker in makers:
            maker.start()
        for maker in makers:
            maker.join()
    known = [[*lesson, None] for path in paths for lesson in lessons(path)]

    torch.set_num_threads(2)
    network = Judge(f'{folder}/{TRUNK}').to(memory_format=torch.channels_last)
    if os.path.exists(state):
        network.load_state_dict(torch.load(state))
    network.trunk.requires_grad_(False)
    mean, fastest, began, count = copy.deepcopy(network), 1.2e-3, time.time(), 0
    optimizer = torch.optim.AdamW([weights for weights in network.parameters() if weights.requires_grad], weight_decay=.05)
    while (part := (time.time() - began) / 60 / float(minutes)) < 1:
        seen, wanted = [], []
        for i in learn.rng.integers(len(known), size=16):
            truth, fills, flaws = known[i]
            if flaws is None:
                with torch.no_grad():
                    known[i][2] = flaws = wrong(network.trunk, views(truth, fills))
            some = learn.rng.permutation(len(fills))[:7]
            seen.append(in_another_light(views(truth, fills[some])[1:]))
            wanted.append(flaws[some])
        optimizer.param_groups[0]['lr'] = fastest * min(1, (count + 1) / 40) * (.5 + .5 * math.cos(math.pi * part)) + 1e-6
        with torch.autocast('cpu', torch.bfloat16):
            answers = network(torch.cat(seen)).float().flatten()
        off = sum(map(loss, answers.split([len(flaws) for flaws in wanted]), wanted)) / len(wanted)
        learn.improve(network, optimizer, off, 2.)
        count += 1
        learn.follow(mean, network, min(.99, (1 + count) / (10 + count)))
        if count % 50 == 0:
            print(count, f'{time.time() - began:.0f} s, off by {off:.3f}', flush=True)
            learn.keep(mean, state)
    learn.keep(mean, state)
    learn.export(mean, (8, SEEN), out, 10)


teach.SIDE = SIDE
learn.set_side(SIDE)
if __name__ == '__main__':
    teach.gather()
    main()
