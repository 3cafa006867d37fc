// Builds vector animations in the common JSON format from SVG paths.
import svgpath from 'svgpath';
import { flat } from './icons.mjs';

const round = v => +v.toFixed(3);
const rgb = hex => [1, 3, 5].map(i => round(parseInt(hex.slice(i, i + 2), 16) / 255)).concat(1);

export const eases = {
  linear: [0, 0, 1, 1], inOut: [0.42, 0, 0.58, 1], out: [0.2, 0.7, 0.3, 1], in: [0.5, 0, 0.9, 0.5], spring: [0.34, 1.56, 0.64, 1],
};
/** A value, or [frame, value, ease to the next] for each key. */
export function animated(value) {
  if (!Array.isArray(value) || !Array.isArray(value[0])) return { a: 0, k: value };
  return { a: 1, k: value.map(([t, v, ease = 'inOut'], i) => {
    const s = [v].flat(), key = { t, s };
    if (i === value.length - 1) return key;
    const [ox, oy, ix, iy] = eases[ease];
    return { ...key, o: { x: s.map(() => ox), y: s.map(() => oy) }, i: { x: s.map(() => ix), y: s.map(() => iy) } };
  }) };
}

/** Each subpath as a shape: corners with handles that are measured from them. */
function shapes(d) {
  const list = [];
  let shape;
  flat(svgpath(d)).iterate(s => {
    const n = s.slice(1).map(round);
    if (s[0] === 'M') { shape = { i: [[0, 0]], o: [[0, 0]], v: [n], c: false }; list.push(shape); return; }
    if (/z/i.test(s[0])) { shape.c = true; return; }
    const last = shape.v.at(-1), end = n.slice(-2);
    const [leave, arrive] = { L: [last, end], C: [n.slice(0, 2), n.slice(2, 4)],
      Q: [last, end].map(p => p.map((v, i) => v + (n[i] - v) * 2 / 3)) }[s[0]];
    shape.o[shape.o.length - 1] = leave.map((v, i) => round(v - last[i]));
    shape.v.push(end);
    shape.i.push(arrive.map((v, i) => round(v - end[i])));
    shape.o.push([0, 0]);
  });
  for (const s of list) {
    const [first, last] = [s.v[0], s.v.at(-1)];
    if (s.v.length > 2 && Math.hypot(first[0] - last[0], first[1] - last[1]) < 0.02) {
      s.i[0] = s.i.pop(); s.v.pop(); s.o.pop(); s.c = true;
    }
  }
  return list.map(k => ({ ty: 'sh', ks: { a: 0, k } }));
}

const transform = ({ position = [0, 0], anchor = [0, 0], scale = 100, turn = 0, opacity = 100 }) => ({
  p: animated(position), a: animated(anchor), r: animated(turn), o: animated(opacity),
  s: animated(Array.isArray(scale) && Array.isArray(scale[0]) ? scale.map(([t, v, e]) => [t, [v].flat().length === 1 ? [v, v] : v, e]) : [scale, scale]),
});

/** A path with its paint; `from` and `to` in percent let it draw itself. */
export const drawn = (d, { stroke, width = 8, fill, from, to, ...rest }) => ({
  ty: 'gr', it: [
    ...shapes(d),
    ...(from !== undefined || to !== undefined ? [{ ty: 'tm', s: animated(from ?? 0), e: animated(to ?? 100), o: animated(0), m: 1 }] : []),
    ...(fill ? [{ ty: 'fl', c: { a: 0, k: rgb(fill) }, o: { a: 0, k: 100 }, r: 1 }] : []),
    ...(stroke ? [{ ty: 'st', c: { a: 0, k: rgb(stroke) }, o: { a: 0, k: 100 }, w: animated(width), lc: 2, lj: 2 }] : []),
    { ty: 'tr', ...transform(rest) },
  ],
});

export const layer = (shapes, move = {}) => ({ shapes: [shapes].flat(), move });

/** The first layer lies on top. */
export const animation = (name, frames, layers, size = 240) => ({
  v: '5.5.7', nm: name, fr: 60, ip: 0, op: frames, w: size, h: size, ddd: 0, assets: [],
  layers: layers.map(({ shapes, move }, i) => ({
    ddd: 0, ind: i + 1, ty: 4, nm: `${i + 1}`, sr: 1, ks: transform(move), ao: 0, shapes, ip: 0, op: frames, st: 0, bm: 0,
  })),
});
