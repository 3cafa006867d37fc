// Writes the catalogue's public records and files to ../data from templates.mjs. Needs rsvg-convert, cwebp and ImageMagick.
//
//     node make.mjs <folder with the unpacked packages, see README.md>
import { execFileSync } from 'node:child_process';
import { mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { paint } from './drawing.mjs';
import { colorsOf, hashOf } from './pixels.mjs';
import { feed, galleries, tags, templates } from './templates.mjs';
import { archive } from './zip.mjs';

const data = new URL('../data/', import.meta.url).pathname;
const write = (name, records) => writeFileSync(`${data}${name}.json`, `${JSON.stringify(records, null, 1)}\n`);
const webp = (png, target, width, quality) => execFileSync('cwebp', ['-quiet', '-q', String(quality), '-resize', String(width), '0', png, '-o', target]);
/** Seconds since 2001, as project files have them. */
const day = number => 800_000_000 - number * 86_400;
const date = seconds => new Date((seconds + 978_307_200) * 1000).toISOString();

for (const folder of ['images', 'previews', 'projects']) {
  rmSync(`${data}files/${folder}`, { recursive: true, force: true });
  mkdirSync(`${data}files/${folder}`, { recursive: true });
}

/** A project of one page, whose background is the whole picture. */
function project(name, [across, down], height, png) {
  const identity = Object.fromEntries([1, 2, 3, 4].flatMap(row => [1, 2, 3, 4].map(column => [`m${row}${column}`, Number(row === column)])));
  const page = {
    pageID: `${name}-1`,
    canvasType: `canvas${across}x${down}`,
    originalRatio: across / down,
    customCanvasSize: [1080, 1920],
    editorFrame: [[0, 0], [270, height]],
    backdropModel: null,
    backgroundPreview: {
      id: `${name}-background`,
      itemType: 'image',
      normalizedFrame: [[0, 0], [1, 1]],
      layerTransform: identity,
      additionalInfo: {},
      item: { id: 'imageItem', imageName: 'picture.webp', contentMode: 2 },
    },
    previewModels: [],
    videoClips: [],
    currentTimeSeconds: 0,
  };
  const record = { id: name, name, createdDate: day(0), modificationDate: day(0), models: [page] };
  const thumbnail = execFileSync('convert', [png, '-resize', '180', '-colors', '96', 'png8:-'], { maxBuffer: 1 << 24 });
  return archive({ 'project.plist': JSON.stringify(record), 'thumbnail.png': thumbnail, 'picture.webp': readFileSync(`${data}files/images/${name}.webp`) });
}

write('projects', templates.map(([name, ratio, own, words, picture], i) => {
  const wide = ratio[0] > ratio[1], width = wide ? 480 : 270, height = Math.round(width * ratio[1] / ratio[0]);
  const png = paint(picture(), width, height, 2);
  webp(png, `${data}files/images/${name}.webp`, width * 2, 82);
  webp(png, `${data}files/previews/${name}.webp`, width, 78);
  writeFileSync(`${data}files/projects/${name}.pellamproj`, project(name, ratio, height, png));
  return {
    _id: name,
    words,
    tags: own.map(tag => tags[tag][0]),
    imageUrl: `images/${name}.webp`,
    previewUrl: `previews/${name}.webp`,
    projectUrl: `projects/${name}.pellamproj`,
    blurhash: hashOf(png),
    width: width * 4,
    height: height * 4,
    keyColors: colorsOf(png),
    projectType: 'template',
    availablePlatforms: ['ios'],
    paid: false,
    published: true,
    publishedAt: date(day(i * 2)),
    createdAt: date(day(i * 2 + 5)),
    rank: 90 - i * 3 + (i * 37) % 50,
    rankFavorite: 40 - i + (i * 23) % 30,
  };
}));
write('tags', Object.entries(tags).map(([id, [identifier, emoji, en, ru, colorText, colorBackground]]) => (
  { _id: id, identifier, projectType: 'template', name: en, translationsMap: { en, ru }, emoji, colorText, colorBackground, hidden: false })));
write('galleries', Object.entries(galleries).map(([id, [emoji, en, ru, filter]]) => (
  { _id: id, name: en, translationsMap: { en, ru }, emoji, projectType: 'template', ...filter, published: true, createdAt: date(day(30)) })));
write('feed', feed);
