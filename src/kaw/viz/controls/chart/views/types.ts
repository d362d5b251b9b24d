import type { PropertyTree } from '../../../framework/core/options.ts';
import type { PropertyQuery, PropertyUpdate } from '../adapters/PropertyAdapter.ts';
import type { Chart } from '../Chart.ts';

/** What a view does through the chart control. */
export type ChartCallbacks = Pick<
  Chart,
  | 'vizProperties'
  | 'vizCss'
  | 'vizCssProperty'
  | 'vizOn'
  | 'vizType'
  | 'selectedPropertyZone'
  | 'vizData'
>;

export interface ViewOptions {
  type?: string | null;
  useBuiltInPropertyZoneInteraction?: boolean;
  useDefaultChartSizeForTrellis?: boolean;
}

/** What a property query or change is about: style rules, or the tree of properties. */
export interface StyleQuery {
  css?: { selector: string | string[]; properties?: readonly string[]; value?: string };
  properties?: PropertyTree;
}

/** Asks for styles, for fields of some parts, or without either for all properties. */
export type PropertyRequest = StyleQuery & Partial<PropertyQuery>;

export type PropertyChange = StyleQuery & Partial<PropertyUpdate>;

/** A value axis, by its zone or its name. */
export type AxisZone = { name?: string } | string | null;

/** What the engine's charts tell. */
export interface EngineEvent {
  name?: string;
  type?: unknown;
  // biome-ignore lint/suspicious/noExplicitAny: each event tells something else
  data?: any;
}

export type EngineListener = (event: EngineEvent) => void;

/** Listeners of the engine's charts, by names such as "initialized.titleEditor". */
export type EventMap = Record<string, EngineListener>;
