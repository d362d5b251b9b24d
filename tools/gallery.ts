/**
 * `npm run gallery` builds the runtime and serves a page on which your own browser shows the cards of
 * examples/, and some that hold every further control. `-- --port 9000` takes another port.
 */
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { serveGallery } from './gallery/serveGallery.ts';

const { port } = parseArgs({ options: { port: { type: 'string', default: '8080' } } }).values;

try {
  const { url } = await serveGallery(join(import.meta.dirname, '../dist'), Number(port));
  console.log(`The cards are at ${url} until you press Ctrl+C.`);
} catch (error) {
  console.error(`The gallery can't be served: ${(error as Error).message}`);
  process.exitCode = 1;
}
