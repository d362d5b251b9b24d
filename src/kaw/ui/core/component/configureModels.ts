/** Turns the declarations of models into the arguments of their constructors. */
import config from '../../../base/config.ts';
import future from '../../../base/future.ts';
import Localization from '../../../base/i18n/Localization.ts';
import merge from '../../../base/util/merge.ts';
import { Uri } from '../../../base/util/Uri.ts';
import _UrlResolver from '../_UrlResolver.ts';
import type { Component } from '../Component.ts';
import type { Json, Manifest } from '../Manifest.ts';
import applyCacheToken from './applyCacheToken.ts';
import type {
  CacheTokens,
  DataSourceSection,
  ModelConfigurations,
  ModelDeclarations,
} from './types.ts';

/**
 * Works out a list of constructor arguments for each declared model, in a form that depends on its
 * type. Resource models get one object of bundle settings, OData models with an address get one
 * object of service settings, and other types get the URL followed by the arguments they were
 * given. A data source can supply the address, shared settings and annotations, and its cache
 * token is added where there is one. Relative addresses are resolved by the manifest that holds
 * the entry, which may be that of a base class.
 */
export interface ModelSources {
  models: ModelDeclarations | null;
  dataSources?: DataSourceSection | undefined;
  /** One of these two says what URLs are relative to. */
  component?: Component;
  manifest?: Manifest;
  /** What a base class of the component declares is relative to the manifest of that class. */
  mergeParent?: boolean;
  cacheTokens?: CacheTokens | undefined;
  activeTerminologies?: string[] | undefined;
}

/**
 * Missing models give undefined, while an empty declaration gives an empty object.
 */
function configureModels(sources: ModelSources): ModelConfigurations | undefined {
  if (!sources.models) {
    return undefined;
  }
  const configurations = Object.entries(sources.models).flatMap(([name, declaration]) => {
    const settings = toArguments(name, declaration, sources);
    // A model whose data source isn't declared yields no arguments and is left out, without
    // holding up the others.
    return settings ? [[name, { type: declaration.type, settings }]] : [];
  });
  return Object.fromEntries(configurations);
}

export default configureModels;

function toArguments(
  name: string,
  { type, dataSource, uri, settings: given }: ModelDeclarations[string],
  sources: ModelSources,
): unknown[] | undefined {
  const manifest = findManifest(`/kaw.zt5/models/${name}`, sources);
  if (dataSource && !isDeclared(dataSource, name, sources)) {
    return undefined;
  }

  // The model's own uri goes before the address of its data source.
  const url = uri ? manifest.resolveUri(uri) : locate(dataSource, sources);
  // a list holds the arguments themselves
  const args: Json[] = merge([], [given ?? []].flat());
  // The default isn't put into args, so a model of another type with neither settings nor address
  // is constructed with no arguments.
  const [settings = {}] = args;

  if (type === 'kaw.ui.model.resource.ResourceModel') {
    return [toBundleSettings(url, settings, manifest, sources.activeTerminologies)];
  }
  if (/^kaw\.ui\.model\.odata\.v[24]\.ODataModel$/.test(type)) {
    // without an address, the model itself tells what is missing
    return url
      ? [toServiceSettings(url, settings, { name, dataSource, sources })]
      : [settings, ...args.slice(1)];
  }
  // The address comes first: for the URL u, settings of { a: 1 } give [u, { a: 1 }], and settings
  // of [{ a: 1 }, true] give [u, { a: 1 }, true].
  return url ? [withToken(url, dataSource, sources), ...args] : args;
}

function isDeclared(dataSource: string, model: string, sources: ModelSources): boolean {
  const isFound = !!sources.dataSources?.[dataSource];
  if (!isFound) {
    future.errorThrows(
      `${nameOf(sources)}: Component Manifest: dataSource "${dataSource}" for model "${model}" not found. ["kaw.app"]["dataSources"]["${dataSource}"].`,
    );
  }
  return isFound;
}

function locate(dataSource: string | undefined, sources: ModelSources): string | undefined {
  const uri = dataSource && sources.dataSources?.[dataSource]?.uri;
  // Looked up by the data source's own key, since the data source may come from another manifest
  // than the model that uses it.
  return uri && findManifest(`/kaw.app/dataSources/${dataSource}/uri`, sources).resolveUri(uri);
}

/** What the data source says of its service holds unless the model says otherwise. */
function toServiceSettings(
  url: string,
  own: Json,
  { name, dataSource, sources }: { name: string; dataSource?: string; sources: ModelSources },
): Json {
  const declared = (dataSource && sources.dataSources?.[dataSource]?.settings) || {};
  // Version and annotations are taken out here, so that they don't reach the model as settings;
  // the annotations are turned into addresses below.
  const { odataVersion, annotations = [], ...shared } = declared;
  // The later argument wins: shared { a: 1, b: 1 } and own { b: 2 } give { a: 1, b: 2 }.
  const settings = merge({}, shared, own);
  // A new object, because applyCacheToken may write the token into it. The model's own parameters
  // override language and client.
  const metadataUrlParams = { ...userParameters(), ...settings.metadataUrlParams };
  const annotationURI = annotations
    .filter((document) => isDeclared(document, name, sources))
    .flatMap((document) => {
      // An annotation that is declared without a uri has no address and is dropped. The model's
      // own annotationURI entries follow those of the data source.
      const address = locate(document, sources);
      return address ? withToken(address, document, sources) : [];
    })
    .concat(settings.annotationURI ?? []);

  return {
    ...settings,
    serviceUrl: withToken(url, dataSource, sources, metadataUrlParams),
    metadataUrlParams,
    ...(annotationURI.length > 0 && { annotationURI }),
  };
}

/** Without parameters for the metadata, the address itself says for whom its answer is. */
function withToken(
  url: string,
  dataSource: string | undefined,
  sources: ModelSources,
  metadataUrlParams?: Record<string, string>,
): string {
  // Without a token the URL is returned as it is, and no language or client is added.
  const cacheToken = dataSource && sources.cacheTokens?.dataSources?.[dataSource];
  if (!cacheToken) {
    return url;
  }
  // Parameters for the metadata already contain language and client, so nothing is added to the
  // URL in that case. Otherwise only absent ones are: a URL with "kaw-client=100" keeps that value
  // and gains at most the language.
  const missing = Object.entries(metadataUrlParams ? {} : userParameters());
  const uri = missing.reduce(
    (full, [name, value]) => (full.hasParameter(name) ? full : full.addParameter(name, value)),
    new Uri(url),
  );
  const info = { cacheToken, componentName: nameOf(sources), dataSource };
  return applyCacheToken(uri, info, metadataUrlParams).toString();
}

function nameOf({ component, manifest }: ModelSources): string {
  return String((manifest ?? component!.getManifestObject()).getComponentName());
}

/** The manifest that has the entry. */
function findManifest(key: string, { component, manifest, mergeParent }: ModelSources): Manifest {
  const own = manifest ?? component!.getManifestObject();
  // Only mergeParent with a component lets the search climb; otherwise base is undefined and the
  // loop doesn't run.
  let base = mergeParent ? component?.getMetadata()._getParentComponent() : undefined;
  let found = own;
  // Climbs one base class at a time and stops at the nearest manifest with the entry. If the
  // component's and its parent's lack it, the grandparent's is tried.
  while (found.getEntry(key) === undefined && base) {
    found = base.getManifestObject();
    base = base._getParentComponent();
  }
  // The climb can end at the topmost class without a find, and then the component's own manifest
  // serves.
  return found.getEntry(key) === undefined ? own : found;
}

function toBundleSettings(
  url: string | undefined,
  settings: Json,
  manifest: Manifest,
  activeTerminologies: string[] | undefined,
): Json {
  const bundle = { ...settings, ...(url && { bundleUrl: url }), activeTerminologies };
  // The call's result isn't used: bundle is handed over to be adjusted in place. An address from
  // the manifest was resolved before, which the first flag says.
  _UrlResolver._processResourceConfiguration(bundle, {
    alreadyResolvedOnRoot: !!url,
    baseURI: manifest._oBaseUri,
    manifestBaseURI: manifest._oManifestBaseUri,
  });
  return bundle;
}

function userParameters(): Record<string, string> {
  const language = Localization.getKAWLogonLanguage();
  const client = config.get({ name: 'kawClient', type: config.Type.String, external: true });
  // A value that isn't set leaves its key out, so no empty parameter gets into a URL.
  return { ...(language && { 'kaw-language': language }), ...(client && { 'kaw-client': client }) };
}
