/**
 * What the user's own changes have made of the states that rows were read in. A row may not know of that: it was hidden
 * or replaced when the answer came, or its page was read before and came later. The service would take what the user
 * does there next for a conflict with somebody else.
 */
import withoutQuery from '../../../../../../base/util/withoutQuery.ts';
import type { QueuedRequest } from './batchQueue.ts';

interface Change {
  former: string[];
  latest: string;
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
    this.changes.delete(editUrl);
    if (isState(formerETag) && isState(newETag)) {
      const before = last?.latest === formerETag ? last.former : [];
      const former = [...before, formerETag].filter((eTag) => eTag !== newETag);
      this.changes.set(editUrl, { former, latest: newETag });
    }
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
    if (change?.former.includes(entity?.['@odata.etag'])) {
      entity!['@odata.etag'] = change.latest;
      this.changes.delete(editUrl);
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
