import { declareClass } from '../ui/base/declareClass.ts';
import type { Arguments } from '../ui/base/declared.ts';
import type { Event } from '../ui/base/Event.ts';
import type { Control } from '../ui/core/Control.ts';
import { Element } from '../ui/core/Element.ts';
import { InvisibleText } from '../ui/core/InvisibleText.ts';
import Renderer from '../ui/core/Renderer.ts';
import Device from '../ui/Device.ts';
import jQuery from '../ui/dom/jquery/Aria.ts';
import type { Table } from './Table.ts';
import widths from './table/widths.ts';

interface Header extends Control {
  setIsInColumnHeaderContext?(isInHeader: boolean): void;
}

/** One column of a table. Below its minimum width it hides, or moves into the pop-in under each row. */
export class Column extends Element {
  static {
    declareClass(this, 'kaw.m.Column', {
      metadata: {
        library: 'kaw.m',
        properties: {
          width: { type: 'kaw.ui.core.CSSSize', defaultValue: null },
          hAlign: { type: 'kaw.ui.core.TextAlign', defaultValue: 'Begin' },
          vAlign: { type: 'kaw.ui.core.VerticalAlign', defaultValue: 'Inherit' },
          /** Classes of its cells, separated by blanks. */
          styleClass: { type: 'string', defaultValue: '' },
          visible: { type: 'boolean', defaultValue: true },
          sortIndicator: { type: 'kaw.m.SortOrder', defaultValue: 'None' },

          /** A screen size by name, pixels, or a number of rem. */
          minScreenWidth: { type: 'string', defaultValue: '' },
          demandPopin: { type: 'boolean', defaultValue: false },
          popinDisplay: { type: 'kaw.m.PopinDisplay', defaultValue: 'Block' },
          importance: { type: 'kaw.m.Priority', defaultValue: 'None' },
          /** The rem that automatic pop-in reckons with where the width is not absolute. */
          autoPopinWidth: { type: 'float', defaultValue: 8 },

          /** A cell that equals the one above it is left empty. */
          mergeDuplicates: { type: 'boolean', defaultValue: false },
          /** The operation of a cell that gives its value, and after a "#" its argument. */
          mergeFunctionName: { type: 'string', defaultValue: 'getText' },
        },
        defaultAggregation: 'header',
        aggregations: {
          header: { type: 'kaw.ui.core.Control', multiple: false },
          footer: { type: 'kaw.ui.core.Control', multiple: false },
        },
        associations: { headerMenu: { type: 'kaw.ui.core.Element', multiple: false } },
      },
    });
  }

  /** The minimum in pixels, as "600px"; 0 without one. */
  declare _minWidth: string | 0;
  /** The minimum waits for the table to become active. */
  declare _bShouldAddMedia: boolean;
  declare _isTooNarrow: boolean;
  declare _index: number;
  declare _lastValue: unknown;

  constructor(...args: Arguments<Column>) {
    super(...args);
  }

  override init(): void {
    this._minWidth = 0;
    this._index = -1;
    this._isTooNarrow = false;
    this.clearLastValue();
  }

  override exit(): void {
    this._clearMedia();
  }

  getTable(): Table | undefined {
    const parent = this.getParent<Table>();
    return parent?.isA('kaw.m.Table') ? parent : undefined;
  }

  /** The index of its cell among those of a row. */
  getInitialOrder(): number {
    return this.getTable()?.indexOfColumn(this) ?? -1;
  }

  /** Where the column is shown. Those without an index (-1) follow the others. */
  getIndex(): number {
    return this._index;
  }

  setIndex(index: number): this {
    this._index = index;
    this.invalidate();
    return this;
  }

  getCssAlign(): string {
    return Renderer.getTextAlign(this.getHAlign());
  }

  getHeaderMenuInstance(): Element | undefined {
    return Element.getElementById(this.getHeaderMenu());
  }

  setHeader(header: Header | null | undefined): this {
    const former: Header | null | undefined = this.getHeader();
    former?.detachEvent('_change', this._onLabelPropertyChange, this);
    former?.setIsInColumnHeaderContext?.(false);
    this.setAggregation('header', header);
    if (header?.isA('kaw.m.Label')) {
      header.attachEvent('_change', this._onLabelPropertyChange, this);
    }
    header?.setIsInColumnHeaderContext?.(true);
    return this;
  }

  override clone(...args: Parameters<Element['clone']>): this {
    const copy = super.clone(...args);
    copy.getHeader()?.detachEvent('_change', this._onLabelPropertyChange, this);
    return copy;
  }

  // pop-in

  /** It has no cell of its own in the rows. */
  isHidden(): boolean {
    return this._isTooNarrow;
  }

  isPopin(): boolean {
    // each cell asks, and most columns have room
    return (
      this._isTooNarrow &&
      this.getDemandPopin() &&
      !this.getTable()?.getHiddenInPopin()?.includes(this.getImportance())
    );
  }

  setMinScreenWidth(width: string | null | undefined): this {
    const before = this.getMinScreenWidth();
    this.setProperty('minScreenWidth', width);
    if (this.getMinScreenWidth() !== before) {
      this._setMinScreenWidth(this.getMinScreenWidth());
    }
    return this;
  }

  // merging of equal cells

  getLastValue(): unknown {
    return this._lastValue;
  }

  setLastValue(value: unknown): this {
    this._lastValue = value;
    return this;
  }

  /** No cell equals what is left then. */
  clearLastValue(): this {
    return this.setLastValue(Number.NaN);
  }

  _setMinScreenWidth(width: string): void {
    this._clearMedia();
    this._minWidth = width ? `${widths.toPixels(width)}px` : 0;
    this._bShouldAddMedia = !!width;
    if (width && this.getTable()?.isActive()) {
      this._addMedia();
    }
  }

  _addMedia(): void {
    this._bShouldAddMedia = false;
    Device.resize.attachHandler(this._checkWidth, this);
    this._checkWidth();
  }

  _clearMedia(): void {
    Device.resize.detachHandler(this._checkWidth, this);
    this._isTooNarrow = false;
  }

  /** Compares the minimum with the room that the table has. */
  _checkWidth(): void {
    const room = this._minWidth ? this.getTable()?._popins.getAvailableWidth() : 0;
    const isTooNarrow = !!room && room < Number.parseFloat(String(this._minWidth));
    if (isTooNarrow !== this._isTooNarrow) {
      this._isTooNarrow = isTooNarrow;
      this.invalidate();
    }
  }

  /** Whether its header can be pressed. */
  _isHeaderActive(): boolean {
    const table = this.getTable();
    return !!table && (table.bActiveHeaders || !!this.getHeaderMenuInstance());
  }

  _onLabelPropertyChange(event: Event<{ name: string; newValue: unknown }>): void {
    // the label's copies in pop-ins have taken over its listeners
    if (
      event.getSource() === this.getHeader() &&
      event.getParameter('name') === 'required' &&
      this._isHeaderActive()
    ) {
      const id = InvisibleText.getStaticId('kaw.m', 'CONTROL_IN_COLUMN_REQUIRED');
      const cell = jQuery(this.getDomRef() ?? []);
      cell[event.getParameter('newValue') ? 'addAriaDescribedBy' : 'removeAriaDescribedBy'](id);
    }
  }
}
export default Column;
