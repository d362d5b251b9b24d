import isPlainObject from '../../../../../base/util/isPlainObject.ts';
import LangManager from '../../../../framework/common/lang/LangManager.ts';
import type { TimeText, TooltipRow } from './types.ts';

/** One line of the tooltip's table. Without a name the value has the whole width. */
export interface TableLine {
  row: TooltipRow;
  kind: 'dimension' | 'measure';
  name?: string;
  value: string;
}

/** The lines for formatted rows: dimensions, then measures. `names` are those of a style rule, by field id. */
function tableLines(rows: readonly TooltipRow[], names: Record<string, string> = {}): TableLine[] {
  const ruled = new Map<unknown, string>(Object.entries(names));
  const nameOf = (row: TooltipRow) => `${(!row.recap && ruled.get(row.id)) || (row.name ?? '')}:`;
  const ofType = (type: TooltipRow['type']) => rows.filter((row) => row.type === type);

  return [
    ...ofType('Dimension').flatMap((row) => dimensionLines(row, nameOf(row))),
    ...ofType('Measure').map(
      (row): TableLine => ({ row, kind: 'measure', name: nameOf(row), value: textOf(row.value) }),
    ),
  ];
}

export default tableLines;

/** A time of day has its date on a second line. The time of a data point needs no name. */
function dimensionLines(row: TooltipRow, name: string): TableLine[] {
  const kind = 'dimension';
  if (!row.bValueDate && !row.bTimeRange) {
    return [{ row, kind, name, value: textOf(row['value.d'] ?? row.value) }];
  }
  const { time, day }: TimeText = isPlainObject(row.value) ? row.value : {};
  const first = { row, kind, name: row.bValueDate ? undefined : name } as const;

  return time && day
    ? [
        { ...first, value: time },
        { row, kind, value: day },
      ]
    : [{ ...first, value: time || day || '' }];
}

function textOf(value: unknown): string {
  return String(value ?? LangManager.get('IDS_ISNOVALUE'));
}
