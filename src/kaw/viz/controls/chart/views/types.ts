/** What a view does through the chart control. */
import type { PropertyTree } from '../../../framework/core/options.ts';

export interface ChartCallbacks {
  vizProperties(...given: any[]): any;
  vizCss(...given: any[]): any;
  vizCssProperty(...given: any[]): any;
  vizOn(name: string, handler: EngineListener): any;
  vizType(...given: any[]): any;
  selectedPropertyZone(...given: any[]): any;
  vizData(...given: any[]): any;
}

export interface ViewOptions {
  type?: string | null;
  useBuiltInPropertyZoneInteraction?: boolean;
  useDefaultChartSizeForTrellis?: boolean;
}

/** What a property query or change is about: style rules, or the tree of properties. */
export interface StyleQuery {
  css?: { selector: string | string[]; properties?: string[]; value?: string };
  properties?: PropertyTree;
}

/** What the engine's charts tell. */
export interface EngineEvent {
  name?: string;
  type?: string;
  data?: any;
  [detail: string]: unknown;
}

export type EngineListener = (event: EngineEvent) => void;

/** Listeners of the engine's charts, by names such as "initialized.titleEditor". */
export type EventMap = Record<string, EngineListener>;
