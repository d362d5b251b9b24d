/**
 * Prints as JSON what the app receives for each example, and the script engine that has worked it out.
 * Time and chance stand still, so that two runs can be compared. It takes the folder of a build and
 * the platform: `bun tools/exampleAnswers.ts dist ios`.
 */
import { NativeApp } from './NativeApp.ts';
import { findExamples } from './run/cardSources.ts';
import { oneOf } from './run/options.ts';
import { engineOf, prepareStart } from './startBuilt.ts';

const [dist, name] = process.argv.slice(2);
const sources = findExamples();
const { platform, start } = prepareStart(dist, oneOf('The platform', name, ['android', 'ios']), {
  files: Object.assign({}, ...sources.map(({ files }) => files)),
  time: 'controlled',
  now: Date.parse('2027-03-10T09:30:00Z'),
});
const app = new NativeApp(platform);
const answers: Record<string, unknown> = {};

platform.run('Math.random = () => 0.25');
start();
for (const { id, url } of sources) {
  await app.call('refreshCard', id, url);
  await platform.clock.advance(1000);

  const manifest = app.manifestOf(id);
  answers[id] = manifest;
  for (const scheme of manifest?.['kaw.card'].type === 'Analytical' ? ['light', 'dark'] : []) {
    answers[`${id} ${scheme}`] = await app.imageOf(id, [600, 400], scheme);
  }
}
console.log(JSON.stringify({ engine: engineOf(platform), answers }));
platform.close();
