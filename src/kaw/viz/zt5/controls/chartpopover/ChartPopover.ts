import merge from '../../../../base/util/merge.ts';
import { Bar } from '../../../../m/Bar.ts';
import { Label } from '../../../../m/Label.ts';
import { Popover } from '../../../../m/Popover.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import { Element as ControlElement } from '../../../../ui/core/Element.ts';
import Gestures from '../../../../ui/events/Gestures.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import FormatDataUtil from '../common/utils/FormatDataUtil.ts';
import { ChartAnchor } from './ChartAnchor.ts';
import { ContentPanel } from './ContentPanel.ts';
import { HeaderBar } from './HeaderBar.ts';
import { PopoverActions } from './PopoverActions.ts';
import popoverClass from './popoverClass.ts';
import type { ChartPopoverActionItem, ChartPopoverOptions, ContentData } from './types.ts';

const BAR_BORDER = popoverClass('vizSelectedBarBorder');
/** In pixels: its 18 rem, its arrow and the margin of the window. */
const NEEDED_WIDTH = 310;

/**
 * What is selected in a chart, beside its data point: from top to bottom the point's data, the number
 * of selected points, and actions. A page of sub-actions takes the place of all three.
 */
export class ChartPopover extends ControlElement {
  static {
    declareClass(this, 'kaw.viz.zt5.controls.chartpopover.ChartPopover', {
      metadata: {
        library: 'kaw.viz',
        properties: {
          chartType: { type: 'string' },
          /** One format for all measures, or one for each by its id. */
          formatString: { type: 'any' },
          /** The marker of a line series lies on a piece of its line. */
          showLine: { type: 'boolean', defaultValue: true },
          /** Gets the options, and answers a control to show in place of the data. */
          customDataControl: { type: 'function' },
          actionItems: { type: 'object[]' },
        },
      },
    });
  }

  declare _popover: Popover;
  declare _header: HeaderBar;
  declare _dataPanel: ContentPanel;
  declare _customPanel: Control | undefined;
  declare _selectedLabel: Label;
  declare _selectedBar: Bar;
  declare _actions: PopoverActions;
  declare _anchor: ChartAnchor;

  declare _options: ChartPopoverOptions | undefined;
  declare _showsCount: boolean;
  declare _isClosedByButton: boolean;
  declare _openTimer: number | undefined;

  constructor(...args: Arguments<ChartPopover>) {
    super(...args);
  }

  override init(): void {
    this._anchor = new ChartAnchor();
    this._actions = new PopoverActions(() => this._arrange());
    this._dataPanel = new ContentPanel(this.getId('vizContentPanel'));
    this._selectedLabel = new Label(this.getId('vizSelectedLabel'));
    this._selectedBar = new Bar(this.getId('vizSelectedBar'), {
      contentMiddle: this._selectedLabel,
    }).addStyleClass(`${popoverClass('vizSelectedBar')} ${BAR_BORDER}`);
    this._header = new HeaderBar(this.getId('vizHeaderBar'), {
      navButtonPress: () => this._navigateBack(),
      closeButtonPress: () => {
        this._isClosedByButton = true;
        this.close();
      },
    });
    this._popover = new Popover(this.getId('vizChartPopover'), {
      horizontalScrolling: false,
      placement: 'HorizontalPreferredRight',
      contentWidth: '18rem',
      customHeader: this._header,
      afterOpen: () => this._afterOpen(),
      afterClose: () => this._afterClose(),
    }).addStyleClass('viz-controls-chartPopover');
  }

  override exit(): void {
    window.clearTimeout(this._openTimer);
    const parts = [this._dataPanel, this._customPanel, this._selectedBar];
    for (const part of [this._popover, ...parts, this._actions, this._anchor]) {
      part?.destroy();
    }
    this._options = this._customPanel = undefined;
  }

  setOptions(options: ChartPopoverOptions): this {
    const { selectedValues: count } = options;
    const format = { formatString: this.getFormatString(), chartType: this.getChartType() ?? '' };
    const data: ContentData = FormatDataUtil.formatData(options, format);
    const unit = LangManager.get(count === 1 ? 'IDS_ITEM_SELECTED' : 'IDS_ITEMS_SELECTED');

    this._options = options;
    this._anchor.findRoot(options.target);
    if (count !== 0) {
      this._anchor.tellScreenReaders(`${count} ${unit}`);
    }
    this._dataPanel.setShowLine(this.getShowLine()).setContentData(data);
    this._showsCount = !data.val || count > 1;
    this._selectedLabel.setText(`${count} ${unit}`);
    this._arrange();
    return this;
  }

  /** A chart may tell of a selection after it has asked for the popover, so one that is up follows at once. */
  setActionItems(items: ChartPopoverActionItem[] | null | undefined): this {
    this._actions.setItems(merge([], items ?? []));
    if (this._openTimer !== undefined || this._popover.isOpen()) {
      this._actions.update();
      this._arrange();
    }
    return this.setProperty('actionItems', items, true);
  }

  /** Opens on the next turn; one that is open moves. With `skipRegistry` it stays when all popovers close. */
  openBy(target: Element | null | undefined, skipRegistry?: boolean): this {
    if (!target) {
      return this;
    }
    const popover = this._popover;
    const anchor = this._standBeside(target);

    this._customPanel = this.getCustomDataControl()?.(this._options);
    this._actions.update();
    this._navigateBack();
    popover.setInitialFocus(popover.getContent()[0]);

    const open = () => {
      const isShown = popover.oPopup._isShown();
      if (isShown && (Gestures.awaitsMouseEvents() || popover.oPopup.isLeft())) {
        // where there is a mouse, too, the events that follow a tap take the focus away, which closes it
        this._openTimer = window.setTimeout(open, 10);
        return;
      }
      this._openTimer = undefined;
      if (isShown) {
        popover._reposition();
      } else {
        popover.openBy(anchor, skipRegistry);
      }
    };
    window.clearTimeout(this._openTimer);
    this._openTimer = window.setTimeout(open);
    return this;
  }

  /** Stays with its data point where that has moved, as in a chart on a phone that is turned. */
  followPoint(): void {
    const target = this._options?.target;

    if (target?.isConnected && this._popover.isOpen()) {
      this._standBeside(target);
      this._popover._reposition();
    }
  }

  /** Also calls off an opening that is under way. */
  close(): this {
    window.clearTimeout(this._openTimer);
    this._openTimer = undefined;
    this._popover.close();
    return this;
  }

  private _standBeside(target: Element): HTMLElement {
    const anchor = this._anchor.cover(target);

    // on a phone it would be squeezed beside most points
    this._popover.setPlacement(
      this._anchor.hasRoomBeside(NEEDED_WIDTH)
        ? 'HorizontalPreferredRight'
        : 'VerticalPreferredTop',
    );
    return anchor;
  }

  _navigateBack(): void {
    // what is about to go must not take the focus with it, which would close the popover
    if (this._actions.subPage && this._popover.oPopup._isShown()) {
      this._header._closeButton.focus();
    }
    this._actions.leaveSubPage();
    this._arrange();
  }

  /** A count or a text cannot take the focus, and without it the popover would not close by itself. */
  _afterOpen(): void {
    const root = this._popover.getDomRef();

    if (!root?.contains(document.activeElement)) {
      root?.focus({ preventScroll: true });
    }
  }

  _afterClose(): void {
    this._showsCount &&= (this._options?.selectedValues ?? 0) >= 1;
    this._navigateBack();
    if (this._isClosedByButton) {
      this._isClosedByButton = false;
      this._anchor.root?.focus();
    }
  }

  /** Makes header and content show the present state. */
  _arrange(): void {
    const { _popover: popover, _dataPanel: dataPanel } = this;
    const { list, subPage } = this._actions;
    const panel = this._customPanel ?? (dataPanel.isMultiSelected() ? undefined : dataPanel);
    const main = [panel, this._showsCount ? this._selectedBar : undefined, list];
    const wanted: Control[] = subPage ? [subPage.page] : main.filter((part) => !!part);

    this._header.setShowNavButton(!!subPage);
    this._header.setTitle(subPage?.title ?? LangManager.get('IDS_CURRENT_SELECTION'));
    this._selectedBar.toggleStyleClass(BAR_BORDER, !!panel);
    for (const part of popover.getContent().filter((shown) => !wanted.includes(shown))) {
      popover.removeContent(part);
    }
    wanted.forEach((part, index) => {
      if (popover.indexOfContent(part) !== index) {
        popover.insertContent(part, index);
      }
    });
  }
}

export default ChartPopover;
