/*
 * Shows the types of one group as a menu in the body, next to the button that opened it. The
 * constructor builds the rows; open() attaches and places the list, then starts watching for
 * outside targets and keys. A click on a row reports the type and closes the list. close() ends
 * both watches and destroys the control, so an instance serves one opening. Placement works with
 * measured sizes, hence the list has to be in the document before _locate runs.
 */
import jQuery from '../../../../ui/dom/jQuery.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import UIControl from '../../common/UIControl.ts';
import ChartTypeUtil from '../../common/utils/ChartTypeUtil.ts';
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import Utils from '../../common/utils/Utils.ts';
import walkByKeys from '../../common/views/walkByKeys.ts';
import watchOutside from '../../common/views/watchOutside.ts';
import type { SwitchType } from '../SwitchType.ts';
import DropDownListEvent from './DropDownListEvent.ts';
import typeIcon from './typeIcon.ts';

type Wrapped = JQuery<HTMLElement>;

const { SWITCHBAR_PREFIX: BAR, COMMON_PREFIX } = CSSConst;
const LIST = `${BAR}dropDownList`;
/** More rows scroll. */
const MOST_ROWS = 11;

const heightOf = (part$: Wrapped) => part$.outerHeight() ?? 0;
const widthOf = (part$: Wrapped) => part$.outerWidth() ?? 0;

/** The chart types of a group, one of which the user picks. Made for one opening. */
export class DropDownList extends UIControl<DropDownListEvent> {
  static {
    className(this, 'kaw.viz.controls.switchbar.views.DropDownList');
  }

  private readonly _root$ = this._dom$;
  private readonly _container$ = createPart(`${LIST}-container`);
  private readonly _arrow$ = createPart(`${LIST}-arrow ${COMMON_PREFIX}icon`);
  private readonly _content$ = createPart(
    `${LIST}-content ${COMMON_PREFIX}scrollable ${COMMON_PREFIX}scrollable-y`,
  );
  private readonly _rows: Wrapped[];
  private _stopWatching: (() => void) | undefined;
  private _stopWalking: (() => void) | undefined;

  constructor(element: HTMLElement, header: string, types: readonly SwitchType[]) {
    super(element);
    this._rows = types.map((type) => this._createRow(type));
    this._content$.append(
      createPart(`${BAR}chart-list-container`)
        .attr({ role: 'menu', 'aria-label': header })
        .append(createPart(`${BAR}chart-list-header`).text(header), ...this._rows),
    );
    this._root$.addClass(LIST).append(this._container$.append(this._arrow$, this._content$));
  }

  open(anchor: HTMLElement | Wrapped): void {
    this._dispatchEvent(new DropDownListEvent(DropDownListEvent.DROP_DOWN_OPENED, this));
    this._root$.appendTo(document.body);
    this._locate(jQuery(anchor as HTMLElement));
    this._stopWatching = watchOutside(
      (target) => this._root$[0].contains(target),
      () => this.close(),
    );
    this._stopWalking = walkByKeys(this._root$[0], {
      rows: () => this._rows.map((row$) => row$[0]),
      close: () => this.close(),
    });
    this._container$.css({ opacity: 1, top: 15 });
  }

  close(): void {
    // A row, the keys, a target outside and the Switcher's destroy() can all lead here; without
    // its element the list has nothing left to close.
    if (!this._dom) {
      return;
    }
    // The element leaves the document a little later, after the current handler is done. The
    // callback uses _root$, a reference apart from _dom$, as destroy() has run by then.
    Utils.delay(() => this._root$.remove(), 1);
    this._dispatchEvent(new DropDownListEvent(DropDownListEvent.DROP_DOWN_CLOSED, this));
    this._stopWatching?.();
    this._stopWalking?.();
    this.destroy();
  }

  updateSelectedUI(text: string): void {
    // Rows are found by caption, so of two types with the same caption the first gets the mark.
    this._rows.find((row$) => row$.text() === text)?.addClass(`${LIST}-chart-list-selected`);
  }

  /** Below the anchor, and within the window; the arrow keeps pointing at the anchor. */
  _locate(anchor$: Wrapped): void {
    const { left = 0, top = 0 } = anchor$.offset() ?? {};
    const width = document.documentElement.clientWidth;
    const overflow = Math.max(0, document.body.scrollWidth - width);
    // In a window 1200 wide with the anchor at 900, right is 300. If the body is 1300 wide,
    // overflow adds 100, and the list may count on 400 to the right of the anchor's left edge.
    const right = width - left;

    this._updateDropdownPosition(right + overflow);
    this._root$.css({ position: 'absolute', right, top: top + heightOf(anchor$) });

    const beyond = this._container$.offset()?.left ?? 0;
    // The arrow sits inside the container. If the container starts at -40, it moves 40 to the
    // right and the arrow 40 to the left within it, so the arrow stays where it was on the screen.
    if (beyond < 0) {
      const shift = (part$: Wrapped, by: number) =>
        part$.css('left', Number.parseFloat(part$.css('left')) + by);
      shift(this._container$, -beyond);
      shift(this._arrow$, beyond);
    }
    const arrowEnd = (this._arrow$.offset()?.left ?? 0) + widthOf(this._arrow$) + 12;
    // The container has to reach 12 past the arrow. With the arrow ending at 300 and the container
    // spanning 100 to 300, 12 are missing, and container and content both grow by that.
    const missing = arrowEnd - (this._container$.offset()?.left ?? 0) - widthOf(this._container$);
    if (missing > 0) {
      for (const part$ of [this._container$, this._content$]) {
        part$.outerWidth(widthOf(part$) + missing);
      }
    }
  }

  _updateDropdownPosition(space: number): void {
    const row$ = this._rows.at(-1);
    const row = row$ ? heightOf(row$) : 0;
    const height = heightOf(this._content$);
    // The remainder is the part of the height that is not whole rows, such as the header. With
    // rows of 30 and a remainder of 20, the limit is 350: 11 rows just fit, while 15 rows make 470
    // and scroll. Rows are taken to be as high as the last one. Without rows the test avoids a
    // division by zero, which would give NaN.
    const limit = MOST_ROWS * row + (row > 0 ? height % row : 0);
    const isScrolling = height > limit;
    this._content$.outerWidth((row$ ? widthOf(row$) : 0) + (isScrolling ? 28 : 14));
    if (isScrolling) {
      this._content$.outerHeight(limit);
    }

    const width = widthOf(this._content$);
    let reach = (width * 2) / 3 + 1;
    // About two thirds of the list lie left of the anchor's edge, and half of reach is the third
    // to its right. A width of 150 gives a reach of 101; with a space of only 40, the missing 10.5
    // are added and the list moves further left.
    reach += Math.max(0, reach / 2 - space);
    this._container$.css({ width, height: heightOf(this._content$), left: -reach });
    // Counted from the container's left edge, which is at -reach, so reach cancels out and the
    // arrow stays at the anchor however far the list moves.
    this._arrow$.css('left', reach - 5);
  }

  private _createRow(type: SwitchType): Wrapped {
    const row$ = createPart('chartList').attr('role', 'menuitem');
    row$.on('click', () => {
      const data = { selectedTypeObject: type };
      // Must come before close(), which destroys this control; the Switcher takes the type from
      // this event.
      this._dispatchEvent(new DropDownListEvent(DropDownListEvent.ITEM_SELECTED, this, data));
      this.close();
    });
    return row$.append(
      createPart(`${LIST}-chart-list`).append(
        iconOf(type).css({ 'margin-block': '3px', 'margin-inline-end': '5px' }),
        createPart(`${BAR}chart-text`, 'span').text(type.caption),
      ),
    );
  }
}
export default DropDownList;

/** Types from outside bring a picture of their own. */
function iconOf({ id, icon, srcIcon }: SwitchType): Wrapped {
  // A built-in type keeps its own icon even if it has a srcIcon.
  if (srcIcon && !ChartTypeUtil.isBuildInType(id)) {
    return createPart(`${BAR}chart-icon`, 'img').attr('src', srcIcon).css('background', 'none');
  }
  return createPart(`${BAR}chart-icon ${BAR}chart-icon-${icon ?? 'extension'}`, 'span').append(
    typeIcon(icon),
  );
}
