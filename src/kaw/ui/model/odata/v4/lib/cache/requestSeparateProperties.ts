/**
 * Navigation properties that are read by requests of their own, since they would hold up the rows. Each
 * is merged into the rows once these are there.
 */

import { SyncPromise } from '../../../../../base/SyncPromise.ts';
import type { ModelData } from '../../../../Model.ts';
import _Helper from '../_Helper.ts';
import type { TypeMap } from '../queryOptions.ts';
import type { CollectionCache } from './CollectionCache.ts';
import type { Entity } from './types.ts';

export interface SeparateRead {
  start: number;
  end: number;
  promise: SyncPromise<void>;
}

/** Hears of each range for which the property has arrived, or failed to. */
export type SeparateCallback = (
  property: string,
  start: number,
  end: number,
  error?: Error,
) => void;

function requestSeparateProperties(
  cache: CollectionCache,
  start: number,
  end: number,
  mainRead: SyncPromise<unknown>,
  onReceived?: SeparateCallback,
): void {
  if (cache.aSeparateProperties.length === 0) {
    return;
  }
  cache
    .fetchTypes()
    .then((types) => {
      for (const property of cache.aSeparateProperties) {
        requestOne(cache, types, property, { start, end, mainRead, onReceived });
      }
    })
    .caught();
}
export default requestSeparateProperties;

interface Range {
  start: number;
  end: number;
  mainRead: SyncPromise<unknown>;
  onReceived?: SeparateCallback;
}

function requestOne(
  cache: CollectionCache,
  types: TypeMap,
  property: string,
  { start, end, mainRead, onReceived }: Range,
): void {
  const { mSeparateProperty2ReadRequests: reads, oRequestor } = cache;
  let finish = () => {};
  let cancel = () => {};
  const promise = new SyncPromise<void>((resolve, reject) => {
    finish = resolve;
    cancel = () =>
      reject(Object.assign(new Error(`$$separate: canceled ${property}`), { canceled: true }));
  });
  promise.caught();
  const read: SeparateRead = { start, end, promise };
  reads[property].push(read);
  // a reset empties the list, and nobody wants to hear of the read any more
  const isWanted = () => reads[property].includes(read);
  const remove = () => {
    reads[property] = reads[property].filter((other) => other !== read);
  };

  SyncPromise.resolve()
    .then(() =>
      oRequestor.send({
        method: 'GET',
        url: cache.getResourcePathWithQuery(start, end, property),
        groupLock: oRequestor.lockGroup('$single', cache),
      }),
    )
    .then((response) => {
      const merge = (isMainReadDone: boolean) => {
        if (!isWanted() || !isMainReadDone) {
          remove();
          cancel();
          return;
        }
        takeAnswer(cache, types, property, start, response);
        remove();
        finish();
        onReceived?.(property, start, end);
      };
      return mainRead.then(
        () => merge(true),
        () => merge(false),
      );
    })
    .catch((error: Error) => {
      const isReported = isWanted();
      remove();
      cancel();
      if (isReported) {
        onReceived?.(property, start, end, error);
      }
    })
    .caught();
}

function takeAnswer(
  cache: CollectionCache,
  types: TypeMap,
  property: string,
  start: number,
  response: ModelData,
): void {
  const { $byPredicate = {} } = cache.aElements;
  cache.visitResponse(response, types, undefined, undefined, start);

  for (const element of response.value as Entity[]) {
    const predicate: string = _Helper.getPrivateAnnotation(element, 'predicate');
    const known = $byPredicate[predicate];
    if (known) {
      _Helper.updateSelected(cache.mChangeListeners, predicate, known, element, [property]);
    }
  }
}
