/**
 * The process of one first card; it prints the time. Cards in a document begin with one that stands, and
 * all but the peer's chart, which loads its own, with the texts of their scripts at hand.
 */
import { createPlatform } from '../../../platform/index.ts';
import { TextSizes } from '../../../platform/TextSizes.ts';
import { NativeApp } from '../../NativeApp.ts';
import { prepareStart } from '../../startBuilt.ts';
import { collectGarbage } from '../../steady/heap.ts';
import { chartCard, peerChart } from './charts.ts';
import { type Side, timed } from './compare.ts';
import { listCard, peerListCard, readPeerScripts } from './listCards.ts';

const ROWS = 20;
const COLUMNS = 12;

/** Each prepares what doesn't count, and answers the loading, which ends in the card's own work. */
const CARDS = {
  list: () => prepareOwn((app) => listCard(app, ROWS)),
  chart: () => prepareOwn((app) => chartCard(app, COLUMNS)),
  peerList: preparePeerList,
  peerChart: () => async () => peerChart(COLUMNS),
};
export type FirstCard = keyof typeof CARDS;

const [name, dist] = process.argv.slice(2);

const load = CARDS[name as FirstCard]();
await collectGarbage(); // the document's making leaves much
const [loading, card] = await timed(load);
console.log(loading + (await card()));
process.exit();

function prepareOwn(createCard: (app: NativeApp) => Side): () => Promise<Side> {
  const { platform, start } = prepareStart(dist, 'android');
  // the app measures text itself, and has no font to read for that
  for (const weight of ['regular', 'bold']) {
    new TextSizes().measure('0', { size: 12, weight });
  }

  return async () => {
    start();
    await platform.flush();
    return createCard(new NativeApp(platform));
  };
}

function preparePeerList(): () => Promise<Side> {
  const platform = createPlatform();
  const scripts = readPeerScripts();
  return async () => peerListCard(platform, ROWS, scripts);
}
