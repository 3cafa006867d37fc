// Copies the faces that the program ships to resources/fonts/ and writes fonts.json there from what the files say.
import { execFileSync } from 'node:child_process';
import { copyFileSync, existsSync, mkdirSync, readFileSync, readdirSync, rmSync, writeFileSync } from 'node:fs';

const packages = new URL('./node_modules/@expo-google-fonts/', import.meta.url).pathname;
const target = new URL('../../resources/fonts/', import.meta.url).pathname;

const designs = { default: 'inter', rounded: 'nunito', serif: 'source-serif-4', monospaced: 'jetbrains-mono' };

// All upright weights, or the ones named.
const shipped = {
  'inter': 'all', 'nunito': 'all', 'source-serif-4': 'all', 'jetbrains-mono': 'all', 'unbounded': 'all', 'manrope': 'all',
  'alice': [400], 'amatic-sc': [400, 700], 'bad-script': [400], 'bebas-neue': [400], 'caveat': [400, 500, 700],
  'comfortaa': [300, 700], 'comforter': [400], 'dancing-script': [700], 'forum': [400], 'geologica': [900],
  'golos-text': [700], 'great-vibes': [400], 'jost': [400, 700], 'jura': [500], 'lobster': [400], 'marck-script': [400],
  'montserrat': [400, 800], 'neucha': [400], 'oswald': [500, 700], 'pacifico': [400], 'playfair-display': [500, 900],
  'playpen-sans': [400], 'pt-sans': [400], 'roboto': [400, 700], 'russo-one': [400], 'sacramento': [400],
  'shantell-sans': [400], 'tenor-sans': [400], 'yeseva-one': [400],
};

// Faces that projects and screens ask for, and the free face that stands in for each.
const aliases = {
  'GeologicaRoman-Black': 'Geologica-Black',
  'GolosUI-Bold': 'GolosText-Bold',
  'BebasNeuePro-Bold': 'BebasNeue-Regular',
  'CocoGothicPro-Bold': 'Jost-Bold',
  'Garet-Heavy': 'Montserrat-ExtraBold',
  'HumaneCyrillic1-Medium': 'Oswald-Medium',
  'Emberly-Cyrillic2-Medium': 'PlayfairDisplay-Medium',
  'Kazmann-Sans': 'TenorSans',
  'BloggerSans': 'PTSans-Regular',
  'CaviarDreams-Bold': 'Comfortaa-Bold',
  'Catallina-Regular': 'DancingScript-Bold',
  'Calama-Regular': 'Sacramento-Regular',
  'Antarctic': 'Jura-Medium',
  'Franko-Medium': 'YesevaOne-Regular',
  'HistoryPro-Twelve': 'PlayfairDisplay-Black',
  'XXIICentarRegular': 'Montserrat-Regular',
  'Engine-Regular': 'RussoOne-Regular',
  'GravtracCpRg-Bold': 'Oswald-Bold',
  'Atziluth-Script': 'BadScript-Regular',
  'MADETheArtistScript1-Regular': 'Pacifico-Regular',
  'MendiWealthCyrillic-Script': 'MarckScript-Regular',
  'ProjectorBeamCyrillic-Script': 'Lobster-Regular',
  'VirtuosMusic-Script': 'Comforter-Regular',
  'Autograph-Script': 'GreatVibes-Regular',
  'MiralaceCyrillic-Script': 'Caveat-Medium',
  'CurlyMuseCyrillic-Script': 'ShantellSans-Regular',
  'BellaYoungCyrillic-Script': 'Caveat-Bold',
  'MolliWrites-Script': 'Neucha',
  'Sweet-Mavka-Script': 'PlaypenSans-Regular',
  'Magnolia-Script': 'AmaticSC-Regular',
};

// Faces without Russian letters, and the face that draws those.
const cyrillic = {
  'BebasNeue-Regular': 'Oswald-Bold',
  'DancingScript-Bold': 'Caveat-Bold',
  'Sacramento-Regular': 'MarckScript-Regular',
};

const emoji = { package: 'noto-color-emoji', name: 'NotoColorEmoji' };

// The emoji font holds every picture twice. Without the SVG texts it is a fifth of the size.
const withoutTables = (font, unwanted) => {
  const tables = [];
  for (let i = 0; i < font.readUInt16BE(4); ++i) {
    const row = font.subarray(12 + 16 * i, 28 + 16 * i);
    const [tag, start, length] = [row.toString('latin1', 0, 4), row.readUInt32BE(8), row.readUInt32BE(12)];
    if (!unwanted.includes(tag)) tables.push({ row, body: font.subarray(start, start + length) });
  }
  const power = 2 ** Math.floor(Math.log2(tables.length));
  const head = Buffer.alloc(12 + 16 * tables.length);
  head.writeUInt32BE(font.readUInt32BE(0), 0);
  [tables.length, 16 * power, Math.log2(power), 16 * (tables.length - power)].forEach((n, i) => head.writeUInt16BE(n, 4 + 2 * i));
  const parts = [head];
  let at = head.length;
  tables.forEach(({ row, body }, i) => {
    row.copy(head, 12 + 16 * i);
    head.writeUInt32BE(at, 12 + 16 * i + 8);
    const padding = (4 - body.length % 4) % 4;
    parts.push(body, Buffer.alloc(padding));
    at += body.length + padding;
  });
  return Buffer.concat(parts);
};

const filesOf = name => {
  const inside = readdirSync(packages + name, { withFileTypes: true }).flatMap(e =>
    e.isDirectory() ? readdirSync(`${packages}${name}/${e.name}`).map(f => `${e.name}/${f}`) : [e.name]);
  return inside.filter(f => f.endsWith('.ttf') && !f.includes('Italic'))
    .map(f => ({ path: `${packages}${name}/${f}`, weight: +f.match(/_(\d00)/)[1] }));
};

rmSync(target, { recursive: true, force: true });
mkdirSync(target, { recursive: true });
const faces = [], families = {}, copyrights = [];
let licence;
for (const [name, weights] of Object.entries(shipped)) {
  const files = filesOf(name).filter(f => weights === 'all' || weights.includes(f.weight));
  if (weights !== 'all' && files.length !== weights.length) throw new Error(`${name}: a weight is missing`);
  for (const { path, weight } of files) {
    const [family, style, postScriptName] =
      execFileSync('fc-scan', ['--format', '%{family[0]}|%{style[0]}|%{postscriptname}', path]).toString().split('|');
    copyFileSync(path, `${target}${postScriptName}.ttf`);
    faces.push({ postScriptName, family, style, weight, italic: false, file: `${postScriptName}.ttf` });
    families[name] = family;
  }
  const text = `${packages}${name}/LICENSE_FONT`;
  if (existsSync(text)) {
    const [notice, rest] = readFileSync(text, 'utf8').replace(/^\uFEFF/, '').replace(/\r/g, '').split(/\n(?=This Font Software is licensed)/);
    copyrights.push(`${families[name]}: ${notice.trim().replace(/\s*\n\s*/g, ' ')}`);
    licence ??= rest;
  } else {
    copyrights.push(`${families[name]}: Copyright 2011 The Alice Project Authors (https://github.com/cyrealtype/Alice)`);
  }
}

const [emojiFile] = filesOf(emoji.package);
writeFileSync(`${target}${emoji.name}.ttf`, withoutTables(readFileSync(emojiFile.path), ['SVG ', 'vhea', 'vmtx']));
faces.push({ postScriptName: emoji.name, family: 'Noto Color Emoji', style: 'Regular', weight: 400, italic: false, file: `${emoji.name}.ttf` });
copyrights.push('Noto Color Emoji: Copyright 2021 Google Inc. All Rights Reserved.');

for (const name of [...Object.values(aliases), ...Object.entries(cyrillic).flat()])
  if (!faces.some(f => f.postScriptName === name)) throw new Error(`no face ${name}`);

const rows = list => list.map(v => '    ' + JSON.stringify(v)).join(',\n');
const table = (map, indent = '    ') => Object.entries(map).map(([k, v]) => `${indent}${JSON.stringify(k)}: ${JSON.stringify(v)}`).join(',\n');
writeFileSync(target + 'fonts.json', `{
  "designs": {\n${table(Object.fromEntries(Object.entries(designs).map(([k, v]) => [k, families[v]])))}\n  },
  "emoji": ${JSON.stringify(emoji.name)},
  "aliases": {\n${table(aliases)}\n  },
  "cyrillic": {\n${table(cyrillic)}\n  },
  "faces": [\n${rows(faces)}\n  ]\n}\n`);
writeFileSync(target + 'OFL.txt', `The fonts in this folder, and who made them:\n\n${copyrights.join('\n')}\n\n${licence}`);
console.log(`${faces.length} faces`);
