import EventDispatch from '../../base/EventDispatch.ts';
import type { ModuleContext, ModuleData, ResolvedModuleManifest } from '../../modules/contract.ts';
import GlobalConstants from '../../modules/GlobalConstants.ts';
import Supplement from '../../modules/Supplement.ts';

/** With a member for each event, which raises it. */
// biome-ignore lint/suspicious/noExplicitAny: raises the event of that name
type Events = Pick<EventDispatch, 'on'> & Record<string, any>;

/**
 * The base of what extensions draw in a flow's chart. A subclass draws in `render`, with the size, the
 * properties and the data that it finds in its accessors.
 */
export abstract class ExtensionGraphic extends Supplement {
  readonly _manifest: ResolvedModuleManifest;
  private _events: Events;
  private _colors?: readonly string[];
  private _data: ModuleData;

  constructor(manifest: ResolvedModuleManifest, context: ModuleContext) {
    super(manifest, context);
    this._manifest = manifest;
    this._events = new EventDispatch(Object.keys(manifest.events ?? {}));
    this.init();
  }

  /** Runs at the end of the construction. */
  init(): void {}

  feeds(): ResolvedModuleManifest['feeds'] {
    return this._manifest.feeds;
  }

  // Accessors, which read without an argument

  data(): ModuleData;
  data(adapter: unknown): this;
  data(...given: [unknown?]): unknown {
    if (given.length === 0) {
      return this._data;
    }
    [this._data] = given;
    return this;
  }

  dispatch(): Events;
  dispatch(dispatcher: Events): this;
  dispatch(dispatcher?: Events): Events | this {
    if (!dispatcher) {
      return this._events;
    }
    this._events = dispatcher;
    return this;
  }

  /** What has been set here goes before the property. */
  colorPalette(): readonly string[];
  colorPalette(colors: readonly string[]): this;
  colorPalette(colors?: readonly string[]): readonly string[] | this {
    if (!colors) {
      return (
        this._colors ?? this.properties()?.colorPalette ?? GlobalConstants.COLOR.KAWColorSingleAxis
      );
    }
    this._colors = colors;
    return this;
  }
}

export default ExtensionGraphic;
