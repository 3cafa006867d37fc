// Paints the pictures that are no icons, at two pixels a point, to resources/images/. Needs rsvg-convert.
import { execFileSync } from 'node:child_process';
import { line, svgBody } from './icons.mjs';

const target = new URL('../../resources/images/', import.meta.url).pathname;

let seed = 7;
const random = (from = 0, to = 1) => {
  seed = (seed * 16807) % 2147483647;
  return from + (to - from) * (seed / 2147483647);
};
const blur = (id, sigma) => `<filter id="${id}" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="${sigma}"/></filter>`;
const gradient = (id, stops, to = 'x2="0" y2="1"') => `<linearGradient id="${id}" x1="0" y1="0" ${to}>`
  + stops.map(([at, color]) => `<stop offset="${at}" stop-color="${color}"/>`).join('') + '</linearGradient>';

const paint = (name, width, height, body) => execFileSync('rsvg-convert',
  ['-w', String(width * 2), '-h', String(height * 2), '-o', `${target}${name}.png`],
  { input: `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}">${body}</svg>` });

/** Grass in the morning sun: bright, so that black text reads on it. */
function meadow(w, h) {
  let blades = '';
  for (let i = 0; i < 900; i++) {
    const depth = i / 900, x = random(-10, w + 10), y = h * (0.42 + 0.75 * depth), tall = 8 + 24 * depth, lean = random(-3, 9) * (0.4 + depth);
    const color = ['#FFF6DF', '#F2E2BC', '#E4D0A2', '#FBEFD2', '#D8C596'][Math.floor(random(0, 5))];
    blades += `<path d="M${x.toFixed(1)} ${y.toFixed(1)}q${(lean * 0.2).toFixed(1)} ${(-tall * 0.6).toFixed(1)} ${lean.toFixed(1)} ${(-tall).toFixed(1)}" stroke="${color}" stroke-width="${(0.3 + depth * 0.9).toFixed(2)}" stroke-opacity="0.75" fill="none" stroke-linecap="round"/>`;
  }
  return gradient('sky', [[0, '#FFFDF6'], [0.5, '#FBF0D9'], [1, '#EBD9B0']]) + blur('far', 7) + blur('near', 0.35)
    + `<rect width="${w}" height="${h}" fill="url(#sky)"/>`
    + `<g filter="url(#far)"><ellipse cx="10" cy="30" rx="34" ry="20" fill="#C9BE93"/><ellipse cx="62" cy="38" rx="30" ry="9" fill="#DCD0A8"/><ellipse cx="${w * 0.7}" cy="6" rx="60" ry="26" fill="#fff"/><rect y="${h * 0.5}" width="${w}" height="${h}" fill="#EAD9AE"/></g>`
    + `<g filter="url(#near)">${blades}</g>`;
}

/** Hills over water at sunset: dark and bright, warm and cold, so that every blend mode shows what it does. */
const hills = size => gradient('sky', [[0, '#2F5C9E'], [0.3, '#8FA9CF'], [0.5, '#F8C58B'], [0.62, '#F79A5B']])
  + gradient('water', [[0, '#E9935F'], [0.4, '#7C6A86'], [1, '#1F3350']]) + blur('soft', 1) + blur('glow', 9)
  + `<rect width="${size}" height="${size}" fill="url(#sky)"/><circle cx="72" cy="60" r="20" fill="#FFE9B8" filter="url(#glow)"/><circle cx="72" cy="60" r="8" fill="#FFFBEA" filter="url(#soft)"/>`
  + '<path d="M-4 66C14 44 26 46 40 60C54 48 66 56 80 64C94 50 106 52 120 62V80H-4Z" fill="#7D5F80" filter="url(#soft)"/>'
  + '<path d="M-4 74C16 60 34 64 52 74C72 66 96 62 120 74V84H-4Z" fill="#3C3A55" filter="url(#soft)"/>'
  + `<rect y="76" width="${size}" height="${size - 76}" fill="url(#water)"/>`
  + Array.from({ length: 26 }, (_, i) => {
    const y = 78 + i * 1.5, wide = random(4, 26) * (1 - i / 40);
    return `<rect x="${(72 - wide / 2 + random(-5, 5)).toFixed(1)}" y="${y}" width="${wide.toFixed(1)}" height="0.7" rx="0.35" fill="#FFE3AE" fill-opacity="${(0.8 - i * 0.025).toFixed(2)}"/>`;
  }).join('')
  + '<path d="M-4 118V100C8 94 16 100 26 104C38 108 46 112 52 118Z" fill="#12182A" filter="url(#soft)"/>';

/** The colours that are laid over the hills. */
const rainbow = size => gradient('colors', [[0, '#FF7D73'], [0.35, '#FFDE54'], [0.65, '#57BDC4'], [1, '#8F8DF2']], 'x2="1" y2="1"')
  + blur('soft', 6) + `<rect width="${size}" height="${size}" fill="url(#colors)"/><circle cx="38" cy="78" r="22" fill="#fff" fill-opacity="0.7" filter="url(#soft)"/><circle cx="82" cy="34" r="20" fill="#14120F" fill-opacity="0.6" filter="url(#soft)"/>`;

/** A wall of icons that leaves room for a title in the middle. */
function iconWall(w, h) {
  const names = ['heart', 'star', 'music', 'bolt', 'flower', 'moon', 'leaf', 'diamond', '', '', 'crown', 'sun', 'umbrella', 'paw', 'cloud', 'key', 'bell', 'camera'];
  return `<rect width="${w}" height="${h}" fill="#2B2926"/>` + names.map((name, i) => name
    && `<g opacity="${name === 'diamond' || name === 'crown' ? 0.07 : 0.15}" transform="translate(${-4 + (i % 6) * 36} ${1 + Math.floor(i / 6) * 38}) scale(0.875)">${svgBody(line(name), 1.7, '#fff')}</g>`).join('');
}

paint('photoMask', 183, 100, meadow(183, 100));
paint('pickerSymbol', 183, 100, iconWall(183, 100));
paint('blendmodeImage', 114, 114, hills(114));
paint('blendmodeOverlay2', 114, 114, rainbow(114));
paint('empty', 1, 1, '');
