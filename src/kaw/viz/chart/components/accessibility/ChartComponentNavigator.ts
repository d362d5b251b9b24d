import type { Direction, ElementId, NavigatorOptions } from './types.ts';

/**
 * Answers, for one component of a chart, which element follows the one with the keyboard's focus. It
 * keeps no focus and never touches the document. Null means that the focus stays where it is.
 */
export class ChartComponentNavigator<Target extends { id: ElementId } = { id: ElementId }> {
  protected readonly _options: NavigatorOptions;

  constructor(options: NavigatorOptions) {
    this._options = options;
  }

  /** Whoever makes a navigator calls this once, before the first question. */
  init(): void {}

  /** What gets the focus when the component is entered. */
  getFirstStartPoint(): Target | null {
    return null;
  }

  up(id: ElementId): Target | null {
    return this._move(id, 'up');
  }

  down(id: ElementId): Target | null {
    return this._move(id, 'down');
  }

  left(id: ElementId): Target | null {
    return this._move(id, 'left');
  }

  right(id: ElementId): Target | null {
    return this._move(id, 'right');
  }

  upSeries(id: ElementId): Target | null {
    return this._changeSeries(id, 'up');
  }

  downSeries(id: ElementId): Target | null {
    return this._changeSeries(id, 'down');
  }

  leftSeries(id: ElementId): Target | null {
    return this._changeSeries(id, 'left');
  }

  rightSeries(id: ElementId): Target | null {
    return this._changeSeries(id, 'right');
  }

  /** Lets go of its lists. */
  destroy(): void {}

  protected _move(_id: ElementId, _direction: Direction): Target | null {
    return null;
  }

  protected _changeSeries(_id: ElementId, _direction: Direction): Target | null {
    return null;
  }
}

export default ChartComponentNavigator;
