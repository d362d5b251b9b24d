/**
 * What the user's own changes have made of the states that rows were read in. A row may not know of that: it was hidden
 * or replaced when the answer came, or its page was read before and came later. The service would take what the user
 * does there next for a conflict with somebody else.
 */
import withoutQuery from '../../../../../../base/util/withoutQuery.ts';
import type { QueuedRequest } from './batchQueue.ts';

interface Change {
  former: string[];
  /** Unless the server has not told it. */
  latest?: string;
  isTaken?: boolean;
}

export class OwnChanges {
  /** By the URL of the entity. */
  private readonly changes = new Map<string, Change>();
  private count = 0;
  /** By path, which change was the last one there. Some services give a record and all its parts one state. */
  private readonly saved = new Map<string, number>();
  /** How many changes there were when a path was last asked about. */
  private readonly known = new Map<string, number>();

  note(editUrl: string, formerETag: unknown, newETag: unknown): void {
    const last = this.changes.get(editUrl);
    // several changes that have gone out together are all based on the state before them
    const isNext =
      !isState(formerETag) || last?.latest === formerETag || last?.former.includes(formerETag);
    const former = [...((isNext && last?.former) || []), formerETag]
      .filter(isState)
      .filter((eTag) => eTag !== newETag);
    const latest = isState(formerETag) && isState(newETag) ? newETag : undefined;
    this.changes.set(editUrl, { former, latest });
  }

  /** Whether nobody else has changed the entity between the two states. */
  leadsTo(editUrl: string, formerETag: string, newETag: string): boolean {
    const { former, latest = newETag } = this.changes.get(editUrl) ?? {};
    return latest === newETag && !!former?.includes(formerETag);
  }

  /** The entity that a request is based on learns its state. Only once: somebody may bring the former one back. */
  beforeSending({ method, url, headers, $promise, $resourcePath }: QueuedRequest): void {
    if (method !== 'GET') {
      $promise?.then(
        () => this.saved.set($resourcePath, ++this.count),
        () => {},
      );
    }
    const entity = headers['If-Match'];
    const editUrl = withoutQuery(url);
    const change = this.changes.get(editUrl);
    if (change?.latest && !change.isTaken && change.former.includes(entity?.['@odata.etag'])) {
      entity!['@odata.etag'] = change.latest;
      change.isTaken = true;
    }
  }

  /** Whether something else of the same record was changed, since this was last asked about the path. */
  hasNewsBeside(path: string): boolean {
    const [record] = path.split('/', 1);
    const known = this.known.get(path) ?? 0;
    this.known.set(path, this.count);
    return [...this.saved].some(
      ([other, change]) => change > known && other !== path && `${other}/`.startsWith(`${record}/`),
    );
  }
}
export default OwnChanges;

function isState(eTag: unknown): eTag is string {
  return typeof eTag === 'string' && eTag !== '*';
}
