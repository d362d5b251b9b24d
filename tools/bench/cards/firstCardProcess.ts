/**
 * The process of one first card; it prints the time. Cards in a document begin with one that stands, and
 * all but the peer's chart, which loads its own, with the texts of their scripts at hand.
 */
import { createPlatform } from '../../../platform/index.ts';
import { NativeApp } from '../../NativeApp.ts';
import { prepareStart } from '../../startBuilt.ts';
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

const [loading, card] = await timed(CARDS[name as FirstCard]());
console.log(loading + (await card()));
process.exit();

function prepareOwn(createCard: (app: NativeApp) => Side): () => Promise<Side> {
  const { platform, start } = prepareStart(dist, 'android');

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
