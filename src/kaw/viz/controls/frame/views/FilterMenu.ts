/*
 * Shows a small menu at the bottom of its element with one entry for filtering and one for
 * excluding. A click on an entry only raises an event; the filtering itself is left to the
 * listener. The menu starts hidden, and the owner shows it, hides it and passes on the width in
 * which to centre it.
 */
import CSSConst from '../../common/constants/CSSConst.ts';
import LangManager from '../../common/managers/LangManager.ts';
import type { UIConfig } from '../../common/records.ts';
import UIControl, { type Size } from '../../common/UIControl.ts';
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import FilterMenuEvent from './FilterMenuEvent.ts';

type Wrapped = JQuery<HTMLElement>;

const { FRAME_PREFIX, COMMON_PREFIX } = CSSConst;
const MENU = `${FRAME_PREFIX}filtermenu`;

/** Makes a filter of the selected data points, or leaves them out. */
export class FilterMenu extends UIControl {
  static {
    className(this, 'kaw.viz.controls.frame.views.FilterMenu');
  }

  /**
   * Field initialisers run right after super returns, so _dom$ is set here and the constructor
   * below can already fill the container.
   */
  private readonly _container$ = createPart(MENU).hide().appendTo(this._dom$);

  constructor(element: HTMLElement | Wrapped, uiConfig?: UIConfig) {
    super(element, uiConfig);
    const { FILTER_CLICKED, EXCLUDE_CLICKED } = FilterMenuEvent;
    this._container$.append(
      this._createEntry('filter', FILTER_CLICKED),
      this._createEntry('exclude', EXCLUDE_CLICKED),
    );
  }

  /**
   * One true flag is enough to show the menu with both entries; flags don't switch single entries.
   * Called without flags, it hides the menu.
   */
  override show(...enabled: boolean[]): this {
    this._container$.toggle(enabled.some(Boolean)).css({ bottom: 2, visibility: 'visible' });
    return this;
  }

  override hide(): this {
    this._container$.hide();
    return this;
  }

  /** Centres the menu in the width. */
  override size(): { width: number; height: number };
  override size(size: Size): this;
  /**
   * With a size, only the position changes and the height is ignored: a width of 500 and a menu
   * 120 wide give left 190. Without one, the call goes to the base class.
   */
  override size(size?: Size) {
    if (!size) {
      return super.size();
    }
    this._container$.css('left', ((size.width ?? 0) - (this._container$.outerWidth() ?? 0)) / 2);
    return this;
  }

  /**
   * Removes the menu's own container, while the surrounding element stays where it is.
   */
  override destroy(): void {
    this.removeAllEventListeners();
    this._container$.remove();
  }

  /**
   * The name serves twice: as part of the icon's class and, in capitals, as the end of the text
   * key.
   */
  private _createEntry(name: string, type: string): Wrapped {
    return createPart(`${MENU}-entry`)
      .append(
        createPart(`${COMMON_PREFIX}icon16 ${MENU}-${name}-icon`, 'span'),
        createPart(`${MENU}-text`, 'span').text(
          LangManager.get(`VIZ_FRAME_FILTERMENU_${name.toUpperCase()}`),
        ),
      )
      .on('click', () => this._dispatchEvent(new FilterMenuEvent(type)));
  }
}
export default FilterMenu;
