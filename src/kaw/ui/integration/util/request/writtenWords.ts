import type { CardManifest } from '../../manifest.ts';
import type { Card } from '../../widgets/Card.ts';

/** What was said where a card has filled a manifest with data and given it to another. */
const ofFilled = new WeakMap<CardManifest, Promise<string>>();

const underWay = new WeakMap<Card, Promise<string>>();

/** What the author of a card, the app and the host have said, with no data in it. */
const writtenWords = {
  /** As one text: the manifest's JSON with the URLs of destinations, and those that the host has given. */
  async read(card: Card): Promise<string> {
    const { ofHost = [] } = card.getDestinations() ?? {};
    // a URL finds nothing
    const words = await (ofFilled.get(card.getManifest() as CardManifest) ?? readOwn(card));
    return [words, ...ofHost].join(' ');
  },

  /**
   * To be called as `filler` gives the manifest to another card. It is read at once, since it can have ended, or be
   * loading anew, by the time that the other one asks.
   */
  keep(manifest: CardManifest, filler: Card): void {
    const words = writtenWords.read(filler);
    // a destination without a URL matters only to the requests that ask for this
    words.catch(() => {});
    ofFilled.set(manifest, words);
  },
};

export default writtenWords;

/** A card can give a thousand others their manifests at once. */
function readOwn(card: Card): Promise<string> {
  const words = underWay.get(card) ?? write(card).finally(() => underWay.delete(card));
  underWay.set(card, words);
  return words;
}

async function write(card: Card): Promise<string> {
  const written = card._processing.getWrapper()?.getWritten();
  return JSON.stringify(await card.processDestinations(written)) ?? '';
}
