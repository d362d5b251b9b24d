/** How a card gets data: its destinations, services and providers, and its card-level data section. */
import type { JSONModel } from '../../../model/json/JSONModel.ts';
import type { Host } from '../../Host.ts';
import type {
  ConfigurationSection,
  DataRequest,
  DataSection,
  ServiceDefinition,
} from '../../manifest.ts';
import { ObservableModel } from '../../model/ObservableModel.ts';
import { CardDestinations } from '../../util/CardDestinations.ts';
import { CardServiceManager } from '../../util/CardServiceManager.ts';
import { DataFeed } from '../../util/DataFeed.ts';
import type { DataProvider } from '../../util/DataProvider.ts';
import { DataProviderFactory } from '../../util/DataProviderFactory.ts';
import type { Card } from '../Card.ts';

export class CardData {
  destinations: CardDestinations | undefined;
  serviceManager: CardServiceManager | undefined;
  /** None before the manifest has been prepared, and while the card is inactive. */
  factory: DataProviderFactory | undefined;

  /** Where the data of the card's parts begins. */
  path: string | undefined;

  private readonly card: Card;
  private feed: DataFeed | undefined;

  constructor(card: Card) {
    this.card = card;
  }

  setHost(host: Host | undefined): void {
    this.destinations?.setHost(host);
    this.factory?.setHost(host);
  }

  createDestinations(manifestConfig: ConfigurationSection['destinations']): void {
    const { card } = this;
    this.destinations?.destroy();
    this.destinations = new CardDestinations({
      host: card.getHostInstance(),
      card,
      manifestConfig,
    });
  }

  createFactory(csrfTokensConfig: ConfigurationSection['csrfTokens']): void {
    const { card } = this;
    const [host, extension] = [card.getHostInstance(), card.getExtension()];
    this.destroyFactory();
    this.factory = new DataProviderFactory({ host, extension, csrfTokensConfig, card });
  }

  destroyFactory(): void {
    this.factory?.destroy();
    this.factory = undefined;
  }

  createServices(definitions: Record<string, ServiceDefinition> | undefined): void {
    this.serviceManager?.destroy();
    this.serviceManager = new CardServiceManager(definitions, this.card);
  }

  getProvider(): DataProvider | undefined {
    return this.feed?.provider;
  }

  /** Starts loading the card-level data. What shows the former data may keep that until the new one is there. */
  apply(section: DataSection | undefined, keepsModel = false): void {
    const { card } = this;
    const model = keepsModel ? this.feed?.model : undefined;
    this.endFeed();
    if (section) {
      this.path = DataFeed.pathOf(section, card);
      if (!keepsModel) {
        card.bindObject(this.path);
      }
      this.feed = this.createFeed(section, model);
    }
    if (this.getProvider()) {
      this.refresh();
    } else {
      card._readiness.report('_dataReady', '_dataPassedToContent');
    }
  }

  /** Whether the section has its data at the present place. */
  isPlaceOf(section: DataSection | undefined): boolean {
    return (section && DataFeed.pathOf(section, this.card)) === this.path;
  }

  /** Whether the section points to data that others have brought. */
  hasGivenData(): boolean {
    return !!this.feed?.hasGivenData();
  }

  refresh(): void {
    this.feed?.load();
  }

  endFeed(): void {
    this.feed?.destroy();
    this.feed = undefined;
    this.path = undefined;
    this.card._setLoading(false);
  }

  /**
   * Rejects with the message, the response, its text and the request; with a message alone where the
   * card ends, or gets another manifest, before the answer.
   */
  async request(configuration: DataRequest): Promise<unknown> {
    const request = await this.card.processDestinations(configuration);
    const { factory } = this;
    const provider = factory?.create({ request }, undefined, false, false, true);
    if (!factory || !provider) {
      return Promise.reject(['The card is not ready to send requests.']);
    }

    return new Promise((resolve, reject) => {
      provider.setAllowCustomDataType(true);
      provider.attachDataChanged((event) => resolve(event.getParameter('data')));
      provider.attachError((event) => {
        const { message, response, responseText, settings } = event.getParameters();
        reject([message, response, responseText, settings]);
      });
      provider.triggerDataUpdate().then(() => reject(['The card no longer waits for the answer.']));
    }).finally(() => factory.remove(provider));
  }

  /** Drops what belongs to one manifest. */
  reset(): void {
    this.endFeed();
    this.destroyFactory();
    this.card.unbindObject();
  }

  destroy(): void {
    this.reset();
    this.serviceManager?.destroy();
    this.destinations?.destroy();
    this.serviceManager = undefined;
    this.destinations = undefined;
  }

  private createFeed(section: DataSection, model: JSONModel | undefined): DataFeed {
    const { card } = this;
    const reportArrival = card._readiness.reporter('_dataReady');
    const reportPassing = card._readiness.reporter('_dataPassedToContent');

    return new DataFeed(card, section, this.factory?.create(section, this.serviceManager), {
      staysInView: true,
      createModel: () => model ?? card._models.replaceDefault(new ObservableModel()),
      onRequested: () => {
        card.getBaseContent()?.keepHeight();
        card._setLoading(true);
      },
      onData: (data, model, write) => {
        reportArrival();
        write(() => model.setData(data));
      },
      onModelChange: () => {
        card.getBaseContent()?.onCardDataChanged();
        card.getCardFooter()?.onDataChanged();
        reportPassing();
        // what the user types changes the data as well, while the next record is on its way
        if (!this.getProvider()?.isOutdated()) {
          card.onDataRequestComplete();
        }
        card._reportChange();
      },
      onError: (errorInfo) => {
        reportArrival();
        reportPassing();
        card._handleError(errorInfo);
        card.onDataRequestComplete();
      },
    });
  }
}

export default CardData;
