// Ways to part a canvas of 1 × 1 into cells. Each is a function that answers cells and dividers as lists of strokes: a
// letter of SVG paths and its numbers.

const line = points => points.map((point, i) => [i ? 'L' : 'M', ...point]);
const box = points => {
  const [x, y] = [0, 1].map(axis => points.map(point => point[axis]));
  return { left: Math.min(...x), right: Math.max(...x), top: Math.min(...y), bottom: Math.max(...y) };
};

/** The part of a polygon on one side of the line through a and b, and where that line crosses it. */
function cut(points, a, b, side) {
  const distance = ([x, y]) => side * ((b[0] - a[0]) * (y - a[1]) - (b[1] - a[1]) * (x - a[0]));
  const part = [], crossings = [];
  points.forEach((point, i) => {
    const next = points[(i + 1) % points.length], here = distance(point), there = distance(next);
    if (here >= 0) part.push(point);
    if (here * there < 0) {
      const at = here / (here - there), crossing = [0, 1].map(axis => point[axis] + (next[axis] - point[axis]) * at);
      part.push(crossing);
      crossings.push(crossing);
    }
  });
  return { part, crossings };
}

/** `ends` gives the two ends of the cut that leaves so much of the cell before it. */
const parted = (shares, inner, ends) => (points = [[0, 0], [1, 0], [1, 1], [0, 1]]) => {
  const whole = shares.reduce((sum, share) => sum + share), cells = [], dividers = [], room = box(points);
  let rest = points, before = 0;
  shares.forEach((share, i) => {
    before += share;
    let cell = rest;
    if (before < whole) {
      const [a, b] = ends(room, before / whole), first = cut(rest, a, b, -1);
      cell = first.part;
      rest = cut(rest, a, b, 1).part;
      dividers.push(line(first.crossings));
    }
    const within = inner[i]?.(cell) ?? { cells: [line(cell)], dividers: [] };
    cells.push(...within.cells);
    dividers.push(...within.dividers);
  });
  return { cells, dividers };
};

export const rows = (shares, inner = [], slope = 0) => parted(shares, inner, ({ left, right, top, bottom }, part) => {
  const y = top + (bottom - top) * part;
  return [[left, y + slope / 2], [right, y - slope / 2]];
});

export const columns = (shares, inner = [], slope = 0) => parted(shares, inner, ({ left, right, top, bottom }, part) => {
  const x = left + (right - left) * part;
  return [[x - slope / 2, bottom], [x + slope / 2, top]];
});

/** Two cells that meet in a wave. */
export const wave = y => () => {
  const there = ['C', 0.3, y - 0.16, 0.7, y + 0.16, 1, y], back = ['C', 0.7, y + 0.16, 0.3, y - 0.16, 0, y];
  return {
    cells: [[['M', 0, 0], ['L', 1, 0], ['L', 1, y], back], [['M', 0, y], there, ['L', 1, 1], ['L', 0, 1]]],
    dividers: [[['M', 0, y], there]],
  };
};

/** A round cell between two halves; the radius is a part of the width. */
export const around = radius => (_, ratio) => {
  const rx = radius, ry = radius * ratio, k = 0.5523, [x, y] = [0.5, 0.5];
  // Quarters of the circle, clockwise from the top.
  const quarters = [
    ['C', x + k * rx, y - ry, x + rx, y - k * ry, x + rx, y], ['C', x + rx, y + k * ry, x + k * rx, y + ry, x, y + ry],
    ['C', x - k * rx, y + ry, x - rx, y + k * ry, x - rx, y], ['C', x - rx, y - k * ry, x - k * rx, y - ry, x, y - ry],
  ];
  const circle = [['M', x, y - ry], ...quarters];
  return {
    cells: [
      [['M', x, y + ry], quarters[2], quarters[3], ['L', x, 0], ['L', 0, 0], ['L', 0, 1], ['L', x, 1]],
      [['M', x, y - ry], quarters[0], quarters[1], ['L', x, 1], ['L', 1, 1], ['L', 1, 0], ['L', x, 0]],
      circle,
    ],
    dividers: [line([[x, 0], [x, y - ry]]), line([[x, y + ry], [x, 1]]), circle],
  };
};

/** Four cells that turn around a fifth. */
export const pinwheel = a => () => {
  const b = 1 - a, cell = (left, top, right, bottom) => line([[left, top], [right, top], [right, bottom], [left, bottom]]);
  return {
    cells: [cell(0, 0, b, a), cell(b, 0, 1, b), cell(a, b, 1, 1), cell(0, a, a, 1), cell(a, a, b, b)],
    dividers: [line([[0, a], [b, a]]), line([[b, 0], [b, b]]), line([[1, b], [a, b]]), line([[a, 1], [a, a]])],
  };
};
