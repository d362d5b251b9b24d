import type { ChartFeedDefinition } from '../binding/types.ts';
import type Selection from '../common/svg/Selection.ts';
import type { PropertyTree } from '../core/options.ts';
import type ElementAdapter from './ElementAdapter.ts';

export interface ElementFeed extends ChartFeedDefinition {
  /** "colorScale" lets the feed's scale give the element its palette. */
  scaleType?: string;
}

/** How an element draws. Its functions are called on an adapter, which gives them size and data. */
export interface ElementImplementation {
  render(this: ElementAdapter, selection: Selection): void;
  /** Defaults of the properties under its category. */
  _properties?: PropertyTree;
  /** The events that it fires: a list of names, or a record with them as keys. */
  _dispatch?: readonly string[] | Record<string, unknown>;
  _colorPalette?: readonly string[];
  [operation: string]: unknown;
}

export interface ElementDefinition {
  /** Names the kind of element. The engine draws a title and a colour legend itself. */
  id: string;
  name?: string;
  /** The descriptions of its properties, by name. */
  properties?: PropertyTree;
  bindings?: readonly ElementFeed[];
  implementation?: ElementImplementation;
}

const BUILT_IN = new Map<string, 'title' | 'legend'>([
  ['kaw.viz.chart.elements.Title', 'title'],
  ['kaw.viz.modules.title', 'title'],
  ['kaw.viz.chart.elements.ColorLegend', 'legend'],
  ['kaw.viz.modules.legend', 'legend'],
]);

/** One part of a flow's chart. */
export class FlowElement {
  readonly elementDefinition: ElementDefinition;
  readonly properties: PropertyTree;
  /** Set for the parts that the engine draws. */
  readonly builtIn?: 'title' | 'legend';

  constructor(definition: ElementDefinition) {
    this.elementDefinition = definition;
    this.properties = { ...definition.properties };
    this.builtIn = BUILT_IN.get(definition.id);
  }
}

export default FlowElement;
