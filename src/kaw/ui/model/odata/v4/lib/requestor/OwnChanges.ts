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
  /** The paths of what was changed. Some services give a record a new state with each change of its parts. */
  private readonly changedPaths = new Set<string>();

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
  beforeSending({ method, url, headers, $resourcePath }: QueuedRequest): void {
    if (method !== 'GET') {
      this.changedPaths.add($resourcePath);
    }
    const entity = headers['If-Match'];
    const editUrl = withoutQuery(url);
    const change = this.changes.get(editUrl);
    if (change?.former.includes(entity?.['@odata.etag'])) {
      entity!['@odata.etag'] = change.latest;
      this.changes.delete(editUrl);
    }
  }

  /** Whether a part of the record was changed since this was asked last. */
  takePartsOf(path: string): boolean {
    const parts = [...this.changedPaths].filter((part) => part.startsWith(`${path}/`));
    for (const part of parts) {
      this.changedPaths.delete(part);
    }
    return parts.length > 0;
  }
}
export default OwnChanges;

function isState(eTag: unknown): eTag is string {
  return typeof eTag === 'string' && eTag !== '*';
}
