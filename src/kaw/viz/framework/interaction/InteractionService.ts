import type DataModel from '../chartmodel/DataModel.ts';
import type DataModelManager from '../chartmodel/DataModelManager.ts';
import type Selection from '../common/svg/Selection.ts';
import type Runtime from '../core/Runtime.ts';
import type { View, ViewPart } from '../core/seams.ts';
import type EventDispatcher from '../event/EventDispatcher.ts';
import type PropertyManager from '../property/PropertyManager.ts';
import type { FeedScales } from '../scale/types.ts';
import type { LogicalEvent } from './ActionItem.ts';

export interface InteractionOptions {
  /** A disabled interaction tells its behaviour only that it has been loaded. */
  enabled?: boolean;
  runtime: Runtime;
  chartView: View;
  chartType: string;
  dataModelManager: DataModelManager;
  scales?: FeedScales;
  rootNode: Selection;
  toolTipContainer: HTMLElement;
  /** The container that the chart's user has given. */
  rootContainer: HTMLElement;
}

/**
 * The chart as the handlers of its behaviour see it. It holds the managers itself, since handlers are
 * told of the chart's end after the runtime has let go of them.
 */
export class InteractionService {
  _scales?: FeedScales;

  private readonly _options: InteractionOptions;
  private readonly _route: (event: LogicalEvent) => void;
  private readonly _propertyMgr: PropertyManager;
  private readonly _statusMgr: PropertyManager;
  private readonly _chartEvents: EventDispatcher;
  /** The handlers' working state, which the chart's components do not see. */
  private readonly _status = new Map<string, unknown>();

  constructor(options: InteractionOptions, route: (event: LogicalEvent) => void) {
    this._options = options;
    this._route = route;
    this._scales = options.scales;
    this._propertyMgr = options.runtime.propertyManager();
    this._statusMgr = options.runtime.statusManager();
    this._chartEvents = options.runtime.eventDispatcher();
  }

  /** Its handlers have run when the call returns. */
  fireEvent(name: string, data?: object, useDefault?: boolean): this;
  fireEvent(event: Pick<LogicalEvent, 'name' | 'data'>, useDefault?: boolean): this;
  fireEvent(first: string | Pick<LogicalEvent, 'name' | 'data'>, ...rest: any[]): this {
    const [name, data, useDefault] =
      typeof first === 'string' ? [first, ...rest] : [first?.name, first?.data, ...rest];

    if (typeof name === 'string') {
      this._route({ name, data: data ?? {}, useDefault });
    }
    return this;
  }

  /** Goes to the listeners of the chart's user. */
  fireExternalEvent(name: string, payload?: unknown): void {
    this._chartEvents.fire(name, payload);
  }

  getProperties(): Pick<PropertyManager, 'get' | 'has' | 'add' | 'watch'> {
    return this._propertyMgr;
  }

  getStatusManager(): Pick<PropertyManager, 'get' | 'set' | 'has' | 'add' | 'watch'> {
    return this._statusMgr;
  }

  getStatus<T = unknown>(key: string): T | undefined {
    return this._status.get(key) as T | undefined;
  }

  setStatus(key: string, value: unknown): this {
    this._status.set(key, value);
    return this;
  }

  removeStatus(key: string): void {
    this._status.delete(key);
  }

  getDataModel(): DataModel | null | undefined {
    return this._options.dataModelManager.getDataModel();
  }

  /** The part at a path of child names, such as "main.plot". */
  getModule(path: string): ViewPart | undefined {
    return path
      .split('.')
      .reduce<ViewPart | undefined>(
        (part, name) => part?.getChild?.(name)?.module,
        this._options.chartView,
      );
  }

  getRootContainer(): HTMLElement {
    return this._options.rootContainer;
  }

  _getChartType(): string {
    return this._options.chartType;
  }

  destroy(): void {
    this._status.clear();
  }
}

export default InteractionService;
