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

function configureModels(sources: ModelSources): ModelConfigurations | undefined {
  if (!sources.models) {
    return undefined;
  }
  const configurations = Object.entries(sources.models).flatMap(([name, declaration]) => {
    const settings = toArguments(name, declaration, sources);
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
  const source = dataSource ? sources.dataSources?.[dataSource] : undefined;
  const manifest = findManifest(`/kaw.zt5/models/${name}`, sources);
  const componentName = String(manifest.getComponentName());
  if (dataSource && !source) {
    future.errorThrows(
      `${componentName}: Component Manifest: dataSource "${dataSource}" for model "${name}" not found. ["kaw.app"]["dataSources"]["${dataSource}"].`,
    );
    return undefined;
  }

  const url = uri
    ? manifest.resolveUri(uri)
    : source?.uri &&
      findManifest(`/kaw.app/dataSources/${dataSource}/uri`, sources).resolveUri(source.uri);
  // a list holds the arguments themselves
  const args: Json[] = merge([], [given ?? []].flat());
  const [settings = {}] = args;
  const cacheToken = dataSource && sources.cacheTokens?.dataSources?.[dataSource];
  const withToken = (address: string, parameters?: Record<string, string>) =>
    cacheToken
      ? applyCacheToken(
          new Uri(address),
          { cacheToken, componentName, dataSource },
          parameters,
        ).toString()
      : address;

  if (type === 'kaw.ui.model.resource.ResourceModel') {
    return [toBundleSettings(url, settings, manifest, sources.activeTerminologies)];
  }
  if (url && /^kaw\.ui\.model\.odata\.v[24]\.ODataModel$/.test(type)) {
    const metadataUrlParams = { ...userParameters(), ...settings.metadataUrlParams };
    return [{ ...settings, serviceUrl: withToken(url, metadataUrlParams), metadataUrlParams }];
  }
  return url ? [withToken(url), ...args] : args;
}

/** The manifest that has the entry. */
function findManifest(key: string, { component, manifest, mergeParent }: ModelSources): Manifest {
  const own = manifest ?? component!.getManifestObject();
  let base = mergeParent ? component?.getMetadata()._getParentComponent() : undefined;
  let found = own;
  while (found.getEntry(key) === undefined && base) {
    found = base.getManifestObject();
    base = base._getParentComponent();
  }
  return found.getEntry(key) === undefined ? own : found;
}

function toBundleSettings(
  url: string | undefined,
  settings: Json,
  manifest: Manifest,
  activeTerminologies: string[] | undefined,
): Json {
  const bundle = { ...settings, ...(url && { bundleUrl: url }), activeTerminologies };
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
  return { ...(language && { 'kaw-language': language }), ...(client && { 'kaw-client': client }) };
}
