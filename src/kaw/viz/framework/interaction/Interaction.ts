import type { FeedScales } from '../scale/types.ts';
import type { LogicalEvent, Route } from './ActionItem.ts';
import type Behavior from './Behavior.ts';
import BehaviorManager from './BehaviorManager.ts';
import type { InteractionOptions } from './InteractionService.ts';
import InteractionService from './InteractionService.ts';

/** The routes of one logical event. Those for the chart's own type run in place of the general ones. */
interface Routes {
  own: Route[];
  general: Route[];
}

const BEHAVIOR_TYPE = 'interaction.behaviorType';

/** Picks the behaviour of one chart, and takes the events of its parts and handlers to it. */
export class Interaction {
  readonly service: InteractionService;

  private readonly _isEnabled: boolean;
  private _behavior?: Behavior;
  private _behaviorId?: string;
  private readonly _routes = new Map<string, Routes>();

  constructor(options: InteractionOptions) {
    this._isEnabled = options.enabled ?? true;
    this.service = new InteractionService(options, (event) => this._route(event));
    options.rootNode.style('cursor', 'default');

    const properties = this.service.getProperties();
    if (!properties.has(BEHAVIOR_TYPE)) {
      properties.add(BEHAVIOR_TYPE, { defaultValue: null });
    }
  }

  /** Called after every drawing. */
  initialize(): void {
    this.initializeBehavior();
    this.service.fireEvent('afterChartRendered');
  }

  /** Takes the customization's behaviour, else the one that the chart names, else the default. */
  initializeBehavior(): void {
    const status = this.service.getStatusManager();
    const id = [
      `${status.get('chartAppId')}-${status.get('customizationsId')}`,
      this.service.getProperties().get<string>(BEHAVIOR_TYPE),
      'default',
    ].find(BehaviorManager.has);

    if (id && id !== this._behaviorId) {
      this._unload();
      this._load(id);
    }
  }

  fireEvent(name: string, data?: object, useDefault?: boolean): void {
    this.service.fireEvent(name, data, useDefault);
  }

  _fireExternalEvent(name: string, payload?: unknown): void {
    this.service.fireExternalEvent(name, payload);
  }

  _setScales(scales: FeedScales): void {
    this.service._scales = scales;
  }

  destroy(): void {
    this._unload();
    this.service.destroy();
  }

  private _load(id: string): void {
    this._behavior = BehaviorManager.get(id)!.clone();
    this._behaviorId = id;

    for (const route of [...this._behavior.getAllActions().values()].flatMap((it) => it.routes)) {
      const { name, supportedChartTypes } = route.trigger;
      const routes = this._routes.get(name) ?? { own: [], general: [] };

      if ((supportedChartTypes ?? '*') === '*') {
        routes.general.push(route);
      } else if ([supportedChartTypes].flat().includes(this.service._getChartType())) {
        routes.own.push(route);
      }
      this._routes.set(name, routes);
    }
    this.service.fireEvent('afterBehaviorLoaded');
  }

  private _unload(): void {
    this.service.fireEvent('beforeBehaviorUnloaded');
    this._behavior?.destroy();
    this._behavior = this._behaviorId = undefined;
    this._routes.clear();
  }

  private _route({ useDefault, ...event }: LogicalEvent): void {
    const routes = this._routes.get(event.name);

    if (routes && (this._isEnabled || event.name === 'afterBehaviorLoaded')) {
      for (const route of useDefault || routes.own.length === 0 ? routes.general : routes.own) {
        route.run(event, this.service);
      }
    }
  }
}

export default Interaction;
