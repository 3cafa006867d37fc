// Writes the catalogue's public records to ../data from templates.mjs, once the templates themselves are there. Needs
// ImageMagick.
import { execFileSync } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import { colorsOf, hashOf } from './pixels.mjs';
import { galleries, tags, templates } from './templates.mjs';

const data = new URL('../data/', import.meta.url).pathname;
const write = (name, records) => writeFileSync(`${data}${name}.json`, `${JSON.stringify(records, null, 1)}\n`);
const date = daysAgo => new Date(Date.UTC(2026, 4, 9, 6) - daysAgo * 86_400_000).toISOString();

write('projects', Object.entries(templates).map(([id, [own, words]], i) => {
  const picture = `${data}files/images/${id}.webp`;
  const [width, height] = execFileSync('identify', ['-format', '%w %h', picture], { encoding: 'utf8' }).split(' ').map(Number);
  return {
    _id: id,
    words,
    tags: own.split(' ').map(tag => tags[tag][0]),
    imageUrl: `images/${id}.webp`,
    previewUrl: `previews/${id}.webp`,
    projectUrl: `projects/${id}.pellamproj`,
    blurhash: hashOf(picture),
    width: width * 2,
    height: height * 2,
    keyColors: colorsOf(picture),
    projectType: 'template',
    availablePlatforms: i % 3 ? ['ios'] : ['ios', 'android'],
    paid: false,
    published: true,
    publishedAt: date(i),
    createdAt: date(i + 5),
    rank: 200 - i * 3 + (i * 37) % 50,
    rankFavorite: 90 - i + (i * 23) % 30,
  };
}));
write('tags', Object.entries(tags).map(([id, [identifier, emoji, en, ru, colorText, colorBackground]]) => (
  { _id: id, identifier, projectType: 'template', name: en, translationsMap: { en, ru }, emoji, colorText, colorBackground, hidden: false })));
write('galleries', Object.entries(galleries).map(([id, [emoji, en, ru, filter]]) => (
  { _id: id, name: en, translationsMap: { en, ru }, emoji, projectType: 'template', ...filter, published: true, createdAt: date(30) })));
