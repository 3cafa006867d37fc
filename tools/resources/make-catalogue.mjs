// Makes resources/catalogue/: fonts, lettering, stickers and backgrounds with their descriptions. What there is, the
// tables in catalogue/ say. Needs rsvg-convert, pngquant, ImageMagick and the webp tools.
//
//     node make-catalogue.mjs [id…]    only these anew, which is faster
import { mkdirSync, readFileSync, rmSync } from 'node:fs';
import { catalogue, face, folder, jpeg, link, painted, propertyList, resources, webp } from './catalogue/files.mjs';
import { textFonts, textFontTags } from './catalogue/fonts.mjs';
import { alphabet, imageFonts, imageFontTags, sample, sheet } from './catalogue/lettering.mjs';

const wanted = process.argv.slice(2);
if (!wanted.length) rmSync(catalogue, { recursive: true, force: true });
mkdirSync(catalogue, { recursive: true });
/** Those to be made, with their old files out of the way. */
const toMake = items => Object.entries(items).filter(([id]) => !wanted.length || wanted.includes(id)).map(item => {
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

const lists = {
  staticFontNames: imageFonts,
  animatedFontNames: {},
  textFontNames: textFonts,
  stickerNames: {},
  animatedStickerNames: {},
  backgroundNames: {},
};
const description = Object.fromEntries(Object.entries(lists).map(([list, items]) => [list, Object.keys(items)]));
propertyList('allVersionedItemsiOS.plist', description);
propertyList('localItems.plist', description);

const key = tag => `itemTag.${tag}`;
const tagsOf = item => (Array.isArray(item) ? item[2] : item.tags).split(' ').map(key);
const texts = Object.fromEntries(['en', 'ru'].map(language => [language, JSON.parse(readFileSync(`${resources}strings/${language}.json`, 'utf8'))]));
const textOf = (language, id) => texts[language][id] ?? (() => { throw new Error(`resources/strings/${language}.json lacks ${id}`); })();
const items = Object.fromEntries(Object.entries(lists).map(([list, all]) => [list, Object.fromEntries(Object.entries(all).map(([id, item]) => [id, { base: tagsOf(item) }]))]));
const used = new Set(Object.values(items).flatMap(all => Object.values(all).flatMap(item => item.base)));
propertyList('allItemTags.plist', {
  ...items,
  tagsLocalization: Object.fromEntries([...used].sort().map(id => {
    const font = textFontTags[id.slice(key('').length)];
    return [id, { en: textOf('en', id), ru: textOf('ru', id), ...(font && { font }) }];
  })),
  textFontTags: Object.keys(textFontTags).map(key),
  imageFontTags: imageFontTags.map(key),
  stickerTags: [],
  backgroundTags: [],
});
