"""Gathers photos for lessons: photos.py UNPACKED LIST PHOTOS

UNPACKED holds packages by name. LIST tells which of their pictures are good photos. Those inside resource files are all taken.
"""
import base64
import math
import os
import re
import struct
import sys
from pathlib import Path

os.environ['OPENCV_IO_ENABLE_OPENEXR'] = '1'
import cv2
import numpy as np

MOST = 1024


def fitted(picture, side):
    scale = side / max(picture.shape[:2])
    if scale >= 1:
        return picture
    return cv2.resize(picture, None, fx=scale, fy=scale, interpolation=cv2.INTER_AREA)


def listed(unpacked, path):
    for line in open(path):
        package, pattern = line.rstrip('\n').split(' ', 1)
        found = sorted(f for f in (unpacked / package).rglob('*') if f.suffix in ('.jpg', '.png', '.webp') and re.search(pattern, str(f)))
        if not found:
            sys.exit(f'{package} has no {pattern}')
        for file in found:
            yield str(file), cv2.imread(str(file))


def inside(unpacked):
    """Resource files keep pictures as they are, with their length before them."""
    for name in ('categorization', 'details', 'explore_farm_animals', 'explore_monuments', 'explore_world_animals', 'explore_world_music'):
        data = next(unpacked.glob(f'gcompris-qt-data/usr/share/gcompris-qt/rcc/{name}.rcc')).read_bytes()
        for start in (m.start() for m in re.finditer(rb'RIFF....WEBP|\xff\xd8\xff[\xe0\xe1]', data, re.S)):
            length = struct.unpack('>I', data[start - 4:start])[0]
            if 9000 < length < len(data) - start:
                yield f'{name} {start}', cv2.imdecode(np.frombuffer(data[start:start + length], np.uint8), cv2.IMREAD_COLOR)


def view(panorama, across, down, width=1.6, side=320):
    """What somebody sees who looks there, with a view of that width in radians."""
    line = np.linspace(-1, 1, side) * math.tan(width / 2)
    x, y = np.meshgrid(line, line)
    z = math.cos(down) - y * math.sin(down)
    y = y * math.cos(down) + math.sin(down)
    wide = panorama.shape[1] / (2 * math.pi)
    columns = (np.arctan2(x, z) + across) * wide % panorama.shape[1]
    rows = (np.arctan2(y, np.hypot(x, z)) + math.pi / 2) * wide
    return cv2.remap(panorama, np.float32(columns), np.float32(rows), cv2.INTER_LINEAR, borderMode=cv2.BORDER_WRAP)


def rooms(unpacked):
    """Views out of panoramas: rooms, streets, forests."""
    files = {f.stem: f.read_bytes() for f in unpacked.glob('blender-data/usr/share/blender/datafiles/studiolights/world/*.exr')}
    for f in unpacked.glob('@pmndrs/*/package/hdri/*.exr.js'):
        files['small ' + f.name.split('.')[0]] = base64.b64decode(re.search(r'base64,([\w+/=]+)', f.read_text())[1])
    for name, data in sorted(files.items()):
        light = cv2.imdecode(np.frombuffer(data, np.uint8), cv2.IMREAD_UNCHANGED)[..., :3]
        exposed = (1 - np.exp(np.maximum(light, 0) * (-.25 / max(1e-4, float(np.median(light)))))) ** (1 / 2.2) * 255
        for i in range(12):
            yield f'{name} {i}', view(exposed.astype(np.uint8), i * math.pi / 6, (.35, 0, -.2)[i % 3])


def write(pictures, path):
    shapes, known = [], set()
    with open(path, 'wb') as out:
        for name, picture in pictures:
            if picture is None or min(picture.shape[:2]) < 120:
                continue
            small = cv2.resize(picture, (8, 8), interpolation=cv2.INTER_AREA)
            if (key := (small // 24).tobytes()) in known:  # the same photo in another size
                continue
            known.add(key)
            picture = fitted(picture, MOST)
            shapes.append(picture.shape)
            out.write(np.ascontiguousarray(picture).tobytes())
            print(name)
    np.save(path + '.npy', np.array(shapes))


if __name__ == '__main__':
    folder = Path(sys.argv[1])
    write((*listed(folder, sys.argv[2]), *inside(folder), *rooms(folder)), sys.argv[3])
