/** A card that is never rendered. It processes its manifest whenever it is refreshed. */
import { declareClass } from '../../base/declareClass.ts';
import type { Arguments } from '../../base/declared.ts';
import type { ResolvedManifest } from '../manifest.ts';
import { Card } from '../widgets/Card.ts';
import CardManifestResolver from './CardManifestResolver.ts';

export class SkeletonCard extends Card {
  static {
    declareClass(this, 'kaw.ui.integration.util.SkeletonCard', {
      metadata: { library: 'kaw.ui.integration' },
      renderer: null,
    });
  }

  constructor(...args: Arguments<SkeletonCard>) {
    super(...args);
  }

  override init(): void {
    super.init();
    // This comes after the inherited set-up, so a mode chosen there can't replace this one.
    this.setDataMode('Active');
  }

  /**
   * With a null renderer, no rendering can set the processing off, so it is started here, after
   * the inherited refresh has run.
   */
  override refresh(): void {
    super.refresh();
    this.startManifestProcessing();
  }

  /** Complete once the card is ready. */
  resolveManifest(): ResolvedManifest {
    return CardManifestResolver.resolveCard(this);
  }

  override isSkeleton(): boolean {
    return true;
  }

  /**
   * A card made here has no renderer either, and starts its own processing on refresh, as this one
   * does.
   */
  override _createCard(): Card {
    return new SkeletonCard();
  }
}

export default SkeletonCard;
