/** What the model knows of its service before it asks for data: the metadata and the annotations. */
import Log from '../../../../base/Log.ts';
import { Uri } from '../../../../base/util/Uri.ts';
import withoutQuery from '../../../../base/util/withoutQuery.ts';
import CountMode from '../CountMode.ts';

import { ODataMetaModel } from '../ODataMetaModel.ts';
import ODataUtils from '../ODataUtils.ts';
import type { LoadFailure } from './metadata/loadMetadata.ts';
import type { ODataModel } from './ODataModel.ts';
import type { ODataModelSettings } from './types.ts';
import dataPayload from './wire/dataPayload.ts';

/** One that can do nothing without the metadata. */
interface WaitingBinding {
  _onMetadataFailed(failure: object): void;
}

export class ServiceDocuments {
  private readonly model: ODataModel;
  private hasAnnotations = false;
  private failure: LoadFailure | undefined;

  constructor(model: ODataModel) {
    this.model = model;
  }

  /** Settles when the annotations are there; the metadata comes at the same time. */
  load(): Promise<void> {
    const { model } = this;
    const { oMetadata: metadata } = model;
    metadata.attachEvent('loaded', () => {
      const [container] = metadata._getContainers();
      const isSupported = metadata._getOwnExtension(container, 'message-scope-supported');
      model.bIsMessageScopeSupported = isSupported?.value === 'true';
    });
    metadata.attachEvent('failed', (event) => this.reportFailure(event.getParameters()));

    const readsMetadata =
      !model.bSkipMetadataAnnotationParsing && !model.bIgnoreAnnotationsFromMetadata;
    const urls = [model.sAnnotationURI ?? []].flat();
    const annotationsLoaded = model._parts.annotations.load(urls, readsMetadata);
    annotationsLoaded
      .catch((error) => {
        // without metadata there is more to report than this
        if (metadata.isLoaded()) {
          model.getReporter(model._getLogComponent())(error);
        }
      })
      .finally(() => {
        this.hasAnnotations = true;
        this.initializeBindings();
      });
    metadata._loadMetadata(undefined, false, model._request.bind(model)).then(
      () => this.initializeBindings(),
      // whoever waits for the metadata hears of its failure
      () => {},
    );
    return annotationsLoaded;
  }

  /** Wakes the server up for others. Nothing else will ever be asked for. */
  warmUp(url: string): Promise<never> {
    const { model } = this;
    const request = model._createRequest(url, '', 'GET', model._getHeaders());
    model._request(request, () => {}, model.getReporter(model._getLogComponent()), dataPayload);
    return new Promise(() => {});
  }

  /** Settles when the model can answer; with the flag it rejects when the metadata can't be loaded. */
  loaded(rejects?: boolean): Promise<unknown> {
    const { oMetadata, bLoadAnnotationsJoined, pAnnotationsLoaded } = this.model;
    const loaded = oMetadata.loaded(rejects);
    if (!bLoadAnnotationsJoined) {
      return loaded;
    }
    const whenSettled = () => loaded;
    return rejects
      ? Promise.all([loaded, pAnnotationsLoaded])
      : pAnnotationsLoaded.then(whenSettled, whenSettled);
  }

  /** Whether requests can be made and metadata be asked. */
  isReady(): boolean {
    const { oMetadata, bLoadAnnotationsJoined } = this.model;
    return oMetadata.isLoaded() && (!bLoadAnnotationsJoined || this.hasAnnotations);
  }

  /** Runs the first function as soon as the model can make requests: at once, if it can already. */
  whenReady(run: () => void, fail?: (failure: LoadFailure) => void): void {
    const { model } = this;
    if (this.isReady()) {
      run();
      return;
    }
    const unlessDestroyed = (callback: () => void) => () => {
      if (!model.bDestroyed) {
        callback();
      }
    };
    this.loaded().then(unlessDestroyed(run)).catch(model.getReporter(model._getLogComponent()));
    model.oMetadata.loaded(true).catch((failure) => unlessDestroyed(() => fail?.(failure))());
  }

  /** A URL's own parameters win over those that all such requests have. */
  createMetadataUrl(url: string): string {
    const { sServiceUrl: service, mMetadataUrlParams: shared } = this.model;
    const path = url.startsWith('/') ? url : `/${url}`;
    const full = new Uri(url.includes(service) ? url : service + path);
    const own = new Map<string, string>();
    for (const parameter of full._parameters()) {
      const [name] = parameter.split('=');
      own.set(name, own.get(name) ?? parameter);
    }
    const others = Object.entries(shared).filter(([name]) => !own.has(name));
    return this.model._addUrlParams(full.withoutQuery().toString(), [
      ...ODataUtils._createUrlParamsArray(Object.fromEntries(others)),
      ...own.values(),
    ]);
  }

  /** Under what the annotations may be kept; nothing where nothing is kept. */
  getAnnotationCacheKey(metadataUrl: string): string | undefined {
    const { model } = this;
    if (!model.bUseCache) {
      return undefined;
    }
    const skipsMetadata =
      model.bSkipMetadataAnnotationParsing || model.bIgnoreAnnotationsFromMetadata;
    const urls = [...(skipsMetadata ? [] : [metadataUrl]), ...[model.sAnnotationURI ?? []].flat()];
    return urls.length ? urls.map((url) => `${url}#annotations`).join('_') : undefined;
  }

  getMetaModel(): ODataMetaModel {
    const { model } = this;
    if (!model.oMetaModel) {
      model.oMetaModel = new ODataMetaModel(model.oMetadata, model._parts.annotations, model);
      model.oMetaModel.loaded().then(
        () => {
          model.bMetaModelLoaded = true;
          model.checkUpdate(false, false, undefined, true);
        },
        (error) => {
          const { reason, srcText } = error?.xmlDoc?.parseError ?? {};
          Log.error(
            `error in ODataMetaModel.loaded(): ${error?.message ?? reason}`,
            srcText,
            model._getLogComponent(),
          );
        },
      );
    }
    return model.oMetaModel;
  }

  /** For the model that reads the service's code lists. */
  createCodeListModelParameters(settings: ODataModelSettings = {}): ODataModelSettings {
    const { headers, metadataUrlParams, serviceUrlParams } = settings;
    return {
      defaultCountMode: CountMode.None,
      disableSoftStateHeader: true,
      ...(headers && { headers: { ...headers } }),
      json: settings.json,
      ...(metadataUrlParams && { metadataUrlParams: { ...metadataUrlParams } }),
      persistTechnicalMessages: settings.persistTechnicalMessages,
      serviceUrl: this.model.sServiceUrl,
      ...(serviceUrlParams && { serviceUrlParams: { ...serviceUrlParams } }),
      tokenHandling: false,
      useBatch: false,
      warmupUrl: settings.warmupUrl,
    } as ODataModelSettings;
  }

  /** For a binding that is made when the metadata has failed already. Its owner has yet to listen to it. */
  reportFailureTo(binding: WaitingBinding): void {
    const { failure } = this;
    if (failure) {
      setTimeout(() => binding._onMetadataFailed(failure));
    }
  }

  private initializeBindings(): void {
    if (this.isReady() && !this.model.bDestroyed) {
      for (const binding of this.model.getBindings().slice()) {
        binding.initialize();
      }
    }
  }

  private reportFailure(failure: LoadFailure): void {
    const { model } = this;
    this.failure = failure;
    const url = withoutQuery(model.oMetadata.sUrl);
    Log.error(
      `The metadata ${url} could not be loaded: ${failure.message}`,
      undefined,
      model._getLogComponent(),
    );
    model.fireEvent('metadataFailed', failure);
    for (const binding of model.getBindings().slice()) {
      (binding as Partial<WaitingBinding>)._onMetadataFailed?.(failure);
    }
  }
}
export default ServiceDocuments;
