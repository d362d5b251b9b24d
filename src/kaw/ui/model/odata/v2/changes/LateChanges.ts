/**
 * What was typed into the parts of a new entity while that was being saved, where no answer has named them: it could
 * reach them only under their keys. It becomes a change of them when their list can be read. Until then it counts as
 * pending, and no submit claims success.
 */
import Log from '../../../../../base/Log.ts';
import type { MaybeContext } from '../../../Model.ts';
import type { Context } from '../Context.ts';
import type { Entity } from '../entities/EntityStore.ts';
import type { ODataModel } from '../ODataModel.ts';
import isOutage from '../requests/isOutage.ts';
import type { ErrorInfo } from '../requests/types.ts';

/** What was typed into each, by the contexts that rows in the page may still have. */
type Parts = Map<Context, Entity>;

const COMPONENT = 'kaw.ui.model.odata.v2.ODataModel';
/** How many milliseconds a save waits for a list. */
const PATIENCE = 10_000;

export class LateChanges {
  private readonly model: ODataModel;
  /** By the paths of their lists. */
  private readonly parts = new Map<string, Parts>();
  private readonly reads = new Map<string, Promise<ErrorInfo | undefined>>();

  constructor(model: ODataModel) {
    this.model = model;
  }

  add(path: string, parts: Parts): void {
    this.parts.set(path, parts);
    // what is being typed right now comes when their rows leave the page
    this.model._parts.updates.after(() => {
      if (this.isTyped(path)) {
        this.read(path);
      } else {
        this.parts.delete(path);
      }
    });
  }

  /** Answers whether the value will reach the part. */
  setProperty(name: string, value: unknown, context?: MaybeContext): boolean {
    const lists = [...this.parts.values()];
    const typed = lists.map((parts) => parts.get(context as Context)).find(Boolean);
    if (typed) {
      typed[name] = value;
    }
    return !!typed;
  }

  getPending(): Record<string, Entity> {
    const typed = [...this.parts]
      .filter(([path]) => this.isTyped(path))
      .map(([path, parts]) => [path.slice(1), { results: [...parts.values()] }]);
    return Object.fromEntries(typed);
  }

  /** Takes back all of them, or those below the paths. */
  reset(paths?: string[]): void {
    for (const list of this.parts.keys()) {
      if (!paths || paths.some((path) => list.startsWith(`${path}/`))) {
        this.parts.delete(list);
      }
    }
  }

  /** To be called when the server answers: it may have been out of reach. */
  handOver(): void {
    this.whenRead();
  }

  /** Settles, with the failure if there is one, when it is known what becomes of those of the group, or of all. */
  whenRead(groupId?: string): Promise<ErrorInfo | undefined> | undefined {
    const isOfGroup = (path: string) =>
      groupId === undefined || this.model._resolveGroup(path).groupId === groupId;
    const reads = [...this.parts.keys()]
      .filter((path) => this.isTyped(path) && isOfGroup(path))
      .map((path) => this.read(path));
    return reads.length ? Promise.all(reads).then((failures) => failures.find(Boolean)) : undefined;
  }

  private isTyped(path: string): boolean {
    const parts = [...(this.parts.get(path)?.values() ?? [])];
    return parts.some((typed) => Object.keys(typed).length);
  }

  private read(path: string): Promise<ErrorInfo | undefined> {
    let patience: ReturnType<typeof setTimeout>;
    const reading =
      this.reads.get(path) ??
      new Promise<ErrorInfo | undefined>((resolve) => {
        const { abort } = this.model._parts.subEntities.readAll(path, {
          success: (results) => {
            this.apply(path, results);
            resolve(undefined);
          },
          error: (failure) => {
            if (!isOutage(failure)) {
              this.parts.delete(path);
            }
            resolve(this.parts.has(path) ? failure : undefined);
          },
        });
        patience = setTimeout(abort, PATIENCE);
      }).finally(() => {
        clearTimeout(patience);
        this.reads.delete(path);
      });
    this.reads.set(path, reading);
    return reading;
  }

  private apply(path: string, results: Entity[]): void {
    const { model } = this;
    const parts: Parts = this.parts.get(path) ?? new Map();
    this.parts.delete(path);
    const made = model._parts.subEntities.findMade([...parts.keys()], results);
    for (const [context, typed] of parts) {
      const key = model._getKey(made.get(context));
      // an outage may have been long enough to type something newer
      const newer: Entity | undefined = model.mChangedEntities[key ?? ''];
      const open = Object.entries(typed).filter(([name]) => newer?.[name] === undefined);
      if (open.length && !key) {
        Log.warning(`No entity takes what was entered below '${path}'`, undefined, COMPONENT);
        continue;
      }
      for (const [name, value] of open) {
        model.setProperty(`/${key}/${name}`, value);
      }
    }
  }
}
export default LateChanges;
