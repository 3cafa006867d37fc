// Writes the sign, the app icon and the desktop entry to resources/sign/.
import { mkdirSync, writeFileSync } from 'node:fs';

const target = new URL('../../resources/sign/', import.meta.url);
mkdirSync(target, { recursive: true });

// Two pages, 50 x 114, lean 20 degrees to each side of the point between their feet. The light is the part they share.
const page = (side, color) =>
  `<rect transform="translate(${side * 6} 0) rotate(${side * 20})" x="-25" y="-114" width="50" height="114" rx="16" fill="${color}"/>`;
const light = '<path d="M0 -56.61L-12.02 -23.586A16 16 0 0 0 -2.457 -3.078L0 -2.184L2.457 -3.078A16 16 0 0 0 12.02 -23.586Z" fill="#FFDE54"/>';
const sign = page(-1, '#57514A') + page(1, '#7A7369') + light;
const middle = -53.6, width = 128;

const svg = (size, body) => `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 ${size} ${size}">${body}</svg>\n`;
const at = (size, scale) => `<g transform="translate(${size / 2} ${size / 2}) scale(${scale}) translate(0 ${-middle})">${sign}</g>`;

const icon = size => svg(size, `<rect width="${size}" height="${size}" rx="${size * 0.22}" fill="#1C1B19"/>` + at(size, +(size * 0.62 / width).toFixed(4)));
writeFileSync(new URL('sign.svg', target), svg(150, at(150, 1)));
writeFileSync(new URL('vantile.svg', target), icon(256));
writeFileSync(new URL('../images/App.svg', target), icon(60));
writeFileSync(new URL('vantile.desktop', target), `[Desktop Entry]
Type=Application
Name=Vantile
GenericName=Story Editor
GenericName[ru]=Редактор историй
Comment=Make animated stories, short videos and images
Comment[ru]=Анимированные истории, короткие видео и картинки
Exec=vantile %F
Icon=vantile
Terminal=false
Categories=Graphics;AudioVideo;
StartupWMClass=vantile
`);
