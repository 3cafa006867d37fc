// Layers: what a symbol is made of. Each is one path, painted or cut out, stroked or filled, and says how its
// line width follows the weight: width = max(0, a * weight + b). Paths are drawn in a box of 24 x 24.
import { readFileSync, existsSync } from 'node:fs';
import opentype from 'opentype.js';
import svgpath from 'svgpath';

const tabler = new URL('./node_modules/@tabler/icons/icons/', import.meta.url);
export const isThere = file => existsSync(new URL(file + '.svg', tabler));
const ofIcon = file => {
  const url = new URL(file + '.svg', tabler);
  if (!isThere(file)) throw new Error(`no icon ${file}`);
  return [...readFileSync(url, 'utf8').matchAll(/<path d="([^"]+)"/g)].map(m => m[1]);
};

export const regular = 1.6;
const filledGrowth = [0.6, -0.6 * regular];

export const stroke = (d, a = 1, b = 0) => ({ op: '+', style: 's', a, b, d });
export const fill = (d, a = filledGrowth[0], b = filledGrowth[1]) => ({ op: '+', style: 'f', a, b, d });
export const cut = layers => layers.flat(9).map(l => ({ ...l, op: '-' }));

/** A Tabler outline; `only` picks some of its strokes. Its small rings are meant as dots and must not open up. */
export const line = (name, only) => {
  const paths = ofIcon('outline/' + name);
  return (only ? only.map(i => paths[i]) : paths)
    .flatMap(d => svgpath(d).abs().toString().split(/(?=M)/))
    .map(d => (isDot(d) ? fill(d, 1, 0) : stroke(d)));
};
const isDot = d => /A/.test(d) && boxOf(d).w <= 2.01 && boxOf(d).h <= 2.01 && boxOf(d).w > 1.9;
/** A filled Tabler icon. */
export const full = name => ofIcon('filled/' + name).map(d => fill(d));

/** Of the points that a path names, control points too. */
export const boxOf = d => {
  const xs = [], ys = [];
  flat(svgpath(d)).iterate(s => { for (let i = 1; i < s.length; i += 2) { xs.push(s[i]); ys.push(s[i + 1]); } });
  const [x, y] = [Math.min(...xs), Math.min(...ys)];
  return { x, y, w: Math.max(...xs) - x, h: Math.max(...ys) - y };
};
/** An outline made solid: the largest shape (or `body`) is filled up to its outer edge; of the other strokes `kept`
 *  stay and the rest is cut out. */
export const solid = (name, body, kept = []) => {
  const paths = ofIcon('outline/' + name);
  if (body === undefined) {
    const sizes = paths.map(d => { const b = boxOf(d); return b.w * b.h; });
    body = [sizes.indexOf(Math.max(...sizes))];
  }
  const holes = paths.map((_, i) => i).filter(i => !body.includes(i) && !kept.includes(i));
  return [...body.map(i => fill(paths[i], 1, 0)), ...cut(line(name, holes)), ...line(name, kept)];
};

const fonts = {};
/** Letters as a path, centred by the height of capitals. */
export function letters(text, { size = 12, font = 'inter/500Medium/Inter_500Medium', x = 12, y = 12 } = {}) {
  const file = new URL(`./node_modules/@expo-google-fonts/${font}.ttf`, import.meta.url).pathname;
  const face = fonts[font] ??= opentype.loadSync(file), capital = face.tables.os2.sCapHeight / face.unitsPerEm * size;
  const box = face.getPath(text, 0, 0, size).getBoundingBox();
  return face.getPath(text, x - (box.x1 + box.x2) / 2, y + capital / 2, size).toPathData(3);
}
/** Letters whose strokes follow the weight: below regular their edge is cut away. */
export const signs = (text, options) => {
  const d = letters(text, options);
  return [fill(d), { ...stroke(d, -0.4, 0.4 * regular), op: '-' }];
};

const changed = (layers, change, lineFactor = 1) =>
  layers.flat(9).map(l => ({ ...l, d: change(flat(svgpath(l.d))).toString(), a: l.a * lineFactor, b: l.b * lineFactor }));
/** Shrinks the drawing; lines become thinner by `lineFactor` only. */
export const scaled = (k, layers, lineFactor = 0.9, cx = 12, cy = 12) =>
  changed(layers, p => p.translate(-12, -12).scale(k).translate(cx, cy), lineFactor);
export const moved = (dx, dy, layers) => changed(layers, p => p.translate(dx, dy));
export const mirrored = layers => changed(layers, p => p.scale(-1, 1).translate(24, 0));
export const turned = (degrees, layers) => changed(layers, p => p.rotate(degrees, 12, 12));

export const frames = {
  circle: 'M3 12a9 9 0 1 0 18 0a9 9 0 1 0 -18 0',
  square: 'M3 5a2 2 0 0 1 2 -2h14a2 2 0 0 1 2 2v14a2 2 0 0 1 -2 2h-14a2 2 0 0 1 -2 -2z',
};
/** A small icon in an outlined circle or square. */
export const inside = (frame, layers, k = 0.56) => [stroke(frames[frame]), ...scaled(k, layers)];
/** A small icon cut out of a filled circle or square. */
export const cutFrom = (frame, layers, k = 0.56) => [fill(frames[frame], 1, 0), ...cut(scaled(k, layers, 1))];
/** Crossed out, with a gap along the line. */
export const struck = layers => [...layers.flat(9), ...cut([stroke('M4.4 1.6L22.4 19.6', 1.4)]), stroke('M3 3L21 21')];

/** Only absolute M, L, C, Q and Z remain, so that any path reader can follow. */
export function flat(path) {
  const p = path.abs().unarc().unshort();
  p.iterate((s, i, x, y) => {
    if (s[0] === 'H') return [['L', s[1], y]];
    if (s[0] === 'V') return [['L', x, s[1]]];
  });
  return p;
}
export function pathText(d) {
  const out = [];
  flat(svgpath(d)).round(3).iterate(s => { out.push(s.join(' ').toUpperCase()); });
  return out.join(' ');
}

/** The layers as SVG, for looking at them and for images; cuts become masks. */
export function svgBody(layers, weight, color) {
  let body = '', n = 0;
  const draw = (l, c) => {
    const w = Math.max(0, l.a * weight + l.b);
    const pen = w > 0 ? ` stroke="${c}" stroke-width="${+w.toFixed(3)}" stroke-linecap="round" stroke-linejoin="round"` : '';
    return `<path d="${l.d}" fill="${l.style === 'f' ? c : 'none'}"${pen}/>`;
  };
  for (const l of layers.flat(9)) {
    if (l.op === '+') { body += draw(l, color); continue; }
    const id = `m${++n}_${Math.random().toString(36).slice(2)}`;
    body = `<mask id="${id}" maskUnits="userSpaceOnUse" x="-6" y="-6" width="36" height="36"><path fill="#fff" d="M-6 -6h36v36h-36z"/>${draw(l, '#000')}</mask><g mask="url(#${id})">${body}</g>`;
  }
  return body;
}
