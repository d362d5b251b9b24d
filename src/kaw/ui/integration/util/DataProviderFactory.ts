import { BaseObject } from '../../base/BaseObject.ts';
import { declareClass } from '../../base/declareClass.ts';
import { CsrfTokenHandler } from '../cards/data/CsrfTokenHandler.ts';
import type { Extension } from '../Extension.ts';
import type { Host } from '../Host.ts';
import type { CsrfTokenDefinition, DataSection } from '../manifest.ts';
import type { ContextModel } from '../model/ContextModel.ts';
import type { Card } from '../widgets/Card.ts';
import type { CardServiceManager } from './CardServiceManager.ts';
import { DataProvider } from './DataProvider.ts';
import { ExtensionDataProvider } from './ExtensionDataProvider.ts';
import { RequestDataProvider } from './RequestDataProvider.ts';
import prepareRequest from './request/prepareRequest.ts';
import resolveSection from './resolveSection.ts';
import { ServiceDataProvider } from './ServiceDataProvider.ts';

export interface FactorySettings {
  card: Card;
  host?: Host | null;
  extension?: Extension | null;
  csrfTokensConfig?: Record<string, CsrfTokenDefinition>;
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
  /** Each provider with the name of the model that its data ends up in, in the order of creation. */
  readonly #providers = new Map<DataProvider, string | undefined>();
  #host: Host | null | undefined;

  constructor({ card, host, extension, csrfTokensConfig }: FactorySettings) {
    super();
    this.#card = card;
    this.#host = host;
    this.#extension = extension;
    this.#csrfTokenHandler = csrfTokensConfig
      ? new CsrfTokenHandler(csrfTokensConfig, card, host)
      : undefined;
  }

  static isProvidingConfiguration(section: DataSection | null | undefined): section is DataSection {
    return !!(section?.request || section?.service || section?.extension || section?.json);
  }

  /**
   * The provider for a section; nothing where it names no source.
   * - `isFilter`: the data is that of a filter, whose value may depend on it.
   * - `isResolved`: the section holds values, which are not to be read as bindings or placeholders.
   * - `isOneOff`: code asks. The bindings are read now, and not followed.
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
    const provider = this.#createOfKind(
      isOneOff && !isResolved ? resolveSection(sealed, this.#card) : sealed,
    );
    if (!isResolved && !isOneOff) {
      this.#addDependencies(provider, provider.bindConfiguration(this.#card));
    }
    if (provider instanceof ServiceDataProvider) {
      provider.createServiceInstances(serviceManager);
    } else if (provider instanceof RequestDataProvider) {
      provider._isFromCode = isOneOff;
    }
    this.#providers.set(provider, isFilter ? 'filters' : section.name);
    return provider;
  }

  /** Fulfilled when the loads that changed values have set off are over, also those that follow from them. */
  async whenUpdated(): Promise<void> {
    const pending = this.#getLiveProviders().flatMap((provider) => provider._update ?? []);
    if (pending.length) {
      await Promise.all(pending);
      await this.whenUpdated();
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

  /** Only earlier providers are waited for, so that no two wait for each other. */
  #addDependencies(provider: DataProvider, modelNames: Set<string | undefined>): void {
    for (const earlier of this.#getLiveProviders()) {
      if (modelNames.has(this.#providers.get(earlier))) {
        provider.addDependency(() => earlier.getPendingLoad());
      }
    }
    if (modelNames.has('context')) {
      provider.addDependency(() =>
        this.#card.getModel<ContextModel>('context')?.waitForPendingProperties(),
      );
    }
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
