import type { Size } from '../../../ui/dom/Geometry.ts';
import type Selection from '../common/svg/Selection.ts';
import Constants from '../common/util/Constants.ts';
import EventDispatch from '../common/util/EventDispatch.ts';
import NameColorUtils from '../common/util/NameColorUtils.ts';
import type { PropertyTree } from '../core/options.ts';
import type Runtime from '../core/Runtime.ts';
import type PropertyManager from '../property/PropertyManager.ts';
import type { PlacedElement } from './Flow.ts';
import type { ElementDefinition, ElementFeed } from './FlowElement.ts';

/** What the chart application has handed to the view. */
export interface FlowData {
  dataModel: { _rawData?: unknown };
  /** Present where the chart has a data model. */
  scales?: Record<string, { _range?: readonly string[] } | null | undefined>;
}

/** The short names by which an implementation reads; writing to them is ignored. */
const READERS = {
  _colorPalette: 'colorPalette',
  _data: 'data',
  _width: 'width',
  _height: 'height',
  _properties: 'properties',
  _props: 'properties',
} as const;

/** One element of a flow in one chart: the object on which its implementation's functions run. */
export class ElementAdapter {
  declare readonly _colorPalette: readonly string[];
  declare readonly _data: unknown;
  declare readonly _width: number;
  declare readonly _height: number;
  declare readonly _properties: PropertyTree;
  declare readonly _props: PropertyTree;

  /** The implementation's. */
  declare render: (selection: Selection) => void;
  /** An element at an edge says how much room it wants. */
  declare getPreferredSize?: (available?: Size) => Partial<Size>;
  declare destroy?: () => void;

  readonly _runtime: Runtime;
  /** What is added through this view goes when the user's properties are replaced. */
  readonly _runtimePropsMgr: PropertyManager;
  readonly _originalProperties: PropertyManager;
  readonly _manifest: { readonly feeds: readonly ElementFeed[] };
  _originalDispatch?: EventDispatch;
  _originalData?: FlowData;
  _size: Size = { width: 0, height: 0 };

  private readonly _definition: ElementDefinition;

  constructor(runtime: Runtime, { element, propertyCategory, place }: PlacedElement) {
    const { _properties: defaults, _dispatch: events } = element.elementDefinition.implementation!;
    const feeds = () => this.feeds();

    this._runtime = runtime;
    this._definition = element.elementDefinition;
    this._originalProperties = runtime.propertyManager().proxy(propertyCategory);
    this._originalProperties.add(defaults);
    if (place !== 'center') {
      this._originalProperties.add({ layout: { position: place } });
    }
    this._runtimePropsMgr = runtime.propertyManager().proxy();
    this._runtimePropsMgr.flag(Constants.PROPERTY_FLAGS.CUSTOM);
    this._manifest = {
      get feeds() {
        return feeds();
      },
    };

    if (events) {
      this._originalDispatch = new EventDispatch(...ElementAdapter.eventsOf(this._definition));
    }
    for (const [name, reader] of Object.entries(READERS)) {
      Object.defineProperty(this, name, { get: () => this[reader](), set() {} });
    }
  }

  /** The adapter class that has the functions of this element's implementation. */
  static for({ implementation }: ElementDefinition): typeof ElementAdapter {
    const Adapter = class extends ElementAdapter {};
    const functions = Object.entries(implementation ?? {}).filter(
      ([, it]) => typeof it === 'function',
    );

    Object.assign(Adapter.prototype, Object.fromEntries(functions));
    return Adapter;
  }

  static eventsOf({ implementation }: ElementDefinition): string[] {
    const events = implementation?._dispatch ?? [];
    return Array.isArray(events) ? events : Object.keys(events);
  }

  get _dispatch(): EventDispatch | undefined {
    return this._originalDispatch;
  }

  set _dispatch(dispatch: EventDispatch | undefined) {
    this._originalDispatch = dispatch;
  }

  dispatch(): EventDispatch | undefined {
    return this._originalDispatch;
  }

  width(): number {
    return this._size.width;
  }

  height(): number {
    return this._size.height;
  }

  /** The data as it was given, or the data model where the chart has one. */
  data(): unknown {
    const { dataModel, scales } = this._originalData ?? {};
    return scales ? dataModel : dataModel?._rawData;
  }

  properties(): PropertyTree {
    return this._originalProperties.get<PropertyTree | undefined>() ?? {};
  }

  feeds(): readonly ElementFeed[] {
    return this._definition.bindings ?? [];
  }

  /** The element's own colours, else those that the chart has been given, else its colour scale's. */
  colorPalette(): readonly string[] {
    const own = this._definition.implementation?._colorPalette;
    if (own) {
      return own;
    }
    const standard = Constants.COLOR.KAWColorSingleAxis;
    const given = this._runtime.propertyManager().get<string[] | null>('plotArea.colorPalette');
    if (given && given !== (standard as readonly string[])) {
      return given.map((color) => NameColorUtils.convertColor(color));
    }

    const scales = this._originalData?.scales ?? {};
    const feed = this.feeds().find(({ id, scaleType }) => scaleType === 'colorScale' && scales[id]);
    return (feed && scales[feed.id]?._range) ?? standard;
  }
}

export default ElementAdapter;
