/**
 * A card's view of its manifest: loaded, with its changes merged, and as a processed copy in which
 * placeholders and translation keys are replaced. Every copy starts from the unreplaced JSON.
 */
import type { ResourceBundle } from '../../../base/i18n/ResourceBundle.ts';
import sameServer from '../../../base/security/sameServer.ts';
import deepClone from '../../../base/util/deepClone.ts';
import isEmptyObject from '../../../base/util/isEmptyObject.ts';
import isPlainObject from '../../../base/util/isPlainObject.ts';
import ObjectPath from '../../../base/util/ObjectPath.ts';
import withoutQuery from '../../../base/util/withoutQuery.ts';
import { Manifest as CoreManifest } from '../../core/Manifest.ts';
import type { CardManifest, DataSection, FilterSection, ParameterDefinition } from '../manifest.ts';
import cardLog from './cardLog.ts';
import dataText from './dataText.ts';
import placeholders, { type PlaceholderValues } from './placeholders.ts';
import typedText from './request/typedText.ts';

/** New values by their paths in the manifest: `{ '/kaw.card/header/title': 'Orders' }`. */
export type ManifestChange = Record<string, unknown>;

export type ParameterValues = Record<string, unknown>;
type Parameters = Record<string, ParameterDefinition>;

const MAX_DEPTH = 500;

export class Manifest {
  private readonly root: string;
  private readonly changes: ManifestChange[];
  private baseUrl: string | undefined;
  private core: CoreManifest | undefined;
  private processed: CardManifest | undefined;
  private bundle: ResourceBundle | undefined;
  private runtimeParameters: ParameterValues | null | undefined;
  private combinedFilters: Record<string, unknown> | undefined;
  private dataParameters = new Set<string>();
  private dataFilters = new Set<string>();
  private isDestroyed = false;

  /** Without the JSON, `load` needs a URL. */
  constructor(
    section: string,
    json?: CardManifest | null,
    baseUrl?: string | null,
    changes?: ManifestChange[] | null,
  ) {
    this.root = `/${section}`;
    this.baseUrl = baseUrl || undefined;
    this.changes = changes ?? [];
    if (!json) {
      return;
    }

    if (!baseUrl) {
      cardLog.info(
        'Property baseUrl is not provided and manifest URL is unknown. Relative resources may not be loaded correctly.',
      );
    }
    const merged = this.adopt(json, '/');
    this.core = new CoreManifest(merged, { baseUrl: this.resolveUrl(''), process: false });
  }

  static _processPlaceholder(
    text: string,
    parameters?: Parameters,
    dataSources?: Record<string, unknown>,
    filters?: Record<string, unknown>,
  ): unknown {
    return placeholders.replace(text, { parameters, dataSources, filters });
  }

  // loading

  /** Where only the texts have failed, the processed JSON is there all the same. */
  async load({ manifestUrl }: { manifestUrl?: string | undefined } = {}): Promise<void> {
    if (manifestUrl) {
      const core = await CoreManifest.load({
        manifestUrl,
        async: true,
        processJson: (json) => (this.isDestroyed ? json : this.adopt(json, folderOf(manifestUrl))),
      });
      if (!isPlainObject(core.getRawJson())) {
        throw new Error(`The manifest at ${withoutQuery(manifestUrl)} is empty.`);
      }
      this.core = this.isDestroyed ? undefined : core;
    }
    try {
      await this.loadI18n();
    } finally {
      this.processManifest();
    }
  }

  /** Loads the card's texts, unless it has no use for any. */
  async loadI18n(): Promise<void> {
    const i18n = this.getRawJson()?.['kaw.app']?.i18n;
    if (!i18n && !this.someText(placeholders.holdsTranslationKey)) {
      return;
    }

    this.bundle = await this.core?._loadI18n(true);
    const isMissing = this.bundle?.aPropertyFiles.length === 0;
    if (this.bundle && isMissing && this.someText(placeholders.isTranslationKey)) {
      const file = typeof i18n === 'string' ? i18n : this.bundle.oUrlInfo.url;
      cardLog.error(`The card names texts, but there is no file "${withoutQuery(file)}".`);
    }
  }

  async loadDependenciesAndIncludes(): Promise<void> {
    await this.core?.loadDependenciesAndIncludes(true);
  }

  /**
   * Makes the card's modules load from its base. The card that did so last holds the name; code from
   * another address stays apart.
   */
  _registerManifestModulePath(json = this.getRawJson()): void {
    const id = json?.['kaw.app']?.id;
    if (id && typeof id === 'string') {
      const url = this.baseUrl ?? '/';
      kaw.ui.loader._.openHome(id.replaceAll('.', '/'), url, sameServer.getRealUrl(url));
    }
  }

  destroy(): void {
    this.core?.destroy();
    this.isDestroyed = true;
    this.core = undefined;
    this.processed = undefined;
    this.bundle = undefined;
  }

  // processing

  processManifest(): void {
    const json = this.getRawJson();
    const parameters = this.combineParameters(this.runtimeParameters);
    const { combinedFilters: filters, dataParameters, dataFilters } = this;
    this.processed =
      json && this.process(json, { parameters, filters, dataParameters, dataFilters });
  }

  /**
   * Values of parameters that the manifest doesn't declare are dropped. A value may hold bindings and
   * placeholders, unless it is named as data.
   */
  processParameters(values?: ParameterValues | null, dataNames: string[] = []): void {
    if (!this.core) {
      return;
    }
    if (values && !isEmptyObject(values) && !this.getConfigured('parameters')) {
      cardLog.error(
        'If parameters property is set, parameters should be described in the manifest',
      );
      return;
    }
    this.runtimeParameters = deepClone(values, MAX_DEPTH);
    this.dataParameters = new Set(dataNames);
    this.processManifest();
  }

  /** A filter without a value, or with a falsy one, has its default. The given values are data. */
  processFilters(values: Map<string, unknown>): void {
    if (!this.core) {
      return;
    }
    const definitions = this.getConfigured<Record<string, FilterSection>>('filters');
    if (values.size > 0 && !definitions) {
      cardLog.error(
        'If runtime filters are set, they have to be defined in the manifest configuration as well.',
      );
      return;
    }
    const parameters = this.combineParameters(this.runtimeParameters);
    const filters = this.process(definitions ?? {}, {
      parameters,
      dataParameters: this.dataParameters,
    });
    const keys = Object.keys(filters);

    // a default that a parameter fills with data is data too, and is escaped where it is inserted
    const hasDataDefault = (key: string) => this.namesData(definitions?.[key]?.value);
    const defaultOf = (key: string) =>
      hasDataDefault(key) ? dataText.unescape(filters[key].value) : filters[key]?.value;

    this.dataFilters = new Set(keys.filter((key) => values.get(key) || hasDataDefault(key)));
    this.combinedFilters = Object.fromEntries(
      keys.map((key) => [key, values.get(key) || defaultOf(key)]),
    );
    this.processManifest();
  }

  // reading

  /** The processed value at a path ("/kaw.card/header"), or of a section by its name. */
  get<Value = unknown>(path: string): Value | undefined {
    return valueAt(this.processed, path) as Value | undefined;
  }

  getJson(): CardManifest | undefined {
    return this.processed;
  }

  /**
   * What its author and the app say: the manifest as processed, and the parameters, with no data in them. All is in
   * one record, since destinations aren't resolved in a manifest that lies within something.
   */
  getWritten(): object {
    const json = this.getRawJson() ?? {};
    const parameters = omit(this.combineParameters(this.runtimeParameters), this.dataParameters);
    const filters = omit(this.combinedFilters ?? {}, this.dataFilters);
    return { ...this.process(json, { parameters, filters }), parameters };
  }

  /** Holds until the manifest is processed again. */
  setJson(json: CardManifest | undefined): void {
    this.processed = json;
  }

  /** With the changes merged and nothing replaced; none until the manifest is loaded. */
  getRawJson(): CardManifest | undefined {
    return this.core?.getRawJson();
  }

  getResourceBundle(): ResourceBundle | undefined {
    return this.bundle;
  }

  /** The declared parameters, each with the value that holds under the given ones. */
  getProcessedParameters(values?: ParameterValues | null): Parameters {
    const parameters = this.combineParameters(values);
    const processed = this.process(parameters, { parameters, filters: this.combinedFilters });

    // the processed JSON has the destinations of the defaults resolved; a given value names none
    const defaults = this.get<Parameters>(`${this.root}/configuration/parameters`) ?? {};
    for (const [name, definition] of Object.entries(processed)) {
      const isDefault = !Object.hasOwn(values ?? {}, name) && Object.hasOwn(defaults, name);
      if (this.dataParameters.has(name)) {
        processed[name] = deepClone(parameters[name], MAX_DEPTH);
      } else if (isDefault && JSON.stringify(definition)?.includes('{{destinations.')) {
        processed[name] = deepClone(defaults[name], MAX_DEPTH);
      }
    }
    return processed;
  }

  /** Whether the processed JSON depends on the values of filters. */
  hasFilterPlaceholders(): boolean {
    return this.someText((text) => text.includes('{{filters'));
  }

  /** Whether parts are made for the values of filters: by placeholders, or by bindings that are read only then. */
  isMadeForFilters(): boolean {
    const group = JSON.stringify(this.get(`${this.root}/content/group`)) ?? '';
    const isBound = (text: string) => text.includes('{filters>');
    return (
      this.hasFilterPlaceholders() ||
      isBound(group) ||
      this.someText((text, key) => key === 'path' && isBound(text))
    );
  }

  /** Outer sections come before those inside them. Lists are not searched. */
  findDataSections(root: unknown = this.get(this.root)): DataSection[] {
    if (!isPlainObject(root)) {
      return [];
    }
    const inner = Object.values(root).flatMap((member) =>
      member ? this.findDataSections(member) : [],
    );
    return root.data ? [root.data, ...inner] : inner;
  }

  /** The URL of a path below the base of this very manifest, whoever else has its id. */
  resolveUrl(path: string): string {
    return `${(this.baseUrl ?? '').replace(/\/$/, '')}/${path}`;
  }

  /** Takes a copy of the JSON as it has arrived, with the changes merged. */
  private adopt(json: CardManifest, defaultBaseUrl: string): CardManifest {
    const merged = deepClone(json, MAX_DEPTH);
    this.baseUrl ??= defaultBaseUrl;
    for (const [path, value] of this.changes.flatMap(Object.entries)) {
      if (path.startsWith('/')) {
        ObjectPath.set(path.slice(1).split('/'), deepClone(value, MAX_DEPTH), merged);
      } else {
        cardLog.warning(`The manifest change '${path}' is ignored: a path begins with "/".`);
      }
    }
    this._registerManifestModulePath(merged);
    return merged;
  }

  /** Defaults may be translation keys and use the predefined parameters. */
  private combineParameters(values: ParameterValues | null | undefined): Parameters {
    const parameters = this.process(this.getConfigured<Parameters>('parameters') ?? {}, {});
    for (const [name, value] of Object.entries(values ?? {})) {
      if (Object.hasOwn(parameters, name)) {
        parameters[name] = { ...parameters[name], value };
      }
    }
    return parameters;
  }

  private namesData(written: unknown): boolean {
    const text = JSON.stringify(written) ?? '';
    return [...this.dataParameters].some((name) => text.includes(`{{parameters.${name}`));
  }

  private process<Value extends object>(source: Value, values: PlaceholderValues): Value {
    const copy = deepClone(source, MAX_DEPTH);
    const dataSources = this.getRawJson()?.['kaw.app']?.dataSources;
    const filters = this.getConfigured<Record<string, FilterSection>>('filters');
    if (filters && values.filters) {
      typedText.fillPlaceholders(copy, filters, values.filters);
    }
    placeholders.replaceAll(copy, { ...values, dataSources, bundle: this.bundle });
    return copy;
  }

  private getConfigured<Value>(name: string): Value | undefined {
    return valueAt(this.getRawJson(), `${this.root}/configuration/${name}`) as Value | undefined;
  }

  private someText(matches: (text: string, key: string) => boolean): boolean {
    let isFound = false;
    CoreManifest.processObject(this.getRawJson() ?? {}, (_owner, key, text) => {
      isFound ||= matches(text, key);
    });
    return isFound;
  }
}

export default Manifest;

function omit<Value>(values: Record<string, Value>, names: Set<string>): Record<string, Value> {
  return Object.fromEntries(Object.entries(values).filter(([name]) => !names.has(name)));
}

function folderOf(manifestUrl: string): string {
  const path = manifestUrl.replace(/[?#].*/s, '');
  // beside the page
  return path.includes('/') ? path.replace(/\/+[^/]*$/, '') || '/' : '.';
}

function valueAt(json: CardManifest | undefined, path: string): unknown {
  if (path === '/') {
    return json;
  }
  return placeholders.memberAt(json, path.startsWith('/') ? path.slice(1).split('/') : [path]);
}
