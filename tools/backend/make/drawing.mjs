// Pieces of which the pictures of templates are made. All return SVG text.
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** Folders with the unpacked packages; see README.md. */
const sources = process.argv[2] ?? fail('Give the folder with the unpacked packages.');
const fonts = new URL('../../../resources/fonts/', import.meta.url).pathname;
const work = mkdtempSync(join(tmpdir(), 'templates-'));
const icons = JSON.parse(readFileSync(join(sources, 'emoji/icons.json'), 'utf8'));

const wallpapers = 'usr/share/wallpapers/', backgrounds = 'usr/share/backgrounds/', samples = 'usr/lib/python3/dist-packages/skimage/data/';
/** name: [file or folder, place across and down of what must stay in view] */
const photos = {
  coffee: [samples + 'coffee.png', 0.42, 0.5],
  fig: [backgrounds + 'Picture_0B_by_freespace.jpg', 0.52, 0.52],
  mountains: [backgrounds + 'picosdeeuropa_by_Aitzol_Berasategi.jpg', 0.62, 0.5],
  dandelion: [backgrounds + 'seeding_by_Clements_Engelhardt.jpg', 0.2, 0.5],
  gradient: [backgrounds + 'umang_by_Abhishek_Mudgal.jpg', 0.55, 0.5],
  cups: [wallpapers + 'ColorfulCups', 0.3, 0.5],
  night: [wallpapers + 'summer_1am', 0.75, 0.5],
  forest: [wallpapers + 'Path', 0.25, 0.5],
  pier: [wallpapers + 'ColdRipple', 0.5, 0.5],
  boats: [wallpapers + 'EveningGlow', 0.3, 0.5],
  kite: [wallpapers + 'Kite', 0.66, 0.4],
  kiteRight: [wallpapers + 'Kite', 0.52, 0.4],
  leaves: [wallpapers + 'FallenLeaf', 0.72, 0.5],
  lines: [wallpapers + 'Grey', 0.5, 0.5],
};

function fail(message) {
  console.error(message);
  process.exit(1);
}

function fileOf(source) {
  const path = join(sources, 'files', source);
  if (!source.startsWith(wallpapers)) return path;
  const images = execFileSync('ls', ['-S', join(path, 'contents/images')], { encoding: 'utf8' }).split('\n');
  return join(path, 'contents/images', images[0]);
}

let clips = 0;
/** A photo that fills the box, inside a shape if one is given. */
export function photo(name, x, y, width, height, shape) {
  const [source, across, down] = photos[name];
  const file = fileOf(source), [w, h] = execFileSync('identify', ['-format', '%w %h', file], { encoding: 'utf8' }).split(' ').map(Number);
  const scale = Math.min(w / width, h / height), cut = [width * scale, height * scale];
  const left = Math.min(Math.max(w * across - cut[0] / 2, 0), w - cut[0]), top = Math.min(Math.max(h * down - cut[1] / 2, 0), h - cut[1]);
  const jpeg = execFileSync('convert', [file, '-crop', `${cut.map(Math.round).join('x')}+${Math.round(left)}+${Math.round(top)}`, '+repage',
    '-resize', `${width * 2}x${height * 2}!`, '-quality', '92', 'jpg:-'], { maxBuffer: 1 << 26 });
  const image = `<image x="${x}" y="${y}" width="${width}" height="${height}" preserveAspectRatio="none" href="data:image/jpeg;base64,${jpeg.toString('base64')}"/>`;
  const clip = `clip${clips++}`;
  return shape ? `<clipPath id="${clip}">${shape}</clipPath><g clip-path="url(#${clip})">${image}</g>` : image;
}

export const circle = (x, y, radius) => `<circle cx="${x}" cy="${y}" r="${radius}"/>`;
export const arch = (x, y, width, height) => `<path d="M${x} ${y + height}V${y + width / 2}A${width / 2} ${width / 2} 0 0 1 ${x + width} ${y + width / 2}V${y + height}Z"/>`;

export function text(words, x, y, size, family, color, { anchor = 'middle', weight = 400, spacing = 0 } = {}) {
  return `<text x="${x}" y="${y}" font-family="${family}" font-size="${size}" font-weight="${weight}" fill="${color}" text-anchor="${anchor}" letter-spacing="${spacing}">${words}</text>`;
}

let emojis = 0;
export function emoji(name, x, y, size) {
  const unique = `emoji${emojis++}-`, { body } = icons.icons[name] ?? fail(`No emoji ${name}`);
  const own = body.replaceAll(/id="/g, `id="${unique}`).replaceAll(/url\(#/g, `url(#${unique}`).replaceAll(/href="#/g, `href="#${unique}`);
  return `<svg x="${x}" y="${y}" width="${size}" height="${size}" viewBox="0 0 ${icons.width ?? 32} ${icons.height ?? 32}">${own}</svg>`;
}

export const page = (ground, ...parts) => `<rect width="100%" height="100%" fill="${ground}"/>${parts.join('')}`;

/** Paints a page of that size, at `scale` pixels a point, into a PNG file, whose path is returned. */
export function paint(body, width, height, scale) {
  writeFileSync(join(work, 'fonts.conf'), `<?xml version="1.0"?><!DOCTYPE fontconfig SYSTEM "fonts.dtd"><fontconfig><dir>${fonts}</dir><cachedir>${work}/cache</cachedir></fontconfig>`);
  const target = join(work, 'page.png');
  execFileSync('rsvg-convert', ['--unlimited', '-w', String(width * scale), '-h', String(height * scale), '-o', target],
    { input: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${body}</svg>`, env: { ...process.env, FONTCONFIG_FILE: join(work, 'fonts.conf') } });
  return target;
}
