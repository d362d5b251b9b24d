/** The suggestions of an input, as items in a list or as rows of a table, and their filtering. */
import ignoringCase from '../../base/strings/ignoringCase.ts';
import { type Change, ManagedObjectWatcher } from '../../ui/base/ManagedObjectWatcher.ts';
import type { Control } from '../../ui/core/Control.ts';
import { Item } from '../../ui/core/Item.ts';
import type { ListBinding } from '../../ui/model/ListBinding.ts';
import type { Input } from '../Input.ts';
import coreItems from '../inputUtils/coreItems.ts';
import filterItems from '../inputUtils/filterItems.ts';
import groupMatches from '../inputUtils/groupMatches.ts';
import highlightItemsWithContains from '../inputUtils/highlightItemsWithContains.ts';
import inputsDefaultFilter from '../inputUtils/inputsDefaultFilter.ts';
import listItems from '../inputUtils/listItems.ts';
import type { ListBase } from '../ListBase.ts';
import type { ListItemBase } from '../ListItemBase.ts';
import type { SuggestionsPopover } from '../SuggestionsPopover.ts';
import deviceKind from '../shared/deviceKind.ts';
import getText from '../shared/getText.ts';
import type { Table } from '../Table.ts';

/** An item, or a row of the table. */
export type Suggestion = Item | ListItemBase;

export type RowResult = (row: ListItemBase) => string;

/** Declared as a method, so that a filter of items alone, or of rows alone, fits. */
export type SuggestionFilter = {
  accepts(value: string, suggestion: Suggestion, includeAdditionalText?: boolean): boolean;
}['accepts'];

const HIDDEN_TABLE = 'kawMInputSuggestionTableHidden';

export class SuggestionContent {
  /** The default of each kind holds while there is none. */
  filter: SuggestionFilter | undefined;
  rowResult: RowResult | undefined;
  /** There is none until the first column or row comes. */
  table: Table | undefined;

  private readonly input: Input;
  /** There is none until the first suggestion comes, which most inputs never have. */
  private watcher: ManagedObjectWatcher | undefined;
  private hasItems = false;

  constructor(input: Input) {
    this.input = input;
  }

  destroy(): void {
    this.watcher?.disconnect();
  }

  isTabular(): boolean {
    const { input, table } = this;
    const isBound = input.isBound('suggestionRows') || input.isBound('suggestionColumns');
    return isBound || (!!table && table.getColumns().length + table._getRows().length > 0);
  }

  /** Those that can be chosen. */
  getSuggestions(): Suggestion[] {
    return this.isTabular()
      ? this.input.getSuggestionRows().filter((row) => !row.isGroupHeader())
      : listItems.getSelectableItems(this.input.getSuggestionItems());
  }

  /** Whether a service is yet to answer with others. */
  isReading(): boolean {
    return !!this.getBinding()?.isReading();
  }

  /** Where a service has failed to send any, it is asked once more. */
  retry(): void {
    this.getBinding()?.retry();
  }

  private getBinding(): ListBinding | undefined {
    return this.input.getBinding(this.isTabular() ? 'suggestionRows' : 'suggestionItems');
  }

  textOf(suggestion: Suggestion): string {
    if (suggestion instanceof Item) {
      return suggestion.getText();
    }
    return (this.rowResult ? this.rowResult(suggestion) : cellTexts(suggestion)[0]) ?? '';
  }

  /** What a row of the popup stands for; nothing for a group header. */
  suggestionOf(row: ListItemBase | null | undefined): Suggestion | null {
    if (!row || row.isGroupHeader()) {
      return null;
    }
    return this.isTabular()
      ? row
      : listItems.getItemByListItem(this.input.getSuggestionItems(), row);
  }

  /** Before a child is added to an aggregation of the input. */
  expect(aggregation: string): void {
    if (aggregation === 'suggestionRows' || aggregation === 'suggestionColumns') {
      this.getTable();
    } else if (aggregation === 'suggestionItems' && !this.hasItems) {
      this.hasItems = true;
      this.watch(this.input, aggregation);
    }
  }

  getTable(): Table {
    this.table ??= this.createTable();
    return this.table;
  }

  /** Items take the place of columns and rows, and of their bindings. */
  dropTable(): void {
    const { input, table } = this;
    if (table) {
      this.watcher?.unobserve(table);
      input.unbindAggregation('suggestionRows').unbindAggregation('suggestionColumns');
      table.destroy();
      this.table = undefined;
    }
  }

  /** Shows what matches the text, with the proposed suggestion selected. Answers how many do. */
  fill(popover: SuggestionsPopover, text: string, filter = this.filter ?? defaultFilter): number {
    const container = this.prepare(popover);
    popover.updateFocus('field');
    popover.selectRow(null);
    const shown = this.isTabular()
      ? this.fillTable(text, filter)
      : this.fillList(container, text, filter);
    const proposed = shown.find((one) => this.textOf(one) === this.input._typeAhead.proposal);
    popover.selectRow(proposed instanceof Item ? listItems.getListItem(proposed) : proposed);
    return shown.length;
  }

  /** Shows the rows that match the text, and hides the others. Items have rows of their own in the popup. */
  sift(text: string, filter = this.filter ?? defaultFilter): Suggestion[] {
    const { input } = this;
    const textsOf = (row: ListItemBase) => [this.textOf(row), ...cellTexts(row)];
    const accepts = (row: ListItemBase) =>
      coreItems.isAccepted(text, textsOf(row), (typed) => !!filter.call(input, typed, row));
    const matches = (row: ListItemBase) =>
      row.setVisible(!input.getFilterSuggests() || accepts(row)).getVisible();
    const { items, groups } = groupMatches(
      input.getSuggestionRows(),
      (row) => row.isGroupHeader(),
      matches,
    );
    for (const { header, visible } of groups) {
      header.setVisible(visible);
    }
    return items;
  }

  /** For a dialog, which stays open without suggestions. */
  empty(popover: SuggestionsPopover): void {
    if (this.isTabular()) {
      this.getTable().addStyleClass(HIDDEN_TABLE).setVisible(false);
    } else {
      popover.getItemsContainer()?.destroyItems();
    }
  }

  /** Follows the settings of the input. */
  update(popover: SuggestionsPopover | undefined): void {
    const { input } = this;
    const popsIn = input.getEnableTableAutoPopinMode();
    this.table?.setAutoPopinMode(popsIn).setContextualWidth(popsIn ? 'Auto' : 'Inherit');
    this.table?.setShowSeparators(input.getSeparateSuggestions() ? 'Inner' : 'None');

    const showsMore = this.isTabular() && input.getShowTableSuggestionValueHelp();
    if (popover && showsMore !== popover.hasShowMoreButton()) {
      const settings = {
        text: getText('INPUT_SUGGESTIONS_SHOW_ALL'),
        press: () => input._popup.showAll(),
      };
      popover.setShowMoreButton(
        showsMore ? new (kaw.ui.requireSync('kaw/m/Button'))(settings) : undefined,
      );
    }
  }

  /** Gives the popup the container of the right kind. */
  private prepare(popover: SuggestionsPopover): ListBase {
    if (!this.isTabular()) {
      this.dropTable();
    } else if (popover.getItemsContainer() !== this.getTable()) {
      popover.getItemsContainer()?.destroy();
      popover.initContent(this.table);
    }
    this.update(popover);
    return (
      popover.getItemsContainer() ??
      this.decorate(popover.initContent(), (text) => popover.highlightList(text))
    );
  }

  private createTable(): Table {
    const table = new (kaw.ui.requireSync('kaw/m/Table'))(this.input.getId('popup-table'), {
      mode: 'SingleSelectMaster',
      showNoData: false,
      width: '100%',
      enableBusyIndicator: false,
      rememberSelections: false,
      sticky: ['ColumnHeaders'],
    });
    this.decorate(table, (text) => {
      const texts = table.getDomRef()?.querySelectorAll('tbody .kawMText, tbody .kawMLabel');
      highlightItemsWithContains(texts, text);
    });
    this.watch(table, 'items');
    this.input.setAggregation('_suggestionsTable', table, true);
    return table;
  }

  private decorate(container: ListBase, highlight: (text: string) => void): ListBase {
    const { input } = this;
    container.attachItemPress((event) => {
      const suggestion = this.suggestionOf(event.getParameter('listItem'));
      if (deviceKind.isDesktop()) {
        input.focus();
      }
      if (suggestion) {
        input._popup.choose(suggestion);
        if (input._hasFocus()) {
          // the next key goes on from there, in place of replacing what was proposed
          input.selectText(input.getDOMValue().length);
        }
      }
    });
    return container.addEventDelegate({
      onAfterRendering() {
        if (input.getEnableSuggestionsHighlighting()) {
          highlight(input._typeAhead.getSearchText());
        }
      },
    });
  }

  private fillList(list: ListBase, text: string, filter: SuggestionFilter): Suggestion[] {
    const { input } = this;
    const all = input.getSuggestionItems();
    const { items, groups } = filterItems(
      input,
      all,
      text,
      input.getFilterSuggests(),
      true,
      filter,
    );
    const shown = new Set([
      ...items,
      ...groups.filter(({ visible }) => visible).map(({ header }) => header),
    ]);
    listItems.fillList(
      all.filter((item) => shown.has(item)),
      list,
      (item) => listItems.createListItemFromCoreItem(item, true),
    );
    return items;
  }

  private fillTable(text: string, filter: SuggestionFilter): Suggestion[] {
    const shown = this.sift(text, filter);
    this.getTable().removeStyleClass(HIDDEN_TABLE).setVisible(true).invalidate();
    return shown;
  }

  private watch(object: Input | Table, aggregation: string): void {
    this.watcher ??= new ManagedObjectWatcher((change) => this.onChange(change));
    this.watcher.observe(object, { aggregations: [aggregation] });
  }

  private onChange({ object, mutation, child }: Change): void {
    if (object === this.table && mutation === 'insert' && !child.isGroupHeader()) {
      child.setType('Active');
    }
    this.input._popup.onChange();
  }
}

export default SuggestionContent;

/** An item matches by the starts of its words, a row by any part of a cell. */
function defaultFilter(
  value: string,
  suggestion: Suggestion,
  includeAdditionalText?: boolean,
): boolean {
  return suggestion instanceof Item
    ? inputsDefaultFilter(value, suggestion, includeAdditionalText)
    : cellTexts(suggestion).some((text) => ignoringCase.includes(text, value));
}

function cellTexts(
  row: ListItemBase & { getCells?(): (Control & { getText?(): string })[] },
): string[] {
  return (row.getCells?.() ?? []).flatMap((cell) => cell.getText?.() ?? []);
}
