/**
 * The currencies and units of a service with their texts and decimals. The service has them as a
 * collection of its own, which is read once for all models of the service.
 */

import Localization from '../../../../../base/i18n/Localization.ts';
import Log from '../../../../../base/Log.ts';
import { SyncPromise } from '../../../../base/SyncPromise.ts';
import type { ODataMetaModel } from '../../ODataMetaModel.ts';
import type { MetadataValue } from '../metadata/types.ts';
import type { ODataModel } from '../ODataModel.ts';

export interface Customizing {
  Text: string;
  UnitSpecificScale: number;
  StandardCode?: string;
}
export type CodeList = Record<string, Customizing>;

/** The properties of an entry that have the code and what belongs to it. */
export interface CodeListProperties {
  code: string;
  standardCode: string | undefined;
  text: string;
  unitSpecificScale: string;
}

const VOCABULARY = 'com.kaw.vocabularies.CodeList.v1';
const COMMON = 'com.kaw.vocabularies.Common.v1';
const ALTERNATE_KEYS = 'Org.OData.Core.V1.AlternateKeys';
const COMPONENT = 'kaw.ui.model.odata.ODataMetaModel';

/** By the service's metadata URL and the collection; with the meta model's id while it is read. */
const codeLists = new Map<string, SyncPromise<CodeList>>();

/**
 * `fetch` looks for a finished list first, then for one that this meta model is reading, and only
 * then calls `read`. The map belongs to the module, so finished lists are shared by all instances.
 */
export class CodeLists {
  private readonly metaModel: ODataMetaModel;

  constructor(metaModel: ODataMetaModel) {
    this.metaModel = metaModel;
  }

  /** Null where the service has no such list. */
  fetch(term: string): SyncPromise<CodeList | null> {
    const { metaModel } = this;
    return metaModel.oLoadedPromiseSync.then((): null | SyncPromise<CodeList> => {
      const name = `${VOCABULARY}.${term}`;
      const { Url: url, CollectionPath: collection } =
        metaModel.getODataEntityContainer()?.[name] ?? {};
      if (!url?.String) {
        return null;
      }
      const { serviceUrl } = metaModel.oDataModel.getCodeListModelParameters();
      // The list must be in the same service, because `read` gets its entries and property names
      // through this service's own model and metadata. The exception is thrown within `then` and
      // so rejects the promise.
      if (url.String !== './$metadata') {
        throw new Error(`${name}/Url/String has to be './$metadata' for the service ${serviceUrl}`);
      }
      // For the metadata URL '/s/$metadata' and the collection 'Units', the finished list is under
      // '/s/$metadata#Units'. While meta model 'm1' reads it, it is under '/s/$metadata#Units#m1',
      // which another meta model doesn't look up.
      const cacheKey = `${metaModel.oDataModel.getMetadataUrl()}#${collection.String}`;
      return (
        codeLists.get(cacheKey) ??
        codeLists.get(`${cacheKey}#${metaModel.getId()}`) ??
        this.read(collection.String, cacheKey, String(serviceUrl))
      );
    });
  }

  /**
   * Needs a type with exactly one key property. The annotations for text and scale must exist, or
   * reading their `Path` throws; the standard code may be missing.
   */
  getProperties(collection: string): CodeListProperties {
    const { oDataModel } = this.metaModel;
    const typePath = `/${collection}/##`;
    const type = oDataModel.getObject(typePath);
    const key = keyOf(type, typePath);
    const property = oDataModel.getObject(`/${collection}/${key}/##`);
    const alternatives = type[ALTERNATE_KEYS];
    // An alternate key replaces only the name of the code property. Text, scale and standard code
    // are still taken from the annotations of the real key, which `property` holds.
    let code = key;

    if (alternatives) {
      if (alternatives.length !== 1) {
        throw new Error(`Single alternative expected: ${typePath}${ALTERNATE_KEYS}`);
      }
      if (alternatives[0].Key.length !== 1) {
        throw new Error(`Single key expected: ${typePath}${ALTERNATE_KEYS}/0/Key`);
      }
      code = alternatives[0].Key[0].Name.Path;
    }
    return {
      code,
      standardCode: property[`${VOCABULARY}.StandardCode`]?.Path,
      text: property[`${COMMON}.Text`].Path,
      unitSpecificScale: property[`${COMMON}.UnitSpecificScale`].Path,
    };
  }

  private read(collection: string, cacheKey: string, serviceUrl: string): SyncPromise<CodeList> {
    const { metaModel } = this;
    const runningKey = `${cacheKey}#${metaModel.getId()}`;
    const shared = metaModel._getOrCreateSharedModelCache();

    const properties = new SyncPromise<CodeListProperties>((resolve) =>
      resolve(metaModel._getPropertyNamesForCodeListCustomizing(collection)),
    );
    // The success callback reads `codeList`, the constant assigned by this very statement, so it
    // must not run before the statement is done.
    const codeList = SyncPromise.all([this.request(shared.oModel, collection), properties]).then(
      ([entries, names]) => {
        // From here on other meta models find the list too. The final key is set before the
        // running one is deleted, so the list can be found throughout, also by the bindings that
        // `checkUpdate` makes look again.
        codeLists.set(cacheKey, codeList);
        codeLists.delete(runningKey);
        // bindings that have asked for it in vain look again
        metaModel.oDataModel.checkUpdate(false, true);
        return toCodeList(entries, names, collection, serviceUrl);
      },
      (error) => {
        // With the shared model destroyed, the failure says nothing about the list. It isn't
        // logged, and both keys are cleared so that a later `fetch` reads again. After any other
        // failure the running key stays, and this meta model gets the same rejection again without
        // a new request.
        if (shared.oModel.bDestroyed) {
          codeLists.delete(cacheKey);
          codeLists.delete(runningKey);
        } else {
          Log.error(
            `Couldn't load code list: ${collection} for ${serviceUrl}`,
            error.message,
            COMPONENT,
          );
        }
        throw error;
      },
    );

    codeLists.set(runningKey, codeList);
    // Releases the shared model after success and failure alike. `finally` makes a second promise
    // with the same rejection, which is handled here; callers get `codeList` itself and still see
    // the error.
    codeList.finally(() => release(metaModel, shared)).caught();
    return codeList;
  }

  /**
   * Uses the shared model for reading but the `_request` of the service's own model for sending.
   * The parameters must be cleaned before `_read`, and at most 5000 entries are asked for.
   */
  private request(
    model: ODataModel,
    collection: string,
  ): SyncPromise<Record<string, MetadataValue>[]> {
    const { oDataModel } = this.metaModel;
    return new SyncPromise((resolve, reject) => {
      CodeLists.cleanUrlParameters(model, oDataModel.getMetadataUrl());
      model._read(
        `/${collection}`,
        {
          urlParameters: { $skip: 0, $top: 5000 },
          success: (data) => resolve(data.results),
          error: reject,
        },
        undefined,
        oDataModel._request.bind(oDataModel),
      );
    });
  }

  /** Only language and client matter for a code list, and a language is always asked for. */
  static cleanUrlParameters(model: ODataModel, metadataUrl: string): void {
    // One element of `aUrlParams` may hold several parameters, hence the join before the split:
    // ['a=1&kaw-client=100'] becomes ['a=1', 'kaw-client=100'], of which the second is kept.
    const parameters = model.aUrlParams
      .join('&')
      .split('&')
      .filter((parameter) => /^kaw-(language|client)=/.test(parameter));
    if (!parameters.some((parameter) => parameter.startsWith('kaw-language='))) {
      // The metadata URL may be relative, which `URL` accepts only with a base. Just the query is
      // read, so the base's host has no effect.
      const { searchParams } = new URL(metadataUrl, 'https://service.invalid/');
      const language = searchParams.get('kaw-language') || Localization.getKAWLogonLanguage();
      parameters.push(`kaw-language=${language}`);
    }
    model.aUrlParams = parameters;
  }
}
export default CodeLists;

function keyOf(type: MetadataValue, path: string): string {
  const references = type?.key?.propertyRef ?? [];
  if (references.length !== 1) {
    throw new Error(`Single key expected: ${path}`);
  }
  return references[0].name;
}

function toCodeList(
  entries: Record<string, MetadataValue>[],
  names: CodeListProperties,
  collection: string,
  serviceUrl: string,
): CodeList {
  // Without a prototype, a lookup of a code such as 'constructor' finds nothing unless the service
  // sent that code.
  const codeList: CodeList = Object.create(null);
  for (const entry of entries) {
    const code = entry[names.code];
    const scale = entry[names.unitSpecificScale];
    if (scale === null) {
      Log.error(
        `Ignoring customizing w/o unit-specific scale for code ${code} from ${collection}`,
        serviceUrl,
        COMPONENT,
      );
      continue;
    }
    // If a code comes twice, the later entry replaces the earlier one. `StandardCode` is left out
    // altogether where the collection has no property for it.
    codeList[code] = {
      Text: entry[names.text],
      UnitSpecificScale: scale,
      ...(names.standardCode && { StandardCode: entry[names.standardCode] }),
    };
  }
  return codeList;
}

/** The model serves two code lists, that of the currencies and that of the units. */
function release(
  metaModel: ODataMetaModel,
  shared: ReturnType<ODataMetaModel['_getOrCreateSharedModelCache']>,
): void {
  // The first list to finish, or to fail, only sets the flag; the second one destroys the model.
  // Clearing the cache then lets a later read start with a new model.
  if (!shared.bFirstCodeListRequested) {
    shared.bFirstCodeListRequested = true;
    return;
  }
  if (!shared.oModel.bDestroyed) {
    shared.oModel.destroy();
  }
  metaModel.oSharedModelCache = undefined;
}
