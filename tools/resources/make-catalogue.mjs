// Makes resources/catalogue/: fonts, lettering, stickers and backgrounds with their descriptions. What there is, the
// tables in catalogue/ say. Needs rsvg-convert, pngquant, ImageMagick and the webp tools.
//
//     node make-catalogue.mjs [id…]    only these anew, which is faster
import { copyFileSync, mkdirSync, readdirSync, readFileSync, renameSync, rmdirSync, rmSync } from 'node:fs';
import { animation, catalogue, face, folder, jpeg, link, painted, parted, png, propertyList, resources, webp } from './catalogue/files.mjs';
import { backgroundPacks, backgroundTags, height, width } from './catalogue/backgrounds.mjs';
import { ownIds } from './catalogue/drawing.mjs';
import { textFonts, textFontTags } from './catalogue/fonts.mjs';
import { alphabet, animatedImageFonts, film, filmOf, imageFonts, imageFontTags, sample, sheet } from './catalogue/lettering.mjs';
import { wordsOf } from './catalogue/sticker-words.mjs';
import { animatedStickerPacks, frame, stickerPacks, stickerTags } from './catalogue/stickers.mjs';

const wanted = process.argv.slice(2);
if (!wanted.length) rmSync(catalogue, { recursive: true, force: true });
mkdirSync(catalogue, { recursive: true });
const areMade = items => Object.entries(items).filter(([id]) => !wanted.length || wanted.includes(id));
/** Those to be made, with their old files out of the way. */
const toMake = items => areMade(items).map(item => {
  for (const old of [item[0], `${item[0]}_initial`]) rmSync(catalogue + old, { recursive: true, force: true });
  return item;
});

/** The ground of a card in the lists: dark, with a breath of colour. */
const cardBack = (id, tint) => jpeg(`${id}_initial/${id}Back.jpg`, painted(
  `<defs><radialGradient id="glow" cx="0.2" cy="0" r="1.1"><stop stop-color="${tint}" stop-opacity="0.28"/><stop offset="1" stop-color="${tint}" stop-opacity="0"/></radialGradient></defs>
  <rect width="366" height="200" fill="#2A2825"/><rect width="366" height="200" fill="url(#glow)"/>`, [366, 200], 2));

for (const [id, [name, title]] of toMake(textFonts)) {
  const { file, has } = face(name);
  folder(id);
  link(`${id}/${file}`, `../../fonts/${file}`);
  propertyList(`${id}/${id}.plist`, {
    id, name: title, nameEn: title, fontFileName: file, lineHeightMultiple: 1, lineSpacing: 0,
    letters: [...alphabet].filter(letter => letter === ' ' || has(letter)).join(''),
  });
}

for (const [id, font] of toMake(imageFonts)) {
  const { picture, widths, letters } = sheet(font);
  folder(id);
  folder(`${id}_initial`);
  webp(`${id}/${id}.webp`, picture, 70, ['-alpha_q', '60', '-alpha_filter', 'best']);
  font.sample.forEach((text, i) => webp(`${id}_initial/${id}${['', 'En'][i]}Promo.webp`, sample(font, text), 85));
  cardBack(id, '#FFDF9B');
  propertyList(`${id}.plist`, { id, name: font.name, nameEn: font.nameEn, kerning: font.kerning, lineSpacing: 40, letters, widths });
}

/** Files cannot be told apart by case everywhere, and have no signs. As the program names them. */
const letterFiles = { '.': 'dot', ',': 'comma', '!': 'exclamationmark', '?': 'questionmark', '-': 'dash', '&': 'ampersand', 'Й': 'ee', 'Ё': 'eo' };
for (const [id, font] of toMake(animatedImageFonts)) {
  folder(id);
  folder(`${id}_initial`);
  const widths = { ' ': 50 }, timing = { last: film.pause * 1000 };
  const write = (path, { strip, wide }) => animation(path, parted(strip, wide, film.side), film.milliseconds, timing);
  for (const letter of font.letters.replace(' ', '')) {
    const made = filmOf(font, letter);
    widths[letter] = made.width;
    write(`${id}/${letterFiles[letter] ?? letter}.webp`, made);
  }
  font.sample.forEach((text, i) => write(`${id}_initial/${id}${['', 'En'][i]}Promo.webp`, filmOf(font, text)));
  cardBack(id, '#FFDF9B');
  propertyList(`${id}.plist`, {
    id, name: font.name, nameEn: font.nameEn, kerning: font.kerning, lineSpacing: 40, animated: true, letters: font.letters, widths,
    frameCount: font.poses.length, animationDelay: film.pause,
  });
}

/** Three members of a pack side by side, the one in the middle larger. */
const trio = pictures => painted(pictures.map(([body, width, height], i) => {
  const box = i === 1 ? 224 : 184, scale = box / Math.max(width, height), [x, y] = [[0, 172, 384][i], [44, 4, 44][i]];
  return `<g transform="translate(${x + (box - width * scale) / 2} ${y + (box - height * scale) / 2}) rotate(${(i - 1) * 8} ${box / 2} ${box / 2}) scale(${scale})">${ownIds(body, i)}</g>`;
}).join(''), [568, 232]);

for (const [id, pack] of toMake(stickerPacks)) {
  folder(id);
  folder(`${id}_initial`);
  for (const [name, draw] of Object.entries(pack.stickers)) {
    const [body, width, height] = draw();
    png(`${id}/${name}.png`, painted(body, [width, height]));
  }
  webp(`${id}_initial/${id}Promo.webp`, trio(pack.face.map(name => pack.stickers[name]())), 86);
  cardBack(id, '#FFDF9B');
  const names = Object.keys(pack.stickers);
  propertyList(`${id}.plist`, {
    id, name: pack.name, nameEn: pack.nameEn, stickers: names.map(name => `${name}.png`), stickerPreviews: pack.face.map(name => names.indexOf(name)),
  });
}

const frames = 24;
for (const [id, pack] of toMake(animatedStickerPacks)) {
  folder(id);
  folder(`${id}_initial`);
  for (const [name, motion] of Object.entries(pack.stickers)) {
    animation(`${id}/${name}.webp`, Array.from({ length: frames }, (_, i) => {
      const [body, width, height] = frame(name, motion, i / frames);
      return painted(body, [width, height]);
    }), 60);
  }
  webp(`${id}_initial/${id}Promo.webp`, trio(pack.face.map(name => frame(name, pack.stickers[name], 0))), 86);
  cardBack(id, '#9BD4FF');
  const names = Object.keys(pack.stickers);
  propertyList(`${id}.plist`, {
    id, name: pack.name, nameEn: pack.nameEn, stickers: names.map(name => `${name}.webp`), stickerPreviews: pack.face.map(name => names.indexOf(name)),
  });
}

for (const [id, pack] of toMake(backgroundPacks)) {
  folder(id);
  folder(`${id}_initial`);
  for (const [name, draw] of Object.entries(pack.backgrounds)) {
    const picture = painted(draw(), [width, height]);
    webp(`${id}/${name}.webp`, picture, 90);
    webp(`${id}/thumb_${name}.webp`, picture, 78, ['-resize', '270', '480']);
  }
  const strip = painted(pack.face.map((name, i) => `<svg x="${i * 190}" width="184" height="200" viewBox="0 ${height * 0.2} ${width} ${width * 200 / 184}">${ownIds(pack.backgrounds[name](), i)}</svg>`).join(''), [564, 200]);
  for (const suffix of ['', 'En']) webp(`${id}_initial/${id}${suffix}Promo.webp`, strip, 82);
  cardBack(id, '#FFDF9B');
  propertyList(`${id}.plist`, { id, name: pack.name, nameEn: pack.nameEn, backgrounds: Object.keys(pack.backgrounds).map(name => `${name}.webp`) });
}

const lists = {
  staticFontNames: imageFonts,
  animatedFontNames: animatedImageFonts,
  textFontNames: textFonts,
  stickerNames: stickerPacks,
  animatedStickerNames: animatedStickerPacks,
  backgroundNames: backgroundPacks,
};
const isRemote = item => item.isRemote === true;
const description = isListed => Object.fromEntries(Object.entries(lists).map(([list, items]) => [list, Object.keys(items).filter(id => isListed(items[id]))]));
const shipped = description(item => !isRemote(item));
propertyList('allVersionedItemsiOS.plist', shipped);
propertyList('localItems.plist', shipped);

const key = tag => `itemTag.${tag}`;
const tagsOf = item => (Array.isArray(item) ? item[2] : item.tags).split(' ').map(key);
const texts = Object.fromEntries(['en', 'ru'].map(language => [language, JSON.parse(readFileSync(`${resources}strings/${language}.json`, 'utf8'))]));
const textOf = (language, id) => texts[language][id] ?? (() => { throw new Error(`resources/strings/${language}.json lacks ${id}`); })();
const items = Object.fromEntries(Object.entries(lists).map(([list, all]) => [list, Object.fromEntries(Object.entries(all).map(([id, item]) => [id, { base: tagsOf(item), ...(item.stickers && wordsOf(item.stickers)) }]))]));
const used = new Set(Object.values(items).flatMap(all => Object.values(all).flatMap(item => item.base)));
propertyList('allItemTags.plist', {
  ...items,
  tagsLocalization: Object.fromEntries([...used].sort().map(id => {
    const font = textFontTags[id.slice(key('').length)];
    return [id, { en: textOf('en', id), ru: textOf('ru', id), ...(font && { font }) }];
  })),
  textFontTags: Object.keys(textFontTags).map(key),
  imageFontTags: imageFontTags.map(key),
  stickerTags: stickerTags.map(key),
  backgroundTags: backgroundTags.map(key),
});

// What the backend has: everything in its lists, and the files of what does not come with the program.
const backend = new URL('../backend/data/files/', import.meta.url).pathname;
propertyList('all.plist', description(() => true));
renameSync(`${catalogue}all.plist`, `${backend}allVersionedItemsiOS.plist`);
copyFileSync(`${catalogue}allItemTags.plist`, `${backend}allItemTags.plist`);
for (const [id] of areMade(stickerPacks).filter(([, pack]) => isRemote(pack))) {
  const place = `${backend}stickers/${id}`;
  rmSync(place, { recursive: true, force: true });
  mkdirSync(`${backend}stickers`, { recursive: true });
  renameSync(`${catalogue}${id}`, place);
  for (const file of readdirSync(`${catalogue}${id}_initial`)) renameSync(`${catalogue}${id}_initial/${file}`, `${place}/${file}`);
  rmdirSync(`${catalogue}${id}_initial`);
  renameSync(`${catalogue}${id}.plist`, `${place}/${id}.plist`);
}
