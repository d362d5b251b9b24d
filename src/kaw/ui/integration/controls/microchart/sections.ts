/** The "chart" of a list item or a numeric header. Which members count depends on the type. */
import type { ValueColor } from '../../../../m/library.ts';
import type { Bindable } from '../../manifest.ts';

type Amount = Bindable<number>;
type Caption = Bindable<string>;

/** The entries themselves, or one for each entry of the list at the path. */
export type Entries<Entry> = Entry[] | { path?: string; template?: Entry };

export interface ChartSection
  extends Bullet,
    StackedBar,
    HarveyBall,
    Line,
    Radial,
    Column,
    Corners {
  type?: string;
  color?: Bindable<ValueColor>;
  size?: Bindable<'S' | 'Responsive'>;
  displayValue?: Caption;
  visible?: Bindable<boolean>;
}

export interface Amounted {
  value?: Amount;
  displayValue?: Caption;
  color?: Bindable<string>;
}

export interface Bar extends Amounted {
  legendTitle?: Caption;
}

export interface Point {
  x?: Amount;
  y?: Amount;
}

export interface LineSection {
  color?: Bindable<string>;
  showPoints?: Bindable<boolean>;
  lineType?: Bindable<string>;
  points?: Entries<Point>;
}

export interface Corners {
  leftTopLabel?: Caption;
  leftBottomLabel?: Caption;
  rightTopLabel?: Caption;
  rightBottomLabel?: Caption;
}

interface Bullet {
  value?: Amount;
  minValue?: Amount;
  maxValue?: Amount;
  target?: Amount;
  scale?: Caption;
  thresholds?: Amounted[];
}

interface StackedBar {
  bars?: Bar[];
  displayZeroValue?: Bindable<boolean>;
}

interface HarveyBall {
  total?: Amount;
  totalScale?: Caption;
  fraction?: Amount;
  fractionScale?: Caption;
  fractionLabel?: Caption;
}

interface Line {
  minXValue?: Amount;
  maxXValue?: Amount;
  minYValue?: Amount;
  maxYValue?: Amount;
  threshold?: Amount;
  points?: Entries<Point>;
  lines?: Entries<LineSection>;
}

interface Radial {
  percentage?: Amount;
  showPercentageSymbol?: Bindable<boolean>;
}

interface Column {
  allowColumnLabels?: Bindable<boolean>;
  columns?: Entries<Amounted & { label?: Caption }>;
}
