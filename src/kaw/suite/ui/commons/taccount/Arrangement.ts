import type { MoveDirection, TAccount } from './TAccount.ts';
import type { TAccountGroup } from './TAccountGroup.ts';

const COLUMN = 336;

/**
 * In which columns the accounts of a group stand. Each goes where there is the most room, until the user
 * moves it. A new number of columns, or other accounts, begin anew.
 */
export class Arrangement {
  private readonly _group: TAccountGroup;
  private _columns: TAccount[][] = [];

  constructor(group: TAccountGroup) {
    this._group = group;
  }

  /** All accounts in one column, while nothing is known of their sizes. */
  get columns(): readonly (readonly TAccount[])[] {
    const accounts = this._group.getAccounts();
    const placed = this._columns.flat();
    const isValid =
      placed.length === accounts.length && placed.every((account) => accounts.includes(account));
    if (!isValid) {
      this._columns = [];
    }
    return isValid && this._columns.length > 0 ? this._columns : [accounts];
  }

  /** Answers whether the accounts stand elsewhere now. While they are hidden they have no width. */
  fit(width: number): boolean {
    const count = Math.max(Math.ceil(width / COLUMN) - 1, 1);
    const accounts = this.columns.flat();
    const isHidden = width === 0 && this._columns.length > 0;
    if (isHidden || count === this._columns.length) {
      return false;
    }
    const heights = Array.from({ length: count }, () => 0);
    this._columns = heights.map(() => []);
    for (const account of accounts) {
      const lowest = heights.indexOf(Math.min(...heights));
      this._columns[lowest].push(account);
      heights[lowest] += (account.getDomRef() as HTMLElement | null)?.offsetHeight ?? 0;
    }
    return true;
  }

  /** Puts an account at a place, counted while it still stands where it was. */
  put(account: TAccount, column: number, index: number): void {
    const from = this._columns.findIndex((accounts) => accounts.includes(account));
    const target = this._columns[column];
    if (from < 0 || !target) {
      return;
    }
    const place = this._columns[from].indexOf(account);
    this._columns[from].splice(place, 1);
    target.splice(from === column && place < index ? index - 1 : index, 0, account);
    this._group.invalidate();
  }

  /** At the end of a column it goes on in the next. */
  move(account: TAccount, direction: MoveDirection): void {
    const column = this._columns.findIndex((accounts) => accounts.includes(account));
    const index = this._columns[column]?.indexOf(account) ?? -1;
    const isBack = direction === 'up' || direction === 'previous';
    const isAlong = direction === 'up' || direction === 'down';
    const neighbour = this._columns[column]?.[index + (isBack ? -1 : 1)];

    if (isAlong && neighbour) {
      this.put(account, column, isBack ? index - 1 : index + 2);
    } else {
      const target = column + (isBack ? -1 : 1);
      this.put(account, target, direction === 'down' ? 0 : (this._columns[target]?.length ?? 0));
    }
    this._group._focusAfterRendering = account;
  }
}
export default Arrangement;
