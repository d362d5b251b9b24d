import { BaseObject } from '../../base/BaseObject.ts';
import { declareClass } from '../../base/declareClass.ts';
import { CsrfTokenHandler } from '../cards/data/CsrfTokenHandler.ts';
import type { Extension } from '../Extension.ts';
import type { Host } from '../Host.ts';
import type { CsrfTokenDefinition, DataSection } from '../manifest.ts';
import type { ContextModel } from '../model/ContextModel.ts';
import type { Card } from '../widgets/Card.ts';
import savesUnderWay from '../widgets/card/savesUnderWay.ts';
import type { CardServiceManager } from './CardServiceManager.ts';
import { DataProvider } from './DataProvider.ts';
import { ExtensionDataProvider } from './ExtensionDataProvider.ts';
import { RequestDataProvider } from './RequestDataProvider.ts';
import prepareRequest from './request/prepareRequest.ts';
import { ServiceDataProvider } from './ServiceDataProvider.ts';

export interface FactorySettings {
  card: Card;
  host?: Host | null;
  extension?: Extension | null;
  csrfTokensConfig?: Record<string, CsrfTokenDefinition>;
}

/** The names of the models between which a provider stands; the default model has none. */
interface Flow {
  reads: Set<string | undefined>;
  fills: string | undefined;
}

/**
 * Makes the data providers of one card. A section that is bound to data which another one brings
 * waits for that, so that no request goes out with a gap in it.
 */
export class DataProviderFactory extends BaseObject {
  static {
    declareClass(this, 'kaw.ui.integration.util.DataProviderFactory');
  }

  readonly #card: Card;
  readonly #extension: Extension | null | undefined;
  readonly #csrfTokenHandler: CsrfTokenHandler | undefined;
  /** What others are saving for the record of the card, as that is made. */
  readonly #formerSaves: Promise<unknown> | undefined;
  /** In the order of creation. */
  readonly #providers = new Map<DataProvider, Flow>();
  #host: Host | null | undefined;

  constructor({ card, host, extension, csrfTokensConfig }: FactorySettings) {
    super();
    this.#card = card;
    this.#host = host;
    this.#extension = extension;
    this.#csrfTokenHandler = csrfTokensConfig
      ? new CsrfTokenHandler(csrfTokensConfig, card, host)
      : undefined;
    this.#formerSaves = savesUnderWay.whenAnswered(card);
  }

  static isProvidingConfiguration(section: DataSection | null | undefined): section is DataSection {
    return !!(section?.request || section?.service || section?.extension || section?.json);
  }

  /**
   * The provider for a section; nothing where it names no source.
   * - `isFilter`: the data is that of a filter, whose value may depend on it.
   * - `isResolved`: the section holds values, which are not to be read as bindings or placeholders.
   * - `isOneOff`: code asks. Its request holds values as well, beside placeholders for destinations and
   *   tokens.
   */
  create(
    given: DataSection | null | undefined,
    serviceManager?: CardServiceManager | null,
    isFilter = false,
    isResolved = false,
    isOneOff = false,
  ): DataProvider | undefined {
    const section = isResolved || isOneOff ? given : this.#chooseForPreview(given);
    if (!DataProviderFactory.isProvidingConfiguration(section)) {
      return undefined;
    }

    const { request } = section;
    const sealed =
      request && !isResolved
        ? { ...section, request: prepareRequest(request, this.#card) }
        : section;
    const provider = this.#createOfKind(sealed);
    const isFollowed = !isResolved && !isOneOff;
    const reads = isFollowed ? provider.bindConfiguration(this.#card) : new Set<undefined>();
    if (isFollowed) {
      this.#addDependencies(provider, reads);
    }
    if (isFollowed && !section.json) {
      provider.addDependency(() => this.#formerSaves);
    }
    if (provider instanceof ServiceDataProvider) {
      provider.createServiceInstances(serviceManager);
    } else if (provider instanceof RequestDataProvider) {
      provider._isFromCode = isOneOff;
    }
    this.#providers.set(provider, { reads, fills: isFilter ? 'filters' : section.name });
    return provider;
  }

  /** Fulfilled when the loads that changed values have set off are over, also those that follow from them. */
  async whenUpdated(): Promise<void> {
    const pending = this.#getLiveProviders().flatMap((provider) =>
      provider._update ? provider.whenOvertaken(provider._update) : [],
    );
    if (pending.length) {
      // a load that hangs counts only until another one follows it
      await Promise.race(pending);
      await this.whenUpdated();
    }
  }

  /** The same; nothing where all data belongs to the present values. */
  getPendingUpdate(): Promise<void> | undefined {
    return this.#getLiveProviders().some(({ _update }) => _update) ? this.whenUpdated() : undefined;
  }

  /** The same for all data that has yet to come, also where it is the first. */
  getPendingData(): Promise<unknown> | undefined {
    const pending = this.#getLiveProviders().filter(
      (provider) => provider._loading && provider.isAwaited(),
    );
    const first = pending.length > 0 && Promise.all(pending.map((each) => each.whenLoaded()));
    return this.getPendingUpdate() ?? (first || undefined);
  }

  /** Whether the data for a changed filter is yet to come. Once it has, an update can go on with a refresh. */
  isFollowingFilter(): boolean {
    return this.#getLiveProviders().some((provider) => provider.isFollowingFilter());
  }

  /** The record that was picked is there. What is still to come beside it is about that, too. */
  followRecord(bringing: (DataProvider | undefined)[]): void {
    for (const provider of this.#getLiveProviders()) {
      if (!bringing.includes(provider)) {
        provider.origin = provider.readOrigin();
      }
    }
  }

  /** Who chooses the same value again wants the data that has failed to come for it. */
  retryForFilters(): void {
    this.retry((provider) => !!this.#providers.get(provider)?.reads.has('filters'));
  }

  /** Asks again for data that has failed to come. */
  retry(isWanted: (provider: DataProvider) => boolean = () => true): void {
    for (const provider of this.#getLiveProviders().filter(isWanted)) {
      provider.retry();
    }
  }

  /**
   * After a form of the records with these ids is saved: what was asked for before can lack that, and is neither waited for
   * nor shown.
   */
  repeatLoads(ids: unknown[] = []): void {
    for (const provider of this.#getLiveProviders()) {
      provider.repeatLoad(ids);
    }
  }

  remove(provider: DataProvider): void {
    this.#providers.delete(provider);
    provider.destroy();
  }

  setHost(host: Host | null | undefined): void {
    this.#host = host;
    this.#csrfTokenHandler?.setHost(host);
    for (const provider of this.#getLiveProviders()) {
      provider.setHost(host);
    }
  }

  override destroy(): void {
    for (const provider of this.#providers.keys()) {
      this.remove(provider);
    }
    this.#csrfTokenHandler?.destroy();
    super.destroy();
  }

  #createOfKind(configuration: DataSection): DataProvider {
    const settings = { card: this.#card, host: this.#host };
    let provider: DataProvider;

    if (configuration.request) {
      provider = new RequestDataProvider(settings).setCsrfTokenHandler(this.#csrfTokenHandler);
    } else if (configuration.service) {
      provider = new ServiceDataProvider(settings);
    } else if (configuration.extension) {
      provider = new ExtensionDataProvider(settings, this.#extension);
    } else {
      provider = new DataProvider(settings);
    }
    // as a setting, a record with a path would be taken for a binding
    return provider.setConfiguration(configuration);
  }

  /** The parts of a preview show mock data or none. */
  #chooseForPreview(section: DataSection | null | undefined): DataSection | null | undefined {
    switch (this.#card.getPreviewMode()) {
      case 'MockData':
        return section?.mockData && { name: section.name, ...section.mockData };
      case 'Abstract':
        return undefined;
      default:
        return section;
    }
  }

  #addDependencies(provider: DataProvider, modelNames: Set<string | undefined>): void {
    provider.goesBefore = (name) => this.#goesBefore(provider, name);
    provider.findSources = () => this.#findSources(provider);
    provider.addDependency(() =>
      Promise.all(this.#findSources(provider).map((source) => this.#whenNeeded(source))),
    );
    if (modelNames.has('context')) {
      provider.addDependency(() =>
        this.#card.getModel<ContextModel>('context')?.waitForPendingProperties(),
      );
    }
  }

  /** A filter has its value also while its entries are only read again, which may take long in a dead spot. */
  #whenNeeded(source: DataProvider): Promise<void> | undefined {
    const isFilter = this.#providers.get(source)?.fills === 'filters';
    return isFilter && !source.isAwaited() ? undefined : source.whenLoaded();
  }

  /**
   * Those that bring what the provider reads. Where some read each other's data, only the later ones wait for
   * the earlier, so that nobody waits for ever. Unnamed data is another's only where that was there first.
   */
  #findSources(provider: DataProvider): DataProvider[] {
    const live = this.#getLiveProviders();
    const { reads, fills } = this.#providers.get(provider) ?? {
      reads: new Set(),
      fills: undefined,
    };
    const position = live.indexOf(provider);
    return live.filter((other, index) => {
      const name = this.#providers.get(other)?.fills;
      return reads.has(name) && (index < position || (!!name && !this.#readsFrom(other, fills)));
    });
  }

  /** Whether others bring the named data, and the provider waits for none of them. */
  #goesBefore(provider: DataProvider, name: string | undefined): boolean {
    const sources = this.#findSources(provider);
    const bringing = this.#getLiveProviders().filter(
      (other) => other !== provider && this.#providers.get(other)?.fills === name,
    );
    return bringing.length > 0 && !bringing.some((other) => sources.includes(other));
  }

  /** Whether the provider reads that data, also by way of others. */
  #readsFrom(provider: DataProvider, name: string | undefined): boolean {
    const names = new Set(this.#providers.get(provider)?.reads);
    // the set grows while it is gone through
    for (const each of names) {
      for (const { reads, fills } of this.#providers.values()) {
        if (fills === each) {
          reads.forEach(names.add, names);
        }
      }
    }
    return names.has(name);
  }

  /** Parts destroy their providers themselves. */
  #getLiveProviders(): DataProvider[] {
    for (const provider of this.#providers.keys()) {
      if (provider.isDestroyed()) {
        this.#providers.delete(provider);
      }
    }
    return [...this.#providers.keys()];
  }
}

export default DataProviderFactory;
