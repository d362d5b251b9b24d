import type { Control } from '../../../core/Control.ts';
import type { DataSection, StaticConfiguration } from '../../manifest.ts';
import type { CardServiceManager } from '../../util/CardServiceManager.ts';
import type { Card } from '../../widgets/Card.ts';
import type { CardHeader } from '../parts.ts';
import { HeaderLink } from './HeaderLink.ts';

type AnyHeader = abstract new (
  // biome-ignore lint/suspicious/noExplicitAny: mixed-in classes have to take any arguments
  ...args: any[]
) => Control & { init(): void; exit(): void; isLoading(): boolean };

/**
 * Derives the header of a card that is made from a manifest from one of the headers that stand alone.
 * It is ready once it has fired each of the events.
 */
function withHeaderLink<Base extends AnyHeader>(BaseClass: Base, awaitedEvents: string[]) {
  abstract class LinkedHeader extends BaseClass {
    declare _link: HeaderLink;

    override init(): void {
      super.init();
      this._link = new HeaderLink(this as unknown as CardHeader, awaitedEvents);
    }

    override exit(): void {
      super.exit();
      this._link.destroy();
    }

    /** Starts loading the header's data, and attaches its action. */
    setCard(card: Card): void {
      this._link.connect(card);
    }

    getServiceManager(): CardServiceManager | undefined {
      return this._link.card?.getServiceManager();
    }

    /** Its bindings are left to whoever resolves the card. */
    getStaticConfiguration(): StaticConfiguration {
      return this._link.describe();
    }

    isReady(): boolean {
      return this._link.isReady();
    }

    override isLoading(): boolean {
      return this._link.isLoading();
    }

    showLoadingPlaceholders(): void {
      this._link.setLoading(true);
    }

    hideLoadingPlaceholders(): void {
      this._link.setLoading(false);
    }

    refreshData(): void {
      this._link.refreshData();
    }

    onDataRequestComplete(): void {
      this._link.completeRequest();
    }

    _setDataConfiguration(section: DataSection | undefined): void {
      this._link.setData(section);
    }
  }
  return LinkedHeader;
}

export default withHeaderLink;
