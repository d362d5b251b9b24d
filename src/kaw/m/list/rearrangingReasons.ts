import type ChangeReason from '../../ui/model/ChangeReason.ts';

/** The changes after which a list shows other rows, or the same in another order. */
const rearrangingReasons: ReadonlySet<string> = new Set<ChangeReason>([
  'Sort',
  'Filter',
  'Context',
]);

export default rearrangingReasons;
