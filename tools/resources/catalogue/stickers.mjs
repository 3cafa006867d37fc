// Sticker packs: id → names, tags, the stickers by file name, and the three that stand for the pack in lists. Files
// keep their names, since projects refer to them. A sticker is [SVG text, width, height]. A pack with `isRemote` does not
// come with the program: the backend of tools/backend has it, to be downloaded.
import { createRequire } from 'node:module';
import { gradient, grain, ring, shadow, stroke, torn } from './drawing.mjs';

const emoji = createRequire(import.meta.url)('@iconify-json/fluent-emoji/icons.json').icons;

const picture = name => [`<g transform="translate(12 12) scale(11.25)">${emoji[name].body}</g>`, 384, 384];
const pictures = names => Object.fromEntries(names.split(' ').map(name => [name, () => picture(name)]));

const side = 384;
const scribble = body => () => [`<g>${body}</g>`, side, side];
/** A heart around the middle, as one stroke from its tip to its tip. */
const heart = (x, y, size) => [[0, 0.9], [-0.55, 0.42], [-0.98, -0.08], [-0.88, -0.62], [-0.42, -0.8], [-0.04, -0.4], [0.34, -0.82], [0.86, -0.68], [0.98, -0.12], [0.6, 0.38], [0.05, 0.94]].map(([a, b]) => [x + a * size, y + b * size]);
const straight = (points, width, seed) => points.slice(1).map((to, i) => stroke([points[i], [(points[i][0] + to[0]) / 2 + 3, (points[i][1] + to[1]) / 2 - 3], to], width, '#fff', seed + i)).join('');
const rays = (x, y, from, to, count, turn = 0) => Array.from({ length: count }, (_, i) => {
  const angle = turn + i * 2 * Math.PI / count, [c, s] = [Math.cos(angle), Math.sin(angle)], end = to * (i % 2 ? 0.82 : 1);
  return stroke([[x + from * c, y + from * s], [x + (from + end) / 2 * c + 2, y + (from + end) / 2 * s], [x + end * c, y + end * s]], 15, '#fff', i);
}).join('');

const paper = (width, height, body, defs = '') => () => [`<defs>${shadow}${grain('paper')}${defs}</defs><g filter="url(#lies)">${body}</g>`, width, height];
const tape = (color, pattern) => paper(420, 150, `<g transform="rotate(-4 210 75)" opacity="0.9"><path d="${torn(22, 44, 376, 62, 'lr', color.length + pattern.length, 4)}" fill="${color}" filter="url(#paper)"/><clipPath id="strip"><rect x="26" y="44" width="368" height="62"/></clipPath><g clip-path="url(#strip)">${pattern}</g></g>`);
const across = (count, draw) => Array.from({ length: count }, (_, i) => draw(i)).join('');
const bubble = (path, color) => paper(400, 320, `<path d="${path}" fill="${color}" filter="url(#paper)"/>`);

export const stickerPacks = {
  Garden: {
    name: 'Сад', nameEn: 'Garden', tags: 'nature', face: ['butterfly', 'cherry-blossom', 'lady-beetle'],
    stickers: pictures('butterfly cherry-blossom lady-beetle sunflower tulip honeybee hibiscus four-leaf-clover mushroom seedling snail potted-plant'),
  },
  Scribbles: {
    name: 'Росчерки', nameEn: 'Scribbles', tags: 'handmade', face: ['heart', 'crown', 'arrow'],
    stickers: {
      arrow: scribble(stroke([[58, 300], [84, 186], [170, 118], [310, 108]], 19) + stroke([[252, 48], [290, 84], [322, 108], [282, 142], [246, 172]], 18, '#fff', 4)),
      loop: scribble(stroke([[36, 226], [118, 246], [212, 214], [226, 142], [172, 118], [142, 172], [186, 240], [272, 246], [342, 196]], 17) + stroke([[286, 172], [322, 184], [346, 192], [340, 226], [326, 262]], 16, '#fff', 3)),
      heart: scribble(stroke(heart(192, 200, 132), 20, '#fff', 2)),
      hearts: scribble(stroke(heart(140, 230, 88), 17, '#fff', 2) + stroke(heart(286, 126, 56), 15, '#fff', 5)),
      crown: scribble(stroke([[62, 282], [58, 216], [46, 132]], 18) + straight([[46, 132], [118, 206], [188, 92], [262, 204], [336, 126]], 18, 2) + stroke([[336, 126], [328, 214], [322, 284]], 18, '#fff', 7) + stroke([[58, 288], [130, 298], [240, 296], [326, 286]], 19, '#fff', 9)),
      star: scribble(straight([0, 2, 4, 1, 3, 0].map(i => [192 + 150 * Math.sin(i * 0.4 * Math.PI), 204 - 150 * Math.cos(i * 0.4 * Math.PI)]), 17, 3)),
      sun: scribble(stroke(ring(192, 192, 66, 64, 1), 18) + rays(192, 192, 98, 156, 12, 0.1)),
      sparks: scribble(rays(192, 192, 88, 176, 12)),
      circle: scribble(stroke(ring(192, 192, 158, 104, 2.6, 1.14, 24), 15, '#fff', 3)),
      underline: scribble(stroke([[30, 176], [136, 152], [260, 150], [352, 158], [240, 178], [130, 202], [190, 206], [290, 204]], 17)),
      wave: scribble(stroke(Array.from({ length: 13 }, (_, i) => [28 + i * 27.4, 192 + (i % 2 ? 34 : -34)]), 18)),
      check: scribble(stroke([[72, 204], [118, 244], [156, 288], [214, 178], [326, 78]], 24)),
      smile: scribble(stroke([[132, 116], [130, 140], [132, 166]], 24) + stroke([[250, 112], [250, 138], [252, 162]], 24, '#fff', 3) + stroke([[70, 214], [118, 280], [196, 304], [272, 276], [318, 206]], 20, '#fff', 5)),
      bolt: scribble(straight([[226, 40], [118, 206], [202, 200], [150, 344], [284, 154], [196, 160], [226, 40]], 16, 4)),
    },
  },
  Breakfast: {
    name: 'Завтрак', nameEn: 'Breakfast', tags: 'food', face: ['croissant', 'hot-beverage', 'cupcake'],
    stickers: pictures('croissant hot-beverage cupcake strawberry pancakes avocado cooking bagel honey-pot teapot waffle bubble-tea'),
  },
  Paper: {
    name: 'Бумага', nameEn: 'Paper', tags: 'paper handmade', face: ['note', 'bubble', 'tag'],
    stickers: {
      'tape-stripes': tape('#F4D9C6', across(24, i => `<path d="M${i * 18 + 20} 120L${i * 18 + 50} 30" stroke="#D98F6C" stroke-width="6"/>`)),
      'tape-dots': tape('#CFE0D6', across(40, i => `<circle cx="${34 + i % 20 * 19}" cy="${i < 20 ? 62 : 88}" r="4.5" fill="#fff"/>`)),
      'tape-check': tape('#F3E3A9', across(20, i => `<path d="M${30 + i * 19} 40V110" stroke="#fff" stroke-width="6" opacity="0.8"/>`) + across(3, i => `<path d="M20 ${54 + i * 21}H400" stroke="#fff" stroke-width="6" opacity="0.8"/>`)),
      note: paper(384, 384, `<g transform="rotate(-3 192 192)"><path d="M44 44H340V290Q326 338 288 340H44Z" fill="url(#note)" filter="url(#paper)"/><path d="M340 290Q306 286 296 298T288 340Q326 338 340 290Z" fill="#D9B24A"/></g>`, gradient('note', [[0, '#FFE79A'], [1, '#F8D365']])),
      torn: paper(460, 300, `<path d="${torn(30, 34, 400, 224, 'tb', 5, 7)}" fill="#FBF8F1" filter="url(#paper)"/>`),
      'torn-craft': paper(460, 220, `<path d="${torn(30, 34, 400, 146, 'tblr', 11, 7)}" fill="#C9A57C" filter="url(#paper)"/>`),
      'torn-grid': paper(400, 400, `<path d="${torn(36, 34, 324, 324, 'b', 7, 7)}" fill="#FBF8F1" filter="url(#paper)"/>${across(16, i => `<path d="M${54 + i * 20} 36V340M38 ${54 + i * 18}H358" stroke="#A9C3D6" stroke-width="1.6" opacity="0.7"/>`)}`),
      bubble: bubble('M60 40H340Q372 40 372 72V196Q372 228 340 228H176L110 284L118 228H60Q28 228 28 196V72Q28 40 60 40Z', '#FFFFFF'),
      'bubble-round': bubble('M200 30C300 30 374 76 374 140S300 250 200 250C176 250 152 248 132 242Q108 274 62 284Q82 256 80 222C46 202 26 172 26 140C26 76 100 30 200 30Z', '#FBE4E0'),
      tag: paper(440, 240, `<g transform="rotate(5 220 120)"><path fill-rule="evenodd" d="M120 46H392Q406 46 406 60V180Q406 194 392 194H120L40 120ZM104 104A16 16 0 1 0 104 136A16 16 0 1 0 104 104Z" fill="#E9DCC6" filter="url(#paper)"/><path d="M104 120C70 96 44 96 18 58" fill="none" stroke="#8A6B48" stroke-width="5" stroke-linecap="round"/></g>`),
      photo: paper(360, 420, `<g transform="rotate(3 180 210)"><path fill-rule="evenodd" d="M34 30H326V384H34ZM54 50V310H306V50Z" fill="#FDFCF9" filter="url(#paper)"/></g>`),
      badge: paper(384, 384, `<path d="${Array.from({ length: 97 }, (_, i) => `${i ? 'L' : 'M'}${(192 + (148 + 9 * Math.cos(i * Math.PI / 4)) * Math.cos(i * Math.PI / 48)).toFixed(1)} ${(186 + (148 + 9 * Math.cos(i * Math.PI / 4)) * Math.sin(i * Math.PI / 48)).toFixed(1)}`).join('')}Z" fill="#D96C5F" filter="url(#paper)"/><circle cx="192" cy="186" r="120" fill="none" stroke="#fff" stroke-width="3" stroke-dasharray="2 8" stroke-linecap="round"/>`),
    },
  },
  Party: {
    name: 'Праздник', nameEn: 'Party', tags: 'party colorful', face: ['balloon', 'party-popper', 'wrapped-gift'],
    stickers: pictures('balloon party-popper wrapped-gift birthday-cake confetti-ball clinking-glasses sparkles crown mirror-ball partying-face microphone ribbon'),
  },
  Weather: {
    name: 'Погода', nameEn: 'Weather', tags: 'nature', face: ['rainbow', 'sun', 'snowflake'],
    stickers: pictures('rainbow sun snowflake cloud sun-behind-cloud cloud-with-rain cloud-with-lightning leaf-fluttering-in-wind crescent-moon glowing-star droplet snowman-without-snow'),
  },
  OnTheWay: {
    name: 'В пути', nameEn: 'On the Way', tags: 'travel', face: ['luggage', 'airplane', 'camera'],
    stickers: pictures('luggage airplane camera world-map compass desert-island sailboat camping bicycle sunglasses beach-with-umbrella motor-scooter'),
  },
  Seaside: {
    name: 'У моря', nameEn: 'Seaside', tags: 'nature travel', face: ['spiral-shell', 'octopus', 'tropical-fish'], isRemote: true,
    stickers: pictures('spiral-shell octopus tropical-fish crab whale turtle water-wave anchor'),
  },
  WithLove: {
    name: 'С любовью', nameEn: 'With Love', tags: 'love', face: ['rose', 'heart-with-arrow', 'teddy-bear'],
    stickers: pictures('red-heart heart-with-arrow two-hearts love-letter rose bouquet ring kiss-mark smiling-face-with-hearts heart-with-ribbon teddy-bear chocolate-bar'),
  },
};

// Moving stickers: what happens to a picture in the course of one round, t from 0 to 1.
const turn = 2 * Math.PI;
const about = (x, y, change) => `translate(${x} ${y}) ${change} translate(${-x} ${-y})`;
const beat = t => {
  const u = t * 2 % 1;
  return about(16, 17, `scale(${(0.88 + 0.28 * Math.exp(-5 * u) * Math.sin(u * turn)).toFixed(4)})`);
};
const swing = (x, y, degrees) => t => about(x, y, `rotate(${(degrees * Math.sin(t * turn)).toFixed(2)})`);
const float = height => t => `translate(${(0.5 * Math.sin(t * turn)).toFixed(3)} ${(height * Math.cos(t * turn)).toFixed(3)}) ${about(16, 16, `rotate(${(4 * Math.sin(t * turn)).toFixed(2)})`)}`;
const spin = t => about(16, 16, `rotate(${(360 * t).toFixed(2)}) scale(0.94)`);
const hop = t => {
  const up = Math.abs(Math.sin(t * turn)), squash = 1 - 0.14 * Math.max(0, 1 - up * 4);
  return `translate(0 ${(1.6 - 4.2 * up).toFixed(3)}) ${about(16, 30, `scale(${(0.88 * (2 - squash)).toFixed(3)} ${(0.88 * squash).toFixed(3)})`)}`;
};
const flutter = t => about(16, 16, `rotate(${(5 * Math.sin(t * turn)).toFixed(2)}) scale(${(0.72 + 0.22 * Math.cos(t * 3 * turn)).toFixed(3)} 0.94)`);

export const animatedStickerPacks = {
  InMotion: {
    name: 'Живые', nameEn: 'In Motion', tags: 'colorful', face: ['butterfly', 'red-heart', 'balloon'],
    stickers: {
      'red-heart': beat, 'butterfly': flutter, 'balloon': float(1.4), 'bell': swing(16, 4, 9), 'sun': spin, 'star': hop,
      'rocket': float(1.1), 'tulip': swing(16, 30, 9), 'birthday-cake': hop, 'snowflake': spin,
    },
  },
  LittleFriends: {
    name: 'Зверята', nameEn: 'Little Friends', tags: 'nature love', face: ['fox', 'penguin', 'frog'],
    stickers: {
      'fox': swing(16, 30, 7), 'penguin': swing(16, 30, 10), 'frog': hop, 'cat-face': float(1.1), 'dog-face': hop, 'panda': beat,
      'hatching-chick': hop, 'unicorn': float(1.3), 'owl': swing(16, 4, 7), 'spouting-whale': float(1.4),
    },
  },
};

/** One frame: the picture of a moving sticker at t. */
export const frame = (name, motion, t) => [`<g transform="translate(14 14) scale(7.125)"><g transform="${motion(t)}">${emoji[name].body}</g></g>`, 256, 256];

export const stickerTags = ['nature', 'food', 'party', 'travel', 'love', 'handmade', 'paper', 'colorful'];
