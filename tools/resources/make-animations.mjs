// Writes the short vector animations to resources/animations/. Sixty frames are a second.
import { mkdirSync, writeFileSync } from 'node:fs';
import { animation, drawn, layer } from './lottie.mjs';

const white = '#FFFFFF', lamp = '#FFDE54', red = '#FF7D73', gray = '#8F887E', item = '#3F3C37', black = '#14120F';
const middle = [120, 120];

const circle = (x, y, r) => `M${x} ${y - r}a${r} ${r} 0 1 1 0 ${2 * r}a${r} ${r} 0 1 1 0 ${-2 * r}z`;
const box = (x, y, w, h, r) => `M${x + r} ${y}h${w - 2 * r}a${r} ${r} 0 0 1 ${r} ${r}v${h - 2 * r}a${r} ${r} 0 0 1 ${-r} ${r}h${2 * r - w}a${r} ${r} 0 0 1 ${-r} ${-r}v${2 * r - h}a${r} ${r} 0 0 1 ${r} ${-r}z`;
const around = { position: middle, anchor: middle };

const check = 'M98 121L113 136L143 105';
const done = [
  layer(drawn(check, { stroke: lamp, width: 8, to: [[24, 0, 'out'], [42, 100]], opacity: [[23, 0, 'linear'], [24, 100]] })),
  layer(drawn(circle(120, 120, 46), { stroke: lamp, width: 8, to: [[0, 0], [30, 100]] }),
        { ...around, scale: [[34, 100], [42, 106], [56, 100]] }),
];

const rays = Array.from({ length: 8 }, (_, i) => {
  const a = i * Math.PI / 4 + Math.PI / 8, at = r => `${(120 + r * Math.cos(a)).toFixed(2)} ${(120 + r * Math.sin(a)).toFixed(2)}`;
  return layer(drawn(`M${at(58)}L${at(78)}`, { stroke: lamp, width: 6, from: [[22, 0, 'out'], [52, 100]], to: [[14, 0, 'out'], [34, 100]] }));
});
const success = [
  layer(drawn(check, { stroke: black, width: 9, to: [[18, 0, 'out'], [36, 100]], opacity: [[17, 0, 'linear'], [18, 100]] })),
  layer(drawn(circle(120, 120, 46), { fill: lamp }), { ...around, scale: [[0, 0, 'spring'], [24, 100]] }),
  ...rays,
];

// A sheet falls into the bin, and the lid closes over it.
const bin = [
  layer(drawn('M86 92H154M108 92V86a6 6 0 0 1 6 -6h12a6 6 0 0 1 6 6V92', { stroke: white, width: 7 }),
        { position: [154, 92], anchor: [154, 92], turn: [[4, 0], [20, 74], [46, 74], [58, 0, 'out'], [64, 5], [70, 0]] }),
  layer([drawn('M110 110V140M130 110V140', { stroke: white, width: 7 }),
         drawn('M92 94L96 150a9 9 0 0 0 9 8h30a9 9 0 0 0 9 -8L148 94', { stroke: white, width: 7 })],
        { position: [120, 158], anchor: [120, 158], turn: [[56, 0], [62, -3], [69, 3], [76, 0]] }),
  layer(drawn(box(108, 34, 24, 30, 5), { fill: red }),
        { position: [[14, [114, 40], 'in'], [46, [120, 128]]], anchor: [120, 49], turn: [[14, -14], [46, 10]],
          opacity: [[8, 0], [16, 100], [40, 100], [46, 0]] }),
];

// Up to frame 80 it tries; then it says that it failed. Screens play the second half alone.
const shake = [[128, [120, 120]], [134, [110, 120]], [140, [130, 120]], [146, [114, 120]], [152, [124, 120]], [158, [120, 120]]];
const error = [
  layer([drawn('M120 98V124', { stroke: red, width: 9, to: [[102, 0, 'out'], [116, 100]], opacity: [[101, 0, 'linear'], [102, 100]] }),
         drawn('M120 142V142.1', { stroke: red, width: 10, opacity: [[116, 0], [122, 100]] })], { position: shake, anchor: middle }),
  layer(drawn(circle(120, 120, 46), { stroke: red, width: 8, to: [[80, 0], [106, 100]], opacity: [[79, 0, 'linear'], [80, 100]] }),
        { position: shake, anchor: middle }),
  layer(drawn(circle(120, 120, 46), { stroke: gray, width: 8, to: 70, opacity: [[70, 100], [80, 0]] }),
        { ...around, turn: [[0, 0, 'linear'], [80, 480]] }),
];

// The waves come up one after the other, fall back, and a line goes through them.
const wave = (r, start) => {
  const x = r * Math.SQRT1_2, y = 150 - x;
  return layer(drawn(`M${(120 - x).toFixed(2)} ${y.toFixed(2)}A${r} ${r} 0 0 1 ${(120 + x).toFixed(2)} ${y.toFixed(2)}`, { stroke: white, width: 8 }),
               { opacity: [[start, 0], [start + 14, 100], [66, 100], [84, 35]] });
};
const noInternet = [
  layer(drawn('M76 76L164 164', { stroke: red, width: 8, to: [[74, 0, 'out'], [98, 100]], opacity: [[73, 0, 'linear'], [74, 100]] }),
        { ...around, scale: [[98, 100], [106, 105], [118, 100]] }),
  layer(drawn(circle(120, 150, 6), { fill: white }), { opacity: [[8, 0], [18, 100], [66, 100], [84, 35]] }),
  wave(26, 18), wave(48, 30), wave(70, 42),
];

const spinner = [
  layer(drawn(circle(120, 120, 44), { stroke: white, width: 8, to: 28 }), { ...around, turn: [[0, 0, 'linear'], [60, 360]] }),
  layer(drawn(circle(120, 120, 44), { stroke: white, width: 8 }), { opacity: 16 }),
];

// A cat types behind its computer, blinks, and looks over the edge.
const blink = x => layer(drawn(circle(x, 100, 5), { fill: black }),
  { position: [x, 100], anchor: [x, 100], scale: [[70, [100, 100]], [75, [100, 10]], [80, [100, 100]], [150, [100, 100]], [155, [100, 10]], [160, [100, 100]]] });
const paw = (x, shift) => layer(drawn(box(x - 11, 140, 22, 20, 10), { fill: white }),
  { position: Array.from({ length: 13 }, (_, i) => [i * 15, [0, (i + shift) % 2 ? -5 : 0]]) });
const head = 'M82 112V66a4 4 0 0 1 7 -2.600L104 78A52 52 0 0 1 136 78L151 63.400a4 4 0 0 1 7 2.600V112A38 36 0 0 1 82 112z';
const cat = [
  paw(88, 0), paw(152, 1),
  layer([drawn(circle(120, 170, 5), { fill: lamp }), drawn(box(74, 148, 92, 46, 8), { fill: item }), drawn('M50 197H196', { stroke: gray, width: 7 })]),
  layer([drawn('M112 113Q116 120 120 113Q124 120 128 113', { stroke: black, width: 3 }), drawn('M117 108h6l-3 3.500z', { fill: red, stroke: red, width: 2 })]),
  blink(104), blink(136),
  layer([drawn('M74 108L60 104M74 116L60 118M166 108L180 104M166 116L180 118', { stroke: gray, width: 3 }), drawn(head, { fill: white })]),
  layer(drawn('M158 190C196 186 202 150 188 132', { stroke: white, width: 11 }),
        { position: [158, 190], anchor: [158, 190], turn: [[0, -4], [45, 8], [90, -4], [135, 8], [180, -4]] }),
];

// The sign: its pages open, and then there is light between them.
const light = 'M0 -56.61L-12.02 -23.586A16 16 0 0 0 -2.457 -3.078L0 -2.184L2.457 -3.078A16 16 0 0 0 12.02 -23.586Z';
const foot = 133.4;
const page = (side, color) => layer(drawn(box(-25, -114, 50, 114, 16), { fill: color }),
  { position: [[0, [75, foot], 'spring'], [48, [75 + side * 6, foot]]], turn: [[0, 0, 'spring'], [48, side * 20]] });
const sign = [
  layer(drawn(light, { fill: lamp }), { position: [75, foot], opacity: [[44, 0, 'out'], [74, 100]] }),
  page(1, '#7A7369'), page(-1, '#57514A'),
];

const write = (folder, all) => {
  const target = new URL(`../../resources/${folder}/`, import.meta.url);
  mkdirSync(target, { recursive: true });
  for (const [name, frames, layers, size] of all)
    writeFileSync(new URL(`${name}.json`, target), JSON.stringify(animation(name, frames, layers, size)) + '\n');
};
write('animations', [
  ['DoneAnimation', 90, done], ['DeleteAnimation', 96, bin], ['ErrorAnimation', 210, error], ['success', 100, success],
  ['ProgressView', 60, spinner], ['thxForDownloding', 100, sign, 150],
]);
write('OrvaneKit_OrvaneKit.bundle', [['noInternet', 180, noInternet], ['catWithComp', 180, cat]]);
