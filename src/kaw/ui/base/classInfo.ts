/**
 * How a class is declared: the record given to `declareClass` (native classes) and to `extend`
 * (authors outside), with the blocks for properties, aggregations, associations and events.
 */
import type { BaseObject } from './BaseObject.ts';

/** Any class below the root class, abstract ones included. */
export type ObjectClass<T extends BaseObject = BaseObject> = (abstract new (
  // biome-ignore lint/suspicious/noExplicitAny: subclasses have arguments of their own
  ...args: any[]
) => T) &
  Pick<typeof BaseObject, 'getMetadata' | 'extend'>;

/** Stands for a renderer where it is declared: what it renders must be of the declaring class. */
type RendererDeclaration<Instance> =
  // biome-ignore lint/suspicious/noExplicitAny: authors write renderers without types
  | { render?: (rm: any, control: Instance, ...further: never[]) => void; [member: string]: any }
  // biome-ignore lint/suspicious/noExplicitAny: authors write renderers without types
  | ((rm: any, control: Instance) => void)
  | string
  | null;

// biome-ignore lint/suspicious/noExplicitAny: the members of a class that is made at run time
export interface ClassInfo<Instance = any> {
  /** A text names the file that has it, which only components know how to read. */
  metadata?: MetadataBlock | string;
  /** Elements only: the renderer, its render function, or the name of the renderer's module. */
  renderer?: RendererDeclaration<Instance>;
  /** `extend` only: the constructor function. Further members become members of the instances. */
  // biome-ignore lint/suspicious/noExplicitAny: the members of a class that is made at run time
  [member: string]: any;
}

/**
 * Hidden settings are a matter of the class itself: they get no accessors, and neither `new` nor the
 * bind operations take them. Reach them by `getAggregation('_icon')` and the like.
 */
export type Visibility = 'public' | 'visible' | 'hidden';

export interface MetadataBlock {
  /** The base class; `declareClass` and `extend` know it already. */
  baseType?: ObjectClass | string;
  abstract?: boolean;
  final?: boolean;
  deprecated?: boolean;
  /** Kind of class, handed down: "object", "element", "control", "component", … */
  stereotype?: string;
  /** Names of the interfaces that the class implements. */
  interfaces?: string[];
  publicMethods?: string[];

  /** Dotted name of the library that owns the class. */
  library?: string;
  /** A text stands for a declaration with this type. */
  properties?: Record<string, PropertyDeclaration | string>;
  /** The aggregation that takes children given without a name. */
  defaultAggregation?: string;
  aggregations?: Record<string, AggregationDeclaration | string>;
  associations?: Record<string, AssociationDeclaration | string>;
  events?: Record<string, EventDeclaration>;
  designtime?: string | boolean;
  dnd?: boolean | { draggable?: boolean; droppable?: boolean };
  __version?: number;

  /** Components: their manifest, or "json" for the file beside the class. */
  manifest?: object | 'json';
  /** Components of old: what others say in their manifest. */
  rootView?: object | string | null;
  routing?: object;
}

export interface SettingDeclaration {
  type?: string;
  visibility?: Visibility;
  deprecated?: boolean;
}

export interface PropertyDeclaration extends SettingDeclaration {
  /** Name of the data type: "string", "int[]", "kaw.m.ButtonType". Absent: "string". */
  type?: string;
  /** Absent: the default value of the type. */
  defaultValue?: unknown;
  group?: string;
  /** Adds bind<Name> and unbind<Name>. */
  bindable?: boolean | 'bindable';
}

export interface AggregationDeclaration extends SettingDeclaration {
  /** Name of the class or interface of the children. Absent: "kaw.ui.core.Control". */
  type?: string;
  /** Data types that are accepted beside the class. */
  altTypes?: string[];
  /** False for 0..1; absent for 0..n. */
  multiple?: boolean;
  singularName?: string;
  /** Adds bind<Name> and unbind<Name>. */
  bindable?: boolean | 'bindable';
  /** The class that is made from a plain settings object. */
  defaultClass?: ObjectClass;
  /** It may be bound without template or factory: the class makes the children itself. */
  _doesNotRequireFactory?: boolean;
  /** The children live in an aggregation of another object that this one owns. */
  forwarding?: ForwardingDeclaration;
  dnd?: boolean | { draggable?: boolean; droppable?: boolean; layout?: string };
}

export interface ForwardingDeclaration {
  /** Suffix of the target's id (with its hyphen), or … */
  idSuffix?: string;
  /** … the name of the method that answers the target. */
  getter?: string;
  /** The target's aggregation. */
  aggregation: string;
  /** The target's aggregation is bound in place of this one. */
  forwardBinding?: boolean;
}

export interface AssociationDeclaration extends SettingDeclaration {
  /** Name of the class of the associated objects. Absent: "kaw.ui.core.Control". */
  type?: string;
  /** True for 0..n; absent for 0..1. */
  multiple?: boolean;
  singularName?: string;
}

export interface EventDeclaration {
  allowPreventDefault?: boolean;
  /** The event goes on to the parents until a listener cancels the bubbling. */
  enableEventBubbling?: boolean;
  parameters?: Record<string, string | { type?: string }>;
  deprecated?: boolean;
  visibility?: Visibility;
}
