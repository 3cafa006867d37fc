// Writes resources/symbols.tsv, the table of system symbols. Its form is told in resources/README.md.
import { execFileSync } from 'node:child_process';
import { writeFileSync } from 'node:fs';
import { pathText, regular, svgBody } from './icons.mjs';
import { symbols } from './symbols.mjs';

/** What is really painted, in units of the 24-box, at the regular weight. */
function inkBox(layers) {
  const scale = 20, from = -2, size = 28 * scale;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="${from} ${from} 28 28">${svgBody(layers, regular, '#fff')}</svg>`;
  const png = execFileSync('rsvg-convert', ['-f', 'png'], { input: svg });
  const box = execFileSync('convert', ['png:-', '-alpha', 'extract', '-threshold', '40%', '-format', '%@', 'info:'], { input: png }).toString();
  const [w, h, x, y] = box.split(/[x+]/).map(Number);
  return [x / scale + from, y / scale + from, w / scale, h / scale].map(v => +v.toFixed(2));
}

const number = v => String(+v.toFixed(2));
const rows = Object.keys(symbols).sort().map(name => {
  const layers = [symbols[name]].flat(9).map(l => ({ ...l, d: pathText(l.d) }));
  return [name, inkBox(layers).join(' '), ...layers.map(l => `${l.op}${l.style} ${number(l.a)} ${number(l.b)} ${l.d}`)].join('\t');
});
writeFileSync(new URL('../../resources/symbols.tsv', import.meta.url), rows.join('\n') + '\n');
console.log(`${rows.length} symbols`);
