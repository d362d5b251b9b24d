import ignoringCase from '../../../../../base/strings/ignoringCase.ts';
import { List } from '../../../../../m/List.ts';
import { SearchField } from '../../../../../m/SearchField.ts';
import { StandardListItem } from '../../../../../m/StandardListItem.ts';
import compareValues from '../../../../../ui/model/compareValues.ts';
import type { CalculationBuilderVariable } from '../../CalculationBuilderVariable.ts';
import withTexts from '../../util/withTexts.ts';
import type { Choose } from './ItemChoice.ts';

/** The variables of one page, sorted, with a field that filters them. */
export class VariableList {
  readonly searchField: SearchField;
  readonly list: List;
  /** All rows, also those that the list leaves out at the moment. */
  readonly #rows: { key: string; row: StandardListItem }[];

  constructor(variables: CalculationBuilderVariable[], choose: Choose) {
    this.#rows = variables
      .map((variable) => ({
        key: variable.getKey(),
        row: new StandardListItem({ type: 'Active', wrapping: true }).setTitle(
          variable._getLabel(),
        ),
      }))
      .sort((one, other) => compareValues(one.row.getTitle(), other.row.getTitle()));

    this.searchField = withTexts(
      new SearchField({
        width: '100%',
        liveChange: () => this.#filter(),
      }),
      { placeholder: 'CALCULATION_BUILDER_SEARCH_VARIABLE' },
    );
    this.list = new List({
      mode: 'SingleSelectMaster',
      selectionChange: (event) => {
        const chosen = this.#rows.find(({ row }) => row === event.getParameter('listItem'));
        choose({ type: 'Variable', key: chosen!.key });
      },
    });
    this.#filter();
  }

  /** Shows all variables, and the one with the key as selected. Answers whether there is one. */
  show(key: string | undefined): boolean {
    this.searchField.setValue('');
    this.#filter();
    this.list.removeSelections(true);
    const current = this.#rows.find((each) => each.key.toLowerCase() === key?.toLowerCase());
    if (current) {
      this.list.setSelectedItem(current.row, true);
    }
    return !!current;
  }

  /** Rows that the list leaves out have no other owner. */
  destroy(): void {
    for (const { row } of this.#rows) {
      row.destroy();
    }
  }

  #filter(): void {
    const typed = this.searchField.getValue();
    this.list.removeAllItems();
    for (const { row } of this.#rows) {
      if (ignoringCase.includes(row.getTitle(), typed)) {
        this.list.addItem(row);
      }
    }
  }
}

export default VariableList;
