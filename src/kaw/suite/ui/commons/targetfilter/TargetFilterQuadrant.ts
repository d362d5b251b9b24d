/*
 * Lets the user choose a column and select values of it, by links in a cloud or in a dialog. The
 * selection is the map _oFilters, which leads from the key of a value to its filter and text. Most
 * changes fire filtersChanged, whereas _selectKeys and _clearSelection stay silent. What the other
 * quadrants leave comes in through filter and narrows the links, but not the selection. A column
 * has to be set before values are read or selected, since _oColumn gives their path and type.
 */
import { Button } from '../../../../m/Button.ts';
import type { SelectDialog } from '../../../../m/SelectDialog.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import { InvisibleText } from '../../../../ui/core/InvisibleText.ts';
import { Item } from '../../../../ui/core/Item.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import { Filter } from '../../../../ui/model/Filter.ts';
import type { ListBinding } from '../../../../ui/model/ListBinding.ts';
import { Sorter } from '../../../../ui/model/Sorter.ts';
import type { TargetFilter } from '../TargetFilter.ts';
import type { TargetFilterColumn } from '../TargetFilterColumn.ts';
import type { TargetFilterMeasureColumn } from '../TargetFilterMeasureColumn.ts';
import FullText from './FullText.ts';
import keyOf from './keyOf.ts';
import readSums from './readSums.ts';
import { TargetFilterComboBox } from './TargetFilterComboBox.ts';
import { TargetFilterLink } from './TargetFilterLink.ts';
import { TargetFilterLinksCloud } from './TargetFilterLinksCloud.ts';
import { ValueHelp } from './ValueHelp.ts';
import '../library.ts';
import withTexts from '../util/withTexts.ts';

/** A selected value. */
export interface SelectedValue {
  filter: Filter;
  /** Of the link that shows it, if there is one. */
  linkId?: string;
  text: string;
}

/** A quarter of a target filter, in which the values of one column are selected. */
export class TargetFilterQuadrant extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.targetfilter.TargetFilterQuadrant', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          /** From the upper right against the clock. */
          index: { type: 'int', defaultValue: 0 },
        },
        aggregations: {
          linkClouds: {
            type: 'kaw.suite.ui.commons.targetfilter.TargetFilterLinksCloud',
            multiple: true,
            singularName: 'linkCloud',
            visibility: 'hidden',
          },
          dialog: { type: 'kaw.m.SelectDialog', multiple: false, visibility: 'hidden' },
          _chooser: { type: 'kaw.m.ComboBox', multiple: false, visibility: 'hidden' },
          _button: { type: 'kaw.m.Button', multiple: false, visibility: 'hidden' },
        },
        events: { filtersChanged: {} },
      },
      renderer: { apiVersion: 2, render },
    });
  }

  constructor(...args: Arguments<TargetFilterQuadrant>) {
    super(...args);
  }

  declare _oColumn: TargetFilterColumn | undefined;
  /** The selection, by the keys of its values. */
  declare _oFilters: Map<string, SelectedValue>;
  /** What the other quadrants leave. */
  declare _assignedFilters: Filter[];
  declare _valueHelp: ValueHelp;
  declare _fullText: FullText;
  declare _chooser: TargetFilterComboBox;
  declare _cloud: TargetFilterLinksCloud;
  /** The service has not answered yet with the links that belong here now. */
  declare _isLoading: boolean;

  /**
   * Chooser and cloud must exist when this ends, as setting the index passes it on to both.
   */
  override init(): void {
    this._oFilters = new Map();
    this._assignedFilters = [];
    this._isLoading = false;
    this._fullText = new FullText(this);
    this._chooser = new TargetFilterComboBox(this.getId('cb'), {
      width: '100%',
      ariaLabelledBy: InvisibleText.getStaticId('kaw.suite.ui.commons', 'TARGETFILTER_COLUMN_TEXT'),
      selectionChange: () => {
        this.setColumn(this._chooser.getSelectedKey(), true);
        this._getTargetFilter()._variants.leave();
      },
    });
    this.setAggregation('_chooser', this._chooser, true);
    const button = withTexts(
      new Button(this.getId('btn'), {
        icon: 'kaw-icon://search',
        type: 'Transparent',
        press: () => this.fnShowValueHelper(),
      }),
      { tooltip: 'TARGETFILTER_VALUE_HELP_TEXT' },
    );
    this.setAggregation('_button', button, true);
    this._cloud = new TargetFilterLinksCloud(this.getId('links'));
    this.addAggregation('linkClouds', this._cloud, true);
    this._valueHelp = new ValueHelp(this);
    this.setAggregation('dialog', this._valueHelp.dialog, true);
  }

  override exit(): void {
    // The popover is in no aggregation of the quadrant, so it wouldn't be destroyed along with it.
    this._fullText.close();
  }

  /**
   * Catches the index whether it comes by its setter or among the settings, and hands it to the
   * parts that depend on it. Index 1, the upper left, makes the list of the chooser prefer the top
   * and gives the cloud the same index.
   */
  override setProperty(name: string, value: unknown, suppressInvalidate?: boolean): this {
    super.setProperty(name, value, suppressInvalidate);
    if (name === 'index') {
      const index = this.getIndex();
      const isUpper = index < 2;
      this._chooser.setPopoverPlacement(`VerticalPrefered${isUpper ? 'Top' : 'Bottom'}`);
      this._chooser.toggleStyleClass('kawSuiteTFCBTop', isUpper);
      this._chooser.toggleStyleClass('kawSuiteTFCBArrowBeforeVal', [0, 3].includes(index));
      this._cloud.setIndex(index);
    }
    return this;
  }

  private _getTargetFilter(): TargetFilter {
    return this.getParent() as TargetFilter;
  }

  _getMeasure(): TargetFilterMeasureColumn | null {
    return this._getTargetFilter().getMeasureColumn();
  }

  /** The element in the middle of the circle. */
  _getCenter(): HTMLElement | null {
    return this._getTargetFilter().getDomRef('center');
  }

  // the column

  rebindColumns(): void {
    const columns = this._getTargetFilter().getColumns();
    this._chooser.destroyItems();
    for (const column of columns) {
      // a title with braces would be read as a binding among the settings
      this._chooser.addItem(new Item({ key: column.getId() }).setText(column.getTitle()));
    }
    const index = this.getIndex();
    // The column selected for this index wins, otherwise the column at the same position is taken.
    // Quadrant 2 with two selected columns out of five gets the third; where there is no such
    // column, setColumn gets undefined.
    this.setColumn(this._getTargetFilter().getSelectedColumns()[index] ?? columns[index]?.getId());
  }

  /** Another column starts without selected values. */
  setColumn(id: string | undefined, isFromChooser = false): void {
    const column = this._getTargetFilter()
      .getColumns()
      .find((each) => each.getId() === id);
    this.getAggregation('_button')!.setEnabled(!!column);
    // Without a column there are no values to offer, so the links are unbound and destroyed, and
    // the button for the value help stays disabled.
    if (!column) {
      this._cloud.unbindAggregation('links').destroyLinks();
      return;
    }
    if (!isFromChooser) {
      this._chooser.setSelectedKey(column.getId());
    }
    // Asked before the selection is cleared. The event comes last, so that listeners find the new
    // column and an empty selection, and it is left out where nothing was selected.
    const hadFilters = this.hasFilters();
    this._oColumn = column;
    this._oFilters.clear();
    this._bindLinks(column);
    if (hadFilters) {
      this.fireFiltersChanged();
    }
  }

  private _bindLinks(column: TargetFilterColumn): void {
    const path = column.getPath();
    const count = this._getMeasure()?.getPath();
    // Cloned for each value. The key is made by keyOf as in _select, so that a value chosen in the
    // dialog and its link meet under the same key in the selection.
    const template = new TargetFilterLink({
      key: { path, formatter: keyOf, targetType: 'any' },
      text: { path, type: column.getType() },
      count: { path: count },
      subtle: true,
      // The source is the pressed clone, not this template.
      press: (event) => this._onLinkPress(event.getSource() as TargetFilterLink),
    });
    // The cloud looks for the class kawSuiteUiTFLine in updateVisibleLinks and passes over links
    // that lack it.
    template.addStyleClass(`kawSuiteUiTFLine Quad${this.getIndex()}`);
    // The length of the column bounds the number of links. A value beyond it can still be
    // selected, and then counts among the others.
    this._cloud.bindAggregation('links', {
      ...this._getValuesBinding(column),
      template,
      templateShareable: false,
      length: column.getLength(),
      events: {
        dataRequested: () => {
          this._isLoading = true;
        },
        dataReceived: () => {
          this._isLoading = false;
          // The flag must be lowered first, as _onLinksUpdated does nothing while it is set.
          this._onLinksUpdated();
        },
      },
    });
  }

  /** The values of a column, the most frequent ones first, as far as the other quadrants leave them. */
  _getValuesBinding(column: TargetFilterColumn) {
    // The second sorter decides between equal counts: B with 5, A with 5 and C with 9 come as C,
    // A, B.
    const measure = this._getMeasure()?.getPath() ?? '';
    return {
      path: `/${this._getTargetFilter().getEntitySet()}`,
      parameters: readSums(this._getTargetFilter().getModel(), measure, column.getPath()),
      sorter: [new Sorter(measure, true), new Sorter(column.getPath())],
      filters: this._assignedFilters,
    };
  }

  /** A variant that is being restored goes on from here. */
  _onLinksUpdated(): void {
    if (!this._isLoading) {
      this._getTargetFilter()?._setVariantsFilterItems(this.getIndex());
    }
  }

  /** Leaves the values of rows that pass the filters. */
  filter(filters: Filter[]): void {
    // Kept as well as applied, since the binding for the next column starts with them.
    this._assignedFilters = filters;
    this._cloud.getBinding<ListBinding>('links')?.filter(filters, 'Application');
  }

  // selected values

  hasFilters(): boolean {
    return this._oFilters.size > 0;
  }

  getFiltersSet(): { key: string; text: string }[] {
    return Array.from(this._oFilters, ([key, { text }]) => ({ key, text }));
  }

  /** Passes the rows that have one of the selected values. */
  getFilters(): Filter | undefined {
    // The values are joined by OR, so A and B pass the rows with either. Where nothing is
    // selected, undefined stands for no restriction.
    const filters = Array.from(this._oFilters.values(), ({ filter }) => filter);
    return filters.length > 0 ? new Filter(filters, false) : undefined;
  }

  toggleLinkSelection(link: TargetFilterLink): void {
    this._toggle(link.getKey(), this._readValue(link));
  }

  _toggle(key: string, value: SelectedValue): void {
    // Deleting tells whether the key was there, so a selected value is dropped and another one is
    // added.
    if (!this._oFilters.delete(key)) {
      this._oFilters.set(key, value);
    }
    this._cloud.updateVisibleLinks();
    this.fireFiltersChanged();
  }

  /** That of a link as it is now: the next answer may give it another one. */
  _readValue(link: TargetFilterLink): SelectedValue {
    // The filter needs the raw value from the model, while the text of the link is formatted by
    // the type of the column.
    const value = link.getBindingContext()?.getProperty(this._oColumn!.getPath());
    return { filter: this._createFilter(value), text: link.getText() };
  }

  /** Selects those of the values that have a link, and tells nobody. */
  _selectKeys(keys: ReadonlySet<string>): void {
    this._oFilters.clear();
    // Keys without a link are dropped, because the value for the filter is read from the link.
    for (const link of this._cloud.getLinks()) {
      if (keys.has(link.getKey())) {
        this._oFilters.set(link.getKey(), this._readValue(link));
      }
    }
    this._cloud.updateVisibleLinks();
  }

  /** These values take the place of those that are selected. */
  _select(values: unknown[]): void {
    const type = this._oColumn!.getType();
    this._oFilters.clear();
    for (const value of values) {
      // Where the type gives null or undefined, the text is empty. Of values with equal keys only
      // the last is kept.
      const text = String(type.formatValue(value, 'string') ?? '');
      this._oFilters.set(keyOf(value), { filter: this._createFilter(value), text });
    }
    this.fireFiltersChanged();
    this._cloud.updateVisibleLinks();
  }

  removeFilter(key: string): void {
    const selected = this._oFilters.get(key);
    // The key may have been deselected already, and _toggle would then add it again.
    if (selected) {
      this._toggle(key, selected);
    }
  }

  /** Takes back the selected values that have no link. */
  _removeOthers(): void {
    // A Map may lose entries while it is being iterated. Whether a value has a link was noted by
    // the last updateVisibleLinks.
    for (const [key, { linkId }] of this._oFilters) {
      if (!linkId) {
        this._oFilters.delete(key);
      }
    }
    // The values that remain all have a link, so the count is known and the marks of the links
    // still hold.
    this._cloud._setOthersCount(0);
    this.fireFiltersChanged();
  }

  /** Tells nobody. */
  _clearSelection(): void {
    this._oFilters.clear();
    this._cloud.updateVisibleLinks();
  }

  private _createFilter(value: unknown): Filter {
    return new Filter(this._oColumn!.getPath(), 'EQ', value);
  }

  /** A value that is cut off is shown in full first. */
  private _onLinkPress(link: TargetFilterLink): void {
    const text = link.getDomRef();
    // A text wider than its box is cut off: 120 pixels in a link of 80 open the popover, while a
    // text of 70 fits and is toggled at once.
    if (text && text.scrollWidth > text.clientWidth) {
      this._fullText.open(link);
    } else {
      this.toggleLinkSelection(link);
    }
  }

  fnShowValueHelper(): void {
    this._valueHelp.open();
  }

  fnSelectDialogItemSelection(context: { getProperty(path: string): unknown }): boolean {
    return this._valueHelp.isSelected(context.getProperty(this._oColumn!.getPath()));
  }

  _getDialog(): SelectDialog {
    return this._valueHelp.dialog;
  }
}
export default TargetFilterQuadrant;

function render(rm: RendererInterface, quadrant: TargetFilterQuadrant): void {
  // Leaves its div open, so each call needs a close of its own below.
  const open = (name: string, id?: string) =>
    rm
      .openStart('div', id)
      .class(`kawSuiteUiTF${name}`)
      .class(`Quad${quadrant.getIndex()}`)
      .openEnd();

  rm.openStart('div', quadrant).class('kawSuiteUiTFQuadrant').class(`Quad${quadrant.getIndex()}`);
  rm.openEnd();
  // The cloud finds this box by its id and measures its height, to start the links beyond it.
  open('Box', quadrant.getId('box'));
  open('ParCont');
  rm.renderControl(quadrant._chooser).close('div');
  open('ValHel');
  rm.renderControl(quadrant.getAggregation('_button')).close('div').close('div');
  open('HorizontalLineBg');
  open('HorizontalLine');
  rm.close('div').close('div');
  rm.renderControl(quadrant._cloud).close('div');
}
