// Every vector image asset by its name. Sizes are points; strokes are measured in the icon's box of 24.
import { readFileSync } from 'node:fs';
import svgpath from 'svgpath';
import { boxOf, fill, flat, full, letters, line, regular, stroke, svgBody } from './icons.mjs';

const colors = { lamp: '#FFDE54', guide: '#6FD3FF', panel: '#1C1B19', black: '#14120F' };

const sign = readFileSync(new URL('../../resources/sign/sign.svg', import.meta.url), 'utf8').match(/translate\(0 53.6\)">(.*)<\/g>/)[1];

const svg = (width, height, body, box = `0 0 ${width} ${height}`) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${box}">${body}</svg>\n`;
const icon = (layers, size = 24, weight = regular, color = '#fff') =>
  svg(size, size, svgBody([layers].flat(9), weight, color), '0 0 24 24');
/** An icon somewhere in a larger picture. */
const placed = (layers, x, y, size, weight, color) =>
  `<g transform="translate(${x} ${y}) scale(${size / 24})">${svgBody([layers].flat(9), weight, color)}</g>`;

const strip = { size: 24, weight: 1.5 }, tile = { size: 28, weight: 1.5 }, tab = { size: 22, weight: 1.9 };
const all = ({ size, weight }, icons) =>
  Object.fromEntries(Object.entries(icons).map(([name, layers]) => [name, icon(typeof layers === 'string' ? line(layers) : layers, size, weight)]));

const rounded = (x, y, w, h, r, paint) => `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${r}" ${paint}/>`;

/** A word that English and Russian share runs along the shape, as often as it fits. */
function textPath(d) {
  const { x, y, w, h } = boxOf(d), k = 46 / Math.max(w, h), size = 60;
  const points = alongPath(svgpath(d).translate(-x, -y).scale(k).translate((size - w * k) / 2, (size - h * k) / 2));
  const length = points.at(-1).at, closed = /z$/i.test(d);
  const letters = 'ATOM ', count = Math.max(Math.floor(length / 5.6 / letters.length), 1) * letters.length, gap = length / count;
  let body = '';
  for (let i = 0, p = 0; i < count; i++) {
    if (letters[i % letters.length] === ' ') continue;
    while (points[p + 1] && points[p].at < (i + (closed ? 0 : 0.5)) * gap) p++;
    const before = points[Math.max(0, p - 3)], after = points[Math.min(points.length - 1, p + 3)];
    const angle = Math.atan2(after.y - before.y, after.x - before.x) * 180 / Math.PI;
    const letter = svgpath(line('letter-' + letters[i % letters.length].toLowerCase()).map(l => l.d).join(''))
      .translate(-12, -12).scale(0.27, 0.33).rotate(angle).translate(points[p].x, points[p].y).round(2);
    body += letter;
  }
  return svg(size, size, `<path d="${body}" fill="none" stroke="#fff" stroke-width="1" stroke-linecap="round" stroke-linejoin="round"/>`);
}

/** Points close together, each with its way from the start. */
function alongPath(path) {
  const points = [];
  const add = (x, y) => {
    const last = points.at(-1);
    points.push({ x, y, at: last ? last.at + Math.hypot(x - last.x, y - last.y) : 0 });
  };
  let start;
  flat(path).iterate((s, i, x, y) => {
    const n = s.slice(1);
    if (s[0] === 'M') { start = n; add(...n); return; }
    const [x1, y1, x2, y2, x3, y3] = s[0] === 'C' ? n : [x, y, ...(/z/i.test(s[0]) ? [...start, ...start] : [...n, ...n])];
    for (let t = 0.02; t < 1.001; t += 0.02) {
      const at = (a, b, c, e) => (1 - t) ** 3 * a + 3 * (1 - t) ** 2 * t * b + 3 * (1 - t) * t * t * c + t ** 3 * e;
      add(at(x, x1, x2, x3), at(y, y1, y2, y3));
    }
  });
  return points;
}

const handle = (layers, surface) =>
  svg(27, 27, rounded(0, 0, 27, 27, 8, `fill="${surface}"`) + placed(layers, 4.5, 4.5, 18, 3, colors.black));

const trimFrame = (color, arrows) => svg(60, 45,
  `<path fill="${color}" fill-rule="evenodd" d="M10 0h40a10 10 0 0 1 10 10v25a10 10 0 0 1 -10 10h-40a10 10 0 0 1 -10 -10v-25a10 10 0 0 1 10 -10zM27 3v39h6v-39z"/>`
  + (arrows ? placed(line('chevron-left'), 4.5, 13.5, 18, 2.8, colors.black) + placed(line('chevron-right'), 37.5, 13.5, 18, 2.8, colors.black) : ''));

/** What a sharing app lays over a page, drawn without any app's marks: bars and discs where its controls are. */
function overlay({ top, side = [], bottom }) {
  const [w, h] = [390, 693.333];
  const white = a => `fill="#fff" fill-opacity="${a}"`;
  const disc = (x, y, r, a = 0.5) => `<circle cx="${x}" cy="${y}" r="${r}" ${white(a)}/>`;
  const bar = (x, y, bw, bh = 8, a = 0.5) => rounded(x, y, bw, bh, bh / 2, white(a));
  const shade = (id, y1, y2, y, height) =>
    `<linearGradient id="${id}" x1="0" y1="${y1}" x2="0" y2="${y2}"><stop offset="0" stop-color="#000" stop-opacity="0.4"/><stop offset="1" stop-color="#000" stop-opacity="0"/></linearGradient><rect x="0" y="${y}" width="${w}" height="${height}" fill="url(#${id})"/>`;
  return svg(w, h, shade('t', 0, 1, 0, 110) + (bottom.length ? shade('b', 1, 0, h - 170, 170) : '')
    + top.map(p => p(disc, bar, w, h)).join('') + side.map(([y, icon]) => `<g opacity="0.75">${placed(icon, w - 52, h * y, 32, 1.6, '#fff')}</g>`
    + bar(w - 48, h * y + 38, 24, 5)).join('') + bottom.map(p => p(disc, bar, w, h)).join(''));
}
const account = y => (disc, bar) => disc(34, y, 16) + bar(58, y - 9, 96) + bar(58, y + 4, 60, 6, 0.35);
const steps = n => (disc, bar, w) => Array.from({ length: n }, (_, i) => bar(12 + i * (w - 24 + 4) / n, 14, (w - 24 + 4) / n - 4, 3, i ? 0.35 : 0.8)).join('');
const tabs = widths => (disc, bar, w) => {
  const total = widths.reduce((a, b) => a + b + 18, -18);
  let x = (w - total) / 2;
  return widths.map((width, i) => { const b = bar(x, 42, width, 8, i ? 0.4 : 0.8); x += width + 18; return b; }).join('');
};
const caption = (lines, up) => (disc, bar, w, h) => lines.map((width, i) => bar(20, h - up + i * 18, width, 8, i ? 0.35 : 0.55)).join('');
const [like, comment, send, more] = ['heart', 'message-circle', 'send', 'dots'].map(n => line(n));

/** Three cards with letters of different kinds, the middle one in front. */
function letterCards() {
  const card = (x, y, w, h, r) =>
    `M${x + w / 2} ${y}h${w / 2 - r}a${r} ${r} 0 0 1 ${r} ${r}v${h - 2 * r}a${r} ${r} 0 0 1 ${-r} ${r}h${2 * r - w}a${r} ${r} 0 0 1 ${-r} ${-r}v${2 * r - h}a${r} ${r} 0 0 1 ${r} ${-r}z`;
  const side = (sign, text, font, size) => {
    const middle = 88 + sign * 53.5, turn = p => p.rotate(sign * 13, middle, 51);
    const isHidden = p => Math.abs(p.x - 88) < 33 && Math.abs(p.y - 40) < 42;
    const points = alongPath(turn(svgpath(card(middle - 28, 13, 56, 76, 13))));
    const first = points.findIndex((p, i) => !isHidden(p) && isHidden(points.at(i - 1)));
    const seen = [...points.slice(first), ...points.slice(1, first)].filter(p => !isHidden(p));
    // Straight sides need no points between their ends.
    const outline = seen.filter((p, i) => !seen[i - 1] || !seen[i + 1] || (i % 3 === 0
      && Math.abs((p.x - seen[i - 1].x) * (seen[i + 1].y - p.y) - (p.y - seen[i - 1].y) * (seen[i + 1].x - p.x)) > 1e-4));
    return `<path d="M${outline.map(p => `${+p.x.toFixed(2)} ${+p.y.toFixed(2)}`).join('L')}" fill="none" stroke="#fff" stroke-width="1.6" stroke-linecap="round" stroke-linejoin="round"/>`
      + `<path d="${turn(svgpath(letters(text, { x: middle, y: 51, size, font }))).round(2)}" fill="#fff"/>`;
  };
  return svg(176, 94, side(-1, 'Я', 'yeseva-one/400Regular/YesevaOne_400Regular', 33)
    + side(1, '&', 'playfair-display/500Medium_Italic/PlayfairDisplay_500Medium_Italic', 33)
    + `<path d="${svgpath(card(58.5, 1.5, 59, 77, 13)).round(2)}" fill="none" stroke="#fff" stroke-width="1.6"/>`
    + `<path d="${letters('A', { x: 88, y: 40, size: 32, font: 'unbounded/700Bold/Unbounded_700Bold' })}" fill="#fff"/>`);
}

const arc = up => stroke(up ? 'M4 15.5a8.5 8.5 0 0 1 16 0' : 'M4 8.5a8.5 8.5 0 0 0 16 0');
const disc = fill('M2 12a10 10 0 1 0 20 0a10 10 0 1 0 -20 0z', 0, 0);

export const images = {
  ...all(strip, {
    smallToolbarNormalIcon: 'abc',
    smallToolbarUppercaseIcon: 'letter-case-upper',
    smallToolbarLowercaseIcon: 'letter-case-lower',
    smallToolbarLayers: 'stack-2',
    smallToolbarLayersPressed: full('stack-2'),
    smallToolbarExpand: 'arrows-diagonal',
    smallToolbarShrink: 'arrows-diagonal-minimize',
    smallToolbarNew: 'plus',
    smallToolbarCopy: 'copy',
    smallToolbarDuplicate: 'copy-plus',
    smallToolbarDelete: 'trash',
    smallToolbarEdit: 'pencil',
    smallToolbarKeyboard: 'keyboard',
    smallToolbarColor: 'palette',
    smallToolbarLetterArc: 'vector-spline',
    smallToolbarEffects: 'sparkles',
    smallToolbarSubtitlesStyle: 'subtitles-edit',
    smallToolbarAnimation: 'keyframes',
    smallToolbarAnimationIn: 'login-2',
    smallToolbarAnimationOut: 'logout',
    smallToolbarAnimationLoop: 'repeat',
    smallToolbarLineSpacing: 'line-height',
    smallToolbarLetterSpacing: 'letter-spacing',
    smallToolbarTextBackground: 'square-rounded-letter-a',
    smallToolbarShadow: 'shadow',
    smallToolbarOutline: 'text-outline',
    smallToolbarOpacity: 'opacity',
    smallToolbarBlur: 'blur',
    smallToolbarNoise: 'grain',
    smallToolbarFilter: 'color-filter',
    smallToolbarGlassEffects: 'droplet-half',
    smallToolbarCompositionFilter: 'blend-mode',
    smallToolbarMask: 'mask',
    smallToolbarCorners: 'border-corner-rounded',
    smallToolbarGifAnimation: 'gif',
    smallToolbar3DRotate: 'rotate-3d',
    smallToolbarCollage: 'layout-collage',
    smallToolbarRemoveBG: 'photo-scan',
    smallToolbarSubtitles: 'subtitles',
    smallToolbarFonts: 'letter-case',
    smallToolbarStickers: 'sticker',
    smallToolbarPhotoStickers: 'photo',
    smallToolbarSymbolStickers: 'icons',
    smallToolbarBackdrop: 'texture',
    smallToolbarDrawings: 'scribble',
    smallToolbarAsset: 'photo-video',
    smallToolbarSettings: 'adjustments-horizontal',
    smallToolbarAnimationDuration: 'stopwatch',
    subtitlesBrakeModeLineIcon: 'corner-down-left',
    subtitlesBrakeModePageIcon: 'page-break',
    subtitlesBrakeSupersizeIcon: 'text-increase',
    subtitlesBrakeModeIcon: 'text-wrap',
    subtitlesBrakeModeNoIcon: 'text-wrap-disabled',
    subtitlesBrakeModeAutoIcon: 'automation',
    subtitlesSupersizeIcon: 'text-increase',
    subtitlesEmphasizeIcon: 'highlight',
    subtitlesDoneIcon: 'check',
    subtitlesEditIcon: 'pencil',
    subtitlesDeleteIcon: 'trash',
    subtitlesAddIcon: 'plus',
  }),
  ...all({ size: 24, weight: regular }, {
    clearColorIcon: 'droplet-off',
    eyedropperIcon: 'color-picker',
    toolbarClear: 'eraser',
    smallNoneIcon: 'ban',
    pasteColorIcon: 'palette',
    pasteViewFont: 'letter-case',
    deleteIcon: 'trash',
    backIcon: 'chevron-left',
    settingsIcon: 'settings',
    leftSliderIcon: 'minus',
    rightSliderIcon: 'plus',
    photoSticker: 'photo-heart',
    subtitleComponentIcon: 'subtitles',
    arcLower: arc(false),
    arcUpper: arc(true),
    pasteViewColor: disc,
    playIcon: full('player-play'),
    pauseIcon: full('player-pause'),
    replayIcon: 'reload',
  }),
  ...all({ size: 27, weight: 1.4 }, { storiesIcon: 'brand-instagram' }),
  ...all({ size: 20, weight: 1.9 }, { videoAddIcon: 'plus' }),
  ...all({ size: 18, weight: regular }, { favoriteItemIcon: full('heart'), not_favoriteItemIcon: 'heart' }),
  ...all({ size: 40, weight: 1.3 }, { bigNoneIcon: 'ban' }),
  ...all(tile, { mainviewTemplates: 'template', mainviewRemoveBG: 'photo-scan', listAddFont: 'plus' }),
  ...all(tab, {
    tabBarFontsIcon: 'brush',
    tabBarCalligraphyIcon: 'letter-case',
    tabBarStickersIcon: 'sticker',
    tabBarBackgroundIcon: 'texture',
    tabBarFavoriteIcon: 'heart',
  }),
  noItemsImage: letterCards(),
  feedbackClose: svg(16, 16, svgBody(line('x'), 2, '#fff'), '4 4 16 16'),
  iconTextClear: svg(24, 24, `<circle cx="12" cy="12" r="12" fill="${colors.panel}" fill-opacity="0.8"/>` + placed(line('x'), 4, 4, 16, 2.4, '#fff')),
  mainCustomBadge: svg(20, 20, '<circle cx="10" cy="10" r="10" fill="#fff" fill-opacity="0.2"/>' + placed(full('user'), 3.5, 3.5, 13, 1.6, '#fff')),

  videoLeftPull: handle(line('chevron-left'), '#fff'),
  videoLeftPullEnabled: handle(line('chevron-left'), colors.lamp),
  videoRightPull: handle(line('chevron-right'), '#fff'),
  videoRightPullEnabled: handle(line('chevron-right'), colors.lamp),
  videoTrimRectangle: trimFrame(colors.lamp, true),
  videoTrimRectangleLocked: trimFrame('#BFBFBF', false),
  videoTrimDrag: svg(40, 20, rounded(0.5, 0.5, 39, 19, 9.5, 'fill="#000" fill-opacity="0.55" stroke="#fff" stroke-opacity="0.2"')
    + placed(line('arrows-horizontal'), 11, 1, 18, 2.2, '#fff')),

  // Tiles. The dotted line is one point wide, so the first row and the first column carry the dashes.
  dottedLine: svg(6, 6, `<rect width="3" height="3" fill="${colors.guide}"/>`),
  checkboardEdit: svg(24, 24, '<path fill="#262421" d="M0 0h12v12h-12zM12 12h12v12h-12z"/>'),

  // The curtain of the slides: eight bands, one below the other, and the sign before them.
  Slash: svg(1500, 108, '<path fill="#2B2926" d="M0 0H1500V108H0Z"/><path fill="#3D3934" d="M0 0H1500V19H0Z"/>'),
  s: svg(199, 149, `<g transform="translate(99.5 128.1)">${sign}</g>`),

  arPinImage: svg(36, 43, '<path fill="#fff" d="M18 0a18 18 0 0 1 5.6 35.1l-4.4 6.9a1.4 1.4 0 0 1 -2.4 0l-4.4 -6.9a18 18 0 0 1 5.6 -35.1z"/>'
    + `<circle cx="18" cy="18" r="14.5" fill="${colors.lamp}"/>`),
  arFocusPlus: svg(96, 96, placed(line('plus'), 0, 0, 96, 2, '#fff')),

  instagramOverlay: overlay({ top: [steps(4), account(44)], bottom: [] }),
  tiktokOverlay: overlay({ top: [tabs([62, 52])], side: [[0.42, like], [0.53, comment], [0.64, send]], bottom: [caption([120, 230, 170], 128)] }),
  reelsOverlay: overlay({ top: [tabs([54])], side: [[0.5, like], [0.6, comment], [0.7, send], [0.8, more]],
    bottom: [(disc, bar, w, h) => disc(34, h - 92, 14) + bar(56, h - 96, 100), caption([220, 150], 64)] }),
  youtubeShortsOverlay: overlay({ top: [(disc, bar, w) => disc(w - 34, 46, 12, 0.4) + disc(w - 70, 46, 12, 0.4) + bar(20, 42, 70)], bottom: [] }),
  telegramOverlay: overlay({ top: [steps(2), account(40)], bottom: [] }),
  vkOverlay: overlay({ top: [steps(3), (disc, bar, w) => account(40)(disc, bar) + disc(w - 34, 40, 10, 0.4)], bottom: [] }),

  pathCircleText: textPath('M2 20a24 24 0 0 1 44 0'),
  pathSpiralText: textPath('M57.5 23.6C57.1 31.8 53.4 39.4 47.4 44.8C41.7 49.9 34.1 52.7 26.2 52.3C18.8 51.9 11.8 48.6 6.8 43C2.1 37.7 -0.4 30.7 0.1 23.6C0.5 16.8 3.5 10.5 8.6 6C13.4 1.8 19.7 -0.4 26.2 0.1C32.2 0.5 37.9 3.2 41.9 7.9C45.6 12.2 47.5 17.8 47.1 23.6C46.6 28.9 44.2 33.9 40 37.4C36.2 40.6 31.2 42.3 26.2 41.8C21.5 41.4 17.2 39.2 14.2 35.6C11.4 32.2 10 27.9 10.5 23.6C10.9 19.6 12.9 15.9 16 13.4C18.9 11.1 22.5 10 26.2 10.5C29.5 10.9 32.5 12.6 34.5 15.3C36.3 17.7 37.1 20.7 36.6 23.6C36.2 26.2 34.8 28.6 32.6 30C30.7 31.4 28.4 31.9 26.2 31.4C24.2 31 22.5 29.8 21.6 28.2C20.7 26.7 20.5 25 20.9 23.6C21.4 22.2 22.3 21.2 23.4 20.8C24.4 20.4 25.4 20.5 26.2 21C26.8 21.4 27.2 22.1 27.1 22.6C27 23.2 26.6 23.6 26.2 23.6'),
  pathHeartText: textPath('M2.2 18.6C2.2 8.5 8.9 1.6 18 1.6C24.3 1.6 28.7 5.5 31.3 10.2C31.8 11 32.2 11.3 32.7 11.3C33.2 11.3 33.6 11 34.1 10.2C36.7 5.5 41 1.6 47.4 1.6C56.5 1.6 63.2 8.5 63.2 18.6C63.2 31.7 49.7 45.4 33.1 56.4C33 56.5 32.8 56.6 32.7 56.6C32.6 56.6 32.4 56.5 32.2 56.4C15.7 45.4 2.2 31.7 2.2 18.6Z'),
  pathSpeechBalloonText: textPath('M12.4 53.8C12.1 53.8 12.1 53.6 12.3 53.4C13.5 52 15.8 49.4 17 46.8C17.3 46.3 17.1 45.9 16.7 45.7C7.9 41.7 2.2 34.1 2.2 25.3C2.2 12.4 15.1 1.9 31.2 1.9C47.3 1.9 60.2 12.4 60.2 25.3C60.2 38.3 47.3 48.8 31.2 48.8C29.6 48.8 28 48.7 26.5 48.5C26.1 48.5 25.5 48.5 25.2 48.8C20.1 51.5 14.7 53.8 12.4 53.8Z'),
  pathSpeechBoxText: textPath('M17.1 61.9L17.1 51.9C17.1 51.4 16.8 51.2 16.3 51.2L12.4 51.2C6.2 51.2 2.1 47.1 2.1 40.9L2.1 12C2.1 5.8 6.2 1.7 12.4 1.7L58 1.7C64.1 1.7 68.3 5.8 68.3 12L68.3 40.9C68.3 47.1 64.1 51.2 58 51.2L30.5 51.2C29.7 51.2 29.3 51.3 28.6 52L17.1 61.9Z'),
  pathPopupHintText: textPath('M38.6 3.2L46 14.5C46.3 14.9 46.6 15.2 47.2 15.2L63.6 15.2C70.2 15.2 74.8 19.6 74.8 26.4L74.8 58.1C74.8 64.9 70.2 69.4 63.6 69.4L13.6 69.4C6.7 69.4 2.3 64.9 2.3 58.1L2.3 26.4C2.3 19.6 6.7 15.2 13.6 15.2L29.9 15.2C30.6 15.2 30.9 14.9 31.1 14.5L38.6 3.2Z'),
  pathTriangleRoundText: textPath('M8.3 67.9C4.4 67.9 1.7 64.8 1.7 61.2C1.7 60.2 1.9 59.1 2.5 57.8L32.3 5C33.5 2.9 35.8 1.8 38 1.8C40.3 1.8 42.5 2.8 43.7 5L73.5 57.8C74.1 59 74.4 60.2 74.4 61.2C74.4 64.8 71.7 67.9 67.8 67.9L8.3 67.9Z'),
  pathDropText: textPath('M26.5 3.6L47.3 45.1C49.5 48.8 50.8 53.1 50.8 57.7C50.8 71.1 39.9 82 26.6 82C13.2 82 2.3 71.1 2.3 57.7C2.3 53.9 3.2 50.2 4.8 47L26.5 3.6Z'),
  pathStarText: textPath('M91.5 29L100.4 49.26L122.41 51.46L105.89 66.18L110.6 87.79L91.5 76.63L72.4 87.79L77.11 66.18L60.59 51.46L82.6 49.26Z'),
  pathRombusText: textPath('M33.6 88C33 88 32.7 87.5 32.3 87L2.5 46.3C2.1 45.8 2 45.4 2 44.9C2 44.4 2.1 44 2.5 43.4L32.3 2.8C32.7 2.3 33 1.8 33.6 1.8C34.2 1.8 34.5 2.3 34.9 2.8L64.7 43.4C65.1 44 65.2 44.4 65.2 44.9C65.2 45.4 65.1 45.8 64.7 46.3L34.9 87C34.5 87.5 34.2 88 33.6 88Z'),
  pathMonnText: textPath('M2 31C2 19.1 9 8 19.4 3.3C18.1 6.8 17.3 11.3 17.3 15.4C17.3 34.8 29.7 46.8 49.6 46.8C53.4 46.8 57.2 46.3 59.9 45.3C54.6 55.5 44.2 61.8 32.7 61.8C15 61.8 2 48.7 2 31Z'),
  pathSquareText: textPath('M0 60L0 30.1L0 0L30.07 0L60 0L60 30.1L60 60L30.07 60L0 60Z'),
  pathStoriesText: textPath('M5.5 1.5L27.2 1.5L48.7 1.5C50.9 1.5 52.7 3.3 52.7 5.5L52.7 47.1L52.7 88.5C52.7 90.7 50.9 92.5 48.7 92.5L27.2 92.5L5.5 92.5C3.3 92.5 1.5 90.7 1.5 88.5L1.5 47.1L1.5 5.5C1.5 3.3 3.3 1.5 5.5 1.5Z'),
  pathRectangleTxt: textPath('M0 0L24.35 0L48.56 0L48.56 22.75L48.56 45.5L48.56 68.25L48.56 90.79L24.35 90.79L0 90.79L0 68.25L0 45.5L0 22.75L0 0Z'),
  pathSantabarbaraText: textPath('M0 93.71C0 76.51 0 63.6 0 55C0 47.51 0 36.28 0 21.3C0 9.53 9.53 0 21.3 0C33.06 0 42.59 9.53 42.59 21.3C42.59 36.28 42.59 47.51 42.59 55C42.59 63.6 42.59 76.51 42.59 93.71Z'),
  pathTriangleText: textPath('M58.42 68.5L87 19L115.58 68.5Z'),
  pathPolygon6Text: textPath('M87 19L115.58 35.5L115.58 68.5L87 85L58.42 68.5L58.42 35.5Z'),
  pathPolygon5Text: textPath('M67.6 78.7L55.62 41.8L87 19L118.38 41.8L106.4 78.7Z'),
  pathOvalText: textPath('M21.4 0C27.3 0 32.65 4.48 36.52 11.72C40.4 18.95 42.79 28.95 42.79 40C42.79 51.05 40.4 61.05 36.52 68.28C32.65 75.52 27.3 80 21.4 80C15.49 80 10.14 75.52 6.27 68.28C2.39 61.05 0 51.05 0 40C0 28.95 2.39 18.95 6.27 11.72C10.14 4.48 15.49 0 21.4 0Z'),
  pathText: textPath('M1 29L8 15C9.9 11.1 14.6 9.6 18.5 11.5C20 12.3 21.2 13.5 22 15C23.9 18.9 28.6 20.4 32.5 18.5C34 17.7 35.2 16.5 36 15L43 1'),
};
