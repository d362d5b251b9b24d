/**
 * `npm run gallery` builds the runtime and serves a page on which your own browser shows the cards of
 * examples/, and some that hold every further control. `-- my/manifest.json`, with one file or more, shows
 * those cards instead, and `-- --port 9000` takes another port.
 */
import { join, resolve } from 'node:path';
import { parseArgs } from 'node:util';
import { serveGallery } from './gallery/serveGallery.ts';

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: { port: { type: 'string', default: '8080' } },
});
// npm runs its scripts in the project's folder, wherever it was called
const manifests = positionals.map((file) => resolve(process.env.INIT_CWD ?? '.', file));

try {
  const dist = join(import.meta.dirname, '../dist');
  const { url } = await serveGallery(dist, Number(values.port), manifests);
  console.log(`The cards are at ${url} until you press Ctrl+C.`);
} catch (error) {
  console.error(`The gallery can't be served: ${(error as Error).message}`);
  process.exitCode = 1;
}
