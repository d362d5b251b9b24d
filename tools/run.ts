import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { startBuilt } from './startBuilt.ts';

/**
 * Starts the built runtime and prints the events that the native app receives. `--platform ios`
 * starts it as on iOS.
 */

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
