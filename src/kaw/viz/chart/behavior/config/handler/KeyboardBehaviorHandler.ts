import type { KeyEventName, LogicalEvent } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { ElementId } from '../../../components/accessibility/types.ts';
import CategoryAxisZone from '../keyboard/CategoryAxisZone.ts';
import DataPointZone from '../keyboard/DataPointZone.ts';
import FocusMark from '../keyboard/FocusMark.ts';
import type { FocusZone, FoundId } from '../keyboard/FocusZone.ts';
import KeyboardFocus, { type KeyPress } from '../keyboard/KeyboardFocus.ts';
import LegendZone from '../keyboard/LegendZone.ts';
import RadarAxisZone from '../keyboard/RadarAxisZone.ts';
import TimeAxisZone from '../keyboard/TimeAxisZone.ts';
import Zones, { type ZoneNumber } from '../keyboard/Zones.ts';

const DIRECTIONS = {
  uparrow: 'up',
  downarrow: 'down',
  leftarrow: 'left',
  rightarrow: 'right',
} as const;

/** How long an element looks pressed, in milliseconds. */
const PRESS_TIME = 100;

/**
 * Makes a chart operable by keys: the tab key moves between its zones, the arrows within one, and
 * enter and space click. A key that does nothing here keeps its default action.
 */
export class KeyboardBehaviorHandler {
  /** Of the present drawing; made at the first key. */
  private _zones?: FocusZone[];
  /** The focus of the time when something else took the keys, such as the popover of a point. */
  private _left?: { number: ZoneNumber; id: FoundId };
  private readonly _releases = new Set<ReturnType<typeof setTimeout>>();

  /** Beyond the first and the last zone the focus leaves the chart. */
  tab(event: LogicalEvent<'tab'>, service: InteractionService): void {
    const pressed = keyOf(event);
    const { shiftKey, ctrlKey } = pressed;
    const current = service.getStatus('tabOrder') ?? 0;
    const zones = this._zonesOf(service);
    const ahead = shiftKey
      ? zones.filter(({ number }) => number < current).reverse()
      : zones.filter(({ number }) => number > current);

    if (ahead.some((zone) => enter(service, zone, { ctrlKey }))) {
      pressed.preventDefault();
    } else {
      this.leave(event, service);
    }
  }

  navigateByArrow(event: LogicalEvent<keyof typeof DIRECTIONS>, service: InteractionService): void {
    const pressed = keyOf(event);
    const { altKey, ctrlKey } = pressed;
    const direction = DIRECTIONS[event.name];
    const key = { direction, ctrlKey };
    const zone = this._currentZone(service) ?? this._comeBack(service, key);
    if (!zone) {
      return;
    }
    const from = zone.focusedId();
    const following = (id: ElementId) => zone.nextId(id, direction, altKey);

    pressed.preventDefault();
    if (from === null || from === undefined) {
      enter(service, zone, key);
      return;
    }
    if (KeyboardFocus.put(service, zone, following(from), key, following)) {
      return;
    }

    // the search may have scrolled the focus away, and new data may have ended it
    const isKept = zone.focusedId() === from && zone.find(from);
    if (!isKept && !KeyboardFocus.put(service, zone, from, key)) {
      enter(service, zone, key);
    }
  }

  activateFocused(event: LogicalEvent<'enter' | 'space'>, service: InteractionService): void {
    const pressed = keyOf(event);
    const key = { ctrlKey: pressed.ctrlKey };
    const zone = this._currentZone(service);
    const element = zone?.focusedElement();
    if (!zone || !element) {
      return;
    }

    const selects = service.getProperties().get('interaction.selectability.plotStdSelection');
    if (zone.number === Zones.DATA_POINTS && selects) {
      FocusMark.remove(service, false);
    }
    pressed.preventDefault();

    // from now on, since a listener of the click may end the chart
    const release = setTimeout(() => {
      this._releases.delete(release);
      KeyboardFocus.fire(service, 'up', element, key);
    }, PRESS_TIME);
    this._releases.add(release);

    KeyboardFocus.fire(service, 'click', element, key);
    if (this._releases.has(release)) {
      KeyboardFocus.fire(service, 'down', element, key);
    }
  }

  leave(_event: unknown, service: InteractionService): void {
    const zone = this._currentZone(service);
    if (zone) {
      this._left = { number: zone.number, id: zone.focusedId() };
      KeyboardFocus.leave(service);
    }
  }

  /** The navigators know one drawing, and with it the chart may have ceased to take keys. */
  rendered(event: unknown, service: InteractionService): void {
    const properties = service.getProperties();

    this._dropZones();
    if (!service.getStatus('tabOrder')) {
      return;
    }
    if (
      properties.get('interaction.enableKeyboard') &&
      !properties.get('interaction.noninteractiveMode')
    ) {
      this.moved(event, service);
    } else {
      KeyboardFocus.leave(service);
    }
  }

  /** After a scroll or zoom the focused element may be another one, have another shape, or be gone. */
  moved(_event: unknown, service: InteractionService): void {
    for (const zone of this._zones ?? []) {
      zone.forgetElements();
    }
    const zone = this._currentZone(service);
    if (zone) {
      KeyboardFocus.restore(service, zone);
    }
  }

  unloaded(_event: unknown, service: InteractionService): void {
    this._dropZones();
    for (const release of this._releases) {
      clearTimeout(release);
    }
    this._releases.clear();
    if (service.getStatus('tabOrder')) {
      KeyboardFocus.forget(service);
    }
  }

  private _dropZones(): void {
    for (const zone of this._zones ?? []) {
      zone.destroy();
    }
    this._zones = undefined;
  }

  private _currentZone(service: InteractionService): FocusZone | undefined {
    const current = service.getStatus('tabOrder');
    return current && this._zonesOf(service).find(({ number }) => number === current);
  }

  private _comeBack(service: InteractionService, key: KeyPress): FocusZone | undefined {
    const zone = this._zonesOf(service).find(({ number }) => number === this._left?.number);
    return zone && KeyboardFocus.put(service, zone, this._left?.id, key) ? zone : undefined;
  }

  private _zonesOf(service: InteractionService): FocusZone[] {
    return (this._zones ??= [
      new DataPointZone(service),
      axisZoneOf(service),
      new LegendZone(service),
      new CategoryAxisZone(service, 'categoryAxis2'),
    ]);
  }
}

/** A key that a handler has made up has no modifiers. */
function keyOf({ data: { originalEvent } }: LogicalEvent<KeyEventName>): KeyboardEvent {
  return originalEvent instanceof KeyboardEvent ? originalEvent : new KeyboardEvent('keydown');
}

function axisZoneOf(service: InteractionService): FocusZone {
  const type = service._getRenderType();

  if (type.includes('timeseries')) {
    return new TimeAxisZone(service);
  }
  return type.includes('radar')
    ? new RadarAxisZone(service)
    : new CategoryAxisZone(service, 'categoryAxis');
}

/** Answers whether the zone has taken the focus. */
function enter(service: InteractionService, zone: FocusZone, key: KeyPress): boolean {
  const following = (id: ElementId) => zone.nextId(id, 'right', false);
  return zone.hasElements() && KeyboardFocus.put(service, zone, zone.firstId(), key, following);
}

export default KeyboardBehaviorHandler;
