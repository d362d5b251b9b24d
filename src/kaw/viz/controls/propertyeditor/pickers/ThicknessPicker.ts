/*
 * Picks a line thickness from a fixed list, with sample lines drawn in the configured colour. A
 * choice goes through _choose to lineSize(), which stores it, redraws the current sample and
 * announces the change. The same _sampleOf draws both the current line and the cells of the list.
 */
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import ChoicePicker from './ChoicePicker.ts';

interface Config {
  color?: string;
}

/**
 * A thickness from outside, such as 7, can still be the current one; no cell is then marked as
 * selected.
 */
const THICKNESSES = [1, 2, 3, 4, 5, 6, 8, 10];
/** Of a cell, in pixels. */
const HEIGHT = 20;

/** Picks how thick lines are. */
export class ThicknessPicker extends ChoicePicker<number, number, Config> {
  static {
    className(this, 'kaw.viz.controls.propertyeditor.pickers.ThicknessPicker');
  }

  private readonly _color = this._config?.color ?? 'rgb(0,0,0)';

  constructor(element: HTMLElement | JQuery<HTMLElement>, thickness?: number, config?: Config) {
    super('thicknesspicker', element, thickness, config);
    this._current$.addClass(`${this._prefix}-line`);
    this._showCurrent();
  }

  lineSize(): number | undefined;
  lineSize(thickness: number): this;
  lineSize(...given: [] | [number]) {
    if (given.length === 0) {
      return this._pickedItem;
    }
    if (given[0] !== this._pickedItem) {
      // The item is stored ahead of the redraw because _showCurrent reads it from there. An
      // unchanged thickness does nothing, so no event repeats.
      [this._pickedItem] = given;
      this._showCurrent();
      this._changePickedItem(given[0]);
    }
    return this;
  }

  override _choices(): readonly number[] {
    return THICKNESSES;
  }

  override _nameOf(thickness: number): string {
    return String(thickness);
  }

  override _drawChoice(cell$: JQuery<HTMLElement>, thickness: number): void {
    const isCurrent = thickness === this._pickedItem;
    // The selected cell gets a class name of its own in place of the plain one, not in addition,
    // so the styles for it must be complete.
    const container = `${this._prefix}-list-line-container${isCurrent ? '-selected' : ''}`;
    createPart(container).append(this._sampleOf(thickness)).appendTo(cell$);
  }

  override _choose(thickness: number): void {
    this.lineSize(thickness);
  }

  private _showCurrent(): void {
    // Without a thickness the sample has a height of 0, so no line is seen.
    this._current$.empty().append(this._sampleOf(this._pickedItem ?? 0));
  }

  private _sampleOf(thickness: number): JQuery<HTMLElement> {
    // A thickness of 4 gives a top margin of (20 - 4) / 2 = 8 pixels and a height of 4 points.
    return createPart(`${this._prefix}-list-line`).css({
      'margin-top': `${(HEIGHT - thickness) / 2}px`,
      height: `${thickness}pt`,
      'background-color': this._color,
    });
  }
}
export default ThicknessPicker;
