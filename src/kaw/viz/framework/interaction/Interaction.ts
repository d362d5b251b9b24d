import pointerInUse from '../common/util/pointerInUse.ts';
import Runtime, { type RuntimeOptions } from '../core/Runtime.ts';
import type { PropertyDefinition } from '../property/PropertyManager.ts';
import type { FeedScales } from '../scale/types.ts';
import type BaseMonitor from './BaseMonitor.ts';
import type Behavior from './Behavior.ts';
import BehaviorManager from './BehaviorManager.ts';
import Constants from './Constants.ts';
import DesktopMonitor from './DesktopMonitor.ts';
import type { FiredEvent } from './events.ts';
import type { InteractionOptions } from './InteractionService.ts';
import InteractionService from './InteractionService.ts';
import inputEventTypes from './inputEventTypes.ts';
import MobileMonitor from './MobileMonitor.ts';
import Router from './Router.ts';

const BEHAVIOR_TYPE = 'interaction.behaviorType';
const MODE = 'interaction.selectability.mode';
const MODES = ['INCLUSIVE', 'EXCLUSIVE', 'NONE', 'SINGLE', 'MULTIPLE'];

/** The behaviour that a chart runs: its own clone of a registered one. */
interface Loaded {
  id: string;
  behavior: Behavior;
  router: Router;
}

/** Picks the behaviour of one chart, and takes the user's input and the events of its parts to it. */
export class Interaction {
  readonly service: InteractionService;
  /** Routes an event of one of the chart's parts. */
  readonly fireEvent: InteractionService['fireEvent'];

  private readonly _isEnabled: boolean;
  private readonly _isStandalone: boolean;
  private _loaded?: Loaded;
  /** One for the mouse and the keys, and one for fingers. */
  private _monitors: readonly BaseMonitor[] = [];
  private _endFollowing?: () => void;
  /** Any handler or listener may end the chart, also in the middle of a drawing. */
  private _isDestroyed = false;

  /** Without a runtime it stands alone, on one of its own, which it puts into the options. */
  constructor(
    options: Omit<InteractionOptions, 'runtime'> & RuntimeOptions & { runtime?: Runtime },
  ) {
    this._isEnabled = options.enabled ?? true;
    this._isStandalone = !options.runtime;
    options.runtime ??= Runtime._create(options);
    this.service = new InteractionService(
      { ...options, runtime: options.runtime },
      this._isStandalone,
    ).on('fire', (event) => this._logicEventHandler(event));
    this.fireEvent = this.service.fireEvent.bind(this.service);

    options.rootNode.style('cursor', 'default');
    this._defineProperties();
  }

  /** Called after every drawing. */
  initialize(): void {
    this.service._raiseLayers();
    this.initializeBehavior();
    this._initializeMonitor();
    if (this._isStandalone) {
      this.fireEvent('standAloneInitialized');
    }
    this.fireEvent('afterChartRendered');
  }

  /** Takes the customization's behaviour, else the one that the chart names, else the default. */
  initializeBehavior(): void {
    const status = this.service.getStatusManager();
    const id = [
      `${status.get('chartAppId')}-${status.get('customizationsId')}`,
      this.service.getProperties().get<string>(BEHAVIOR_TYPE),
      Constants.BEHAVIOR.DEFAULT_BEHAVIOR_ID,
    ].find((candidate) => BehaviorManager.has(candidate));

    if (id && id !== this._loaded?.id && !this._isDestroyed) {
      this._unload();

      const behavior = BehaviorManager.get(id).clone();
      this._loaded = { id, behavior, router: new Router(behavior, this.service) };
      this.fireEvent('afterBehaviorLoaded');
    }
  }

  /** Of both monitors, whether or not the chart has one. */
  getMonitorEventTypes(): string[] {
    return [...inputEventTypes.all];
  }

  _fireExternalEvent(name: string, payload?: unknown): void {
    this.service.fireExternalEvent(name, payload);
  }

  _setScales(scales: FeedScales): void {
    this.service._scales = scales;
  }

  destroy(): void {
    this._isDestroyed = true;
    this._destroyMonitor();
    this._unload();
    this.service.destroy();
  }

  private _defineProperties(): void {
    const properties = this.service.getProperties();

    if (this._isStandalone || properties.has(MODE)) {
      properties.add(MODE, { set: modeOrDefault });
    }
    properties.add(BEHAVIOR_TYPE, { defaultValue: null });
    // A drawn chart switches at once, so that the same update can set the new behaviour's properties.
    properties.watch(BEHAVIOR_TYPE, () => this._loaded && this.initializeBehavior());
    if (this._isStandalone) {
      properties.add('interaction.selectability.behavior', Constants.SELECTION_BEHAVIOR.DATAPOINT);
    }
  }

  /** A chart that is not interactive has no monitors, unless it is being designed. */
  private _initializeMonitor(): void {
    const properties = this.service.getProperties();
    const isStill =
      this._isDestroyed ||
      (properties.get('interaction.noninteractiveMode') &&
        properties.get(BEHAVIOR_TYPE) !== 'DesignTimeBehavior');

    if (isStill) {
      this._destroyMonitor();
    } else if (this._monitors.length === 0) {
      const root = this.service._rootNode;
      this._endFollowing = pointerInUse.follow(root.node);
      this._monitors = [DesktopMonitor, MobileMonitor].map((Monitor) =>
        new Monitor(root).setAllHandler((event) => this._logicEventHandler(event)),
      );
    }
    for (const monitor of this._monitors) {
      monitor.setProperties(properties.get<object>('interaction'));
    }
  }

  private _destroyMonitor(): void {
    this._endFollowing?.();
    for (const monitor of this._monitors) {
      monitor.destroy();
    }
    this._monitors = [];
  }

  private _logicEventHandler(event: FiredEvent): void {
    if (this._isEnabled || event.name === 'afterBehaviorLoaded') {
      this._loaded?.router.route(event);
    }
  }

  private _unload(): void {
    this.fireEvent('beforeBehaviorUnloaded');
    this._loaded?.behavior.destroy();
    this._loaded = undefined;
  }
}

function modeOrDefault(value: unknown, { defaultValue }: PropertyDefinition): unknown {
  return MODES.includes(String(value).toUpperCase()) ? value : defaultValue;
}

export default Interaction;
