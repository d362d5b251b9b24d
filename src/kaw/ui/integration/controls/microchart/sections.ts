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
  /** "Bullet", "StackedBar", "HarveyBall", "Line", "Radial" or "Column". */
  type?: string;
  /** Of the value. */
  color?: Bindable<ValueColor>;
  /** "Responsive" by default. */
  size?: Bindable<'S' | 'Responsive'>;
  /** Stands beside the chart. */
  displayValue?: Caption;
  /** True by default. */
  visible?: Bindable<boolean>;
}

export interface Amounted {
  /** The number. */
  value?: Amount;
  /** What is written for it. */
  displayValue?: Caption;
  /** "Good", "Critical", "Error", "Neutral", or a colour of CSS. */
  color?: Bindable<string>;
}

export interface Bar extends Amounted {
  /** Names the bar in the legend. */
  legendTitle?: Caption;
}

export interface Point {
  /** Along the line. */
  x?: Amount;
  /** Its height. */
  y?: Amount;
}

export interface LineSection {
  /** "Good", "Critical", "Error", "Neutral", or a colour of CSS. */
  color?: Bindable<string>;
  /** Whether each point has a mark. */
  showPoints?: Bindable<boolean>;
  /** As "Solid" or "Dashed". */
  lineType?: Bindable<string>;
  /** The points themselves, or one for each record of a list. */
  points?: Entries<Point>;
}

export interface Corners {
  /** Stands above the first value. */
  leftTopLabel?: Caption;
  /** Stands below the first value. */
  leftBottomLabel?: Caption;
  /** Stands above the last value. */
  rightTopLabel?: Caption;
  /** Stands below the last value. */
  rightBottomLabel?: Caption;
}

interface Bullet {
  /** The length of the bar. */
  value?: Amount;
  /** Where the scale begins. */
  minValue?: Amount;
  /** Where the scale ends. */
  maxValue?: Amount;
  /** The value to reach, which has a mark. */
  target?: Amount;
  /** Behind each number, as "M". */
  scale?: Caption;
  /** Values at which something changes. */
  thresholds?: Amounted[];
}

interface StackedBar {
  /** The parts of the bar. */
  bars?: Bar[];
  /** Whether parts of 0 are seen. */
  displayZeroValue?: Bindable<boolean>;
}

interface HarveyBall {
  /** The whole. */
  total?: Amount;
  /** Behind the whole, as "K". */
  totalScale?: Caption;
  /** The part that is filled. */
  fraction?: Amount;
  /** Behind the part, as "K". */
  fractionScale?: Caption;
  /** What is written for the part. */
  fractionLabel?: Caption;
}

interface Line {
  /** Where the width begins. */
  minXValue?: Amount;
  /** Where the width ends. */
  maxXValue?: Amount;
  /** Where the height begins. */
  minYValue?: Amount;
  /** Where the height ends. */
  maxYValue?: Amount;
  /** A height that has a line. */
  threshold?: Amount;
  /** The points themselves, or one for each record of a list. */
  points?: Entries<Point>;
  /** Several lines, each with its points. */
  lines?: Entries<LineSection>;
}

interface Radial {
  /** The part that is filled. */
  percentage?: Amount;
  /** Whether "%" stands behind the number. */
  showPercentageSymbol?: Bindable<boolean>;
}

interface Column {
  /** Whether each column has its label. */
  allowColumnLabels?: Bindable<boolean>;
  /** The columns themselves, or one for each record of a list. */
  columns?: Entries<Amounted & { label?: Caption }>;
}
