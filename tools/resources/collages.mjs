// The layouts of collages. `rows` and `columns` part a cell by the given shares and say what stands in each part; what
// is left out stays whole. A slope lets the cuts rise to the right. Projects hold the numbers, so a number keeps its
// layout.
import { around, columns, pinwheel, rows, wave } from './collage-cuts.mjs';

export const layouts = {
  1: columns([1, 1]),
  2: rows([1, 1]),
  3: rows([2, 1]),
  4: columns([1, 2]),
  5: rows([1, 1], [], 0.24),
  6: columns([1, 1], [], 0.24),
  7: wave(0.5),
  8: columns([4, 3], [, rows([1, 1])]),
  9: rows([1, 1], [, columns([1, 1])]),
  10: rows([1, 1, 1], [], 0.2),
  11: columns([1, 1, 1]),
  12: rows([1, 1], [columns([1, 1])]),
  13: rows([1, 1, 1]),
  14: columns([3, 4], [rows([1, 1])]),
  15: around(0.31),
  16: rows([1, 1], [columns([1, 1]), columns([1, 1])]),
  17: columns([2, 1], [, rows([1, 1, 1])]),
  18: rows([2, 1], [, columns([1, 1, 1])]),
  19: columns([1, 1], [rows([3, 2]), rows([2, 3])]),
  20: rows([1, 2, 1], [, columns([1, 1])]),
  21: rows([1, 1, 1, 1], [], 0.16),
  22: pinwheel(0.36),
  23: rows([1, 1], [columns([1, 1]), columns([1, 1, 1])]),
  24: rows([1, 2, 1], [columns([1, 1]), , columns([1, 1])]),
  25: rows([1, 1, 1], [columns([1, 1]), columns([1, 1]), columns([1, 1])]),
  26: columns([1, 1, 1], [rows([1, 2]), rows([2, 1]), rows([1, 2])]),
  27: columns([2, 1], [rows([2, 1], [, columns([1, 1])]), rows([1, 1, 1])]),
  28: rows([1, 1, 1], [columns([1, 1]), columns([1, 1, 1]), columns([1, 1])]),
  29: rows([1, 1, 1], [columns([1, 1, 1]), columns([1, 1]), columns([1, 1, 1])]),
  30: rows([1, 1, 1], [columns([1, 1, 1]), columns([1, 1, 1]), columns([1, 1, 1])]),
};

/** By rising numbers of cells. The last layout of the last format has the most: it says how many photos can be picked. */
export const formats = [
  { id: 1, width: 1080, height: 1350, title_ru: 'Пост', title_en: 'Post',
    layouts: [8, 9, 10, 11, 12, 13, 1, 2, 5, 7, 15, 16, 19, 17, 22, 24, 25, 27, 28, 29, 30] },
  { id: 2, width: 1080, height: 1920, title_ru: 'История', title_en: 'Story',
    layouts: [2, 3, 5, 7, 13, 10, 9, 12, 15, 16, 20, 19, 21, 22, 24, 25, 28, 29, 30] },
  { id: 3, width: 1080, height: 1080, title_ru: 'Квадрат', title_en: 'Square',
    layouts: [1, 2, 4, 6, 8, 9, 14, 15, 16, 18, 17, 22, 23, 26, 27, 28, 29, 30] },
];
