"""Makes models of what the free ones lack: buildings, plants, kites, wheels and lamps. shapes.py FOLDER COUNT

None is like another. They are rendered like any other model (see `make`), and belong to nobody.
"""
import math
import random
import sys
from pathlib import Path

import numpy as np
from PIL import Image, ImageDraw, ImageFilter

random.seed(5)
np.random.seed(5)
between = random.uniform


def color(lightest=.95):
    """As houses and cloths have them: seldom strong."""
    grey, strength = between(.1, lightest), between(0, .5)
    return [min(1, max(0, grey + strength * between(-.6, .6))) for _ in range(3)]


def green():
    return [between(.05, .45), between(.25, .65), between(.02, .3)]


class Model:
    def __init__(self, folder, name):
        self.path = folder / f'{name}.obj'
        self.places, self.faces, self.materials = [], [], []

    def material(self, tint, texture=None):
        number = len(self.materials)
        lines = [f'newmtl m{number}', 'Kd {:.3f} {:.3f} {:.3f}'.format(*tint), 'Ks .1 .1 .1', 'Ns 30']
        if texture:
            name = f'{self.path.stem}-{number}.png'
            texture.save(self.path.with_name(name))
            lines.append(f'map_Kd {name}')
        self.materials.append('\n'.join(lines))
        return number

    def face(self, material, *corners):
        first = len(self.places) + 1
        self.places.extend(corners)
        self.faces.append((material, range(first, first + len(corners))))

    def save(self):
        corners = [(0, 0), (1, 0), (1, 1), (0, 1)]
        with open(self.path, 'w') as file:
            print(f'mtllib {self.path.stem}.mtl', file=file)
            for place in self.places:
                print('v {:.4f} {:.4f} {:.4f}'.format(*place), file=file)
            for corner in corners:
                print('vt {} {}'.format(*corner), file=file)
            for material, indices in self.faces:
                words = ' '.join(f'{index}/{i + 1}' for i, index in enumerate(indices))
                print(f'usemtl m{material}\nf {words}', file=file)
        self.path.with_suffix('.mtl').write_text('\n'.join(self.materials) + '\n')

    def block(self, material, low, high, top=1, roof=None):
        """Its upper end may be smaller than the lower one."""
        middle = [(a + b) / 2 for a, b in zip(low, high)]

        def corner(x, y, z):
            size = top if y else 1
            return (middle[0] + (x - .5) * size * (high[0] - low[0]), (low[1], high[1])[y],
                    middle[2] + (z - .5) * size * (high[2] - low[2]))
        for a, b in (((0, 1), (1, 1)), ((1, 1), (1, 0)), ((1, 0), (0, 0)), ((0, 0), (0, 1))):
            self.face(material, corner(a[0], 0, a[1]), corner(b[0], 0, b[1]), corner(b[0], 1, b[1]), corner(a[0], 1, a[1]))
        for y in (0, 1):
            self.face(material if roof is None else roof, *(corner(x, y, z) for x, z in ((0, 0), (1, 0), (1, 1), (0, 1))))

    def tube(self, material, places, thickness, sides=5):
        places = [np.array(place, float) for place in places]
        rings = []
        for i, place in enumerate(places):
            way = places[min(i + 1, len(places) - 1)] - places[max(i - 1, 0)]
            way = way / max(1e-6, np.linalg.norm(way))
            across = np.cross(way, (0, 0, 1) if abs(way[2]) < .9 else (0, 1, 0)) + 1e-9
            across = across / np.linalg.norm(across)
            up = np.cross(way, across)
            radius = thickness[i] if isinstance(thickness, list) else thickness
            rings.append([place + radius * (across * math.cos(t) + up * math.sin(t))
                          for t in np.linspace(0, 2 * math.pi, sides, endpoint=False)])
        for lower, upper in zip(rings, rings[1:]):
            for i in range(sides):
                self.face(material, lower[i], lower[(i + 1) % sides], upper[(i + 1) % sides], upper[i])

    def ball(self, material, middle, radius, flat=1, parts=12):
        def place(i, j):
            up, around = math.pi * i / parts, 2 * math.pi * j / parts
            return (middle[0] + radius * math.sin(up) * math.cos(around), middle[1] + flat * radius * math.cos(up),
                    middle[2] + radius * math.sin(up) * math.sin(around))
        for i in range(parts):
            for j in range(parts):
                self.face(material, place(i, j), place(i + 1, j), place(i + 1, j + 1), place(i, j + 1))

    def leaf(self, materials, root, turn, length, width, rise, bend):
        """A blade that bends down towards its tip."""
        steps, away = 6, (math.cos(turn), math.sin(turn))
        side = (-away[1] * width, away[0] * width)
        edges = []
        for i in range(steps + 1):
            part = i / steps
            out, up = length * part * math.cos(rise), length * (part * math.sin(rise) - bend * part ** 2)
            wide = math.sin(math.pi * min(1, .25 + .75 * part)) ** .7 if part < 1 else 0
            edges.append([(root[0] + away[0] * out + k * side[0] * wide, root[1] + up, root[2] + away[1] * out + k * side[1] * wide)
                          for k in (-1, 1)])
        material = random.choice(materials)
        for lower, upper in zip(edges, edges[1:]):
            self.face(material, lower[0], lower[1], upper[1], upper[0])


def wall(tint):
    """Rows of windows, some lit, some with frames and ledges."""
    across, rows = random.randint(2, 12), random.randint(1, 9)
    cell = 28
    picture = Image.new('RGB', (across * cell, rows * cell), tuple(int(255 * k) for k in tint))
    draw = ImageDraw.Draw(picture)
    glass, frame = color(.5), color()
    left, top = between(.1, .35) * cell, between(.08, .3) * cell
    isArched, hasLedge = random.random() < .3, random.random() < .5
    for x in range(across):
        for y in range(rows):
            light = between(.5, 1.6)
            place = [x * cell + left, y * cell + top, (x + 1) * cell - left, (y + 1) * cell - top]
            draw.rectangle([place[0] - 2, place[1] - 2, place[2] + 2, place[3] + 2], tuple(int(255 * k) for k in frame))
            fill = tuple(int(min(255, 255 * k * light)) for k in glass)
            (draw.ellipse if isArched else draw.rectangle)(place, fill)
        if hasLedge:
            for y in range(rows):
                draw.line([0, y * cell, across * cell, y * cell], tuple(int(200 * k) for k in tint), 3)
    noise = Image.effect_noise(picture.size, between(5, 50)).convert('RGB')
    return Image.blend(picture, noise, between(0, .2)).filter(ImageFilter.GaussianBlur(.5))


def building(model):
    tint = color()
    walls = model.material((1, 1, 1), wall(tint))
    plain, roof, trim = model.material(tint), model.material(color(.6)), model.material(color())
    wide, deep, y = between(.5, 2), between(.5, 1.5), 0.
    kind = random.random()
    storeys = random.randint(2, 6) if kind < .4 else random.randint(1, 2)
    for _ in range(storeys):
        high = between(.25, .5) if kind < .4 else between(.4, 1.8)
        model.block(walls, (-wide / 2, y, -deep / 2), (wide / 2, y + high, deep / 2), 1, plain)
        y += high
        if kind < .4:  # towers whose every storey has a roof of its own
            over, tall = between(1.1, 1.5), between(.08, .25)
            model.block(roof, (-wide * over / 2, y, -deep * over / 2), (wide * over / 2, y + tall, deep * over / 2), between(.5, .8))
            y += tall * .9
            wide, deep = wide * between(.75, .98), deep * between(.75, .98)
        elif random.random() < .6:
            model.block(trim, (-wide * .52, y - .04, -deep * .52), (wide * .52, y + .03, deep * .52))
    if kind < .75:
        model.block(roof, (-wide * .55, y, -deep * .55), (wide * .55, y + between(.1, 1), deep * .55), between(0, .4))
    for _ in range(random.randint(0, 3)):  # towers, wings, chimneys
        x, z, size = between(-wide, wide) / 2, between(-deep, deep) / 2, between(.05, .4) * wide
        high = y * between(.3, 1.5)
        model.block(random.choice((walls, plain)), (x - size / 2, 0, z - size / 2), (x + size / 2, high, z + size / 2))
        if random.random() < .6:
            model.block(roof, (x - size * .6, high, z - size * .6), (x + size * .6, high + size * between(.4, 2), z + size * .6), 0)


def temple(model):
    """Columns under a roof, domes, slender towers: what stands in squares and gardens."""
    tint = color(1)
    stone, roof = model.material(tint), model.material(color() if random.random() < .5 else tint)
    walls = model.material((1, 1, 1), wall(tint))
    wide, deep, high, base = between(1, 3), between(.6, 1.4), between(.5, 1.2), between(.03, .25)
    model.block(stone, (-wide * .56, 0, -deep * .56), (wide * .56, base, deep * .56), .95)
    top = base + high
    if random.random() < .5:
        inner = between(.5, .8)
        model.block(walls, (-wide / 2 * inner, base, -deep / 2 * inner), (wide / 2 * inner, top, deep / 2 * inner), 1, stone)
        count, thick = random.randint(4, 10), between(.02, .06)
        for i in range(count):
            for z in (-1, 1):
                x = wide * (i / (count - 1) - .5) * .96
                model.tube(stone, [(x, base, z * deep * .47), (x, top, z * deep * .47)], [thick, thick * .85], 8)
    else:
        model.block(walls, (-wide / 2, base, -deep / 2), (wide / 2, top, deep / 2), 1, stone)
    model.block(stone, (-wide * .53, top, -deep * .53), (wide * .53, top + high * .15, deep * .53))
    top += high * .15
    if random.random() < .4:
        model.block(roof, (-wide * .53, top, -deep * .53), (wide * .53, top + high * between(.2, .6), deep * .53), between(0, .3))
    domes = [(0, deep * between(.25, .5))] + [(x * wide * .33, deep * between(.08, .2)) for x in (-1, 1) if random.random() < .6]
    for x, size in domes if random.random() < .75 else []:
        drum = top + size * between(.1, 1)
        model.tube(walls if random.random() < .5 else stone, [(x, top, 0), (x, drum, 0)], size, 12)
        model.ball(roof, (x, drum, 0), size * 1.05, between(.8, 1.4))
        model.tube(roof, [(x, drum + size, 0), (x, drum + size * between(1.4, 2), 0)], [size * .06, .005], 4)
    if random.random() < .45:
        far, tall, thin = between(.5, .9), top * between(.8, 1.8), between(.03, .1)
        for x in (-1, 1):
            model.tube(stone, [(x * wide * far, 0, 0), (x * wide * far, tall, 0)], [thin * 1.2, thin], 8)
            model.tube(stone, [(x * wide * far, tall * .7, 0), (x * wide * far, tall * .72, 0)], thin * 1.5, 8)
            model.ball(roof, (x * wide * far, tall, 0), thin * 1.2, 1.3, 8)


def lattice(model):
    """Towers of iron, cranes and mills: one sees through them."""
    iron = model.material(color(.7))
    high, foot, neck, thick = between(2, 4), between(.3, .8), between(.03, .15), between(.008, .03)
    bend = between(1, 2.5)

    def corner(i, part):
        size = neck + (foot - neck) * (1 - part) ** bend
        return ((-1, 1, 1, -1)[i % 4] * size, part * high, (-1, -1, 1, 1)[i % 4] * size)
    steps = random.randint(5, 14)
    for j in range(steps):
        low, up = j / steps, (j + 1) / steps
        for i in range(4):
            model.tube(iron, [corner(i, low), corner(i, up)], thick * 1.6, 4)
            model.tube(iron, [corner(i, low), corner(i + 1, up)], thick, 3)
            model.tube(iron, [corner(i + 1, low), corner(i, up)], thick, 3)
            model.tube(iron, [corner(i, up), corner(i + 1, up)], thick, 3)
    model.tube(iron, [(0, high, 0), (0, high * between(1.02, 1.2), 0)], thick, 4)
    if random.random() < .5:  # wings in the wind
        model.block(model.material(color()), (-foot, 0, -foot), (foot, high * .75, foot), between(.5, 1))
        middle, count, long = (0, high * between(.7, .9), foot + .1), random.choice((3, 4, 4, 8)), high * between(.4, .6)
        for i in range(count):
            turn = 2 * math.pi * i / count + .4
            end = (middle[0] + long * math.cos(turn), middle[1] + long * math.sin(turn), middle[2])
            model.tube(iron, [middle, end], thick * 1.5, 4)
            if count < 8:
                side = (-math.sin(turn) * .12 * long, math.cos(turn) * .12 * long)
                for part in np.linspace(.3, 1, 9):
                    a = [m + (e - m) * part for m, e in zip(middle, end)]
                    model.tube(iron, [a, (a[0] + side[0], a[1] + side[1], a[2])], thick * .7, 3)


def boat(model):
    hull, deck, cloth = model.material(color(1)), model.material(color()), model.material([between(.5, 1)] * 3 if random.random() < .6 else color(1))
    long, wide, high = between(1.5, 3.5), between(.35, .7), between(.25, .5)
    keel = [(-long / 2, high * between(.8, 1.1)), (-long * .42, 0), (long * .35, 0), (long / 2, high * between(1, 1.5))]
    outline(model, hull, keel, wide, 1)
    model.block(deck, (-long * .3, high * .9, -wide * .35), (long * between(-.1, .25), high * between(1.4, 2.5), wide * .35), .9)
    if random.random() < .7:
        tall = long * between(.7, 1.3)
        model.tube(deck, [(0, high, 0), (0, high + tall, 0)], .02, 5)
        for end in (-long * between(.3, .5), long * between(.25, .45)):
            model.face(cloth, (.02, high * 1.3, 0), (end, high * 1.4, .05), (.02, high + tall * between(.7, .98), 0))


def plane(model):
    paint, wing, glass = model.material([between(.6, 1)] * 3 if random.random() < .6 else color(1)), model.material(color(1)), model.material([.05, .07, .1])
    long, thick, span = between(2, 3), between(.1, .2), between(1, 1.7)
    places = np.linspace(0, 1, 9)
    model.tube(paint, [(long * (p - .5), thick * .4 * max(0, p - .7), 0) for p in places], [thick * min(1, 4 * p + .1, 3.2 * (1.03 - p)) for p in places], 12)
    back, depth = between(0, .7), between(.3, .5)
    for k in (-1, 1):
        model.face(wing, (-.2, 0, 0), (-.2 + depth, 0, 0), (-.2 + depth * .5 + back, .08, k * span), (-.2 + back, .08, k * span))
        model.face(wing, (long * .4, .05, 0), (long * .48, .05, 0), (long * .5, .08, k * span * .35), (long * .46, .08, k * span * .35))
        model.tube(glass if random.random() < .3 else paint, [(-.25, -.1, k * span * .35), (.15, -.1, k * span * .35)], .06, 8)
        for x in np.linspace(-.35, .3, 12):
            model.block(glass, (x * long, .02, k * thick - .01), (x * long + .03, .06, k * thick + .01))
    model.face(wing, (long * .35, .05, 0), (long * .48, .05, 0), (long * .52, between(.4, .6), 0), (long * .46, .45, 0))


def pot(model):
    material, high, wide = model.material(random.choice(([.65, .35, .2], color()))), between(.25, .6), between(.15, .35)
    model.tube(material, [(0, 0, 0), (0, high * .8, 0), (0, high * .8, 0), (0, high, 0), (0, high, 0)],
               [wide * .75, wide, wide * 1.1, wide * 1.1, .01], 16)
    return high, wide


def tuft(model):
    """Grass, aloes, ferns, palms: blades from one place, mostly in a pot."""
    high, wide = pot(model) if random.random() < .75 else (0, .15)
    tint = green()
    greens = [model.material([k * between(.6, 1.5) for k in tint]) for _ in range(4)]
    thin = random.random() < .6
    count = random.randint(60, 260) if thin else random.randint(10, 40)
    length, width = between(.6, 1.5), between(.008, .03) if thin else between(.03, .1)
    bend = between(0, .9)
    for _ in range(count):
        turn, away = between(0, 2 * math.pi), between(0, wide * .7)
        root = (math.cos(turn) * away, high, math.sin(turn) * away)
        model.leaf(greens, root, turn + between(-.5, .5), length * between(.5, 1), width, between(.3, 1.5), bend * between(.5, 1))


def tree(model):
    if random.random() < .3:
        pot(model)
    bark, tint = model.material([between(.1, .5)] * 3), green() if random.random() < .8 else color()
    greens = [model.material([k * between(.5, 1.6) for k in tint]) for _ in range(4)]
    leaves, size = random.choice((0, 3, 8, 14)), between(.03, .1)

    def branch(root, way, length, thick, depth):
        end = [a + length * b for a, b in zip(root, way)]
        model.tube(bark, [root, end], [thick, thick * .7], 4)
        if depth == 0:
            for _ in range(leaves):
                place = [k + between(-.2, .2) for k in end]
                model.leaf(greens, place, between(0, 6.3), size * 2, size, between(-.5, 1.2), between(0, .5))
            return
        for _ in range(random.randint(2, 4)):
            turned = np.array(way) + [between(-.8, .8), between(-.2, .5), between(-.8, .8)]
            branch(end, turned / np.linalg.norm(turned), length * between(.6, .85), thick * .65, depth - 1)
    branch((0, 0, 0), (0, 1, 0), between(.4, 1), between(.02, .08), random.randint(2, 4))


def bush(model):
    """Leaves all around, so thick that no branch is seen."""
    high, wide = pot(model) if random.random() < .7 else (0, .2)
    tint = green()
    greens = [model.material([min(1, k * between(.4, 2)) for k in tint]) for _ in range(6)]
    blossom = model.material([between(.3, 1), between(0, 1), between(0, 1)])
    size, tall, long, thin = wide * between(1.2, 3), wide * between(1, 3), between(.12, .35), between(.01, .05)
    for _ in range(random.randint(250, 700)):
        way = np.random.normal(size=3)
        way /= np.linalg.norm(way)
        part = between(.2, 1)
        place = (way[0] * size * part, high + tall * (.9 + way[1] * part), way[2] * size * part)
        model.leaf(greens, place, math.atan2(way[2], way[0]) + between(-.6, .6), long * between(.6, 1.2), thin, between(-.4, 1), between(0, .8))
        if random.random() < .03:
            model.ball(blossom, place, thin * 1.5, 1, 6)


def flower(model):
    stalk, heart = model.material(green()), model.material(color())
    tint = [between(.2, 1), between(0, 1), between(0, 1)]
    petals = [model.material([min(1, k * between(.8, 1.2)) for k in tint]) for _ in range(3)]
    for _ in range(random.choice((1, 1, 2, 4))):
        high, x, z = between(.5, 1.6), between(-.3, .3), between(-.3, .3)
        model.tube(stalk, [(x * .3, 0, z * .3), (x * .6, high / 2, z * .8), (x, high, z)], between(.008, .025))
        size, rings = between(.12, .4), random.randint(1, 6)
        for ring in range(rings):
            for i in range(random.randint(8, 24)):
                model.leaf(petals, (x, high, z), between(0, 6.3), size * between(.8, 1), size * between(.08, .25),
                           between(0, .3) + 1.2 * ring / rings, between(0, .3))
        model.ball(heart, (x, high, z), size * between(.1, .4), .5, 8)
        for _ in range(random.randint(0, 4)):
            model.leaf([stalk], (x * .4, high * between(.1, .7), z * .4), between(0, 6.3), between(.2, .5), .05, between(.2, 1), .4)


def kite(model):
    """Cloth on a string, or a balloon with its basket."""
    cloths = [model.material([between(0, 1) for _ in range(3)]) for _ in range(random.randint(2, 6))]
    line = model.material(color())
    if random.random() < .4:
        parts = 18
        for j in range(parts):
            for i in range(12):
                def place(i, j):
                    up = math.pi * i / 13
                    radius = math.sin(up) * (1 if up < math.pi / 2 else .45 + .55 * math.sin(up))
                    return radius * math.cos(2 * math.pi * j / parts), 1.15 * math.cos(up), radius * math.sin(2 * math.pi * j / parts)
                model.face(cloths[(i // 3 + j) % len(cloths)], place(i, j), place(i + 1, j), place(i + 1, j + 1), place(i, j + 1))
        model.block(line, (-.12, -1.65, -.12), (.12, -1.45, .12))
        for x in (-.1, .1):
            model.tube(line, [(x, -1.5, 0), (2 * x, -1.1, 0)], .01, 3)
        return
    wide, up, down = between(.4, 1.2), between(.3, .7), between(.5, 1.2)
    corners = [(0, up, 0), (wide, 0, -.2), (0, -down, 0), (-wide, 0, -.2)]
    for i in range(4):
        model.face(cloths[i % len(cloths)], (0, 0, .1), corners[i], corners[(i + 1) % 4])
    for tail in range(random.randint(0, 3)):
        x, places = between(-.3, .3), []
        for i in range(8):
            places.append((x + .15 * math.sin(i + tail), -down - i * .2, between(-.1, .1)))
        for a, b in zip(places, places[1:]):
            model.face(random.choice(cloths), a, b, (b[0] + .06, *b[1:]), (a[0] + .06, *a[1:]))


def wheel(model, middle, radius, tire, spoke):
    thick = radius * between(.03, .2)
    ring = [(middle[0] + radius * math.cos(t), middle[1] + radius * math.sin(t), middle[2]) for t in np.linspace(0, 2 * math.pi, 33)]
    model.tube(tire, ring, thick, 6)
    spokes = random.choice((5, 8, 24))
    for i in range(spokes):
        model.tube(spoke, [middle, ring[int(i * 32 / spokes)]], radius * (.008 if spokes > 8 else .05), 3)


def bicycle(model):
    tire, spoke = model.material([between(.02, .2)] * 3), model.material([between(.3, .9)] * 3)
    frame, seat = model.material([between(0, 1) for _ in range(3)]), model.material(color(.4))
    radius, long, heavy = between(.3, .42), between(.95, 1.3), random.random() < .45
    back, front = (0, radius, 0), (long, radius, 0)
    wheel(model, back, radius, tire, spoke)
    wheel(model, front, radius, tire, spoke)
    pedals, saddle, head = (long * .42, radius * .9, 0), (long * .3, radius + .5, 0), (long * .82, radius + .5, 0)
    thick = between(.012, .025) * (1.6 if heavy else 1)
    for a, b in ((back, pedals), (back, saddle), (pedals, saddle), (pedals, head), (saddle, head), (head, front)):
        model.tube(frame, [a, b], thick)
    model.block(seat, (saddle[0] - .15, saddle[1] + .05, -.06), (saddle[0] + .1, saddle[1] + .12, .06), .8)
    bar = (head[0] - .05, head[1] + .15, 0)
    model.tube(spoke, [head, bar], thick)
    model.tube(seat, [(bar[0] - .1, bar[1], -.3), bar, (bar[0] - .1, bar[1], .3)], thick)
    if heavy:  # with an engine, a tank and a pipe
        model.block(spoke, (long * .3, radius * .5, -.12), (long * .65, radius * 1.3, .12), between(.7, 1))
        model.ball(frame, (long * .6, radius + .42, 0), .2, .6)
        model.block(seat, (-.1, radius + .35, -.1), (long * .5, radius + .45, .1), .8)
        model.tube(spoke, [(long * .6, radius * .6, .12), (long * .3, radius * .5, .14), (-.2, radius * .8, .15)], .045, 8)
        model.ball(spoke, (head[0] + .1, head[1] + .02, 0), .09)


def outline(model, material, points, wide, top):
    """A side view that has thickness. Its upper points lie closer together, as the windows of a car do."""
    high, low = max(y for _, y in points), min(y for _, y in points)
    sides = [[(x, y, k * wide / 2 * (1 - (1 - top) * max(0, (y - low) / (high - low) - .5) * 2)) for x, y in points] for k in (-1, 1)]
    middle = [sum(values) / len(points) for values in zip(*points)]
    for side in sides:
        for a, b in zip(side, side[1:] + side[:1]):
            model.face(material, (*middle, side[0][2]), a, b)
    for i in range(len(points)):
        j = (i + 1) % len(points)
        model.face(material, sides[0][i], sides[0][j], sides[1][j], sides[1][i])


def car(model):
    """Cars, vans, buses and lorries."""
    paint, glass = model.material(color(1) if random.random() < .5 else [between(0, 1) for _ in range(3)]), model.material(color(.25))
    tire, rim, light = model.material([between(.02, .15)] * 3), model.material([between(.4, .95)] * 3), model.material([1, between(.3, 1), .3])
    isTall, wide, floor = random.random() < .35, between(.7, .85), between(.12, .22)
    long = between(2.2, 4.5) if isTall else between(1.8, 2.3)
    waist, roof = floor + between(.3, .42), between(.95, 1.5) if isTall else between(.62, .8)
    hood, back = (between(0, .12), between(0, .05)) if isTall else (between(.22, .32), between(0, .2))
    nose, tail = between(.03, .12), between(0, .08)
    body = [(0, floor), (long, floor), (long, waist - tail), (long * (1 - back), waist), (long * hood, waist), (nose, waist - .06), (0, waist - .15)]
    outline(model, paint, body, wide, 1)
    slope = between(.05, .2)
    cabin = [(long * hood, waist - .01), (long * (1 - back), waist - .01), (long * (1 - back) - slope * .8, roof), (long * hood + slope * 1.4, roof)]
    outline(model, glass if not isTall else paint, cabin, wide * .96, .8)
    (x0, _), (x1, _), (x2, _), (x3, _) = cabin
    model.block(paint, (x3 + .02, roof - .02, -wide * .39), (x2 - .02, roof + .02, wide * .39), .95)
    posts = random.randint(2, 4) if not isTall else 0
    for k in (-1, 1):
        for i in range(posts):
            part = i / max(1, posts - 1)
            model.tube(paint, [(x0 + (x1 - x0) * part, waist, k * wide * .485), (x3 + (x2 - x3) * part, roof, k * wide * .39)], .022, 4)
        if isTall:
            count = random.randint(3, 9)
            for i in range(count if random.random() < .7 else 1):
                left = x3 + (x2 - x3) * (i + .1) / count
                model.block(glass, (left, waist + .08, k * wide * .49 - .01), (left + .8 * (x2 - x3) / count, roof - .12, k * wide * .49 + .01))
        model.ball(light, (nose + .03, waist - .14, k * wide * .36), .07, .6, 8)
        model.block(light, (long - .03, waist - .16, k * wide * .36 - .06), (long + .01, waist - .08, k * wide * .36 + .06))
        radius = between(.15, .19)
        for x in (long * .18, long * .8):
            for z in (-.07, -.03, .01):
                wheel(model, (x, radius, k * (wide / 2 + z)), radius, tire, rim)
            model.tube(tire, [(x, radius, k * (wide / 2 - .08)), (x, radius, k * wide / 2)], [radius * .95, radius * .7], 14)
            model.tube(rim, [(x, radius, k * wide / 2), (x, radius, k * (wide / 2 + .005))], [radius * .65, .01], 10)


def lamp(model):
    """A post with lights or wires, a mast, a crane."""
    post, glass = model.material(color(.6)), model.material([between(.7, 1)] * 3)
    high, thick = between(2, 4), between(.015, .06)
    model.tube(post, [(0, 0, 0), (0, high, 0)], [thick * 1.5, thick], 6)
    for i in range(random.randint(1, 4)):
        turn, reach, y = between(0, 6.3), between(.2, .8), high * between(.75, 1)
        end = (reach * math.cos(turn), y + between(-.1, .2), reach * math.sin(turn))
        model.tube(post, [(0, y, 0), (end[0] / 2, end[1] + .1, end[2] / 2), end], thick * .6)
        model.ball(glass, end, between(.06, .2), between(.5, 1.3), 8)


def main():
    folder, count = Path(sys.argv[1]), int(sys.argv[2])
    folder.mkdir(parents=True, exist_ok=True)
    kinds = ([building] * 4 + [temple] * 4 + [lattice] * 2 + [tuft] * 4 + [bush] * 2 + [tree] * 2 + [flower] * 2 + [kite] * 2 + [bicycle] * 4 +
             [car] * 3 + [boat, plane, lamp])
    for number in range(count):
        make = kinds[number % len(kinds)]
        model = Model(folder, f'{make.__name__}{number}')
        make(model)
        model.save()


if __name__ == '__main__':
    main()
