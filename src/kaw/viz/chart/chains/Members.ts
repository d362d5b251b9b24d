import type { DimensionValue } from '../../framework/chartmodel/types.ts';
import DataUtils from '../../framework/common/util/DataUtils.ts';

/** Numbers the distinct members of a dimension in the order in which they are met. */
export class Members {
  private readonly _numbers = new Map<string | null, number>();

  constructor(members: readonly DimensionValue[] = []) {
    for (const member of members) {
      this.add(member);
    }
  }

  /** The member's number, a new one if need be. */
  add(member: DimensionValue): number {
    const key = keyOf(member);
    let number = this._numbers.get(key);
    if (number === undefined) {
      number = this._numbers.size;
      this._numbers.set(key, number);
    }
    return number;
  }

  /** -1 for a member that has not been met. */
  numberOf(member: DimensionValue): number {
    return this._numbers.get(keyOf(member)) ?? -1;
  }
}

/** A number and its text are one member; a missing one is not the text "null"; times go by period. */
function keyOf(member: DimensionValue): string | null {
  const value: unknown = DataUtils.getDimensionParsedValue(member) ?? null;
  if (value === null || typeof value === 'string') {
    return value;
  }
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}

export default Members;
