// Makes resources/collages_local_json.json from the table in collages.mjs.
//
//     node make-collages.mjs [sheet.svg]    with a name it also draws all layouts, to look at
import { writeFileSync } from 'node:fs';
import { formats, layouts } from './collages.mjs';

const number = value => String(+value.toFixed(4));
const path = strokes => strokes.map(([letter, ...numbers]) => letter + numbers.map(number).join(',')).join(' ');
const paths = shapes => shapes.map(strokes => ({ svgPath: path(strokes) }));

const categories = formats.map(({ layouts: numbers, ...format }) => ({
  ...format,
  collages: numbers
    .map(layout => ({ layout, ...layouts[layout](undefined, format.width / format.height) }))
    .sort((first, second) => first.cells.length - second.cells.length)
    .map(({ layout, cells, dividers }) => ({
      id: format.id * 100 + layout, placeholders: paths(cells), dividers: paths(dividers),
    })),
}));
const list = items => items.map(item => JSON.stringify(item)).join(',\n    ');
writeFileSync(new URL('../../resources/collages_local_json.json', import.meta.url), `{"categories": [
${categories.map(({ collages, ...format }) => `  {${JSON.stringify(format).slice(1, -1)}, "collages": [\n    ${list(collages)}\n  ]}`).join(',\n')}
]}
`);

const [sheet] = process.argv.slice(2);
if (sheet) {
  const colours = ['#F2994A', '#57BDC4', '#8F8DF2', '#7CCB8B', '#F58FB5', '#FFDE54', '#1488FF', '#B5906C', '#C18DF0'];
  const drawn = categories.flatMap(({ width, height, collages }, row) => collages.map((collage, column) => {
    const [w, h] = [90, 90 * height / width].map(side => side);
    const shapes = collage.placeholders.map(({ svgPath }, i) => `<path d="${svgPath}" fill="${colours[i % 9]}"/>`).join('') +
      collage.dividers.map(({ svgPath }) => `<path d="${svgPath}" fill="none" stroke="#000" stroke-width="0.02"/>`).join('');
    return `<g transform="translate(${10 + column * 100} ${10 + row * 175}) scale(${w} ${h})">${shapes}</g>`;
  }));
  writeFileSync(sheet, `<svg xmlns="http://www.w3.org/2000/svg" width="1820" height="540"><rect width="1820" height="540" fill="#222"/>${drawn.join('')}</svg>`);
}
