/** Loads the documents that describe a service, and its annotation files, as records. */
import Log from '../../../../../base/Log.ts';
import headersFor from '../../../../../base/security/headersFor.ts';
import sameServer from '../../../../../base/security/sameServer.ts';
import withoutQuery from '../../../../../base/util/withoutQuery.ts';
import XMLHelper from '../../../../util/XMLHelper.ts';
import type { ModelInterface } from '../ModelInterface.ts';
import _Helper from './_Helper.ts';
import type { Scope } from './metadata/Scope.ts';
import { V2MetadataConverter } from './metadata/V2MetadataConverter.ts';
import { V4MetadataConverter } from './metadata/V4MetadataConverter.ts';
import type { ServiceResponse } from './requestor/ServiceResponse.ts';
import send from './requestor/send.ts';

type GetPause = ModelInterface['getOrCreateRetryAfterPromise'];

interface RawDocument {
  $XML: Document;
  $Date?: string;
  $ETag?: string;
  $LastModified?: string;
}

export interface MetadataRequestor {
  /**
   * An annotation file comes from just its URL, others with the service's query options. With `isPrefetch` the
   * document is only loaded, for the next read of the same URL.
   */
  read(url: string, isAnnotationFile?: boolean, isPrefetch?: boolean): Promise<Scope>;
}

/** Goes with the first read only. */
const TOKEN = 'kaw-context-token';
const LANGUAGE = 'kaw-language';
const HEADERS = { $Date: 'Date', $ETag: 'ETag', $LastModified: 'Last-Modified' } as const;

const _MetadataRequestor = {
  /** The headers and the query options are those of the model, which can still change them. */
  create(
    headers: Record<string, string | undefined>,
    version: string,
    withoutAnnotations?: boolean,
    queryOptions: Record<string, unknown> = {},
    withCredentials?: boolean,
    getPause: GetPause = () => null,
  ): MetadataRequestor {
    const prefetched = new Map<string, Promise<RawDocument>>();
    let query = _Helper.buildQuery(queryOptions);
    /** The document of the service itself is the first that is asked for. It names the others. */
    let serviceUrl: string | undefined;

    const load = async (url: string, isAnnotationFile?: boolean): Promise<RawDocument> => {
      serviceUrl ??= url;
      const isOwn = sameServer(url, serviceUrl);
      const ownQuery = isOwn ? query : _Helper.buildQuery(openOptions(queryOptions));
      const pause = getPause();
      if (pause) {
        await pause;
      }
      for (;;) {
        const response = await send(
          'GET',
          isAnnotationFile ? url : url + ownQuery,
          headersFor(url, serviceUrl, headers),
          undefined,
          withCredentials && isOwn,
        );
        if (response.ok) {
          return { $XML: parse(response.responseText, url), ...versionOf(response) };
        }

        const error = _Helper.createError(response, 'Could not load metadata');
        const mayRepeat = response.status === 503 && response.getResponseHeader('Retry-After');
        if (!mayRepeat || !getPause(error)) {
          Log.error(
            `GET ${withoutQuery(url)}`,
            `Could not load metadata: ${response.status} ${response.statusText}`,
            'kaw.ui.model.odata.v4.lib._MetadataRequestor',
          );
          throw error;
        }
        await getPause();
      }
    };

    const begin = (url: string, isAnnotationFile?: boolean): Promise<RawDocument> => {
      const loading = load(url, isAnnotationFile);
      if (!isAnnotationFile && TOKEN in queryOptions) {
        delete queryOptions[TOKEN];
        query = _Helper.buildQuery(queryOptions);
      }
      return loading;
    };

    const convert = (
      { $XML, ...documentVersion }: RawDocument,
      url: string,
      isAnnotationFile = false,
    ) => {
      const scope =
        isAnnotationFile || version === '4.0'
          ? new V4MetadataConverter().convertXMLMetadata(
              $XML,
              withoutQuery(url),
              !isAnnotationFile && withoutAnnotations,
            )
          : new V2MetadataConverter().convertXMLMetadata($XML, withoutQuery(url));
      return Object.assign(scope, documentVersion);
    };

    return {
      read(url, isAnnotationFile, isPrefetch) {
        const kept = prefetched.get(url);
        if (kept && isPrefetch) {
          throw new Error(`Must not prefetch twice: ${withoutQuery(url)}`);
        }
        prefetched.delete(url);
        const loading = kept ?? begin(url, isAnnotationFile);
        if (!isPrefetch) {
          return loading.then((raw) => convert(raw, url, isAnnotationFile));
        }
        prefetched.set(url, loading);
        // whoever reads it meets the error
        loading.catch(() => {});
        return loading as Promise<object>;
      },
    };
  },
};
export default _MetadataRequestor;

/** Those that another server may learn of. */
function openOptions({ [LANGUAGE]: language }: Record<string, unknown>): Record<string, unknown> {
  return language === undefined ? {} : { [LANGUAGE]: language };
}

/** Throws for what is no XML, as the page to which an expired session leads. */
function parse(text: string, url: string): Document {
  const document = XMLHelper.parse(text);
  if (document.parseError.errorCode !== 0) {
    throw new Error(`No metadata in XML: ${withoutQuery(url)}: ${document.parseError.reason}`);
  }
  return document;
}

function versionOf(response: ServiceResponse): Partial<RawDocument> {
  const found = Object.entries(HEADERS).flatMap(([member, name]) => {
    const value = response.getResponseHeader(name);
    return value ? [[member, value]] : [];
  });
  return Object.fromEntries(found);
}
