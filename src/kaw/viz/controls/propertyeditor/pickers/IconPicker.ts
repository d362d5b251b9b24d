/*
 * Fills the general choice list with icons and uses an icon's SVG markup as the picked value.
 * Choosing from the list and setting from code both go through icon(), which redraws the field
 * before it tells of the change. All icons are drawn in one colour, fixed at creation.
 */
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import ChoicePicker from './ChoicePicker.ts';
import type { IconEntry } from './icons.ts';
import showSVG from './showSVG.ts';

interface Config {
  icons?: readonly IconEntry[];
  color?: string;
}

/** Picks an icon, by its markup. Null shows none. */
export class IconPicker extends ChoicePicker<IconEntry, string | null, Config> {
  static {
    className(this, 'kaw.viz.controls.propertyeditor.pickers.IconPicker');
  }

  /**
   * Set only after the base constructor has returned, as it relies on the config stored there.
   */
  private readonly _icons = this._config?.icons ?? [];
  private readonly _color = this._config?.color ?? 'rgb(0,0,0)';

  constructor(element: HTMLElement | JQuery<HTMLElement>, markup?: string | null, config?: Config) {
    super('iconpicker', element, markup, config);
    // Undefined means the first icon, if there is one, while null is kept and shows none.
    this._pickedItem = markup === undefined ? this._icons[0]?.svg : markup;
    this._current$.addClass(`${this._prefix}-icon`);
    this._draw(this._current$, this._pickedItem);
  }

  icon(): string | null | undefined;
  icon(markup: string): this;
  icon(...given: [] | [string]) {
    // Counts the arguments, so that a call without any reads the icon.
    if (given.length === 0) {
      return this._pickedItem;
    }
    // Setting the present icon again neither redraws nor tells of a change.
    if (given[0] !== this._pickedItem) {
      this._draw(this._current$, given[0]);
      this._changePickedItem(given[0]);
    }
    return this;
  }

  color(): string {
    return this._color;
  }

  override _choices(): readonly IconEntry[] {
    return this._icons;
  }

  override _nameOf({ id }: IconEntry): string {
    return id;
  }

  override _drawChoice(cell$: JQuery<HTMLElement>, { svg }: IconEntry): void {
    this._draw(createPart(`${this._prefix}-list-icon`, 'span').appendTo(cell$), svg);
  }

  override _choose({ svg }: IconEntry): void {
    this.icon(svg);
  }

  private _draw(holder$: JQuery<HTMLElement>, markup: string | null | undefined): void {
    // There may be no SVG to colour, as when the markup is null.
    showSVG(holder$[0], markup)?.setAttribute('fill', this._color);
  }
}
export default IconPicker;
