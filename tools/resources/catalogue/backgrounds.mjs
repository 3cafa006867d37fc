// Background packs: id → names, tags and pictures by file name, all 1080 × 1920. Files keep their names, since projects
// refer to them.
import { gradient, randomFrom } from './drawing.mjs';

export const [width, height] = [1080, 1920];
const filled = (fill, more = '') => `<rect width="${width}" height="${height}" fill="${fill}" ${more}/>`;
const many = (count, draw) => Array.from({ length: count }, (_, i) => draw(i)).join('');
const whole = 'filterUnits="userSpaceOnUse" x="0" y="0" width="1080" height="1920"';
const blur = (id, deviation) => `<filter id="${id}" ${whole}><feGaussianBlur stdDeviation="${deviation}"/></filter>`;

/** Fine noise keeps long gradients from showing steps. */
const dust = `<filter id="dust" color-interpolation-filters="sRGB" ${whole}><feTurbulence type="fractalNoise" baseFrequency="0.8" numOctaves="2" seed="8"/><feColorMatrix values="0 0 0 0 0.5  0 0 0 0 0.5  0 0 0 0 0.5  0.35 0 0 0 -0.1"/></filter>`;
const dusted = '<g opacity="0.5">' + filled('#808080', 'filter="url(#dust)"') + '</g>';

let clouds = 0;
/** A soft spot of light: the colour thins out like a blurred disc, but reaches over the edge of the picture. */
function cloud([color, x, y, radius, flat = 1.15]) {
  const id = `cloud${clouds++}`, stops = [[0, 1], [0.2, 0.93], [0.4, 0.66], [0.6, 0.33], [0.8, 0.09], [1, 0]];
  return `<radialGradient id="${id}">${stops.map(([at, opacity]) => `<stop offset="${at}" stop-color="${color}" stop-opacity="${opacity}"/>`).join('')}</radialGradient>
    <ellipse cx="${(x * width).toFixed(0)}" cy="${(y * height).toFixed(0)}" rx="${(radius * width * 1.7).toFixed(0)}" ry="${(radius * width * 1.7 * flat).toFixed(0)}" fill="url(#${id})"/>`;
}
/** Clouds over each other: [colour, across, down, radius] in parts of the width and height. */
const light = (ground, ...spots) => `<defs>${dust}</defs>${filled(ground)}${spots.map(cloud).join('')}${dusted}`;
/** Clouds in a row: a band of light through the sky. */
const band = (color, from, to, bend, radius, flat) => many(15, i => cloud([color, i / 14 * 1.2 - 0.1, from + (to - from) * i / 14 + bend * Math.sin(i / 14 * 7), radius * (0.8 + 0.4 * Math.sin(i * 1.7) ** 2), flat]));

/** A sheet whose fibres catch the light. */
const sheet = (color, { rough = 0.02, depth = 0.5, seed = 3, over = '' } = {}) => `<defs><filter id="sheet" color-interpolation-filters="sRGB" ${whole}><feTurbulence type="fractalNoise" baseFrequency="${rough}" numOctaves="5" seed="${seed}" result="fibres"/>
  <feDiffuseLighting in="fibres" surfaceScale="${depth}" diffuseConstant="1.13" lighting-color="${color}"><feDistantLight azimuth="50" elevation="62"/></feDiffuseLighting></filter></defs>
  ${filled(color, 'filter="url(#sheet)"')}${over}`;

function terrazzo() {
  const random = randomFrom(21), colors = ['#D98F6C', '#3F5B58', '#E7C9A9', '#9DB4A7', '#C96A5A', '#F2D9C4'];
  return filled('#F6F0E6') + many(420, () => {
    const [x, y, size, turn] = [random(-20, width), random(-20, height), random(9, 40), random(0, 6.28)], corners = 4 + Math.floor(random(0, 3));
    return `<polygon points="${many(corners, i => `${(x + size * random(0.6, 1.1) * Math.cos(turn + i * 6.28 / corners)).toFixed(0)},${(y + size * random(0.6, 1.1) * Math.sin(turn + i * 6.28 / corners)).toFixed(0)} `)}" fill="${colors[Math.floor(random(0, colors.length))]}"/>`;
  });
}

function leaves() {
  const random = randomFrom(5), leaf = size => `M0 0C${size * 0.36} ${-size * 0.3} ${size * 0.3} ${-size * 0.8} 0 ${-size}C${-size * 0.3} ${-size * 0.8} ${-size * 0.36} ${-size * 0.3} 0 0`;
  return filled('#22372F') + many(54, i => {
    const x = (i % 6) * 210 + (Math.floor(i / 6) % 2) * 105 - 20, y = Math.floor(i / 6) * 236 + 60, angle = random(-40, 40), color = ['#3F6B56', '#5C8A6B', '#2F5345', '#86A986'][Math.floor(random(0, 4))];
    return `<g transform="translate(${x} ${y}) rotate(${angle.toFixed(0)})"><path d="M0 130V-130" stroke="${color}" stroke-width="5"/>${many(7, k => `<path d="${leaf(96 - k * 7)}" fill="${color}" transform="translate(0 ${100 - k * 36}) rotate(${k % 2 ? 48 : -48})"/>`)}</g>`;
  });
}

const arches = () => filled('#F3E4D3') + many(24, i => {
  const x = (i % 4) * 270 + 135, y = Math.floor(i / 4) * 330 + 300, colors = [['#C96A4E', '#E5A27C', '#F1D2B5'], ['#6F8577', '#A5B5A4', '#DCE0D0'], ['#D9A441', '#EBC888', '#F6E6C8']][(i + Math.floor(i / 4)) % 3];
  return many(3, k => `<path d="M${x - 110 + k * 36} ${y}V${y - 120}A${110 - k * 36} ${110 - k * 36} 0 0 1 ${x + 110 - k * 36} ${y - 120}V${y}" fill="none" stroke="${colors[k]}" stroke-width="26" stroke-linecap="round"/>`);
});

const waves = () => filled('#F7D9C9') + many(30, i => `<path d="M-60 ${i * 72 - 40}${many(11, k => `q60 ${k % 2 ? 70 : -70} 120 0`)}V2200H-60Z" fill="${['#F7D9C9', '#F2BFAA', '#E99C87', '#D97B6C', '#B95F63', '#8A4A5B', '#5E3A50'][Math.min(6, Math.floor(i / 4.3))]}" opacity="${i % 2 ? 1 : 0.86}"/>`);

const gingham = () => filled('#FCF8F1') + many(9, i => `<rect x="${i * 135}" width="67.5" height="${height}" fill="#7FA7C9" opacity="0.45"/>`) + many(15, i => `<rect y="${i * 135}" width="${width}" height="67.5" fill="#7FA7C9" opacity="0.45"/>`);

const dots = () => filled('#F2C84B') + many(220, i => `<circle cx="${(i % 11) * 108 + (Math.floor(i / 11) % 2) * 54}" cy="${Math.floor(i / 11) * 100 + 10}" r="21" fill="#FFF6DC"/>`);

function sky(top, bottom, extra, seed = 4) {
  const random = randomFrom(seed);
  return `<defs>${gradient('night', [[0, top], [1, bottom]])}${blur('glow', 5)}${dust}</defs>${filled('url(#night)')}${extra}
    ${many(330, () => `<circle cx="${random(0, width).toFixed(0)}" cy="${(height * random(0, 1) ** 1.25).toFixed(0)}" r="${(1.1 + 3.2 * random(0, 1) ** 6).toFixed(2)}" fill="#fff" opacity="${random(0.25, 0.95).toFixed(2)}"/>`)}${dusted}`;
}

function lights() {
  const random = randomFrom(12), colors = ['#FFC46B', '#FF8E6B', '#FFE3AE', '#F76C8A', '#8FB8FF'];
  return `<defs>${gradient('night', [[0, '#0C1222'], [0.55, '#1D2036'], [1, '#3A2230']])}${blur('soft', 5)}${dust}</defs>${filled('url(#night)')}<g filter="url(#soft)">${many(95, () => {
    const depth = random(0, 1), color = colors[Math.floor(random(0, colors.length))], y = height * (0.42 + 0.58 * random(0, 1) ** 0.8), radius = 22 + 74 * depth;
    return `<circle cx="${random(-40, width + 40).toFixed(0)}" cy="${y.toFixed(0)}" r="${radius.toFixed(0)}" fill="${color}" opacity="${random(0.1, 0.42).toFixed(2)}" stroke="${color}" stroke-opacity="0.5" stroke-width="3"/>`;
  })}</g>${dusted}`;
}

export const backgroundPacks = {
  SoftLight: {
    name: 'Мягкий свет', nameEn: 'Soft Light', tags: 'light', face: ['peach', 'lilac', 'mint'],
    backgrounds: {
      peach: () => light('#FFE3CF', ['#FFB48A', 0.15, 0.2, 0.5], ['#FF8FA0', 0.95, 0.5, 0.5], ['#FFF2D8', 0.6, 0.05, 0.4], ['#FFD08A', 0.2, 0.95, 0.5]),
      lilac: () => light('#EADDF7', ['#C4A7F0', 0.1, 0.15, 0.5], ['#F9C2DC', 0.9, 0.35, 0.5], ['#A9C4FF', 0.2, 0.8, 0.5], ['#FFF0F7', 0.7, 0.85, 0.4]),
      mint: () => light('#E2F3E8', ['#A5DCC3', 0.9, 0.15, 0.5], ['#F4F2C2', 0.2, 0.35, 0.45], ['#8FCBD2', 0.15, 0.85, 0.5], ['#FFFFFF', 0.75, 0.65, 0.35]),
      sand: () => light('#F1E6D6', ['#E0BE97', 0.85, 0.1, 0.5], ['#FFF9EE', 0.25, 0.35, 0.45], ['#D9A688', 0.1, 0.9, 0.45], ['#EFD9BC', 0.8, 0.75, 0.5]),
      sea: () => light('#CFE6F2', ['#7FB6DD', 0.1, 0.75, 0.55], ['#F7F3E3', 0.65, 0.1, 0.45], ['#4E8FC4', 0.95, 0.95, 0.45], ['#BFE3E0', 0.2, 0.3, 0.4]),
      sunset: () => light('#FBC49A', ['#F2695C', 0.5, 0.72, 0.5], ['#8C4A87', 0.1, 1, 0.55], ['#FFE2A0', 0.7, 0.3, 0.4], ['#5D4B99', 0.95, 1.02, 0.5]),
    },
  },
  PaperSheets: {
    name: 'Листы', nameEn: 'Paper Sheets', tags: 'paper light', face: ['white', 'craft', 'grid'],
    backgrounds: {
      white: () => sheet('#F7F4EE'),
      craft: () => sheet('#C8A27A', { rough: 0.09, depth: 0.8, seed: 8 }),
      grid: () => sheet('#FAF7F0', { depth: 0.5, over: `<g stroke="#7FA9C9" stroke-width="2" opacity="0.55">${many(19, i => `<path d="M${i * 60} 0V1920"/>`)}${many(33, i => `<path d="M0 ${i * 60}H1080"/>`)}</g>` }),
      lines: () => sheet('#FDF9EC', { depth: 0.5, seed: 5, over: `<g stroke="#8FA9C9" stroke-width="2.5" opacity="0.6">${many(23, i => `<path d="M0 ${220 + i * 76}H1080"/>`)}</g><path d="M150 0V1920" stroke="#E08A8A" stroke-width="3" opacity="0.7"/>` }),
      crumpled: () => sheet('#EFE9DF', { rough: 0.004, depth: 7, seed: 14 }),
      black: () => sheet('#2C2B2A', { rough: 0.05, depth: 1.6, seed: 6 }),
    },
  },
  Patterns: {
    name: 'Узоры', nameEn: 'Patterns', tags: 'patterns colorful', face: ['terrazzo', 'arches', 'leaves'],
    backgrounds: { terrazzo, arches, leaves, waves, gingham, dots },
  },
  AfterDark: {
    name: 'После заката', nameEn: 'After Dark', tags: 'dark', face: ['stars', 'aurora', 'lights'],
    backgrounds: {
      stars: () => sky('#070B1E', '#2B3A6B', `<g opacity="0.3">${band('#6F7AC4', 0.62, 0.08, 0.01, 0.16, 0.8)}</g>`),
      aurora: () => sky('#06121C', '#0F2F3A', `<g opacity="0.5">${band('#6D7BE8', 0.2, 0.12, 0.05, 0.16, 2)}${band('#3FE0A8', 0.36, 0.24, 0.06, 0.13, 1.9)}</g>`, 9),
      moon: () => sky('#0D1230', '#54406F', `<g opacity="0.35">${cloud(['#FFE9C2', 0.7, 0.224, 0.3, 1])}</g><circle cx="760" cy="430" r="118" fill="#FFF3DA" filter="url(#glow)"/><circle cx="712" cy="396" r="20" fill="#E9D6B2" opacity="0.55"/><circle cx="796" cy="470" r="30" fill="#E9D6B2" opacity="0.5"/><circle cx="776" cy="372" r="13" fill="#E9D6B2" opacity="0.5"/>`, 7),
      lights,
      velvet: () => light('#1B1320', ['#5B2343', 0.15, 0.2, 0.5], ['#2A2F63', 0.95, 0.55, 0.5], ['#0E0B14', 0.3, 0.7, 0.4], ['#7A3146', 0.7, 1, 0.4]),
      embers: () => light('#15110F', ['#7A3416', 0.5, 1.02, 0.6], ['#C9671F', 0.45, 1.12, 0.35], ['#2B1A1E', 0.2, 0.2, 0.5], ['#3C2420', 0.9, 0.4, 0.4]),
    },
  },
};

export const backgroundTags = ['light', 'dark', 'patterns', 'paper', 'colorful'];
