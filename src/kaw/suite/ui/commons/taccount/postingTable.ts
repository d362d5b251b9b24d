/*
 * Fills a table with one row for each posting, in three columns for the account and the amounts on
 * either side. The table is created once and can be filled again when the groups have changed, as
 * the former rows are destroyed first.
 */
import { Column } from '../../../../m/Column.ts';
import { ColumnListItem } from '../../../../m/ColumnListItem.ts';
import { Table } from '../../../../m/Table.ts';
import { Text } from '../../../../m/Text.ts';
import withTexts from '../util/withTexts.ts';
import type { TAccountGroup } from './TAccountGroup.ts';

/** All postings of a panel in one table, which it shows where the application has none. */
const postingTable = {
  create(): Table {
    const table = new Table();
    for (const name of ['ACCOUNT', 'DEBIT', 'CREDIT']) {
      const header = withTexts(new Text(), { text: `TACCOUNT_${name}` });
      table.addColumn(new Column({ header }));
    }
    return table;
  },

  /** Lists them anew. */
  fill(table: Table, groups: readonly TAccountGroup[]): void {
    table.destroyItems();
    for (const account of groups.flatMap((group) => group.getAccounts())) {
      for (const isDebit of [true, false]) {
        for (const item of account._getOrderedItems(isDebit)) {
          // A debit of 100 gives the cells title, 100 and empty; a credit gives title, empty and
          // 100.
          const amounts = isDebit ? [item._getAmountText(), ''] : ['', item._getAmountText()];
          const row = new ColumnListItem();
          for (const text of [account.getTitle(), ...amounts]) {
            row.addCell(cell(text));
          }
          table.addItem(row);
        }
      }
    }
  },
};

export default postingTable;

/**
 * Goes through the setter, so that a title with braces isn't read as a binding.
 */
const cell = (text: string) => new Text().setText(text);
