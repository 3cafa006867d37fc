// Paints how each subtitle effect moves, as animated pictures in resources/images/. Words are bars, so that they need no
// language. Needs rsvg-convert and img2webp.
import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';

const target = new URL('../../resources/images/', import.meta.url).pathname;
const size = 114, middle = size / 2, perSecond = 20;
const high = 10, gap = 5, rowStep = 17, wordTime = 0.4, change = 0.2;

// Two pages of two rows of words, each word by its width.
const pages = [[[24, 34, 18], [40, 26]], [[20, 28, 26], [30, 36]]];
let clock = 0;
const rows = pages.flatMap((page, p) => page.map((widths, r) => {
  const total = widths.reduce((a, b) => a + b) + gap * (widths.length - 1);
  let x = middle - total / 2;
  const words = widths.map(w => { const word = { x, w, start: clock }; x += w + gap; clock += wordTime; return word; });
  return { p, r, words, start: words[0].start, end: clock };
}));
const end = clock;
const pageTimes = pages.map((_, p) => { const own = rows.filter(row => row.p === p); return [own[0].start, own.at(-1).end]; });

const clamp = v => Math.max(0, Math.min(1, v));
const smooth = v => { v = clamp(v); return v < 0.5 ? 2 * v * v : 1 - 2 * (1 - v) ** 2; };
/** 0 before, 1 between the times, 0 after. */
const shown = (t, from, to, fade = change) => smooth((t - from) / fade + 0.5) * smooth((to - t) / fade + 0.5);
/** From the first value over the second to the third. */
const passing = (t, from, to, [a, b, c]) => a + (b - a) * smooth((t - from) / change + 0.5) + (c - b) * smooth((t - to) / change + 0.5);

const isSpoken = (word, t) => t >= word.start && t < word.start + wordTime;
const bar = (x, y, w, color, opacity) => opacity < 0.02 ? ''
  : `<rect x="${x.toFixed(2)}" y="${(y - high / 2 + 0.8).toFixed(2)}" width="${w}" height="${high}" rx="${high / 2}" fill="#000" fill-opacity="${(0.3 * opacity).toFixed(2)}"/>`
  + `<rect x="${x.toFixed(2)}" y="${(y - high / 2).toFixed(2)}" width="${w}" height="${high}" rx="${high / 2}" fill="${color}" fill-opacity="${opacity.toFixed(2)}"/>`;
const white = '#FFFFFF', lamp = '#FFDE54';
const drawRow = (row, t, y, { opacity = 1, dx = 0, color = word => isSpoken(word, t) ? lamp : white, of = () => 1 } = {}) =>
  row.words.map(word => bar(word.x + dx, y, word.w, color(word), opacity * of(word))).join('');
const rowY = row => middle + (row.r - 0.5) * rowStep;
const byPage = draw => t => pages.map((_, p) => draw(rows.filter(row => row.p === p), ...pageTimes[p], t, p)).join('');

const pageOf = move => byPage((own, from, to, t) => {
  const { dx = 0, dy = 0 } = move(t, from, to), opacity = shown(t, from, to);
  return own.map(row => drawRow(row, t, rowY(row) + dy, { opacity, dx })).join('');
});
/** A row comes on the second line and moves to the first when the next one starts. */
const rising = style => t => rows.map((row, k) => {
  const next = rows[k + 1]?.start ?? end, afterNext = rows[k + 2]?.start ?? end;
  return drawRow(row, t, middle + rowStep / 2 - rowStep * smooth((t - next) / change + 0.5), style(row, t, next, Math.max(next, afterNext)));
}).join('');
const lyrics = extended => byPage((own, from, to, t, p) => {
  const around = extended ? [pageTimes[p - 1]?.[0] ?? from - 1, pageTimes[p + 1]?.[1] ?? to + 1] : [from, to];
  const k = passing(t, from, to, [0.5, 1, 0.5]), dy = passing(t, from, to, [2 * rowStep, 0, -2 * rowStep]);
  const text = own.map(row => drawRow(row, t, rowY(row), { opacity: shown(t, ...around) * (0.4 + 0.6 * k), color: word => t >= word.start && t < to + change ? lamp : white })).join('');
  return `<g transform="translate(${middle} ${(middle + dy).toFixed(2)}) scale(${k.toFixed(3)}) translate(${-middle} ${-middle})">${text}</g>`;
});
const ticker = t => {
  const words = rows.flatMap(row => row.words), length = words.reduce((a, word) => a + word.w + gap, 0);
  let x = -((t / end) * length), text = '';
  for (let round = 0; round < 2; round++) for (const word of words) {
    if (x > -50 && x < size) text += bar(x, middle, word.w, x <= middle && middle < x + word.w + gap ? lamp : white, 1);
    x += word.w + gap;
  }
  return text;
};

const effects = {
  static: byPage((own, from, to, t) => t >= from && t < to ? own.map(row => drawRow(row, t, rowY(row), { color: () => white })).join('') : ''),
  word: t => rows.flatMap(row => row.words).filter(word => isSpoken(word, t))
    .map(word => `<g transform="translate(${middle} ${middle}) scale(1.5)">${bar(-word.w / 2, 0, word.w, white, 1)}</g>`).join(''),
  lyrics: lyrics(false),
  lyrics_extended: lyrics(true),
  words: rising((row, t, next, last) => ({ of: word => shown(t, word.start, last) })),
  lines: rising((row, t, next, last) => ({ opacity: shown(t, row.start, last) })),
  oneLine: t => rows.map(row => drawRow(row, t, middle, { opacity: shown(t, row.start, row.end) })).join(''),
  twolines: pageOf(() => ({})),
  twolinesleft: pageOf((t, from, to) => ({ dx: passing(t, from, to, [-size, 0, size]) })),
  twolinesright: pageOf((t, from, to) => ({ dx: passing(t, from, to, [size, 0, -size]) })),
  twolinesupdown: byPage((own, from, to, t) => own.map(row => {
    const way = (row.r ? 3 : -3) * rowStep;
    return drawRow(row, t, rowY(row) + passing(t, from, to, [way, 0, way]), { opacity: shown(t, from, to) });
  }).join('')),
  twolinesdown: pageOf((t, from, to) => ({ dy: passing(t, from, to, [3 * rowStep, 0, 3 * rowStep]) })),
  creep: ticker,
};

// node make-subtitle-previews.mjs [effect…]
const wanted = process.argv.slice(2);
const work = mkdtempSync(`${tmpdir()}/subtitles-`);
for (const [name, frame] of Object.entries(effects)) {
  if (wanted.length && !wanted.includes(name)) continue;
  const count = Math.round(end * perSecond), files = [];
  for (let i = 0; i < count; i++) {
    // Sampled between the changes, so that a fade at the loop's end is not cut.
    const t = (i + 0.5) / perSecond, file = `${work}/${i}.png`;
    const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${size * 2}" height="${size * 2}" viewBox="0 0 ${size} ${size}">${frame(t)}</svg>`;
    execFileSync('rsvg-convert', ['-o', file], { input: svg });
    files.push(file);
  }
  execFileSync('img2webp', ['-loop', '0', '-min_size', '-lossless', '-q', '100', '-m', '6', '-d', String(1000 / perSecond), ...files,
                            '-o', `${target}subtitles_anim_${name}@2x.webp`], { stdio: 'ignore' });
}
rmSync(work, { recursive: true });
