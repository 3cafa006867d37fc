// Image fonts: letters that are pictures. A sheet has 38 rows of ten cells, in the order of this alphabet, which all
// sheets share. Each letter stands in the middle of its cell.
import { face, painted } from './files.mjs';

export const alphabet = `QWERTYUIOPASDFGHJKL,ZXCVBNM.-!1234567890qwertyuiopasdfghjkl?zxcvbnm@#*ЙЦУКЕНГШЩЗХЪФЫВАПРОЛДЖЭЁЯЧСМИТЬБЮйцукенгшщзхъфывапролджэёячсмитьбю«»;:"&()[]{}|/\\<>+=£_'$€^~%© ₽•¥ҐґІіЇїЄєÄäÖöẞÜüÑñÉéÁáÊêÓóÔôÀàÇçÈèÛûÎîŒœÍíÚú¿¡ÃãÕõÒòÙùºªÌìÅåÆæðĀāÂâĂăĄąĆćĊċČčĎďÐđĒēĖėĘęĚěËëĠġĢģĞğĦħĪīĮįİıĶķĹĺĻļĽľŁłŃńŅņŇňŊŋŌōŐőØøÞþŔŕŖŗŘřŚśŞşŠšȘșŤťŦŧȚțŢţŮůŰűŲųŪūẀẁẂẃẄẅŴŵÝýŶŷŸÿỲỳŹźŻżŽžӘәҒғҚқҢңӨөҰұҮүҺһ§№¢—°“”„…`;

const cell = 200, columns = 10, baseline = 142;
export const sheetSize = [cell * columns, cell * Math.ceil(alphabet.length / columns)];

const gradient = (id, stops, direction = 'x1="0" y1="0" x2="0" y2="1"') => `<linearGradient id="${id}" ${direction}>${
  stops.map(([at, color]) => `<stop offset="${at}" stop-color="${color}"/>`).join('')}</linearGradient>`;

// Light around letters reaches beyond them.
const whole = 'filterUnits="userSpaceOnUse" x="0" y="0" width="100%" height="100%"';

/** Letters that share a look; what tells them apart may depend on a letter's place in the alphabet. */
const painter = letters => style => letters.map(([letter, path, pose]) =>
  `<path d="${path}"${pose ? ` transform="${pose}"` : ''} ${typeof style === 'function' ? style(alphabet.indexOf(letter)) : style}/>`).join('');

const papers = ['#F2603E', '#F7B32B', '#2FA59A', '#4F7CC4', '#E2619F'];

/** id → names, face, size of the letters, room between them, tags; `look` paints paths with the height of a cell. */
export const imageFonts = {
  Marshmallow: {
    name: 'Зефир', nameEn: 'Marshmallow', face: 'Nunito-Black', size: 138, kerning: 6, tags: 'sweet colorful', sample: ['Привет', 'Hello'],
    look: path => `<defs>${gradient('sugar', [[0, '#FFD9EA'], [0.45, '#FFA9CE'], [1, '#F0679F']])}
      <filter id="puff" ${whole}><feGaussianBlur in="SourceAlpha" stdDeviation="5" result="soft"/>
      <feSpecularLighting in="soft" surfaceScale="7" specularConstant="0.9" specularExponent="22" lighting-color="#fff" result="shine"><feDistantLight azimuth="235" elevation="52"/></feSpecularLighting>
      <feComposite in="shine" in2="SourceAlpha" operator="in" result="shine"/>
      <feComposite in="SourceGraphic" in2="shine" operator="arithmetic" k1="0" k2="1" k3="0.85" k4="0"/></filter></defs>
      <g filter="url(#puff)" stroke-linejoin="round">${path('fill="url(#sugar)" stroke="url(#sugar)" stroke-width="9"')}</g>`,
  },
  GoldLeaf: {
    name: 'Позолота', nameEn: 'Gold Leaf', face: 'PlayfairDisplay-Black', size: 132, kerning: 1, tags: 'festive', sample: ['Вечер', 'Evening'],
    look: path => `<defs>${gradient('gold', [[0, '#FFF3C4'], [0.28, '#E9B949'], [0.5, '#FFF0B8'], [0.62, '#C98A1B'], [1, '#F6D77A']])}
      <filter id="leaf" ${whole}><feTurbulence type="fractalNoise" baseFrequency="0.035 0.06" numOctaves="3" seed="4" result="noise"/>
      <feColorMatrix in="noise" values="0 0 0 0 1  0 0 0 0 0.93  0 0 0 0 0.7  1.6 0 0 0 -0.62" result="flecks"/>
      <feComposite in="flecks" in2="SourceAlpha" operator="in" result="flecks"/><feMerge><feMergeNode in="SourceGraphic"/><feMergeNode in="flecks"/></feMerge></filter></defs>
      <g filter="url(#leaf)">${path('fill="url(#gold)"')}</g>`,
  },
  NightSign: {
    name: 'Вывеска', nameEn: 'Night Sign', face: 'Comfortaa-Light', size: 134, kerning: 4, tags: 'festive colorful', sample: ['Ночь', 'Night'],
    look: path => `<defs><filter id="far" ${whole}><feGaussianBlur stdDeviation="11"/></filter>
      <filter id="near" ${whole}><feGaussianBlur stdDeviation="4"/></filter></defs>
      <g fill="none" stroke-linejoin="round" stroke-linecap="round"><g filter="url(#far)">${path('stroke="#FF2E88" stroke-width="16" stroke-opacity="0.75"')}</g>
      <g filter="url(#near)">${path('stroke="#FF5CA4" stroke-width="9"')}</g>${path('fill="#FFE9F3" stroke="#FFE9F3" stroke-width="3.5"')}</g>`,
  },
  Chalk: {
    name: 'Мелом', nameEn: 'Chalk', face: 'ShantellSans-Regular', size: 132, kerning: 8, tags: 'handmade', sample: ['Сегодня', 'Today'],
    look: path => `<defs><filter id="dust" ${whole}><feTurbulence type="fractalNoise" baseFrequency="0.09 0.22" numOctaves="3" seed="9" result="grain"/>
      <feDisplacementMap in="SourceGraphic" in2="grain" scale="9" xChannelSelector="R" yChannelSelector="G" result="rough"/>
      <feColorMatrix in="grain" values="0 0 0 0 1  0 0 0 0 1  0 0 0 0 1  0 0 0 -5 3.6" result="holes"/>
      <feComposite in="rough" in2="holes" operator="in"/></filter></defs>
      <g filter="url(#dust)">${path('fill="#fff" stroke="#fff" stroke-width="4"')}</g>`,
  },
  CutOut: {
    name: 'Аппликация', nameEn: 'Cut-Out', face: 'Geologica-Black', size: 126, kerning: 8, tags: 'colorful handmade', sample: ['Ура!', 'Hooray'],
    look: path => `<defs><filter id="lies" ${whole}><feGaussianBlur in="SourceAlpha" stdDeviation="3"/><feOffset dy="4"/>
      <feComponentTransfer><feFuncA type="linear" slope="0.4"/></feComponentTransfer><feMerge><feMergeNode/><feMergeNode in="SourceGraphic"/></feMerge></filter></defs>
      <g filter="url(#lies)" stroke-linejoin="round">${path('fill="#fff" stroke="#fff" stroke-width="15"')}${path(place => `fill="${papers[place % papers.length]}"`)}</g>`,
  },
  Summer76: {
    name: 'Лето 76', nameEn: 'Summer 76', face: 'Lobster-Regular', size: 122, kerning: 2, tags: 'festive colorful', sample: ['Лето', 'Summer'],
    look: path => `<g stroke-linejoin="round">${[[15, '#1F5F66'], [10, '#E2593B'], [5, '#F6A93B'], [0, '#FFF3D9']].map(([off, color]) =>
      `<g transform="translate(${off - 7} ${off - 7})">${path(`fill="${color}" stroke="${color}" stroke-width="4"`)}</g>`).join('')}</g>`,
  },
};

// Fonts whose letters move: a film of 256 × 256 for each. All letters have the same number of frames.
export const film = { side: 256, baseline: 190, milliseconds: 40, pause: 1.2 };

/** How high a letter is drawn, how far it is off the ground and how it leans, frame by frame: it crouches, jumps and lands. */
const jump = [[1, 0], [0.9, 0], [0.83, 0], [1.07, 8], [1.09, 24], [1.03, 35], [1, 39], [1, 35], [1.02, 24], [1.05, 8], [0.84, 0], [0.93, 0], [1.03, 0], [1, 0]];

/** Pushed to one side, it comes to rest on its foot. */
const sway = Array.from({ length: 16 }, (_, i) => [1, 0, 17 * Math.sin(i / 15 * 3 * Math.PI) * (1 - i / 15)]);
const movingLetters = 'QWERTYUIOPASDFGHJKLZXCVBNMЙЦУКЕНГШЩЗХЪФЫВАПРОЛДЖЭЁЯЧСМИТЬБЮ1234567890.,!?-& ';

export const animatedImageFonts = {
  Jelly: {
    name: 'Желе', nameEn: 'Jelly', face: 'Nunito-Black', size: 142, kerning: 12, tags: 'sweet colorful', sample: ['ПРЫГ', 'JUMP'], poses: jump,
    letters: movingLetters,
    look: path => `<defs>${gradient('jelly', [[0, '#B9F6E4'], [0.5, '#43D3C4'], [1, '#1793B0']])}
      <filter id="wet" ${whole}><feGaussianBlur in="SourceAlpha" stdDeviation="5" result="soft"/>
      <feSpecularLighting in="soft" surfaceScale="8" specularConstant="1" specularExponent="26" lighting-color="#fff" result="shine"><feDistantLight azimuth="235" elevation="50"/></feSpecularLighting>
      <feComposite in="shine" in2="SourceAlpha" operator="in" result="shine"/>
      <feComposite in="SourceGraphic" in2="shine" operator="arithmetic" k1="0" k2="1" k3="0.9" k4="0"/></filter></defs>
      <g filter="url(#wet)" stroke-linejoin="round">${path('fill="url(#jelly)" stroke="url(#jelly)" stroke-width="8"')}</g>`,
  },
  Swing: {
    name: 'Качели', nameEn: 'Swing', face: 'RussoOne-Regular', size: 128, kerning: 12, tags: 'festive colorful', sample: ['ТАНЦЫ', 'DANCE'], poses: sway,
    letters: movingLetters,
    look: path => `<defs>${gradient('sunset', [[0, '#FFE08A'], [0.5, '#FF8A5B'], [1, '#E8467C']])}</defs>
      <g stroke-linejoin="round"><g transform="translate(0 8)">${path('fill="#8E2461" stroke="#8E2461" stroke-width="8"')}</g>${path('fill="url(#sunset)" stroke="url(#sunset)" stroke-width="8"')}</g>`,
  },
};

/** The frames of a word side by side, and the size of one. */
export function filmOf({ face: name, size, kerning, look, poses }, word) {
  const { font } = face(name), boxes = [...word].map(letter => bounds(font, letter, size));
  const text = boxes.reduce((sum, box) => sum + box.x2 - box.x1 + 8 + kerning, -kerning), wide = [...word].length === 1 ? film.side : Math.ceil(text + 48);
  const paths = [];
  poses.forEach(([tall, height, lean = 0], i) => {
    let x = i * wide + (wide - text) / 2 + 4;
    [...word].forEach((letter, k) => {
      const middle = x + (boxes[k].x2 - boxes[k].x1) / 2;
      paths.push([letter, font.getPath(letter, x - boxes[k].x1, film.baseline, size).toPathData(1),
        `translate(${middle} ${film.baseline - height}) rotate(${lean.toFixed(2)}) scale(${(1 + (1 - tall) * 0.35).toFixed(3)} ${tall}) translate(${-middle} ${-film.baseline})`]);
      x += boxes[k].x2 - boxes[k].x1 + 8 + kerning;
    });
  });
  const strip = painted(look(painter(paths)), [wide * poses.length, film.side]);
  return { strip, wide, width: Math.round(text) };
}

export const imageFontTags = ['festive', 'colorful', 'sweet', 'handmade'];

const bounds = (font, letter, size) => font.getPath(letter, 0, 0, size).getBoundingBox();

/** The sheet as PNG, and what the description says of its letters. */
export function sheet({ face: name, size, look }) {
  const { font, has } = face(name);
  const widths = { ' ': 40 }, letters = [], paths = [];
  [...alphabet].forEach((letter, place) => {
    if (letter === ' ' || !has(letter)) return;
    const box = bounds(font, letter, size), wide = box.x2 - box.x1;
    if (!(wide > 0)) return;
    const fit = Math.min(1, 176 / wide), left = cell * (place % columns), top = cell * Math.floor(place / columns);
    letters.push(letter);
    widths[letter] = Math.round(wide * fit) + 8;
    paths.push([letter, font.getPath(letter, left + cell / 2 - (box.x1 + box.x2) / 2 * fit, top + baseline, size * fit).toPathData(1)]);
  });
  const picture = painted(look(painter(paths)), sheetSize);
  return { picture, widths, letters: `${letters.join('')} ` };
}

/** A word in the letters of the font, as lists show it. */
export function sample({ face: name, size, kerning, look }, text) {
  const { font } = face(name), margin = 24, paths = [];
  let x = margin;
  for (const letter of text) {
    const box = bounds(font, letter, size);
    paths.push([letter, font.getPath(letter, x + 4 - box.x1, baseline, size).toPathData(1)]);
    x += box.x2 - box.x1 + 8 + kerning;
  }
  return painted(look(painter(paths)), [Math.ceil(x - kerning) + margin, cell]);
}
