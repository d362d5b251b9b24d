/*
 * Shows a block of text about a filter once a delay has passed, and takes it away again on `hide`.
 * `show` starts the timer, `position` moves the place where the block will open, and `_display`
 * builds, shortens and places it when the timer fires. The timer field and the block field are the
 * shared state, and `hide` resets both, so it must run before another filter can be shown.
 */
import CSSConst from '../common/constants/CSSConst.ts';
import type AbstractFilter from '../common/filter/AbstractFilter.ts';
import ValueFilter from '../common/filter/ValueFilter.ts';
import LangManager from '../common/managers/LangManager.ts';
import createPart from '../common/utils/createPart.ts';

type Position = { left: number; top: number };

const TOOLTIP = `${CSSConst.FILTERBAR0_PREFIX}filter-item-tooltip`;
const DELAY = 1000;
const OFFSET = { left: 8, top: 16 };
const MOST_HEIGHT = 225;

/** Tells all about the filter under the pointer, once that rests there. */
export class Tooltip {
  private readonly _bar$: JQuery<HTMLElement>;
  private _timer: ReturnType<typeof setTimeout> | undefined;
  private _block$: JQuery<HTMLElement> | undefined;
  private _position: Position = { left: 0, top: 0 };

  constructor(bar$: JQuery<HTMLElement>) {
    this._bar$ = bar$;
  }

  /**
   * Repeated calls renew the position but start no second timer. The field stays set after the
   * timer has fired, so no second block opens before `hide`, and the filter of the first call is
   * the one shown.
   */
  show(filter: AbstractFilter, position: Position): void {
    this._position = position;
    this._timer ??= setTimeout(() => this._display(filter), DELAY);
  }

  position(position: Position): void {
    this._position = position;
  }

  hide(): void {
    clearTimeout(this._timer);
    this._timer = undefined;
    this._block$?.remove();
    this._block$ = undefined;
  }

  private _display(filter: AbstractFilter): void {
    const value$ = createPart(`${TOOLTIP}-value`)
      .toggleClass(`${CSSConst.FILTERBAR0_PREFIX}filter-exclude`, filter.isExcluded())
      .text(filter.filterContent());
    // Attached before anything is measured, since an element outside the page has no height for
    // `shorten` and no width for the line that limits `left`.
    const block$ = createPart(TOOLTIP).appendTo(this._bar$);
    if (filter.isGlobalFilter()) {
      const text = LangManager.get('VIZ_FILTERBAR_GLOBAL_FILTER');
      block$.append(createPart(`${TOOLTIP}-globalfilter`).text(text));
    }
    block$.append(createPart(`${TOOLTIP}-title`).text(titleOf(filter)), value$);
    shorten(value$);

    const { left = 0 } = this._bar$.offset() ?? {};
    const most = left + (this._bar$.outerWidth() ?? 0) - (block$.outerWidth() ?? 0);
    this._block$ = block$.css({
      position: 'fixed',
      left: Math.min(this._position.left + OFFSET.left, most),
      top: this._position.top + OFFSET.top,
    });
  }
}
export default Tooltip;

function titleOf(filter: AbstractFilter): string {
  if (!(filter instanceof ValueFilter)) {
    return filter.filterTitle();
  }
  const key = filter.isExcluded() ? 'VIZ_FILTERBAR_ITEMS_EXCLUDED' : 'VIZ_FILTERBAR_ITEMS_INCLUDED';
  return `${filter.filterName()} (${filter.values().length} ${LangManager.get(key)})`;
}

/** Cuts off the end as many words as needed for the text not to be too high. */
function shorten(text$: JQuery<HTMLElement>): void {
  const isTooHigh = () => (text$.height() ?? 0) > MOST_HEIGHT;
  if (!isTooHigh()) {
    return;
  }
  // Each piece takes the white space before it along, so joining the pieces gives back the text
  // with its spacing.
  const words = text$.text().match(/\s*(\w+|\W)/gu) ?? [];
  const show = (count: number) => text$.text(`${words.slice(0, count).join('')}...`);
  let [fitting, tooMany] = [0, words.length];

  // so many fit, and so many do not
  while (tooMany - fitting > 1) {
    // Halves the range by trial. With 10 pieces of which 3 fit, it tries 5, 2, 3 and 4, and ends
    // with `fitting` 3 and `tooMany` 4.
    const middle = Math.floor((fitting + tooMany) / 2);
    show(middle);
    if (isTooHigh()) {
      tooMany = middle;
    } else {
      fitting = middle;
    }
  }
  // The last trial may have been one that was too high, so the text is set once more. If not even
  // one piece fits, only the dots remain.
  show(fitting);
}
