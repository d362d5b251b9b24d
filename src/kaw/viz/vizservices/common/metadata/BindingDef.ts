/** One feed of a chart type, whichever engine draws it. */

/** A feed takes the measure names never, beside dimensions, only on their own, or nothing else. */
export type MNDMode = 'none' | 'support' | 'supportExclusively' | 'mndOnly';

export interface BindingDefRecord {
  id: string;
  name?: string;
  type: string;
  min?: number;
  max?: number;
  mndEnumerable?: boolean;
  mndMode?: MNDMode;
  bvrPriority?: number;
  bvrMNDPriority?: number;
}

const COMPARED = [
  'id',
  'name',
  'type',
  'min',
  'max',
  'mndMode',
  'bvrPriority',
  'bvrMNDPriority',
] as const;

export class BindingDef {
  readonly id: string;
  readonly name: string | undefined;
  readonly type: string;
  readonly min: number;
  readonly max: number;
  /** Whether the measure names list the measures of this feed. */
  readonly mndEnumerable: boolean;
  readonly mndMode: MNDMode;
  /** The lower, the earlier the feed is offered a field, or the measure names. */
  readonly bvrPriority: number;
  readonly bvrMNDPriority: number;

  constructor(record: BindingDefRecord) {
    this.id = record.id;
    this.name = record.name;
    this.type = record.type;
    this.min = record.min ?? 0;
    this.max = record.max || Infinity;
    this.mndEnumerable = record.mndEnumerable ?? false;
    this.mndMode = record.mndMode ?? 'none';
    this.bvrPriority = record.bvrPriority ?? Infinity;
    this.bvrMNDPriority = record.bvrMNDPriority ?? Infinity;
  }

  /** A copy in rising order; equal priorities, infinite ones too, keep theirs. */
  static sorted(defs: readonly BindingDef[], by: 'bvrPriority' | 'bvrMNDPriority'): BindingDef[] {
    return defs.toSorted((a, b) => a[by] - b[by] || 0);
  }

  equal(other: BindingDef): boolean {
    return COMPARED.every((name) => this[name] === other[name]);
  }
}

export default BindingDef;
