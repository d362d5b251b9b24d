/** Turns the formatted data of a point into the rows of a popover or a tooltip. */
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import type { ContentData, TooltipDataRow } from './types.ts';

export interface ContentItem {
  /** Empty for the second line of a time. */
  name: string;
  /** Null for a missing one. */
  value: string | null;
  unit: string;
  type: 'dimension' | 'measure';
}

export interface Content {
  items: ContentItem[];
  /** The members that head a popover. */
  dims: string;
  /** Names and values need a line each. */
  isLongMode: boolean;
}

/** The characters that fit into half the width of the popover. */
const HALF_LINE = 16;

const ChartContentUtil = {
  /** A tooltip lists every field. A popover lists measures and times, under a line of the rest. */
  setContent(mode: 'popover' | 'toolTip', { val }: ContentData): Content {
    const rows: TooltipDataRow[] = val ?? [];
    const heading = mode === 'popover' ? rows.filter(isMember) : [];
    const items = rows.filter((row) => !heading.includes(row)).flatMap(toItems);

    return {
      items,
      dims: heading
        .map((row) => row['value.d'] ?? row.value ?? LangManager.get('IDS_ISNOVALUE'))
        .join(' - '),
      isLongMode: items.some(isLong),
    };
  },
};

export default ChartContentUtil;

function typeOf(row: TooltipDataRow): ContentItem['type'] {
  return row.type?.toLowerCase() === 'measure' ? 'measure' : 'dimension';
}

function isMember(row: TooltipDataRow): boolean {
  return typeOf(row) === 'dimension' && !isPlainObject(row.value);
}

/** A time comes as its time of day and its day, of which it may have one. */
function toItems(row: TooltipDataRow): ContentItem[] {
  const { value, dataName } = row;
  const type = typeOf(row);
  const name = (typeof dataName === 'string' && dataName) || (row.name ?? '');
  const lines = isPlainObject(value)
    ? [value.time, value.day].filter(Boolean)
    : [(type === 'dimension' ? row['value.d'] : undefined) ?? value];

  return lines.map((line, index) => ({
    name: index === 0 ? name : '',
    value: line === null || line === undefined ? null : String(line),
    unit: row.unit ?? '',
    type,
  }));
}

function isLong({ name, value, unit }: ContentItem): boolean {
  return Math.max(name.length, (value ?? '').length + unit.length) > HALF_LINE;
}
