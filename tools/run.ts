/**
 * Starts the built runtime on the native app's stand-in and prints the events that the app receives:
 * `npm start`, or `npm start -- --platform ios` as on iOS.
 */
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { startBuilt } from './startBuilt.ts';

const options = { platform: { type: 'string', default: 'android' } } as const;
const name = parseArgs({ options }).values.platform;
if (name !== 'android' && name !== 'ios') {
  throw new Error(`--platform is "android" or "ios", not "${name}"`);
}

const platform = startBuilt(join(import.meta.dirname, '../dist'), name);
await platform.flush();
for (const event of platform.events) {
  console.log(event.name, event.payload === null ? '' : JSON.stringify(event.payload));
}
platform.close();
