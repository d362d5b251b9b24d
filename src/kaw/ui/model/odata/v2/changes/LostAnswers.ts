/**
 * Updates that have got no answer. The server may have taken them: then a record is no longer as it is known here, and its
 * next save would be refused as if others had changed it. So the server is asked before that, or after a "Cancel".
 */
import type { Entity } from '../entities/EntityStore.ts';
import type { ODataModel } from '../ODataModel.ts';
import isOutage from '../requests/isOutage.ts';
import type { RequestHandle } from '../requests/types.ts';
import edmValues from '../wire/edmValues.ts';

export class LostAnswers {
  private readonly model: ODataModel;
  /** What was sent, by the key of its entity. */
  private readonly updates = new Map<string, Entity>();
  /** Those that are under way. */
  private readonly reads = new Map<string, RequestHandle & { isKnown: Promise<boolean> }>();

  constructor(model: ODataModel) {
    this.model = model;
  }

  note(key: string, sent: Entity): void {
    this.updates.set(key, sent);
    this.model._parts.overtaken.expect(key);
  }

  /** Also while the server is asked. */
  has(key: string): boolean {
    return this.updates.has(key) || this.reads.has(key);
  }

  /** Settles when the server has told of these entities, or can't; nothing if no answer is missing. */
  whenKnown(keys: string[]): Promise<unknown> | undefined {
    const lost = keys.filter((key) => this.has(key));
    return lost.length ? Promise.all(lost.map((key) => this.ask(key))) : undefined;
  }

  /** For a user who has waited long enough. */
  stopAsking(): void {
    for (const read of this.reads.values()) {
      read.abort();
    }
  }

  /** For records whose changes were taken back. While the server can't tell, this is to be called again. */
  readUnchanged(): void {
    for (const [key, sent] of this.updates) {
      if (!this.model.mChangedEntities[key]) {
        this.ask(key).then((isKnown) => isKnown || this.note(key, sent));
      }
    }
  }

  private ask(key: string): Promise<boolean> {
    const running = this.reads.get(key);
    if (running) {
      return running.isKnown;
    }
    const { model, updates } = this;
    const sent = updates.get(key)!;
    const eTag = model._getETag(`/${key}`);
    updates.delete(key);
    let read: RequestHandle | undefined;
    const isKnown = new Promise<boolean>((resolve) => {
      read = model.read(`/${key}`, {
        isOptional: true,
        success: () => {
          if (model.mChangedEntities[key] && !this.isHeld(key, sent)) {
            // others may have been first: with the former tag, the server will say so
            model._parts.store.merge(key, { __metadata: { etag: eTag } });
          }
          resolve(true);
        },
        error: (failure) => resolve(!isOutage(failure)),
      });
    }).finally(() => this.reads.delete(key));
    this.reads.set(key, { isKnown, abort: () => read?.abort() });
    return isKnown;
  }

  /** Whether the server has all that was sent. */
  private isHeld(key: string, sent: Entity): boolean {
    const { oMetadata, _parts: parts } = this.model;
    const type = oMetadata._getEntityTypeByPath(`/${key}`);
    const stored = parts.store.get(key);
    return Object.entries(sent).every(
      ([name, value]) =>
        name === '__metadata' ||
        edmValues.isSame(value, stored?.[name], oMetadata._getPropertyMetadata(type, name)?.type),
    );
  }
}
export default LostAnswers;
