/** Finds out what a message is about: servers name it from where they stand. */
import withoutQuery from '../../../../../base/util/withoutQuery.ts';
import type { ODataMetadata } from '../../ODataMetadata.ts';
import type { ODataModel } from '../ODataModel.ts';
import findHeader from '../wire/findHeader.ts';
import type { RequestInfo } from './types.ts';

export interface Target {
  /** The entity or property itself. */
  target: string;
  /** The same on the way of the request. */
  deepPath: string;
}

interface Service {
  _serviceUrl: string;
  _metadata: ODataMetadata;
  _processor: ODataModel | null;
}

/** Marks a message that is shown once, and not kept with the data. */
const TRANSITION_PREFIX = '/#TRANSIENT#';

/** No service has entities so far down. Each step is looked up with all before it, which takes time. */
const MAX_STEPS = 100;

const TargetPaths = {
  isTransition(target?: string | null): boolean {
    return !!target?.startsWith(TRANSITION_PREFIX);
  },

  find(
    { _serviceUrl: serviceUrl, _metadata: metadata, _processor: model }: Service,
    given: string | null | undefined,
    info: RequestInfo,
    isTechnical: boolean,
    isTransition: boolean,
  ): Target {
    const isForObject =
      !isTechnical && findHeader('kaw-message-scope', info.request.headers) === 'BusinessObject';
    if ((given ?? undefined) === undefined && (isForObject || (isTechnical && isTransition))) {
      return { target: '', deepPath: '' };
    }

    let target = given ?? '';
    if (TargetPaths.isTransition(target)) {
      target = target.slice(TRANSITION_PREFIX.length);
    }
    let deepPath = '';
    if (!target.startsWith('/')) {
      const base = TargetPaths.getBasePath(info, serviceUrl);
      const isEntity =
        base.slice(base.lastIndexOf('/')).includes('(') || !metadata._isCollection(base);
      const separator = isEntity && target ? '/' : '';
      deepPath = (info.request.deepPath ?? '') + separator + target;
      target = base + separator + target;
    }
    if (target.split('/').length > MAX_STEPS) {
      return { target, deepPath: deepPath || target };
    }

    const canonical = toCanonical(model, target);
    const normalize = (path: string) => model?._normalizeKey(path) ?? path;
    return {
      target: normalize(canonical),
      deepPath: normalize(metadata._getReducedPath(deepPath || canonical)),
    };
  },

  /** The path to which the relative targets of an answer are relative. */
  getBasePath(info: RequestInfo, serviceUrl: string): string {
    const { request, response, url } = info;
    const isCreated = TargetPaths._isResponseForCreate(info);
    if (request.functionMetadata && !isCreated) {
      return request.functionTarget ?? '';
    }
    const base =
      isCreated === undefined
        ? url
        : isCreated
          ? findHeader('location', response.headers)
          : request.key;
    return TargetPaths.withoutService(withoutQuery(String(base ?? '')), serviceUrl);
  },

  /** False for a creation that has failed; undefined for any other request. */
  _isResponseForCreate({ request, response }: RequestInfo): boolean | undefined {
    const isCreation = request.method === 'POST' && !!(request.created || request.entityTypes);
    if (!isCreation) {
      return undefined;
    }
    const isSuccess = !response.problem && response.statusCode >= 200 && response.statusCode < 300;
    if (isSuccess) {
      return findHeader('location', response.headers) ? true : undefined;
    }
    return request.key ? false : undefined;
  },

  withoutService(url: string, serviceUrl: string): string {
    const start = url.indexOf(serviceUrl);
    const path = start < 0 ? url : url.slice(start + serviceUrl.length);
    return path.startsWith('/') ? path : `/${path}`;
  },
};
export default TargetPaths;

/** A path through several entities leads to the last of them, step by step. */
function toCanonical(model: ODataModel | null, target: string): string {
  let path = target;
  let next = model?.resolve(path, undefined, true);
  while (next && next !== path) {
    path = next;
    next = path.lastIndexOf('/') > 0 ? model!.resolve(path, undefined, true) : undefined;
  }
  return path;
}
