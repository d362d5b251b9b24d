import type { DataContext } from '../../chartmodel/types.ts';
import ObjectUtils from './ObjectUtils.ts';

/** Prepares contexts for being compared. */
const DataContextUtils = {
  /** A copy in which every measure is a number, also one that was kept as a text for its size. */
  convertBigNumString<Context extends DataContext | null | undefined>(
    measureIds: readonly string[] | null | undefined,
    context: Context,
  ): Context {
    const copy = ObjectUtils.clone(context, true);
    const values: DataContext = copy ?? {};

    for (const id of measureIds ?? []) {
      if (Object.hasOwn(values, id) && values[id] !== null && values[id] !== undefined) {
        values[id] = Number(values[id]);
      }
    }
    return copy;
  },
};

export default DataContextUtils;
