/*
 * Stores, per chart type, a trimmed form of its property tree together with two flags for title
 * and legend; `get` answers an unknown type with a fresh empty entry marked `isEmpty`, so callers
 * need not test for undefined.
 */
import type { PropertyTree } from './options.ts';

/** The properties of the chart types that extensions build out of flows. */

export interface ChartProperties {
  properties: PropertyTree;
  metadata: { extendTitle?: boolean; extendLegend?: boolean };
  isEmpty?: true;
}

const KEPT = ['defaultValue', 'readonly', 'serializable'];
const DESCRIBING = [...KEPT, 'supportedValueType', 'supportedValues', 'description'];
const entries = new Map<string, ChartProperties>();

const ChartPropertyRegistry = {
  /** Keeps of each property's description only what the property store needs. */
  register(
    chartType: string,
    properties: PropertyTree,
    metadata?: ChartProperties['metadata'],
  ): void {
    entries.set(chartType, {
      properties: filtered(properties) as PropertyTree,
      metadata: metadata ?? {},
    });
  },

  unregister(chartType: string): void {
    entries.delete(chartType);
  },

  get(chartType: string): ChartProperties {
    return entries.get(chartType) ?? { isEmpty: true, properties: {}, metadata: {} };
  },
};

function filtered(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) {
    return value;
  }
  const members = Object.entries(value);

  // An object counts as one property's description when every member name is in DESCRIBING;
  // otherwise it is a group and is walked deeper. So {visible: {defaultValue: true, description:
  // 'x'}} becomes {visible: {defaultValue: true}}.
  return Object.fromEntries(
    members.every(([name]) => DESCRIBING.includes(name))
      ? members.filter(([name]) => KEPT.includes(name))
      : members.map(([name, member]) => [name, filtered(member)]),
  );
}

export default ChartPropertyRegistry;
