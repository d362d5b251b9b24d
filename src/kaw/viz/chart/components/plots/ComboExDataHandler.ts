/*
 * Passes each call on to the stack handler of the series' group; a series in no group begins at 0
 * and ends at its own value.
 */
import DataHandler, { type StackHandler } from './DataHandler.ts';
import type { SeriesGroup } from './stacked/SeriesGroups.ts';

/** Stacks each group of series apart from the others. */
export class ComboExDataHandler implements StackHandler {
  /** By series; those of a group share one. */
  private readonly _handlers = new Map<number, StackHandler>();

  constructor(groups: readonly Pick<SeriesGroup, 'type' | 'series'>[]) {
    for (const { type, series } of groups) {
      // Created once per group, outside the inner loop, since sharing the instance is what piles
      // the series up. Areas get one running sum, other types a total for each sign.
      const handler = DataHandler.getStackHandler(type !== 'area');
      for (const index of series) {
        this._handlers.set(index, handler);
      }
    }
  }

  getBase(category: number, value: number, series = 0): number {
    return this._handlers.get(series)?.getBase(category, value, series) ?? 0;
  }

  add(category: number, value: number, series = 0): number {
    return this._handlers.get(series)?.add(category, value, series) ?? value;
  }

  reset(): void {
    // A shared handler comes up once for each of its series; repeating the reset only replaces
    // empty stacks.
    for (const handler of this._handlers.values()) {
      handler.reset();
    }
  }

  destroy(): void {
    for (const handler of this._handlers.values()) {
      handler.destroy();
    }
  }
}

export default ComboExDataHandler;
