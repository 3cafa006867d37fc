// Ways to write the files of the catalogue.
import { execFileSync } from 'node:child_process';
import { mkdirSync, readFileSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import opentype from 'opentype.js';

export const resources = new URL('../../../resources/', import.meta.url).pathname;
export const catalogue = `${resources}catalogue/`;

const run = (program, options, input) => execFileSync(program, options, { input, maxBuffer: 1 << 28, stdio: ['pipe', 'pipe', 'inherit'] });
const scratch = join(tmpdir(), `catalogue-${process.pid}`);

export const folder = name => {
  mkdirSync(catalogue + name, { recursive: true });
  return `${catalogue}${name}/`;
};

const escaped = text => text.replace(/[&<>]/g, sign => ({ '&': '&amp;', '<': '&lt;', '>': '&gt;' })[sign]);
const element = (value, indent) => {
  const inner = `${indent}\t`;
  if (Array.isArray(value)) return `${indent}<array>\n${value.map(one => element(one, inner)).join('')}${indent}</array>\n`;
  if (typeof value === 'object') {
    return `${indent}<dict>\n${Object.entries(value).map(([key, one]) => `${inner}<key>${escaped(key)}</key>\n${element(one, inner)}`).join('')}${indent}</dict>\n`;
  }
  if (typeof value === 'boolean') return `${indent}<${value}/>\n`;
  if (typeof value === 'number') return Number.isInteger(value) ? `${indent}<integer>${value}</integer>\n` : `${indent}<real>${value}</real>\n`;
  return `${indent}<string>${escaped(value)}</string>\n`;
};
export const propertyList = (path, value) => writeFileSync(catalogue + path,
  `<?xml version="1.0" encoding="UTF-8"?>\n<plist version="1.0">\n${element(value, '')}</plist>\n`);

export const link = (path, target) => symlinkSync(target, catalogue + path);

/** SVG text as PNG bytes. */
export const painted = (body, [width, height], scale = 1) => run('rsvg-convert', ['--unlimited', '-w', String(Math.round(width * scale)), '-h', String(Math.round(height * scale))],
  `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" viewBox="0 0 ${width} ${height}">${body}</svg>`);

/** A small PNG: few colours, well spread. */
export const png = (path, picture) => writeFileSync(catalogue + path, run('pngquant', ['--quality=60-92', '--speed=1', '--strip', '-'], picture));
export const jpeg = (path, picture, quality = 82) => writeFileSync(catalogue + path, run('convert', ['png:-', '-quality', String(quality), '-strip', 'jpg:-'], picture));
export const webp = (path, picture, quality = 82, options = []) => {
  writeFileSync(`${scratch}.png`, picture);
  run('cwebp', ['-quiet', '-m', '6', '-q', String(quality), ...options, `${scratch}.png`, '-o', catalogue + path]);
};
/** Frames that play for ever; the last one may be held. */
export const animation = (path, frames, milliseconds, { quality = 70, last = milliseconds } = {}) => {
  const files = frames.flatMap((frame, i) => {
    const file = `${scratch}-${i}.png`;
    writeFileSync(file, frame);
    return ['-d', String(i === frames.length - 1 ? last : milliseconds), file];
  });
  run('img2webp', ['-loop', '0', '-lossy', '-q', String(quality), '-m', '4', ...files, '-o', catalogue + path]);
};
/** Pictures of one size that were painted side by side. */
export const parted = (strip, width, height) => {
  const wide = strip.readUInt32BE(16);
  return Array.from({ length: wide / width }, (_, i) => run('convert', ['png:-', '-crop', `${width}x${height}+${i * width}+0`, '+repage', 'png32:-'], strip));
};

const table = JSON.parse(readFileSync(`${resources}fonts/fonts.json`, 'utf8'));
const faces = {};
/** A face that the program ships: its file, its outlines, and which letters it has. */
export function face(postScriptName) {
  return faces[postScriptName] ??= (() => {
    const entry = table.faces.find(one => one.postScriptName === postScriptName);
    if (!entry) throw new Error(`There is no face ${postScriptName}`);
    const font = opentype.loadSync(`${resources}fonts/${entry.file}`);
    const has = letter => font.charToGlyphIndex(letter) > 0;
    return { file: entry.file, font, has };
  })();
}
