/** A model whose data is all there, so that bindings have their values at once. */
import Log from '../../base/Log.ts';
import fetch, { type FetchResponse } from '../../base/util/fetch.ts';
import withoutQuery from '../../base/util/withoutQuery.ts';
import { declareClass } from '../base/declareClass.ts';
import type { BindingParameters } from './Binding.ts';
import { ClientContextBinding } from './ClientContextBinding.ts';
import { ClientListBinding } from './ClientListBinding.ts';
import { ClientPropertyBinding } from './ClientPropertyBinding.ts';
import { ClientTreeBinding } from './ClientTreeBinding.ts';
import type { ContextBinding } from './ContextBinding.ts';
import type { ListBinding } from './ListBinding.ts';
import { type Filters, type MaybeContext, Model, type ModelData, type Sorters } from './Model.ts';
import type { PropertyBinding } from './PropertyBinding.ts';
import type { TreeBinding } from './TreeBinding.ts';

/** For so many milliseconds an answer waits for those of former requests to other addresses. */
const PATIENCE = 10_000;

/** A request whose answer is awaited. */
interface Load {
  url: string;
  /** Settles when it is answered or has failed. */
  ended?: Promise<unknown>;
}

export abstract class ClientModel extends Model {
  static {
    declareClass(this, 'kaw.ui.model.ClientModel', { metadata: { abstract: true } });
  }

  /** In the order of the requests, without those whose answer is no longer wanted. */
  declare _loads: Set<Load>;
  declare _lastLoad: Load | undefined;
  /** Where the data comes from that was loaded last. */
  declare _loadedUrl: string | undefined;
  /** Loads what should have been there at the start, and could not be loaded then. */
  declare _loadAgain: (() => void) | undefined;

  constructor() {
    super();
    this._loads = new Set();
    // entries would have to be read with other paths than their own
    this.mUnsupportedFilterOperators = { Any: true, All: true };
  }

  /** The raw data at a path. */
  _getObject(path = '', context?: MaybeContext): ModelData {
    const resolvedPath = this.resolve(path, context);
    return resolvedPath === undefined ? undefined : readPath(this.oData, resolvedPath);
  }

  getData(): ModelData {
    return this.oData;
  }

  override getProperty(path?: string, context?: MaybeContext): ModelData {
    return this._getObject(path, context);
  }

  isList(path: string, context?: MaybeContext): boolean {
    return Array.isArray(this._getObject(path, context));
  }

  override bindProperty(
    path: string,
    context?: MaybeContext,
    parameters?: BindingParameters,
  ): PropertyBinding {
    return new ClientPropertyBinding(this, path, context, parameters);
  }

  override bindList(
    path: string,
    context?: MaybeContext,
    sorters?: Sorters,
    filters?: Filters,
    parameters?: BindingParameters,
  ): ListBinding {
    return new ClientListBinding(this, path, context, sorters, filters, parameters);
  }

  override bindTree(
    path: string,
    context?: MaybeContext,
    filters?: Filters,
    parameters?: BindingParameters,
    sorters?: Sorters,
  ): TreeBinding {
    return new ClientTreeBinding(this, path, context, filters, parameters, sorters);
  }

  override bindContext(
    path: string,
    context?: MaybeContext,
    parameters?: BindingParameters,
  ): ContextBinding {
    return new ClientContextBinding(this, path, context, parameters);
  }

  /**
   * Requests a text and hands it over, or nothing where the server says that it has no content. Answers of several
   * addresses take effect in the order of the requests: who waits for one finds its data, and the last one stands at
   * the end. A request that hangs holds up a later one of its address not at all, and others only for a while; what
   * it brings then is dropped. Rejects when the request, or taking the text, fails, and where the data of another
   * address stands by then.
   */
  _load(url: string, contentType: string, take: (text?: string) => void): Promise<void> {
    const former = [...this._loads];
    const current: Load = { url };
    this._loads.add(current);
    this._lastLoad = current;
    const load = async () => {
      const response = await fetch(url, { headers: { Accept: contentType } });
      if (!response.ok) {
        throw new Error(`Loading data failed: ${response.status} ${response.statusText}`);
      }
      const body = await response.text();
      const text = hasContent(response, body) ? body : undefined;
      await waitFor(former.filter((other) => other.url !== url));
      if (this.bDestroyed) {
        return;
      }
      if (this._loads.has(current)) {
        this._takeLoaded(url, () => take(text), former);
      } else if (this._loadedUrl !== url) {
        throw new Error('Loading data took too long: later data has come before');
      }
    };

    this.fireRequestSent({ url });
    const loaded = load()
      .finally(() => this._loads.delete(current))
      .then(
        () => {
          this.fireRequestCompleted({ url, success: true });
        },
        (error) => {
          this.fireRequestCompleted({ url, success: false });
          this.fireRequestFailed({ url, message: error.message });
          throw error;
        },
      );
    current.ended = loaded.catch(() => {});
    return loaded;
  }

  /** An answer that can't be read replaces none. One that a formatter fails on has arrived all the same. */
  _takeLoaded(url: string, take: () => void, replaced: Load[]): void {
    const { oData } = this;
    try {
      take();
    } finally {
      if (this.oData !== oData) {
        this._loadedUrl = url;
        for (const load of replaced) {
          this._loads.delete(load);
        }
      }
    }
  }

  /** For constructors, which can hand the outcome to nobody. */
  _loadFirst(url: string, load: () => Promise<void>): void {
    const { oData } = this;
    const loaded = load();
    const { _lastLoad } = this;
    loaded.catch((error) => {
      this._loadAgain = () => {
        if (this.oData === oData && this._lastLoad === _lastLoad) {
          this._loadFirst(url, load);
        }
      };
      Log.error(`A model has no data, since ${withoutQuery(url)} could not be loaded`, error);
    });
  }

  /** Unless others have set or requested data since. */
  _loadMissing(): void {
    const load = this._loadAgain;
    this._loadAgain = undefined;
    if (Object.keys(this.oData ?? {}).length === 0) {
      load?.();
    }
  }
}
export default ClientModel;

/** Many frameworks answer for a record that is not there with a 200 that has neither a text nor its type. */
function hasContent({ status, headers }: FetchResponse, body: string): boolean {
  return status !== 204 && (body !== '' || headers.has('Content-Type'));
}

function waitFor(loads: Load[]): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, PATIENCE);
    Promise.all(loads.map(({ ended }) => ended)).then(() => {
      clearTimeout(timer);
      resolve();
    });
  });
}

function readPath(data: unknown, path: string): unknown {
  let value = data;
  let start = 1;

  while (start < path.length) {
    if (value === null || value === undefined) {
      return undefined;
    }
    const slash = path.indexOf('/', start);
    const end = slash < 0 ? path.length : slash;
    if (end > start) {
      value = readMember(value, path.slice(start, end));
    }
    start = end + 1;
  }
  return value;
}

/** Inherited values are data, as in messages; inherited functions and prototypes are not. */
function readMember(owner: ModelData, name: string): ModelData {
  const value = owner[name];
  const isData = typeof value !== 'function' && name !== '__proto__';
  return isData || Object.hasOwn(owner, name) ? value : undefined;
}
