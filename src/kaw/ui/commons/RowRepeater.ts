import { Button } from '../../m/Button.ts';
import { ToggleButton } from '../../m/ToggleButton.ts';
import type { AggregationBindingInfo } from '../base/bindingRecords.ts';
import { declareClass } from '../base/declareClass.ts';
import type { Arguments } from '../base/declared.ts';
import { Control } from '../core/Control.ts';
import type { ListBinding } from '../model/ListBinding.ts';
import getText from './getText.ts';
import './library.ts';
import type { RowRepeaterFilter } from './RowRepeaterFilter.ts';
import RowRepeaterRenderer from './RowRepeaterRenderer.ts';
import type { RowRepeaterSorter } from './RowRepeaterSorter.ts';
import { SegmentedButton } from './SegmentedButton.ts';

/**
 * Shows rows page by page, and lets the user choose which and in what order. Where the rows are bound,
 * there are only those of the page.
 */
export class RowRepeater extends Control {
  static {
    const hidden = { multiple: false, visibility: 'hidden' } as const;
    const button = { type: 'kaw.m.Button', ...hidden };
    const choice = { type: 'kaw.ui.commons.SegmentedButton', ...hidden };
    declareClass(this, 'kaw.ui.commons.RowRepeater', {
      metadata: {
        library: 'kaw.ui.commons',
        properties: {
          /** On one page. */
          numberOfRows: { type: 'int', defaultValue: 5 },
          /** The first is 1. */
          currentPage: { type: 'int', defaultValue: 1 },
          /** Above 0 there is one page, to which the user can add this many rows at a time. */
          showMoreSteps: { type: 'int', defaultValue: 0 },
          design: { type: 'kaw.ui.commons.RowRepeaterDesign', defaultValue: 'Standard' },
        },
        defaultAggregation: 'rows',
        aggregations: {
          rows: { type: 'kaw.ui.core.Control', singularName: 'row', bindable: true },
          filters: { type: 'kaw.ui.commons.RowRepeaterFilter', singularName: 'filter' },
          sorters: { type: 'kaw.ui.commons.RowRepeaterSorter', singularName: 'sorter' },
          _filterChoice: choice,
          _sorterChoice: choice,
          _previousButton: button,
          _nextButton: button,
          _moreButton: button,
        },
        events: {
          /** The user has chosen a filter or a sorter. Bound rows follow it already. */
          filter: { parameters: { filterId: 'string' } },
          sort: { parameters: { sorterId: 'string' } },
        },
      },
      renderer: RowRepeaterRenderer,
    });
  }

  /** The page from which the user comes. */
  declare _previousPage: number;
  /** The rows that the user has added. */
  declare _addedRows: number;
  /** As many as the footer tells of. */
  declare _shownPageCount: number;

  constructor(...args: Arguments<RowRepeater>) {
    super(...args);
  }

  override init(): void {
    this._previousPage = 1;
    this._addedRows = 0;
    this.setAggregation('_filterChoice', new SegmentedButton(this.getId('filters')), true);
    this.setAggregation('_sorterChoice', new SegmentedButton(this.getId('sorters')), true);
    this.setAggregation('_previousButton', this._createPageButton('previous', 'left', -1), true);
    this.setAggregation('_nextButton', this._createPageButton('next', 'right', 1), true);
    const more = new Button(this.getId('more'), {
      text: getText('ROWREPEATER_MORE'),
      type: 'Transparent',
      press: () => {
        this._addedRows += this.getShowMoreSteps();
        this._showPage();
      },
    });
    this.setAggregation('_moreButton', more, true);
  }

  override onBeforeRendering(): void {
    this._shownPageCount = this._getPageCount();
    const page = Math.min(this.getCurrentPage(), this._shownPageCount);
    if (!this._getRowsBinding()) {
      this.setProperty('currentPage', page, true);
    }
    this.getAggregation('_previousButton')!.setEnabled(page > 1);
    this.getAggregation('_nextButton')!.setEnabled(page < this._shownPageCount);
    this._offer('filter', this.getAggregation('_filterChoice')!, this.getFilters());
    this._offer('sort', this.getAggregation('_sorterChoice')!, this.getSorters());
  }

  // pages

  setCurrentPage(page: number | null | undefined): this {
    const before = this.getCurrentPage();
    this.setProperty('currentPage', Math.max(page ?? 1, 1), true);
    if (this.getCurrentPage() !== before) {
      this._previousPage = before;
      this.startPagingAnimation();
    }
    return this;
  }

  setNumberOfRows(count: number | null | undefined): this {
    const before = this.getNumberOfRows();
    this.setProperty('numberOfRows', count, true);
    if (this.getNumberOfRows() !== before) {
      this._showPage();
    }
    return this;
  }

  /** Called when the page has changed. It shows the new one, and ends with `endPagingAnimation`. */
  startPagingAnimation(): void {
    this._showPage();
    this.endPagingAnimation();
  }

  endPagingAnimation(): void {
    this._previousPage = this.getCurrentPage();
  }

  /** Services tell how many rows there are only if they are asked to. */
  override _bindAggregation(name: string, info: AggregationBindingInfo): void {
    if (name === 'rows') {
      info.parameters = { $count: true, ...info.parameters };
    }
    super._bindAggregation(name, info);
  }

  /** Makes the rows of the page; there may be fewer pages than before. */
  updateRows(reason?: string): void {
    const info = this.getBindingInfo('rows')!;
    info.length = this._getPageSize();
    info.startIndex = this._getFirstIndex();
    this.updateAggregation('rows', reason);

    const last = this._getPageCount();
    if (last !== this._shownPageCount) {
      this.invalidate(); // also where the rows of this page stay the same
    }
    if (this.getCurrentPage() > last && this._getTotalCount() > 0) {
      this.setProperty('currentPage', last);
      this.updateRows(reason);
    }
  }

  _showPage(): void {
    if (this._getRowsBinding()) {
      this.updateRows('Change');
    }
    this.invalidate();
  }

  _getPageSize(): number {
    return Math.max(this.getNumberOfRows(), 1) + this._addedRows;
  }

  _getTotalCount(): number {
    return this._getRowsBinding()?.getLength() ?? this.getRows().length;
  }

  _getPageCount(): number {
    return Math.max(Math.ceil(this._getTotalCount() / this._getPageSize()), 1);
  }

  /** Of the page, among all rows. */
  _getFirstIndex(): number {
    return (this.getCurrentPage() - 1) * this._getPageSize();
  }

  _getPageRows(): Control[] {
    const first = this._getFirstIndex();
    return this._getRowsBinding()
      ? this.getRows()
      : this.getRows().slice(first, first + this._getPageSize());
  }

  _getRowsBinding(): ListBinding | undefined {
    return this.getBinding('rows') as ListBinding | undefined;
  }

  private _createPageButton(name: string, side: 'left' | 'right', step: 1 | -1): Button {
    return new Button(this.getId(name), {
      icon: `kaw-icon://slim-arrow-${side}`,
      type: 'Transparent',
      tooltip: getText(`ROWREPEATER_${name.toUpperCase()}`),
      press: () => this.setCurrentPage(this.getCurrentPage() + step),
    });
  }

  // filters and sorters

  /** An id that names no filter changes nothing. */
  _applyFilter(id: string | null | undefined, binding = this._getRowsBinding()): void {
    const filter = this.getFilters().find((each) => each.getId() === id);
    if (filter) {
      binding?.filter(filter.getFilters());
    }
  }

  _applySorter(id: string | null | undefined, binding = this._getRowsBinding()): void {
    const sorter = this.getSorters().find((each) => each.getId() === id);
    if (sorter) {
      binding?.sort(sorter.getSorter());
    }
  }

  /** Makes the buttons anew when there are others to choose from. Their texts may change at any time. */
  private _offer(
    event: 'filter' | 'sort',
    choice: SegmentedButton,
    entries: (RowRepeaterFilter | RowRepeaterSorter)[],
  ): void {
    const idOf = (entry: RowRepeaterFilter | RowRepeaterSorter) => this.getId(entry.getId());
    const known = choice.getButtons().map((button) => button.getId());
    if (entries.map(idOf).join() !== known.join()) {
      choice.destroyButtons();
      for (const entry of entries) {
        const press = () => this._choose(event, entry);
        choice.addButton(new ToggleButton(idOf(entry), { press }));
      }
    }
    for (const [index, button] of choice.getButtons().entries()) {
      const entry = entries[index];
      button.setText(entry.getText()).setIcon(entry.getIcon());
      button.setTooltip(entry.getTooltip_AsString() ?? null);
    }
  }

  private _choose(event: 'filter' | 'sort', entry: RowRepeaterFilter | RowRepeaterSorter): void {
    const id = entry.getId();
    this.setProperty('currentPage', 1);
    if (event === 'filter') {
      this._applyFilter(id);
      this.fireFilter({ filterId: id });
    } else {
      this._applySorter(id);
      this.fireSort({ sorterId: id });
    }
  }
}
export default RowRepeater;
