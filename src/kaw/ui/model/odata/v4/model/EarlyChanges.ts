/**
 * What users have typed into fields whose value is not there: it is on its way, or could not be read. The field takes
 * it over once the value has come. Until then it counts as a change, and nobody may take it for saved. It belongs to
 * its record, also where the field shows another one by now.
 */
import type { Context } from '../Context.ts';
import type { RequestError } from '../lib/helper/errors.ts';
import isNotFound from '../lib/isNotFound.ts';
import type { ODataModel } from '../ODataModel.ts';
import type { ODataPropertyBinding } from '../ODataPropertyBinding.ts';

export interface EarlyChange {
  value: unknown;
  groupId: string;
  /** A new part of a record that is being read has the value already, and the field only shows it. */
  isTaken?: boolean;
}

export class EarlyChanges {
  private readonly model: ODataModel;
  private readonly changes = new Map<ODataPropertyBinding, EarlyChange>();
  /** Those that no field shows, by the path of the value. */
  private readonly left = new Map<string, EarlyChange>();

  constructor(model: ODataModel) {
    this.model = model;
  }

  add(binding: ODataPropertyBinding, change: EarlyChange): void {
    this.changes.set(binding, change);
  }

  /** Whoever takes it cares for it from then on. */
  take(binding: ODataPropertyBinding): EarlyChange | undefined {
    const change = this.changes.get(binding);
    this.changes.delete(binding);
    return change;
  }

  get(binding: ODataPropertyBinding): EarlyChange | undefined {
    return this.changes.get(binding);
  }

  /** The field is about to show something else, or nothing. */
  leave(binding: ODataPropertyBinding): void {
    const change = this.take(binding);
    const path = change && binding.getResolvedPath();
    if (path && !change.isTaken) {
      this.keep(path, change);
    }
  }

  /** For a value that no field shows any more. */
  keep(path: string, change: EarlyChange): void {
    this.left.set(path, change);
    if (!this.model.isApiGroup(change.groupId)) {
      this.writeSoon(path);
    }
  }

  /** The field shows what was left there. */
  comeBack(binding: ODataPropertyBinding): void {
    const path = this.left.size > 0 && binding.getResolvedPath();
    const change = path && this.left.get(path);
    if (change) {
      this.left.delete(path);
      this.add(binding, change);
    }
  }

  /** Of the group, or of any. */
  has(groupId?: string): boolean {
    return groupId === undefined
      ? this.changes.size + this.left.size > 0
      : this.getBindings(groupId).length + this.getPaths(groupId).length > 0;
  }

  /** Takes back what no field shows. */
  reset(groupId: string): void {
    for (const path of this.getPaths(groupId)) {
      this.left.delete(path);
    }
  }

  /** Answers whether all values that the group's changes wait for have come, when they have come or failed. */
  async readValues(groupId: string): Promise<boolean> {
    const reads = await Promise.allSettled([
      ...this.getBindings(groupId).map((binding) => binding.readAgain()),
      ...this.getPaths(groupId).map((path) => this.write(path)),
    ]);
    return reads.every(({ status }) => status === 'fulfilled') && !this.has(groupId);
  }

  /** Unless another field shows it at once. */
  private async writeSoon(path: string): Promise<void> {
    await undefined;
    if (this.left.has(path)) {
      await this.write(path).catch(() => {});
    }
  }

  /** Makes it a change like others as soon as its record can be read. */
  private async write(path: string): Promise<void> {
    const end = path.lastIndexOf('/');
    const name = path.slice(end + 1);
    const binding = this.model.bindContext(path.slice(0, end));
    const context = binding.getBoundContext() as Context;
    try {
      await context.requestProperty(name);
      const change = this.left.get(path);
      if (change) {
        this.left.delete(path);
        context.setProperty(name, change.value, change.groupId, true).catch(() => {});
      }
    } catch (error) {
      if (isNotFound(error as RequestError)) {
        // there is nothing that could take it
        this.left.delete(path);
      }
      throw error;
    } finally {
      binding.destroy();
    }
  }

  private getPaths(groupId: string): string[] {
    return [...this.left].filter(([, change]) => change.groupId === groupId).map(([path]) => path);
  }

  private getBindings(groupId: string): ODataPropertyBinding[] {
    return [...this.changes]
      .filter(([, change]) => change.groupId === groupId)
      .map(([binding]) => binding);
  }
}
export default EarlyChanges;
