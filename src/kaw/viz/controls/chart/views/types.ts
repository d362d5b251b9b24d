/** What a view does through the chart control. */
export interface ChartCallbacks {
  vizProperties(...given: any[]): any;
  vizCss(...given: any[]): any;
  vizCssProperty(...given: any[]): any;
  vizOn(name: string, handler: (event: any) => void): any;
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
  properties?: Record<string, any>;
}

/** Listeners of the engine's charts, by names such as "initialized.titleEditor". */
export type EventMap = Record<string, (event: any) => void>;
