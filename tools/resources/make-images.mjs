// Writes the vector images of images.mjs to resources/images/. Painted pictures there come from make-pictures.mjs.
import { mkdirSync, writeFileSync } from 'node:fs';
import { images } from './images.mjs';

const target = new URL('../../resources/images/', import.meta.url);
mkdirSync(target, { recursive: true });
for (const [name, text] of Object.entries(images)) {
  if (/<mask|clip-path|<filter/.test(text)) throw new Error(`${name}: the program's SVG reader does not know masks`);
  writeFileSync(new URL(`${name}.svg`, target), text);
}
console.log(`${Object.keys(images).length} images`);
