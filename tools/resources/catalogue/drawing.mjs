// Shapes as a hand would make them. All return SVG text.

/** The same numbers in every run. */
export function randomFrom(seed) {
  let state = seed * 7919 % 2147483647;
  return (from = 0, to = 1) => {
    state = state * 16807 % 2147483647;
    return from + (to - from) * state / 2147483647;
  };
}

export const gradient = (id, stops, direction = 'x1="0" y1="0" x2="0" y2="1"') => `<linearGradient id="${id}" ${direction}>${
  stops.map(([at, color, opacity = 1]) => `<stop offset="${at}" stop-color="${color}" stop-opacity="${opacity}"/>`).join('')}</linearGradient>`;

const number = value => value.toFixed(1);
const polygon = points => `M${points.map(([x, y]) => `${number(x)} ${number(y)}`).join('L')}Z`;

/** A curve through the points, as many steps between two of them. */
function curve(points, steps = 14) {
  const at = i => points[Math.max(0, Math.min(points.length - 1, i))], result = [];
  for (let i = 0; i < points.length - 1; i++) {
    const [a, b, c, d] = [at(i - 1), at(i), at(i + 1), at(i + 2)];
    for (let step = 0; step < steps; step++) {
      const t = step / steps;
      result.push([0, 1].map(k => 0.5 * (2 * b[k] + (c[k] - a[k]) * t + (2 * a[k] - 5 * b[k] + 4 * c[k] - d[k]) * t * t + (3 * b[k] - a[k] - 3 * c[k] + d[k]) * t ** 3)));
    }
  }
  return [...result, points.at(-1)];
}

/** A stroke of a soft marker through the points: thin where it begins and ends, and never quite even. */
export function stroke(points, width, color = '#fff', seed = 1) {
  const random = randomFrom(seed + points.length), line = curve(points), left = [], right = [];
  const swell = [random(0, 6), random(0.06, 0.1)];
  line.forEach(([x, y], i) => {
    const [x0, y0] = line[Math.max(0, i - 1)], [x1, y1] = line[Math.min(line.length - 1, i + 1)];
    const length = Math.hypot(x1 - x0, y1 - y0) || 1, t = i / (line.length - 1);
    const taper = Math.min(1, 0.45 + 5 * t, 0.3 + 4 * (1 - t)), half = width / 2 * taper * (1 + 0.14 * Math.sin(swell[0] + i * swell[1] * 3));
    left.push([x - (y1 - y0) / length * half, y + (x1 - x0) / length * half]);
    right.unshift([x + (y1 - y0) / length * half, y - (x1 - x0) / length * half]);
  });
  return `<path d="${polygon([...left, ...right])}" fill="${color}" stroke="${color}" stroke-width="${number(width * 0.22)}" stroke-linejoin="round"/>`;
}

export const ring = (x, y, across, down, from = 0, turns = 1.08, count = 18) => Array.from({ length: count + 1 }, (_, i) => {
  const angle = from + turns * 2 * Math.PI * i / count, slack = 1 + 0.05 * i / count;
  return [x + across * slack * Math.cos(angle), y + down * slack * Math.sin(angle)];
});

/** A sheet whose named sides ("tb": top and bottom) are torn. */
export function torn(x, y, width, height, sides, seed, depth = 5) {
  const random = randomFrom(seed), corners = [['t', x, y, x + width, y], ['r', x + width, y, x + width, y + height], ['b', x + width, y + height, x, y + height], ['l', x, y + height, x, y]];
  return polygon(corners.flatMap(([side, x0, y0, x1, y1]) => {
    if (!sides.includes(side)) return [[x0, y0]];
    const count = Math.round(Math.hypot(x1 - x0, y1 - y0) / 7);
    return Array.from({ length: count }, (_, i) => {
      const t = i / count, off = i === 0 ? 0 : random(-depth, depth) * 0.6 + depth * 0.5 * Math.sin(i * 0.7 + seed);
      return side === 't' || side === 'b' ? [x0 + (x1 - x0) * t, y0 + off] : [x0 + off, y0 + (y1 - y0) * t];
    });
  }));
}

/** The shadow of a thin thing that lies on the page; give it to a group as `filter`. */
export const shadow = '<filter id="lies" x="-20%" y="-20%" width="140%" height="150%"><feGaussianBlur in="SourceAlpha" stdDeviation="5"/><feOffset dy="5"/><feComponentTransfer><feFuncA type="linear" slope="0.32"/></feComponentTransfer><feMerge><feMergeNode/><feMergeNode in="SourceGraphic"/></feMerge></filter>';

/** The grain of paper, to be laid over what is clipped to a shape. */
export const grain = (id, strength = 0.16, frequency = '0.7', seed = 3) => `<filter id="${id}" x="0" y="0" width="100%" height="100%"><feTurbulence type="fractalNoise" baseFrequency="${frequency}" numOctaves="3" seed="${seed}"/>
  <feColorMatrix values="0 0 0 0 0.25  0 0 0 0 0.2  0 0 0 0 0.15  ${strength * 3} 0 0 0 ${-strength}"/><feComposite in2="SourceAlpha" operator="in"/><feMerge><feMergeNode in="SourceGraphic"/><feMergeNode/></feMerge></filter>`;

/** Drawings that stand side by side must not share the names of their gradients and filters. */
export const ownIds = (body, prefix) => body.replace(/\bid="([^"]+)"/g, `id="p${prefix}-$1"`).replace(/url\(#([^)]+)\)/g, `url(#p${prefix}-$1)`).replace(/href="#([^"]+)"/g, `href="#p${prefix}-$1"`);
