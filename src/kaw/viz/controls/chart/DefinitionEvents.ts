/*
 * Gathers change flags into one event for the host. While work is held, flags only pile up; the
 * next change told outside it sends them along with its own.
 */
import EventTypeConst from '../common/constants/EventTypeConst.ts';
import Event from '../common/events/Event.ts';
import type { ChangeFlags } from '../runtime/types.ts';
import type { Chart } from './Chart.ts';

/** What "vizDefinitionChanged" tells. */
interface DefinitionFlags extends ChangeFlags {
  vizPropertiesChanged?: boolean;
  vizCssChanged?: boolean;
  vizTitleChanged?: boolean;
}

const FLAGS = [
  'vizTypeChanged',
  'vizPropertiesChanged',
  'vizCssChanged',
  'feedingItemsChanged',
  'filterChanged',
  'vizTitleChanged',
] as const;

/** Tells the host what has changed in a chart. */
export class DefinitionEvents {
  private readonly _chart: Chart;
  private _pending: DefinitionFlags = {};
  private _isHeld = false;

  constructor(chart: Chart) {
    this._chart = chart;
  }

  tell(flags: DefinitionFlags): void {
    // A flag counts only if it is exactly true, and flags outside FLAGS are dropped. If the styles
    // changed during held work and the title changes next, one event has both as true.
    const joined = Object.fromEntries(
      FLAGS.map((name) => [name, flags[name] === true || this._pending[name] === true]),
    );
    // Emptied before the dispatch, so a listener that causes another change starts without these
    // flags.
    this._pending = this._isHeld ? joined : {};
    if (!this._isHeld) {
      const { VIZ_DEFINITION_CHANGED } = EventTypeConst;
      this._chart._dispatchEvent(new Event(VIZ_DEFINITION_CHANGED, this._chart, joined));
    }
  }

  /** What changes during the work is told together with the next change. */
  hold(work: () => void): void {
    // Restoring the former value keeps an outer hold in force after a nested one ends.
    const wasHeld = this._isHeld;
    this._isHeld = true;
    try {
      work();
    } finally {
      this._isHeld = wasHeld;
    }
  }
}
export default DefinitionEvents;
