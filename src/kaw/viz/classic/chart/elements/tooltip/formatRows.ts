import shortTime from '../../../../framework/common/format/shortTime.ts';
import TypeUtils from '../../../../framework/common/util/TypeUtils.ts';
import type { SelectionPath } from '../../../data/types.ts';
import FormatManager from '../../../format/FormatManager.ts';
import Constants from '../../../util/Constants.ts';
import type { DetailRow, DetailRows } from './types.ts';

/**
 * Writes the measures of a detail as texts, in place. There is one pattern for all, a record of patterns
 * by the measures' ids, or a list with those of each measure group.
 */
function formatRows(rows: DetailRows, patterns: unknown): void {
  const measures = rows.filter(({ type }) => type === 'measure');
  const contexts = [rows._context].flat().filter((context) => TypeUtils.isExist(context));

  for (const [index, row] of measures.entries()) {
    const pattern = patternOf(row, contexts[index]?.path, patterns);

    if (!TypeUtils.isExist(row.value)) {
      continue;
    }
    if (index === rows.timeMeasure) {
      row.value = shortTime(Number.parseInt(String(row.value), 10));
    } else if (index === rows.shareMeasure && !pattern?.includes('%')) {
      // a pattern for the values themselves would make 0.8 of it
      row.value = FormatManager.format(row.value, Constants.SHARE_PATTERN);
    } else if (pattern !== undefined) {
      row.value = FormatManager.format(row.value, pattern ?? undefined);
    }
  }
}

/** Null is the standard pattern; without any the value stays as it is. */
function patternOf(
  { id }: DetailRow,
  path: SelectionPath | undefined,
  patterns: unknown,
): string | null | undefined {
  if (!patterns) {
    return null;
  }
  if (typeof patterns === 'string') {
    return patterns;
  }
  if (Array.isArray(patterns)) {
    const ofGroup = [patterns[path?.mg ?? 0] ?? []].flat();
    return ofGroup[path?.mi ?? 0] ?? ofGroup.at(-1);
  }
  return id !== undefined && Object.hasOwn(patterns as object, id)
    ? (patterns as Record<string, string>)[id]
    : undefined;
}

export default formatRows;
