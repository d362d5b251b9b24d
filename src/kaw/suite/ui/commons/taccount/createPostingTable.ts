/*
 * Builds a table with one row for each posting, made of account title, debit and credit. The rows
 * follow the groups and their accounts, with the debit side before the credit side; an account
 * without postings gets no row.
 */
import { Column } from '../../../../m/Column.ts';
import { ColumnListItem } from '../../../../m/ColumnListItem.ts';
import { Table } from '../../../../m/Table.ts';
import { Text } from '../../../../m/Text.ts';
import getText from '../util/getText.ts';
import type { TAccountGroup } from './TAccountGroup.ts';

/** All postings of the groups in one table, which the panel shows where the application has none. */
function createPostingTable(groups: readonly TAccountGroup[]): Table {
  const table = new Table();
  const cell = (text: string) => new Text().setText(text);
  const names = ['TACCOUNT_TITLE', 'TACCOUNT_DEBIT', 'TACCOUNT_CREDIT'].map((key) => getText(key));
  for (const name of names) {
    table.addColumn(new Column({ header: cell(name) }));
  }
  for (const account of groups.flatMap((group) => group.getAccounts())) {
    for (const isDebit of [true, false]) {
      for (const item of account._getOrderedItems(isDebit)) {
        // The amount goes to the column of its side and the other stays empty: a debit of 100
        // gives the title, 100 and an empty cell.
        const amounts = isDebit ? [item._getAmountText(), ''] : ['', item._getAmountText()];
        const row = new ColumnListItem();
        for (const text of [account.getTitle(), ...amounts]) {
          row.addCell(cell(text));
        }
        table.addItem(row);
      }
    }
  }
  return table;
}

export default createPostingTable;
