import { join } from 'node:path';
import { startBuilt } from './startBuilt.ts';

/**
 * Starts the built runtime and prints the events that the native app receives. `--platform ios`
 * starts it as on iOS.
 */

const choice = process.argv.indexOf('--platform');
const name = process.argv[choice + 1] === 'ios' && choice > 0 ? 'ios' : 'android';

const platform = startBuilt(join(import.meta.dirname, '../dist'), name);
await platform.flush();
for (const event of platform.events) {
  console.log(event.name, event.payload === null ? '' : JSON.stringify(event.payload));
}
platform.close();
