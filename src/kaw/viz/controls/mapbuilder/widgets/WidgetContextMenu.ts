/*
 * Shows a floating menu that moves a layer up or down or deletes it. One menu can serve many
 * layers: the owner sets index, count, section and neighbours, then calls show(). Moving shifts
 * the section in the page, raises the reorder event and closes the menu. Deleting first swaps the
 * list for a question, and the event is raised when that is confirmed. A press outside or a cancel
 * closes the menu without raising anything.
 */
import CSSConst from '../../common/constants/CSSConst.ts';
import LangManager from '../../common/managers/LangManager.ts';
import className from '../../common/utils/className.ts';
import watchOutside from '../../common/views/watchOutside.ts';
import GeoEvent from '../events/GeoEvent.ts';
import WidgetBase, { type Wrapped } from './WidgetBase.ts';

const { MAPBUILDER_PREFIX } = CSSConst;
/**
 * Full class names, needed because toggleClass() adds no prefix as _part() does.
 */
const [LIST, CONFIRMATION] = ['contextmenu-container', 'configmenu-container'].map(
  (name) => MAPBUILDER_PREFIX + name,
);

/** Moves and deletes a layer. Deleting has to be confirmed. */
export class WidgetContextMenu extends WidgetBase {
  static {
    className(this, 'kaw.viz.controls.geo.widgets.WidgetContextMenu');
  }

  private readonly _menu$ = this._part('contextmenu-container');
  private readonly _list$ = this._part('contextmenu', 'ul');
  private readonly _warning$ = this._part('contextmenu-action-warning');
  private readonly _question$ = this._part('contextmenu-action-name');
  private readonly _confirmation$ = this._part('contextmenu-action-container');
  private readonly _buttons$ = this._part('contextmenu-action');
  private readonly _up$ = this._createItem('VIZ_MAPBUILDER_MOVEUP', 'up', () => this._move(1));
  private readonly _down$ = this._createItem('VIZ_MAPBUILDER_MOVEDOWN', 'down', () =>
    this._move(-1),
  );
  private readonly _delete$ = this._createItem('VIZ_MAPBUILDER_DELETE', 'delete', () =>
    this._askToDelete(),
  );
  private _layerIdx = 0;
  private _layerCount = 0;
  /**
   * The section that is moved. It has to be set before a move, as _move() relies on it without a
   * test.
   */
  private _section$: Wrapped | undefined;
  /** The next higher layer's section stands above. */
  private _above$: Wrapped | undefined;
  private _below$: Wrapped | undefined;
  private _stopWatching: (() => void) | undefined;

  constructor(container$: Wrapped) {
    super(container$);
    const button = (name: string, press: () => void) =>
      this._part(name, 'button').on('click', press);
    const confirm = () => {
      // The event carries no index, so the listener has to know which layer the menu was opened
      // for.
      this._raise(GeoEvent.DELETE_LAYER);
      this.close();
    };
    container$.append(
      this._menu$.append(
        this._list$.append(this._up$, this._down$, this._delete$),
        this._confirmation$.append(
          this._warning$,
          this._part('contextmenu-action-title').append(this._question$),
        ),
        this._buttons$.append(
          button('contextmenu-action-cancel', () => this.close()),
          button('contextmenu-action-button contextmenu-action-ok', confirm),
        ),
      ),
    );
    this._showConfirmation(false);
  }

  setLayerIdx(index: number): void {
    this._layerIdx = index;
  }

  setLayerCount(count: number): void {
    this._layerCount = count;
  }

  setInstanceDom(section$: Wrapped): void {
    this._section$ = section$;
  }

  setBeforeInstanceDom(section$?: Wrapped): void {
    this._above$ = section$;
  }

  setAfterInstanceDom(section$?: Wrapped): void {
    this._below$ = section$;
  }

  show({ top, left }: { top: number; left: number }): void {
    // Ends the watch of an earlier show(), so that two watchers never run at once.
    this.close();
    this._container$.css({ position: 'absolute', top, left: left + 85 }).appendTo(document.body);
    // The menu may have been closed while the question was showing, and close() does not switch
    // back to the list.
    this._showConfirmation(false);
    // With three layers, index 2 offers no move up and index 0 no move down; a single layer offers
    // neither.
    this._up$.toggle(this._layerIdx < this._layerCount - 1);
    this._down$.toggle(this._layerIdx > 0);
    this._stopWatching = watchOutside(
      (target) => this._container$[0].contains(target),
      () => this.close(),
    );
  }

  close(): void {
    this._stopWatching?.();
    this._stopWatching = undefined;
    // detach() keeps the click handlers for the next show(); remove() would drop them.
    this._container$.detach();
  }

  private _createItem(key: string, icon: string, press: () => void): Wrapped {
    return this._part('menuitem', 'li')
      .append(
        this._part(`menuicon menuicon-${icon}`, 'span'),
        this._part('menutext', 'span').text(LangManager.get(key)),
      )
      .on('click', press);
  }

  /**
   * Up means a higher layer index but an earlier place in the page. Moving layer 1 up puts its
   * section before the one above and reports from 1 to 2.
   */
  private _move(by: 1 | -1): void {
    const from = this._layerIdx;
    if (by > 0) {
      this._above$?.before(this._section$!);
    } else {
      this._below$?.after(this._section$!);
    }
    this._raise(GeoEvent.REORDER_LAYER, { from, to: from + by });
    this.close();
  }

  private _askToDelete(): void {
    this._showConfirmation(true);
    this._question$.text(`${LangManager.get('VIZ_MAPBUILDER_DELETE_GEO_LAYER')}?`);
    // Measured where the menu now stands, then shifted left by 35: an offset of 185 becomes 150.
    // The fallbacks cover an offset that cannot be read.
    const { top = 0, left = 0 } = this._menu$.offset() ?? {};
    this._container$.css({ top, left: left - 35 });
  }

  private _showConfirmation(isShown: boolean): void {
    this._list$.toggle(!isShown);
    this._confirmation$.toggle(isShown);
    this._buttons$.toggle(isShown);
    // The two classes exclude each other, so the element is styled either as list or as question.
    this._menu$.toggleClass(CONFIRMATION, isShown).toggleClass(LIST, !isShown);
  }
}
export default WidgetContextMenu;
