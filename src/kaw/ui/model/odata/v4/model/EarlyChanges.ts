/**
 * What users have typed into fields whose value is not there: it is on its way, or could not be read. The field takes
 * it over once the value has come. Until then it counts as a change, and nobody may take it for saved.
 */
import type { ODataPropertyBinding } from '../ODataPropertyBinding.ts';

export interface EarlyChange {
  value: unknown;
  /** The one that was asked for; that of the binding without it. */
  groupId?: string;
}

export class EarlyChanges {
  private readonly changes = new Map<ODataPropertyBinding, EarlyChange>();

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

  /** Of the group, or of any. */
  has(groupId?: string): boolean {
    return groupId === undefined ? this.changes.size > 0 : this.getBindings(groupId).length > 0;
  }

  /** Settles when all values that the group's changes wait for have come or failed. */
  async readValues(groupId: string): Promise<void> {
    await Promise.allSettled(this.getBindings(groupId).map((binding) => binding.readAgain()));
  }

  private getBindings(groupId: string): ODataPropertyBinding[] {
    return [...this.changes]
      .filter(([binding, change]) => (change.groupId ?? binding.getUpdateGroupId()) === groupId)
      .map(([binding]) => binding);
  }
}
export default EarlyChanges;
