// Writes data/numbers.tsv: how often the sample projects were downloaded and made a favourite, and what was searched
// for. Always the same, since the figures that tests check by hand are made here. The first day is a Saturday.
import { readFileSync, writeFileSync } from 'node:fs';

const data = new URL('../data/', import.meta.url).pathname;
const read = name => JSON.parse(readFileSync(`${data}${name}.json`, 'utf8'));
const days = 80;
const written = Date.UTC(2026, 4, 9, 12);

// Weekends are busy.
const weekday = ago => [1.5, 1.2, 1, 0.9, 0.85, 0.9, 1.4][ago % 7];

// From 0 to 1, by what it is for.
const chance = text => {
  let hash = 2166136261;
  for (const letter of text) hash = Math.imul(hash ^ letter.codePointAt(0), 16777619) >>> 0;
  return (Math.imul(hash ^ (hash >>> 15), 2246822519) >>> 0) / 2 ** 32;
};

const russian = new Set(`muzyka-na-holme zavtraki osen hleb-iz-pechi vecher-vinila mama-spasibo v-gory propal-kot
  tishina chaj-ili-kofe s-novym-godom 8-marta ishchu-dom vzyat-s-soboj maslenitsa my-pereehali vyshe-oblakov
  ryzhiku-tri dobryj-vecher knizhnyj-klub bez-sahara horoshij-god kakuyu-oblozhku manikyur sushi-sreda chto-pochitat
  veter-est sdaetsya ne-spitsya ugadaj-film privet-misha kesha`.split(/\s+/));
const found = new Set(['osen', 'make-a-wish', 'soup-week', 'its-a-party']); // by many, this week
const forgotten = { manikyur: 9, sdaetsya: 8, 'bez-sahara': 4, 'privet-misha': 4 }; // a download each so many days

const lines = [];
const write = (...line) => {
  while (line.at(-1) === 0) line.pop();
  if (line.length > 4) lines.push(line.join('\t'));
};

for (const project of read('projects')) {
  const id = project._id;
  const age = Math.round((written - Date.parse(project.publishedAt)) / 86_400_000) + 1;
  const popularity = 30 + 90 * chance(id);
  const platforms = project.availablePlatforms.map(name => [name, name === 'ios' ? 1 : 0.45]);
  const home = russian.has(id) ? 'ru' : 'en';
  for (const [language, part] of [[home, 0.7], [home === 'ru' ? 'en' : 'ru', 0.2], ['de', 0.1]]) {
    for (const [platform, share] of platforms) {
      const downloads = Array.from({ length: age }, (_, ago) => {
        if (forgotten[id]) return language === home && platform === 'ios' && ago % forgotten[id] === 2 ? 1 : 0;
        const since = age - 1 - ago;
        const liking = (0.25 + 1.6 * Math.exp(-since / 9)) * (found.has(id) && ago < 7 ? 4 : 1);
        return Math.round(popularity * liking * part * share * weekday(ago) * (0.85 + 0.3 * chance(`${id}${language}${platform}${ago}`)));
      });
      const love = forgotten[id] ? 0 : 0.1 + 0.15 * chance(`${id} is loved`);
      write('downloads', id, language, platform, ...downloads);
      write('favorites', id, language, platform, ...downloads.map((count, ago) => Math.round(count * love * (1 + ago / 200))));
    }
  }
}

// [words, language, how many a day, since so many days]
for (const [words, language, many, since = days] of [
  ['coffee', 'en', 16], ['день рождения', 'ru', 14], ['summer', 'en', 12], ['скидки', 'ru', 9], ['wedding', 'en', 9],
  ['кофе', 'ru', 8], ['travel', 'en', 7.5], ['music', 'en', 6], ['лето', 'ru', 5], ['minimal', 'en', 4],
  ['завтрак', 'ru', 3.5], ['breakfast', 'en', 3.5], ['birthday', 'en', 3], ['sale', 'en', 3], ['Sommer', 'de', 2.5],
  ['горы', 'ru', 2.5], ['кошка', 'ru', 2], ['Hochzeit', 'de', 2], ['spring sale', 'en', 5, 24],
  ['день матери открытка', 'ru', 4, 12], ['mother day card with flowers', 'en', 3, 10], ['graduation', 'en', 4, 5],
  ['майские', 'ru', 6, 16], ['black and white photo film', 'en', 1], ['poster', 'de', 1.5],
]) {
  for (const [platform, share] of [['ios', 1], ['android', 0.4]]) {
    write('searches', words, language, platform, ...Array.from({ length: since }, (_, ago) =>
      Math.round(many * share * weekday(ago) * (0.7 + 0.6 * chance(`${words}${platform}${ago}`)))));
  }
}

const head = ['what', 'of', 'language', 'platform', 'today', ...Array.from({ length: days - 1 }, (_, i) => i + 1)];
writeFileSync(`${data}numbers.tsv`, `${head.join('\t')}\n${lines.join('\n')}\n`);
