import type { Box, Point, Size } from '../../../chart/components/contracts.ts';
import type DrawnPoint from '../../../chart/components/datalabels/DrawnPoint.ts';
import type { SelectionContext, SelectionPath } from '../../data/types.ts';

/** The properties of data labels. */
export interface DataLabelSettings {
  visible: boolean;
  /** Labels that overlap or do not fit are left out. */
  hideWhenOverlap: boolean;
  /** Patterns by measure, for each group of measures. */
  formatString?: (readonly string[] | null)[] | null;
  /** On the mark, or beyond its end. */
  position: 'inside' | 'outside';
  /** A label that does not fit there may go to the other place. */
  automaticInOutside: boolean;
  /** A label that is larger than its mark stays on it all the same. */
  positionPreference: boolean;
  outsideVisible: boolean;
  /** "up" stands for the end of the mark, wherever that is. */
  outsidePosition: 'up' | 'down' | 'left' | 'right';
  /** Of the marks, for plots that do not say it themselves. */
  orientation: 'horizontal' | 'vertical';
  /** The marks of polar coordinates are sectors. */
  paintingMode: 'rectCoordinate' | 'polarCoordinate';
  showZero: boolean;
  isStackMode: boolean;
  isPercentMode: boolean;
  isDonut: boolean;
  isGeoChart: boolean;
  isBubbleChart: boolean;
  isMekko: boolean;
  isTreeMap: boolean;
  /** No label is longer than its mark, also beyond its end. */
  respectShapeWidth: boolean;
  /** Only "value" is known. */
  type: string;
}

/** What the mark of a data point is bound to, as far as labels read it. */
export interface LabelledDatum {
  val?: unknown;
  /** What a mark of two measures shows by its length. */
  percentage?: number | null;
  /** Of a total, what its values have in common. */
  totalOf?: SelectionPath;
  /** Which of several values the label shows; otherwise the second. */
  labelIndex?: number;
  ctx?: SelectionContext | (SelectionContext | null)[] | null;
  info?: LabelledInfo | (LabelledInfo | null)[] | null;
  /** What moves together with the mark. */
  decoras?: Element[];
}

interface LabelledInfo {
  customlabel?: { type?: string; val?: unknown } | null;
}

/** A label that is measured, but has no place yet. */
export interface Label {
  point: DrawnPoint;
  isNegative: boolean;
  text: string;
  /** Seen from where its baseline begins. */
  textBox: Box;
}

/** A place for a label, in the coordinates of the plot. */
export interface Place {
  /** What the letters cover. */
  box: Box;
  isInside: boolean;
}

export interface Surroundings {
  plot: Box;
  /** What stands in the plot already. */
  texts: readonly Box[];
  /** Values run to the right. */
  isLying: boolean;
  /** Labels run upwards. */
  isVertical: boolean;
  settings: DataLabelSettings;
  /** What the plot says of the place: how far it lies from the mark, or null where the label has no room. */
  shiftOf?(label: Label, ink: Size): Point | null | undefined;
}
