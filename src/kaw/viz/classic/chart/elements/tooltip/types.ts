import type { Point } from '../../../../chart/components/contracts.ts';
import type { SelectionContext } from '../../../data/types.ts';

/** "infoMode" tells of the data point under the pointer, "actionMode" of what is selected. */
export type DetailMode = 'infoMode' | 'actionMode';

export interface DetailRow {
  type: 'dimension' | 'measure';
  id?: string;
  name: string;
  value: unknown;
}

export interface DetailRows extends Array<DetailRow> {
  _context?: SelectionContext | (SelectionContext | null)[] | null;
  /** The place, among the measures, of one that holds a time in milliseconds. */
  timeMeasure?: number;
  /** The place of one that holds a share. */
  shareMeasure?: number;
}

/** What the chart's interaction has shown of a data point, or of several. */
export interface Detail {
  /** Without rows only the number of selected values is told. */
  data?: DetailRows;
  selectedNumber: number;
  mode: DetailMode;
  /** In the window. */
  position: Point;
  /** The element around the chart. */
  container: HTMLElement | null;
  /** It does not follow `moveTo`. */
  isAnchored?: boolean;
}
