import CSSConst from '../../common/constants/CSSConst.ts';
import LangManager from '../../common/managers/LangManager.ts';
import type { Size } from '../../common/UIControl.ts';
import ChartTypeUtil from '../../common/utils/ChartTypeUtil.ts';
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import VizControlBase from '../../common/VizControlBase.ts';
import Chart from '../Chart.ts';
import titleOfFeeds from './parts/titleOfFeeds.ts';
import TitleMenu from './TitleMenu.ts';

const { CHART_PREFIX: CHART, COMMON_PREFIX } = CSSConst;
/** How far the field reaches beyond the title, and from where its menu hangs. */
const [MARGIN, MENU_OFFSET] = [16, 95];

/** Lets the user change the title of a chart in its place. What he writes is no longer made of the feeds. */
export class TitleEditor extends VizControlBase {
  static {
    className(this, 'kaw.viz.controls.chart.views.TitleEditor');
  }

  private readonly _target$ = this._dom$;
  private readonly _div = createPart(`${CHART}title-editor`);
  private readonly _textInput = createPart(`${CHART}title-text`, 'input').attr({
    type: 'text',
    spellcheck: 'false',
  });
  private readonly _settingBtn = createPart(`${CHART}title-button`)
    .append(createPart(`${COMMON_PREFIX}icon ${CHART}setting-icon`, 'span'))
    .hide();
  private readonly _contextMenu: TitleMenu;
  private _editing = false;

  constructor(container: HTMLElement | JQuery<HTMLElement>) {
    super(container);
    const item = (name: string, clickHandler: () => void, enableValidator?: () => boolean) => ({
      text: LangManager.get(`VIZ_CHART_TITLE_CONTEXT_MENU_${name.toUpperCase()}`),
      name,
      clickHandler,
      enableValidator,
      scope: this,
    });
    this._contextMenu = new TitleMenu(this._target$[0], [
      item('edit', this.enterEditMode),
      item('restore', this.restore, this.edited),
    ]);
    // a window that is left for another one comes back with the open field
    this._textInput.hide().on('blur', () => {
      if (this._editing && document.activeElement !== this._textInput[0]) {
        this._commitTitleEdit();
      }
    });
    this._settingBtn.on('click', () => this._popupContextMenu());
    this._div
      .append(this._textInput, this._settingBtn)
      .on('mouseenter', () => this.mouseOver())
      .on('mouseleave', () => this.mouseOut())
      .on('dblclick', () => this.dblClick())
      .on('keydown', (event) => {
        const isEnter = event.key === 'Enter';
        if (this._editing && isEnter) {
          event.preventDefault();
          this._commitTitleEdit();
          this._div[0].focus();
        } else if (!this._editing && (isEnter || event.key === ' ')) {
          event.preventDefault();
          this.enterEditMode();
        }
      })
      .appendTo(this._target$);
    document.addEventListener('mousedown', this._documentMouseDownHandler, true);
  }

  /** A chart has been drawn. */
  init(): void {
    this._layoutTitleDiv();
  }

  override size(): { width: number; height: number };
  override size(size: Size): this;
  override size(size?: Size) {
    this._layoutTitleDiv();
    return size ? this : super.size();
  }

  save(): { mode: string } {
    return { mode: this._vizProxy().getTitleMode() };
  }

  load(saved?: { mode?: string }): void {
    if (saved?.mode) {
      this._vizProxy().setTitleMode(saved.mode);
    }
  }

  /** The element belongs to the chart. */
  override destroy(): void {
    document.removeEventListener('mousedown', this._documentMouseDownHandler, true);
    this.disconnect();
    this.removeAllEventListeners();
    this._contextMenu.destroy();
    this._div.remove();
  }

  /** A hidden title has no zone. */
  editable(): boolean {
    const proxy = this._vizProxy();
    return (
      ChartTypeUtil.supportTitle(this._vizModel().type()) &&
      proxy.isFakeChart() === false &&
      !!proxy.getTitleZone()?.length
    );
  }

  edited(): boolean {
    return this._vizProxy().getTitleMode() === Chart.VIZ_TITLE_MODE.manual;
  }

  /** Back to the title that the feeds give. */
  restore(): void {
    const proxy = this._vizProxy();
    proxy.setTitleMode(Chart.VIZ_TITLE_MODE.auto);
    proxy.setTitleText(titleOfFeeds.create(this._vizModel().feedingItems()).trim());
  }

  enterEditMode(): void {
    if (!this.editable()) {
      return;
    }
    this._settingBtn.hide();
    this._editing = true;
    this._layoutTitleDiv();
    this._textInput.show().val(this._vizProxy().getTitleText() ?? '');
    const field = this._textInput[0] as HTMLInputElement;
    field.focus();
    field.select();
  }

  mouseOver(): void {
    if (this.editable() && !this._editing) {
      this._layoutTitleDiv();
      this._div.addClass(`${CHART}title-hover`);
      this._settingBtn.show();
    }
  }

  mouseOut(): void {
    if (this._editing) {
      return;
    }
    this._layoutTitleDiv();
    this._div.removeClass(`${CHART}title-hover`);
    this._textInput.hide().trigger('blur');
    this._settingBtn.toggle(this._contextMenu.isShown());
  }

  dblClick(): void {
    this.enterEditMode();
  }

  _layoutTitleDiv(): void {
    const zone = this._vizProxy().getTitleZone() ?? [];
    // without a title the chart takes the pointer there
    this._div.css('pointer-events', zone.length > 0 ? '' : 'none');
    const isButton = !this._editing && this.editable();
    this._div.attr({
      role: isButton ? 'button' : null,
      tabindex: isButton ? 0 : null,
      'aria-label': isButton ? LangManager.get('VIZ_CHART_TITLE_CONTEXT_MENU_EDIT') : null,
    });
    if (zone.length === 0) {
      return;
    }
    const [[x, y], , [right, bottom]] = zone;
    this._div.toggleClass(`${CHART}title-edit`, this._editing).css(
      this._editing
        ? {
            left: this._target$.scrollLeft() ?? 0,
            top: y - MARGIN / 2,
            width: '100%',
            height: bottom - y + MARGIN,
          }
        : { left: x, top: y, width: right - x + MARGIN, height: bottom - y },
    );
  }

  _popupContextMenu(): void {
    const [, , [right, bottom]] = this._vizProxy().getTitleZone();
    const pageX = right - MENU_OFFSET - (this._target$.scrollLeft() ?? 0);
    const pageY = bottom - (this._target$.scrollTop() ?? 0);
    this._contextMenu.show({ position: { pageX, pageY } });
  }

  _commitTitleEdit(): void {
    const proxy = this._vizProxy();
    const text = String(this._textInput.val());
    this._editing = false;
    if (text !== proxy.getTitleText()) {
      proxy.setTitleMode(Chart.VIZ_TITLE_MODE.manual);
      proxy.setTitleText(text);
    }
    this.mouseOut();
  }

  private readonly _documentMouseDownHandler = (event: MouseEvent): void => {
    const target = event.target as Node;
    if (this._editing && target !== this._textInput[0]) {
      this._commitTitleEdit();
      event.stopPropagation();
    } else if (this._contextMenu.isShown() && !this._settingBtn[0].contains(target)) {
      this._settingBtn.hide();
    }
  };
}
export default TitleEditor;
