// Writes resources/symbols.tsv, the table of system symbols, and the list of those that people can choose. Their forms
// are told in resources/README.md.
import { writeFileSync } from 'node:fs';
import { pathText } from './icons.mjs';
import { catalogue, pickerSymbols } from './picker.mjs';
import { symbols } from './symbols.mjs';

const number = v => String(+v.toFixed(2));
const all = { ...pickerSymbols, ...symbols };
const rows = Object.keys(all).sort().map(name => {
  const layers = [all[name]].flat(9).map(l => ({ ...l, d: pathText(l.d) }));
  return [name, ...layers.map(l => `${l.op}${l.style} ${number(l.a)} ${number(l.b)} ${l.d}`)].join('\t');
});
writeFileSync(new URL('../../resources/symbols.tsv', import.meta.url), rows.join('\n') + '\n');
const lists = Object.entries(catalogue).map(([title, names]) => `  ${JSON.stringify(title)}: ${JSON.stringify(names)}`);
writeFileSync(new URL('../../resources/AppleSF_26.json', import.meta.url), `{\n${lists.join(',\n')}\n}\n`);
console.log(`${rows.length} symbols`);
