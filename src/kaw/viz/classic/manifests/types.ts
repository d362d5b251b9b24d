/** Chart types, modules and feed sets as they are declared. A null takes away what the base gives. */

import type { CrosstableFeedDefinition } from '../../framework/chartmodel/feed/Feed.ts';
import type { CategoryEntry } from '../../framework/common/template/Category.ts';
import type { PropertyTree } from '../../framework/core/options.ts';
import type { ModuleFactory } from '../modules/contract.ts';
import type { ZoneFunction } from '../util/feedingZones/types.ts';

type Nullable<T> = { [Key in keyof T]?: T[Key] | null };

export type ChartFeedDefinition = CrosstableFeedDefinition;

export interface FeedsManifest extends CategoryEntry {
  feeds: ChartFeedDefinition[];
}

export interface PropertyDefinition {
  /** The name in the map of definitions, unless another is given. */
  name?: string;
  supportedValueType?: string;
  /** The definitions of an "Object"; else the values that are allowed. */
  supportedValues?: PropertyDefinitions | readonly unknown[] | string | null;
  defaultValue?: unknown;
  description?: string;
  example?: string;
  /** False hides the property from those who set up charts. */
  isExported?: boolean;
  /** A hidden property that may be set all the same, to any value. */
  uncheck?: boolean;
  updatable?: boolean;
  /** The classes whose styles set the property, and the style properties that do. */
  cssClass?: string | readonly string[];
  cssStyle?: string;
}

export type PropertyDefinitions = Record<string, PropertyDefinition | null>;

export type StyleProperties = Record<string, string>;

export interface ModuleManifest extends CategoryEntry {
  /** One of the module types. */
  type?: string;
  /** "SVG" unless told otherwise, "DIV" or "NONE". */
  renderto?: string;
  name?: string;
  description?: string;
  datastructure?: string;
  properties?: PropertyDefinitions | null;
  /** From each event to what it tells. */
  events?: Record<string, string | null> | null;
  /** A set of feeds with changes to it, or feeds of the module's own. */
  feeds?:
    | { id?: string; configure?: Record<string, Partial<ChartFeedDefinition> | null> | null }
    | ChartFeedDefinition[]
    | null;
  /** The styles that the module asks for, from a chain of classes such as ".v-title". */
  css?: Record<string, { description?: string; value: StyleProperties } | null> | null;
  configure?: PropertyTree | null;
  fn?: ModuleFactory | null;
}

export interface ModuleConfiguration {
  /** The member of the chart's properties that the module gets. */
  propertyCategory?: string;
  properties?: PropertyTree | null;
  propertiesOverride?: PropertyTree | null;
  description?: string;
  /** The sibling that a controller drives. */
  clientID?: string;
}

/** A module of a chart type, with the modules that it holds. */
export interface ModuleNode {
  id?: string;
  configure?: ModuleConfiguration | null;
  /** The analysis axes and measure groups that the module gets, counted from 1. */
  data?: { aa?: number[]; mg?: number[] } | null;
  modules?: Record<string, ModuleNode | null> | null;
}

/** Hands what the source's getter answers to the target's setter. Modules are named by their paths. */
export interface AttributeDependency {
  sourceModule: string;
  source: string;
  targetModule: string;
  target: string;
}

/** Has the target's operation listen to the source. */
export interface EventDependency {
  sourceModule: string;
  type: string;
  targetModule: string;
  listener: string;
}

export interface VizManifest extends CategoryEntry {
  /** The key of the name's text. */
  name?: string;
  isBuiltIn?: boolean;
  /** Whether the type draws from a cross table alone. */
  legacyDataAdapter?: boolean;
  dataModel?: string;
  modules?: Record<string, ModuleNode | null>;
  feeds?: Record<string, Partial<ChartFeedDefinition> | null> | null;
  dependencies?: Nullable<{
    attributes: (AttributeDependency | null)[];
    events: (EventDependency | null)[];
  }>;
  /** The properties that take the least and the greatest value of a measure feed. */
  dataScale?: Record<string, { minValue: string[]; maxValue: string[] }> | null;
  /** The property categories of the axes. */
  valueAxis?: string[] | null;
  categoryAxis?: string[] | null;
  /** Finds where fields can be dropped, in place of the engine. */
  feedingZone?: ZoneFunction;
  acceptPartialValidation?: boolean;
}

/** What a module of manifests declares, with all that it builds on. */
export interface ManifestBundle {
  viz: VizManifest[];
  module: ModuleManifest[];
  feeds: FeedsManifest[];
}
