import type { PropertyTree } from '../../framework/core/options.ts';
import type { Area } from '../chart/views/PropertyZone.ts';
import type {
  AxisZone,
  EngineListener,
  PropertyChange,
  PropertyRequest,
} from '../chart/views/types.ts';
import type ChartPart from '../chart/zones/ChartPart.ts';
import type { ChartData, DataPoint } from '../common/chartContents.ts';
import type { Series } from '../common/utils/InfoChartUtil.ts';

/** What the controls around a chart ask of the chart itself, through its definition. */

export interface ChartRequests {
  /** "info/…" or "viz/…". */
  getType(): string;
  getSize(): { width: number; height: number };
  setSize(size: { width?: number; height?: number }): void;
  getDataset(): ChartData | null;
  setDataset(data: ChartData): void;
  /** Whether the chart shows placeholders in place of data. */
  isFakeChart(): boolean;

  getTitleText(): string;
  setTitleText(text: string): void;
  /** "auto" while the title is made of the feeds, else "manual". */
  getTitleMode(): string;
  setTitleMode(mode: string): void;
  /** The corners of the title, or none. */
  getTitleZone(): Area;

  getProperties(): PropertyTree | undefined;
  setProperties(properties: PropertyTree): void;
  /** With property zones it answers the values of their fields, without them all properties. */
  queryProperties(request?: PropertyRequest): PropertyTree | null | undefined;
  updateProperties(request: PropertyChange): void;
  getPropertyZones(): ChartPart[];
  setPropertyZones(zones: ChartPart[]): void;
  /** What the colours of an info chart stand for, by name; null without them. */
  getSeries(): Series | null;
  /** That of the first data point with these members. */
  getShownColor(members: Record<string, unknown>): string | undefined;
  /** Opens the settings of the value axis that the zone names. */
  setAxisScale(zone?: AxisZone): void;

  /** The selected data points. */
  getSelection(): DataPoint[];
  /** Their boxes in the window. A point that is not drawn leaves a hole. */
  getDataPointsPosition(points: readonly DataPoint[]): DOMRect[];

  /** The name is the event's type, a point and a name of the listener's own. Selected zones count, too. */
  on(name: string, listener: EngineListener): void;
  off(name: string): void;
}

export type RequestName = keyof ChartRequests;

/** One request on its way. The chart writes its answer. */
export interface ChartRequest {
  name: RequestName;
  given: unknown[];
  answer?: unknown;
}

const REQUESTS: readonly RequestName[] = [
  'getType',
  'getSize',
  'setSize',
  'getDataset',
  'setDataset',
  'isFakeChart',
  'getTitleText',
  'setTitleText',
  'getTitleMode',
  'setTitleMode',
  'getTitleZone',
  'getProperties',
  'setProperties',
  'queryProperties',
  'updateProperties',
  'getPropertyZones',
  'setPropertyZones',
  'getSeries',
  'getShownColor',
  'setAxisScale',
  'getSelection',
  'getDataPointsPosition',
  'on',
  'off',
];

export default REQUESTS;
