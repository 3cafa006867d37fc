import { execFileSync } from 'node:child_process';

/** The picture in so many pixels, three bytes each. */
const pixels = (png, width, height) => execFileSync('convert', [png, '-alpha', 'off', '-resize', `${width}x${height}!`, '-depth', '8', 'rgb:-']);

/** Up to five colours, in degrees and per cent, with their share of the picture. */
export function colorsOf(png) {
  const found = execFileSync('convert', [png, '-alpha', 'off', '-resize', '64x64!', '-colors', '5', '-depth', '8', '-format', '%c', 'histogram:info:'], { encoding: 'utf8' });
  return [...found.matchAll(/(\d+): \([^)]*\) #(\w\w)(\w\w)(\w\w)/g)].map(([, count, ...hex]) => {
    const [r, g, b] = hex.map(part => parseInt(part, 16) / 255), high = Math.max(r, g, b), span = high - Math.min(r, g, b);
    const sixth = span === 0 ? 0 : high === r ? ((g - b) / span + 6) % 6 : high === g ? (b - r) / span + 2 : (r - g) / span + 4;
    const per = share => Math.round(share * 1000) / 10;
    return { h: Math.round(sixth * 60), s: high === 0 ? 0 : per(span / high), v: per(high), weight: Math.round(Number(count) / 40.96) / 100 };
  }).sort((one, other) => other.weight - one.weight);
}

const digits = '0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz#$%*+,-.:;=?@[]^_{|}~';
const encoded = (value, length) => Array.from({ length }, (_, i) => digits[Math.floor(value / 83 ** (length - 1 - i)) % 83]).join('');
const linear = byte => byte / 255 <= 0.04045 ? byte / 255 / 12.92 : ((byte / 255 + 0.055) / 1.055) ** 2.4;
const gamma = light => Math.round(255 * Math.min(1, Math.max(0, light <= 0.0031308 ? light * 12.92 : 1.055 * light ** (1 / 2.4) - 0.055)));

/** The picture as a short text from which a blurred one can be drawn: 4 × 5 cosine waves. */
export function hashOf(png, across = 4, down = 5, size = 32) {
  const bytes = pixels(png, size, size), waves = [];
  for (let j = 0; j < down; j++) {
    for (let i = 0; i < across; i++) {
      const sum = [0, 0, 0];
      for (let y = 0; y < size; y++) {
        for (let x = 0; x < size; x++) {
          const wave = Math.cos(Math.PI * i * (x + 0.5) / size) * Math.cos(Math.PI * j * (y + 0.5) / size) * (i || j ? 2 : 1);
          for (let c = 0; c < 3; c++) sum[c] += wave * linear(bytes[(y * size + x) * 3 + c]);
        }
      }
      waves.push(sum.map(value => value / size / size));
    }
  }
  const [average, ...others] = waves, largest = Math.max(...others.flat().map(Math.abs));
  const step = Math.min(82, Math.max(0, Math.floor(largest * 166 - 0.5))), range = (step + 1) / 166;
  const level = value => Math.min(18, Math.max(0, Math.floor(Math.sign(value) * Math.sqrt(Math.abs(value) / range) * 9 + 9.5)));
  const [r, g, b] = average.map(gamma);
  return encoded(across - 1 + (down - 1) * 9, 1) + encoded(step, 1) + encoded(r * 65536 + g * 256 + b, 4)
    + others.map(wave => encoded(wave.reduce((sum, value) => sum * 19 + level(value), 0), 2)).join('');
}
