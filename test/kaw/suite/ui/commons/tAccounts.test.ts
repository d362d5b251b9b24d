/*
 * Checks accounts with debit and credit postings: their totals, how these travel from a posting
 * through its account and group to the panel, and how postings are ordered, marked, hidden and
 * moved. Most tests render through one helper, which puts the accounts into a group and a panel
 * and returns functions that read the totals from the DOM. As rendering is deferred, these
 * functions show a change only after a flush. Where an amount is unreadable or data has not fully
 * arrived, a total must stay blank or a dash instead of showing a wrong number.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { CustomListItem } from '../../../../../src/kaw/m/CustomListItem.ts';
import { List } from '../../../../../src/kaw/m/List.ts';
import { TAccount } from '../../../../../src/kaw/suite/ui/commons/taccount/TAccount.ts';
import { TAccountGroup } from '../../../../../src/kaw/suite/ui/commons/taccount/TAccountGroup.ts';
import { TAccountItem } from '../../../../../src/kaw/suite/ui/commons/taccount/TAccountItem.ts';
import { TAccountItemProperty } from '../../../../../src/kaw/suite/ui/commons/taccount/TAccountItemProperty.ts';
import { TAccountPanel } from '../../../../../src/kaw/suite/ui/commons/taccount/TAccountPanel.ts';
import interactions from '../../../../../src/kaw/ui/dom/interactions.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { ODataModel } from '../../../../../src/kaw/ui/model/odata/v2/ODataModel.ts';
import DateType from '../../../../../src/kaw/ui/model/type/Date.ts';
import { press, touch } from '../../../../support/gestures.ts';
import { openOrders } from '../../../../support/openOrders.ts';
import { platform } from '../../../../support/platform.ts';
import { ScriptedService } from '../../../../support/ScriptedService.ts';
import { shopMetadata } from '../../../../support/shopMetadata.ts';
import { until } from '../../../../support/startShop.ts';

/**
 * Postings made here share the group g, on which the marking of related postings depends. Without
 * a date a posting has no properties at all.
 */
const item = (value: string, date?: string) =>
  new TAccountItem({
    value,
    group: 'g',
    properties: date ? [new TAccountItemProperty({ key: 'Day', value: date })] : [],
  });

/**
 * The settings are spread last, so they can replace what comes before them, including the debit
 * and credit lists.
 */
const account = (debit: string[], credit: string[], settings = {}) =>
  new TAccount({
    title: 'Cash',
    measureOfUnit: 'EUR',
    debit: debit.map((value) => item(value)),
    credit: credit.map((value) => item(value)),
    ...settings,
  });

/**
 * The returned functions look at the DOM on each call. Both read the first account, but only when
 * called, so show may be used without accounts as long as neither is.
 */
async function show(...accounts: TAccount[]) {
  const group = new TAccountGroup({ accounts });
  const panel = new TAccountPanel({ maxFractionDigits: 2, content: [group] });
  const area = document.body.appendChild(document.createElement('div'));
  panel.placeAt(area);
  onTestFinished(() => {
    panel.destroy();
    area.remove();
  });
  await platform.flush();
  const sides = () =>
    Array.from(
      accounts[0].getDomRef()!.querySelectorAll('.kawSuiteUiCommonsAccountTFoot span'),
      (total) => total.textContent,
    );
  const texts = () =>
    [accounts[0].getId('sum'), group.getId('sum'), panel.getId('toolbarsumtitle')].map(
      (id) => document.getElementById(id)!.textContent,
    );
  return { group, panel, texts, sides };
}

it('adds exactly, and tells each change to the group and the panel', async () => {
  const first = account(['350'], ['100.10', '0.20']);
  const { group, texts, sides } = await show(first, account([], ['0.30']));
  // The account shows 350 - 100.30 = 249.70 without a sign beside the name of the larger side. The
  // group counts credit minus debit and keeps the sign, so a surplus of debit appears as -249.40.
  // The panel shows the bare amount.
  expect(texts()).toEqual(['Debit: 249.70 EUR', 'Debit: -249.40 EUR', '249.40 EUR']);

  first.getDebit()[0].setValue('50');
  await platform.flush();
  expect(texts()).toEqual(['Credit: 50.30 EUR', 'Credit: 50.60 EUR', '50.60 EUR']);
  expect(sides()).toEqual(['50.00', '100.30']);
  expect(group.getDomRef()!.ariaLabel).toBe(' Credit: 50.60 EUR');

  // Amounts in USD and EUR can't be added, so group and panel show a dash until the units agree
  // again. The account's own total isn't affected and is sliced off.
  first.setMeasureOfUnit('USD');
  await platform.flush();
  expect(texts().slice(1)).toEqual(['-', '-']);
  first.setMeasureOfUnit('EUR');
  await platform.flush();
  expect(texts().slice(1)).toEqual(['Credit: 50.60 EUR', '50.60 EUR']);
});

it('shows no total over an amount that it can not read, until that is mended', async () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const first = account(['1,200.50', ''], ['100']);
  const { texts, sides } = await show(first, account([], ['0.30']));
  // The unreadable amount blanks the debit side and each total above it, while the credit side,
  // which can be read, still shows 100.00.
  expect([...texts(), ...sides()]).toEqual(['Debit:  EUR', '-', '-', '', '100.00']);
  expect(error).toHaveBeenCalledWith(expect.stringContaining('"1,200.50" is no number'));

  // Mending the one value is enough. The posting with an empty value stays and counts as nothing:
  // 1200.50 - 100 = 1100.50.
  first.getDebit()[0].setValue('1200.50');
  await platform.flush();
  expect(texts()).toEqual(['Debit: 1,100.50 EUR', 'Debit: -1,100.20 EUR', '1,100.20 EUR']);
});

it('has no total over a part of the postings, until the others have come', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { model, store, failures } = openOrders(5, { autoExpandSelect: true });
  store.maxPageSize = 2;
  // Five orders in pages of two take three reads, and the third one fails. Four postings therefore
  // arrive, and a sum over them would look complete without being so.
  failures.push(0, 0, 500);
  const cash = new TAccount({ title: 'Cash', measureOfUnit: 'EUR' }).setModel(model);
  const template = new TAccountItem({ value: '{Amount}' });
  cash.bindAggregation('debit', { path: '/Orders', template });
  const { texts, sides } = await show(cash, account(['1'], []));
  const hasPostings = (count: number) =>
    until(async () => {
      await platform.flush();
      return cash.getDebit().length === count;
    });
  await hasPostings(4);
  expect([...texts(), ...sides()]).toEqual(['Debit:  EUR', '-', '-', '', '0.00']);

  // The refresh reads everything anew, this time without a failure. The 17.50 of all five orders
  // and the 1 of the other account make 18.50 on the debit side.
  cash.getBinding('debit')!.refresh();
  await hasPostings(5);
  await platform.flush();
  expect(texts()).toEqual(['Debit: 17.50 EUR', 'Debit: -18.50 EUR', '18.50 EUR']);
});

it('has no total over postings that a service has failed to send', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const service = new ScriptedService(shopMetadata);
  const cash = new TAccount({ title: 'Cash', measureOfUnit: 'EUR' });
  // Without batches the read of the products goes out as a plain GET, which the scripted answers
  // are keyed by.
  cash.setModel(new ODataModel(service.url, { useBatch: false, defaultCountMode: 'None' }));
  service.answers = { 'GET Products': { status: 500 } };
  cash.bindAggregation('debit', {
    path: '/Products',
    template: new TAccountItem({ value: '{Price}' }),
  });
  const { texts } = await show(cash, account(['1'], []));
  // The log tells that the request has gone out, and the flush after it lets the failed answer
  // take effect before the totals are read.
  await until(() => service.log.length > 0);
  await platform.flush();
  expect(texts()).toEqual(['Debit:  EUR', '-', '-']);

  const results = [service.entity('Products(1)', { ID: 1, Price: '7.50' })];
  service.answers = { 'GET Products': { d: { results } } };
  cash.getBinding('debit')!.refresh();
  await until(() => cash.getDebit().length === 1);
  await platform.flush();
  expect(texts()).toEqual(['Debit: 7.50 EUR', 'Debit: -8.50 EUR', '8.50 EUR']);

  // another project may really have none, and that of the next one fails
  const readAgain = async (answer: object) => {
    const count = service.log.length;
    service.answers = { 'GET Products': answer };
    cash.getBinding('debit')!.refresh();
    await until(() => service.log.length > count);
    await platform.flush();
    return texts();
  };
  // An empty answer is a real zero and gives totals, whereas a failed read leaves no postings
  // either but must give none. The failure comes last to show that an earlier success doesn't
  // linger.
  expect(await readAgain({ d: { results: [] } })).toEqual([
    'Debit: 0.00 EUR',
    'Debit: -1.00 EUR',
    '1.00 EUR',
  ]);
  expect(await readAgain({ status: 500 })).toEqual(['Debit:  EUR', '-', '-']);
});

it('has no total over groups that a service has failed to send', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const service = new ScriptedService(shopMetadata);
  const { panel } = await show(account([], []));
  const total = () => document.getElementById(panel.getId('toolbarsumtitle'))!.textContent;
  panel.setModel(new ODataModel(service.url, { useBatch: false, defaultCountMode: 'None' }));
  service.answers = { 'GET Products': { status: 500 } };
  // Here the groups themselves are what is missing, so the panel has to tell a failed read from an
  // empty one without any account to ask.
  panel.bindAggregation('content', { path: '/Products', template: new TAccountGroup() });
  await until(() => service.log.length > 0);
  await platform.flush();
  expect(total()).toBe('-');

  service.answers = { 'GET Products': { d: { results: [] } } };
  panel.getBinding('content')!.refresh();
  await until(() => service.log.length > 1);
  await platform.flush();
  // With no account left there is no unit either, which leaves the space at the end.
  expect(total()).toBe('0.00 ');
});

it('takes a change of all postings over without adding all of them up for each', async () => {
  const amounts = Array.from({ length: 100 }, (_, index) => `${index}.01`);
  const ledger = account(amounts, amounts);
  const { texts } = await show(ledger, account([], ['0.30']));
  // The spy sits on the prototype and so counts the reads of all postings, but only from here on,
  // without those of the first rendering.
  const getValue = vi.spyOn(TAccountItem.prototype, 'getValue');
  for (const each of ledger.getDebit()) {
    each.setValue('-0.10');
  }
  for (const each of ledger.getCredit()) {
    each.setValue('1.25');
  }
  // Adding up 200 postings again for each of the 200 changes would take 40,000 reads, so the limit
  // leaves room for a few per change. It is checked before the flush, which keeps the reads of the
  // rendering out of the count.
  expect(getValue.mock.calls.length).toBeLessThan(1000);
  await platform.flush();
  // The debit side is 100 * -0.10 = -10 and the credit side 100 * 1.25 = 125, so credit minus
  // debit is 135.00. The other account adds 0.30.
  expect(texts()).toEqual(['Credit: 135.00 EUR', 'Credit: 135.30 EUR', '135.30 EUR']);
});

it('opens and closes accounts by their buttons, and those of the group', async () => {
  const accounts = [account(['1'], []), account(['2'], [])];
  const { group } = await show(...accounts);
  // Hides the imported press within this test. It clicks the element with the given id and returns
  // the collapsed state of the group, followed by that of its accounts.
  const press = async (id: string) => {
    document.getElementById(id)!.click();
    await platform.flush();
    return [group, ...accounts].map((one) => one.getCollapsed());
  };
  expect(await press(accounts[0].getId('arrow'))).toEqual([false, true, false]);
  expect(await press(group.getId('collapse-all'))).toEqual([false, true, true]);
  expect(await press(group.getId('expand-all'))).toEqual([false, false, false]);
  // Closing the group by its own arrow leaves the state of its accounts untouched, unlike the
  // button that collapses them all.
  expect(await press(group.getId('arrow'))).toEqual([true, false, false]);
});

it('lists all postings in a table, which follows them', async () => {
  const first = account(['350'], ['100.10']);
  const { panel } = await show(first);
  // Finds table rows anywhere in the document, so an empty list means that the table is gone, not
  // merely hidden. The accounts, in contrast, stay in the DOM and are hidden by their display
  // style.
  const rows = () => [...document.querySelectorAll('tbody tr')].map((row) => row.textContent);
  const choose = async (view: string) => {
    press(panel.getDomRef('toolbarswitcher')!.querySelector(`[title="${view}"]`));
    await platform.flush();
    return [rows(), panel.getDomRef('datacontent')!.style.display];
  };
  expect(await choose('Table')).toEqual([['Cash350.00 EUR', 'Cash100.10 EUR'], 'none']);
  expect(await choose('Accounts')).toEqual([[], '']);
  await choose('Table');
  first.getDebit()[0].setValue('50');
  first.destroyCredit();
  // The table may follow the two changes later than the next flush, so the rows are polled until
  // the credit posting has gone and the new amount is there.
  await expect.poll(rows).toEqual(['Cash50.00 EUR']);
});

it('hides what the user has chosen to hide, also in postings that come later', async () => {
  const first = account([], [], { debit: [item('1', '2024-01-05')] });
  await show(first);
  const pressIn = async (selector: string) => {
    press(document.querySelector(selector));
    await platform.flush();
  };
  // Opens the settings, unticks the first checkbox in the dialog and confirms with its first
  // button. The new posting has the same kind of property and must come up without its date.
  await pressIn('[id$=toolbarsettings]');
  await pressIn('[role=dialog] [role=checkbox]');
  await pressIn('[role=dialog] button');
  first.addDebit(item('2', '2024-02-05'));
  await platform.flush();
  const body = () => first.getDomRef()!.querySelector('[id$=body]')!.textContent;
  expect(body()).toBe('1.00 EUR2.00 EUR');

  // the application shows one again
  first.getDebit()[0].getProperties()[0].setVisible(true);
  // The user's choice is applied to the posting that arrives, not again to those already there. So
  // the first one keeps the date that the application has shown, and the third one comes without.
  first.addDebit(item('3', '2024-03-05'));
  await platform.flush();
  expect(body()).toBe('1.00 EUR2024-01-052.00 EUR3.00 EUR');
});

it('keeps nothing of the places to which accounts could be dragged', async () => {
  const { group } = await show(account(['1'], []), account(['2'], []));
  // The drag and drop manager of jQuery UI keeps its drop targets in global lists by scope, and
  // here the scope is the id of the group's content. What isn't removed there would outlive the
  // controls.
  const targets = () =>
    (interactions.ui as any).ddmanager.droppables[group.getId('content')] as unknown[];
  // The length is copied out as a number, because the manager may change the same array in place.
  const { length } = targets();
  group.removeAccount(0)!.destroy();
  await platform.flush();
  expect(targets().length).toBeLessThan(length);
  group.destroy();
  expect(targets()).toEqual([]);
});

it('closes by a finger also where the account of a new row has taken its place', async () => {
  const list = new List({ models: new JSONModel([{}]) });
  const content = new TAccountGroup({ accounts: account(['1'], []) });
  const template = new CustomListItem({ content });
  list.placeAt(document.body);
  onTestFinished(() => void list.destroy());
  // Binding the same path twice replaces the row and its account. In the second pass the finger
  // must close the new account, not the one that was there before. The template serves both
  // passes, so it is declared shareable to survive the rebinding.
  for (const path of ['/', '/']) {
    list.bindAggregation('items', { path, template, templateShareable: true });
    await platform.flush();
    const [row] = list.getItems() as CustomListItem[];
    const [first] = (row!.getContent()[0] as TAccountGroup).getAccounts();
    touch('touchstart', first.getDomRef('arrow')!);
    touch('touchend', first.getDomRef('arrow')!);
    expect(first.getCollapsed()).toBe(true);
  }
});

it('counts what an account began with only where that is wanted', () => {
  const opening = { openingDebit: '5', openingCredit: '20' };
  // The sum is credit minus debit: 0 - 1 = -1. With the opening amounts counted it is 20 - (1 + 5)
  // = 14.
  expect(account(['1'], [], opening)._getSum()).toBe('-1');
  expect(account(['1'], [], { ...opening, opening: true })._getSum()).toBe('14');
});

it('orders by date, whatever the case of the key, and leaves those without one at the end', () => {
  // The postings carry the key Day while the account orders by day. The undated one stands first
  // in the list and must still come out last.
  const debit = [item('1'), item('2', '2020-03-01'), item('3', '2020-01-15')];
  const values = new TAccount({ orderBy: 'day', debit })
    ._getOrderedItems(true)
    .map((one) => one.getValue());
  expect(values).toEqual(['3', '2', '1']);
});

it('shows a posting whose colour neither the theme nor a browser knows', async () => {
  const first = new TAccount({ debit: [new TAccountItem({ value: '1', color: 'Overdue' })] });
  await show(first);
  expect(first.getDebit()[0].getDomRef()?.textContent).toContain('1');
});

it('puts a posting whose day is changed where it belongs by then', async () => {
  const first = new TAccount({
    orderBy: 'day',
    debit: [item('1', '2024-01-01'), item('2', '2024-02-01')],
  });
  await show(first);
  // The day moves from before the other posting to after it. The aggregation keeps its order, so
  // the drawn order must now be its reverse.
  first.getDebit()[0].getProperties()[0].setValue('2024-03-01');
  await platform.flush();
  const drawn = [...first.getDomRef('body')!.querySelectorAll('[role=option]')];
  expect(drawn.map(({ id }) => id)).toEqual(
    first
      .getDebit()
      .toReversed()
      .map((each) => each.getId()),
  );
});

it.each([
  {
    days: ['2026-12-02', '2026-02-01', '2026-01-15'],
    value: {
      path: '',
      type: new DateType({ pattern: 'dd.MM.yyyy', source: { pattern: 'yyyy-MM-dd' } }),
    },
    ordered: ['15.01.2026', '01.02.2026', '02.12.2026'],
  },
  {
    days: ['20261202', '20260201'],
    value: { path: '', formatter: (day: string) => `${day.slice(4, 6)}/${day.slice(6)}/2026` },
    ordered: ['02/01/2026', '12/02/2026'],
  },
])('orders by days that are $days.0 in the data, and $ordered.0 for people', (given) => {
  const ledger = new TAccount({ orderBy: 'day', models: new JSONModel(given.days) });
  // The rows of the model are bare strings, so the empty path binds to the row itself.
  const property = new TAccountItemProperty({ key: 'day', value: given.value });
  ledger.bindAggregation('debit', '/', new TAccountItem({ properties: property }));
  const values = ledger._getOrderedItems(true).map((one) => one.getProperties()[0].getValue());
  expect(values).toEqual(given.ordered);
  ledger.destroy();
});

it('marks a posting and those of its group, also when they are drawn again', async () => {
  const [one, other] = [account(['1'], []), account(['2'], [])];
  const { group } = await show(one, other);
  const marked = () =>
    document.querySelectorAll('.kawSuiteUiCommonsAccountItem[aria-selected=true]');
  // Both postings belong to the group g, so a click on one marks the two across their accounts. A
  // click on the other one later meets a marked group and clears it.
  (one.getDebit()[0].getDomRef() as HTMLElement).click();
  expect(marked()).toHaveLength(2);
  group.invalidate();
  await platform.flush();
  expect(marked()).toHaveLength(2);
  (other.getDebit()[0].getDomRef() as HTMLElement).click();
  expect(marked()).toHaveLength(0);
});

it('leaves the user the account that he has collapsed and the posting that he has chosen when others come', async () => {
  const { group } = await show();
  const [cash, bank] = [
    { title: 'Cash', values: ['1', '2'] },
    { title: 'Bank', values: ['3'] },
  ];
  const model = new JSONModel({ accounts: [cash, bank] });
  const debit = { path: 'values', template: new TAccountItem({ value: '{}' }) };
  const template = new TAccount({ title: '{title}', debit });
  group.setModel(model).bindAggregation('accounts', { path: '/accounts', template });
  await platform.flush();

  press(group.getAccounts()[0].getDebit()[1]);
  press(group.getAccounts()[1].getId('arrow'));
  // The new data puts a posting before the chosen one and an account before the collapsed one.
  // State kept by position would end up on the posting 1 and on the account Stock, so it has to
  // follow the data instead.
  model.setProperty('/accounts', [
    { ...cash, values: ['9', '1', '2'] },
    { title: 'Stock', values: ['0'] },
    bank,
  ]);
  await platform.flush();
  const marked = document.querySelector('.kawSuiteUiCommonsAccountItem[aria-selected=true]');
  expect(marked?.textContent).toMatch(/^2\b/);
  expect(group.getAccounts().map((one) => one.getCollapsed())).toEqual([false, false, true]);
});

it('moves accounts by keys from column to column', async () => {
  const accounts = ['1', '2', '3'].map((value) => account([value], [], { title: value }));
  const { group } = await show(...accounts);
  // The width is given directly, so the columns don't depend on how the test document is laid out.
  group._arrangement.fit(1000);
  const titles = () =>
    group._arrangement.columns.map((column) => column.map((one) => one.getTitle()).join(''));
  const before = titles();
  // The titles are one character long, so three characters mean that no account is lost or placed
  // twice.
  expect(before.join('')).toHaveLength(3);
  group._arrangement.move(accounts[0], 'next');
  // Only the column is checked, not the position within it: one step on reaches the last column,
  // and one step back the first.
  expect(titles().at(-1)).toContain('1');
  group._arrangement.move(accounts[0], 'previous');
  expect(titles()[0]).toContain('1');
});
