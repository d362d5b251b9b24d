/**
 * The process of one first card; it prints the time. Both sides begin with a document that stands and
 * with the texts of their scripts at hand.
 */
import { createPlatform } from '../../../platform/index.ts';
import { NativeApp } from '../../NativeApp.ts';
import { prepareStart } from '../../startBuilt.ts';
import { type Side, timed } from './compare.ts';
import { listCard, peerListCard, readPeerScripts } from './listCards.ts';

const ROWS = 20;
const [side, dist] = process.argv.slice(2);

const [loading, card] = await timed(side === 'own' ? prepareOwn() : preparePeer());
console.log(loading + (await card()));
process.exit();

function prepareOwn(): () => Promise<Side> {
  const { platform, start } = prepareStart(dist, 'android');

  return async () => {
    start();
    await platform.flush();
    return listCard(new NativeApp(platform), ROWS);
  };
}

function preparePeer(): () => Promise<Side> {
  const platform = createPlatform();
  const scripts = readPeerScripts();
  return async () => peerListCard(platform, ROWS, scripts);
}
