/** The spans of a card's start that are measured. Each is measured once. */
import Measurement from '../../util/Measurement.ts';
import type { Card } from '../Card.ts';

const DETAILS = {
  initManifest: 'Load and initialize manifest.',
  firstRenderingWithStaticData: 'First rendering with static data (includes initManifest).',
  firstRenderingWithDynamicData:
    'First rendering with dynamic card level data (includes firstRenderingWithStaticData).',
};

const measures = {
  // All spans start at the same moment, so a later one's time contains the earlier ones.
  start(card: Card): void {
    for (const [span, detail] of Object.entries(DETAILS)) {
      Measurement.start(nameOf(card, span), detail);
    }
  },

  // Only the first end of a span counts: later calls for the same card find it ended and leave its
  // time alone.
  end(card: Card, span: keyof typeof DETAILS): void {
    if (!Measurement.hasEnded(nameOf(card, span))) {
      Measurement.end(nameOf(card, span));
    }
  },
};

/**
 * The card's id keeps the spans of several cards apart.
 */
function nameOf(card: Card, span: string): string {
  return `ZT5 Integration Cards ${card.getId()} ${span}`;
}

export default measures;
