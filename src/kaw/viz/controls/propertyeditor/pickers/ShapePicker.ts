/*
 * Shows the current bar shape or icon in one colour and offers the built-in shapes, followed by
 * the icons from the configuration. A choice reaches icon() through _choose, which redraws the
 * current picture and announces the new reference. Entries from the list are turned into
 * references by refOf, and _draw finds the picture for a reference again.
 */
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import Utils from '../../common/utils/Utils.ts';
import ChoicePicker from './ChoicePicker.ts';
import builtIn, { type IconEntry, type IconRef } from './icons.ts';
import showSVG from './showSVG.ts';

interface Look {
  /** Null shows none. */
  icon?: IconRef | null;
  color?: string;
}

interface Config {
  icons?: readonly IconEntry[];
}

const DEFAULT_COLOR = 'rgb(88,88,88)';

/** Picks the shape of bars: one that the chart draws by itself, or an icon. */
export class ShapePicker extends ChoicePicker<IconRef, Look | IconRef, Config> {
  static {
    className(this, 'kaw.viz.controls.propertyeditor.pickers.ShapePicker');
  }

  /**
   * The built-in shapes lead, so the first of them is what a look without an icon gets.
   */
  private readonly _icons = [...builtIn.shapes, ...(this._config?.icons ?? [])];
  private readonly _color: string;
  private _icon: IconRef | null;

  constructor(element: HTMLElement | JQuery<HTMLElement>, look: Look = {}, config?: Config) {
    super('shapepicker', element, look, config);
    this._color = look.color ?? DEFAULT_COLOR;
    // Undefined and null differ here: undefined takes the first entry of the list, null stays and
    // shows no icon.
    this._icon = look.icon === undefined ? refOf(this._icons[0]) : look.icon;
    this._current$.addClass(`${this._prefix}-icon`);
    this._draw(this._current$, this._icon);
  }

  icon(): IconRef | null;
  icon(icon: IconRef): this;
  icon(...given: [] | [IconRef]) {
    if (given.length === 0) {
      return this._icon;
    }
    // References are compared by content, since refOf makes a new object at each call. Picking the
    // same icon again therefore neither redraws nor tells anybody. Unlike pickedItem() of the
    // base, this setter does announce a change.
    if (!Utils.deepEqual(given[0], this._icon)) {
      [this._icon] = given;
      this._draw(this._current$, this._icon);
      this._changePickedItem(this._icon);
    }
    return this;
  }

  color(): string {
    return this._color;
  }

  override _choices(): readonly IconRef[] {
    return this._icons.map(refOf);
  }

  override _nameOf(icon: IconRef): string {
    // The icon must match an entry of the list, or reading the id throws. If several entries have
    // the same value, the first gives the name.
    return this._icons.find((entry) => refOf(entry).value === icon.value)!.id;
  }

  override _drawChoice(cell$: JQuery<HTMLElement>, icon: IconRef): void {
    this._draw(createPart(`${this._prefix}-list-icon`, 'span').appendTo(cell$), icon);
  }

  override _choose(icon: IconRef): void {
    this.icon(icon);
  }

  private _draw(holder$: JQuery<HTMLElement>, icon: IconRef | null): void {
    // A shape is stored by id, so its markup has to be looked up. Its path carries a fill of its
    // own, which a fill on the svg element would not override; hence the separate call for the
    // colour. For other icons the fill on the root reaches those elements that set none
    // themselves.
    if (icon?.type === 'shape') {
      showSVG(holder$[0], this._icons.find(({ id }) => id === icon.value)?.svg);
      Utils.setSVGColor(holder$[0], this._color);
    } else {
      showSVG(holder$[0], icon?.value)?.setAttribute('fill', this._color);
    }
  }
}
export default ShapePicker;

function refOf({ id, svg, type }: IconEntry): IconRef {
  // An entry of any type but "shape", or of none, is referred to by its whole markup, so the
  // reference can be drawn without the list.
  return type === 'shape' ? { type, value: id } : { type: 'svg', value: svg };
}
