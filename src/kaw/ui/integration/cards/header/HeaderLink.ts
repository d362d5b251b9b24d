/** What joins a header of either kind to its card: its section, data, actions and readiness. */
import { JSONModel } from '../../../model/json/JSONModel.ts';
import type { IconFormatter } from '../../formatters/IconFormatter.ts';
import type { DataSection, HeaderSection, StaticConfiguration } from '../../manifest.ts';
import { DataFeed } from '../../util/DataFeed.ts';
import { LoadingProvider } from '../../util/LoadingProvider.ts';
import type { Card } from '../../widgets/Card.ts';
import { CardActions } from '../actions/CardActions.ts';
import type { CardHeader } from '../parts.ts';
import headerSection from './headerSection.ts';

/**
 * Holds for one header what ties it to its card. The constructor listens for the awaited events,
 * configure stores the section, and connect then hands the data section to the header, whose
 * _setDataConfiguration leads back to setData. That makes a feed and loads it, and the feed's
 * callbacks show the placeholders, fill the model and end in completeRequest. Once the last
 * awaited event has fired, settle makes the header fire "_ready".
 */
export class HeaderLink {
  card: Card | undefined;

  private readonly header: CardHeader;
  private readonly loading = new LoadingProvider();
  /**
   * Names leave the set as their events fire, so an empty set means ready. A header that awaits
   * nothing is ready from the start.
   */
  private readonly awaitedEvents: Set<string>;
  private section: HeaderSection = {};
  private iconFormatter: IconFormatter | undefined;
  private actions: CardActions | undefined;
  private feed: DataFeed | undefined;

  /** The header fires "_ready" once it has fired each of the events. */
  constructor(header: CardHeader, awaitedEvents: string[]) {
    this.header = header;
    this.awaitedEvents = new Set(awaitedEvents);
    header.setAggregation('_loadingProvider', this.loading);
    for (const name of awaitedEvents) {
      header.attachEventOnce(name, () => this.settle(name));
    }
  }

  configure(section: HeaderSection, iconFormatter: IconFormatter | undefined): void {
    this.section = section;
    this.iconFormatter = iconFormatter;
    headerSection.apply(this.header, section, iconFormatter);
  }

  /** Starts loading the header's data, and attaches its action. */
  connect(card: Card): void {
    const { header, section } = this;
    // This has to come before _setDataConfiguration, because setData makes no feed while the card
    // is unknown.
    this.card = card;
    headerSection.applyStatusFormat(header, section);
    header._setDataConfiguration(section.data);
    this.actions = new CardActions({ card });
    this.actions.attach({
      area: 'Header',
      control: header,
      actions: section.actions,
      enabledPropertyName: 'interactive',
    });
  }

  setData(section: DataSection | undefined): void {
    const { header, card } = this;
    header.bindObject(section && card ? DataFeed.pathOf(section, card) : '/');
    this.feed?.destroy();
    this.feed = section && card ? this.createFeed(section, card) : undefined;
    // Without a provider there is no request to wait for, so "_dataReady" is fired at once. With
    // one, completeRequest fires it later.
    if (this.feed?.provider) {
      this.refreshData();
    } else {
      header.fireEvent('_dataReady');
    }
  }

  refreshData(): void {
    this.feed?.load();
  }

  getDataModel(): JSONModel | undefined {
    return this.feed?.model;
  }

  /**
   * Runs after an error as well as after data, so a failed request neither leaves the placeholders
   * up nor holds back "_dataReady".
   */
  completeRequest(): void {
    this.header.fireEvent('_dataReady');
    this.setLoading(false);
  }

  isReady(): boolean {
    return this.awaitedEvents.size === 0;
  }

  /** A header without data of its own loads as long as its card does. */
  isLoading(): boolean {
    return this.loading.getLoading() || (!this.feed?.provider && !!this.card?.isLoading());
  }

  setLoading(isLoading: boolean): void {
    this.loading.setLoading(isLoading);
  }

  describe(): StaticConfiguration {
    return headerSection.describe(this.header, this.section, this.iconFormatter);
  }

  destroy(): void {
    // The loading provider is left out here, since the header holds it as an aggregation.
    this.feed?.destroy();
    this.actions?.destroy();
    this.card = undefined;
  }

  private settle(event: string): void {
    this.awaitedEvents.delete(event);
    // Of two awaited events, the first leaves one name in the set and nothing happens; the second
    // empties it, and "_ready" is fired.
    if (this.isReady()) {
      this.header.fireEvent('_ready');
    }
  }

  private createFeed(section: DataSection, card: Card): DataFeed {
    const { header } = this;
    // Where the card has no provider factory the feed is made all the same, with an undefined
    // provider, which setData checks for.
    const provider = card.getDataProviderFactory()?.create(section, card.getServiceManager());

    return new DataFeed(card, section, provider, {
      isBesideContent: true,
      staysInView: true,
      // The model is set without a name, so that the path bound in setData is looked up in it.
      createModel: () => {
        const model = new JSONModel();
        header.setModel(model);
        return model;
      },
      onRequested: () => header.showLoadingPlaceholders(),
      onData: (data, model, write) => {
        write(() => model.setData(data));
        header.onDataRequestComplete();
      },
      onModelChange: () => card._reportChange(),
      onError: (errorInfo) => {
        // The error is reported first, so listeners hear of it before the header fires
        // "_dataReady" and stops loading.
        header.fireEvent('_error', { errorInfo });
        header.onDataRequestComplete();
      },
    });
  }
}

export default HeaderLink;
