/**
 * A user who waits for nothing goes through records with a field whose texts have keys. Each record ends with the text
 * that the user has left there, and with the key of that text.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { Column } from '../../../../src/kaw/m/Column.ts';
import { ColumnListItem } from '../../../../src/kaw/m/ColumnListItem.ts';
import { ComboBox } from '../../../../src/kaw/m/ComboBox.ts';
import { Input } from '../../../../src/kaw/m/Input.ts';
import { Text } from '../../../../src/kaw/m/Text.ts';
import { VBox } from '../../../../src/kaw/m/VBox.ts';
import { Item } from '../../../../src/kaw/ui/core/Item.ts';
import isDisplayed from '../../../../src/kaw/ui/dom/isDisplayed.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { Random } from '../../../../tools/steady/Random.ts';
import { backspace, key, press, type } from '../../../support/gestures.ts';
import { seeds } from '../../../support/seeds.ts';
import { own, page } from '../popups/page.ts';
import { boundItems } from './fields.ts';

interface Entry {
  text: string;
  key: string;
}

/** Two have the same name, and some begin as others. */
const TOWNS: Entry[] = [
  ...['Bern', 'Berlin', 'Lame', 'Lame cow', 'Peter', 'Peter', '100', '1000', 'Oslo'],
].map((text, index) => ({ text, key: `k${index}` }));

const TYPED = ['Bern', 'Be', 'Lame', 'Lame c', 'Peter', 'peter', '100', '10', 'O', 'Nowhere', 'x'];

/** Some have a text of their own, a key that no town has, or one alone. */
const RECORDS: Partial<Entry>[] = [
  { text: 'Bern', key: 'k0' },
  { text: 'Peter', key: 'k4' },
  { text: 'Peter', key: 'k5' },
  { text: 'Oslo, Norway', key: 'k8' },
  { text: 'Rome', key: 'gone' },
  { key: 'k8' },
  { text: 'Oslo' },
  { text: 'Elsewhere' },
  {},
];

const isSame = (one: string, other: string) =>
  one.trim().toLowerCase() === other.trim().toLowerCase();
const townsFrom = (start: string) =>
  TOWNS.filter(({ text }) => isSame(text.slice(0, start.length), start));

/** A field over four records, bound in some way, whose towns may be there, come late, or be searched. */
function openForm(random: Random) {
  const Field = random.pick([Input, Input, ComboBox]);
  const bound = random.pick(['value selectedKey', 'selectedKey value', 'selectedKey', 'value']);
  const arrival = random.pick(['there', 'there', 'late', 'searched']);
  const completes = Field === ComboBox || !random.oneIn(4);
  const hasFormat = Field === Input && random.oneIn(4);
  const hasText = bound.includes('value');
  const hasKey = bound.includes('selectedKey');
  const isTable = hasText && random.oneIn(4);

  const records = Array.from({ length: 4 }, () => {
    const { text, key: own } = random.pick(RECORDS);
    return { ...(hasText && { text }), ...(hasKey && { key: own }) };
  });
  const model = new JSONModel({
    records,
    items: arrival === 'there' ? structuredClone(TOWNS) : [],
  });
  const supply = (towns: Entry[]) => model.setProperty('/items', structuredClone(towns));

  const template = new ColumnListItem({ cells: new Text({ text: '{text}' }) });
  const field =
    Field === ComboBox
      ? new ComboBox({ items: boundItems() })
      : new Input({
          showSuggestion: true,
          autocomplete: completes,
          textFormatMode: hasFormat ? 'KeyValue' : 'Value',
          valueLiveUpdate: random.oneIn(4),
          suggestionRowValidator: (row: ColumnListItem) =>
            new Item(row.getBindingContext()!.getObject() as Entry),
          ...(isTable
            ? { suggestionColumns: new Column(), suggestionRows: { path: '/items', template } }
            : { suggestionItems: boundItems() }),
        });
  for (const name of bound.split(' ')) {
    field.bindProperty(name, name === 'value' ? 'text' : 'key');
  }
  if (arrival === 'searched' && field instanceof Input) {
    let answer: ReturnType<typeof setTimeout>;
    field.attachSuggest((event) => {
      const found = townsFrom(event.getParameter('suggestValue'));
      clearTimeout(answer);
      answer = setTimeout(() => supply(found), random.below(400));
    });
  }
  const box = own(new VBox({ models: model, items: field })).placeAt('content');
  const owner = random.pick([box, field]);

  return {
    model,
    field,
    hasText,
    hasKey,
    /** A whole name that is typed always finds its town. */
    finds: arrival === 'there' && completes,
    textOf: ({ text, key: own }: Entry) => (hasFormat ? `(${own}) ${text}` : text),
    supplyAll: () => arrival !== 'searched' && supply(TOWNS),
    turnTo: (index: number) => void owner.bindElement(`/records/${index}`),
    shown: (): Entry => ({ text: field.getDOMValue(), key: field.getSelectedKey() }),
    records: () =>
      (model.getProperty('/records') as Partial<Entry>[]).map(({ text = '', key: own }) => ({
        text,
        key: own ?? '',
      })),
  };
}

type Form = ReturnType<typeof openForm>;

/** What the user has done to a record so far. */
interface Visit {
  /** What stood there before, or was pressed since. */
  former: Entry;
  isPressed: boolean;
  hasReached: boolean;
}

const townsOf = (text: string, { textOf }: Form) =>
  TOWNS.filter((town) => isSame(town.text, text) || textOf(town) === text);

/** The keys that belong to the text that the user leaves behind. */
function keysFor(text: string, { former, isPressed, hasReached }: Visit, form: Form): string[] {
  const keys = townsOf(text, form).map((town) => town.key);
  // the text of a key may come while the user is there, who may then remove it
  if (isPressed || (text && text === former.text && former.key && !hasReached)) {
    return [former.key];
  }
  if (isSame(text, former.text)) {
    return [...keys, former.key, ''];
  }
  // where only the key is saved, a beginning means the one town that it fits
  const begun = text && !form.hasText && !keys.length ? townsFrom(text) : [];
  if (begun.length === 1) {
    return [begun[0]!.key, ''];
  }
  return form.finds && keys.length ? keys : [...keys, ''];
}

/** Showing a record changes it only if that has a key alone: it gets the text of its town where that is there. */
function shownAs(record: Entry, now: Entry, { textOf }: Form): Entry {
  const town = TOWNS.find((each) => each.key === record.key);
  const isGiven = !record.text && !!town && now.text === textOf(town);
  return isGiven ? { ...record, text: now.text } : record;
}

function pressTown(random: Random): Entry | undefined {
  const rows = [...document.querySelectorAll('.kawMSuggestionsPopover .kawMLIB')].filter((row) =>
    isDisplayed(row),
  );
  const row = random.pick(rows);
  const isAlike = ({ textContent }: Element) => textContent === row?.textContent;
  const town = TOWNS.filter(({ text }) => text === row?.textContent)[
    rows.filter(isAlike).indexOf(row!)
  ];
  if (town) {
    press(row);
  }
  return town;
}

afterEach(() => {
  vi.useRealTimers();
});

it.each(seeds)(
  'each record ends with the text that was left there, and with its key: %i',
  async (seed) => {
    const random = new Random(seed, 0);
    vi.useFakeTimers();
    const form = openForm(random);
    const { field, model } = form;
    const log: unknown[] = [];
    const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
    let index = 0;
    form.turnTo(index);
    await pass(3000);

    const over = (text: string) => () => {
      field.selectText(0);
      type(text);
    };
    const empty = () => {
      field.selectText(0);
      backspace();
    };
    const undo = (text: string) => {
      const inner = field._getInner()!;
      inner.value = text;
      inner.select();
      inner.dispatchEvent(new Event('input', { bubbles: true }));
    };

    for (let round = 0; round < 6; round++) {
      const before = form.records();
      const visit: Visit = { former: form.shown(), isPressed: false, hasReached: false };
      const steps: [name: string, act: () => unknown][] = [
        ...TYPED.map((text): [string, () => unknown] => [text, over(text)]),
        ['letter', () => type('e')],
        ['backspace', () => backspace()],
        ['empty', empty],
        ['Escape', () => key('ESCAPE')],
        ['undo', () => undo(visit.former.text)],
        ['arrow', () => key('ARROW_DOWN')],
        ['arrow', () => key('ARROW_DOWN')],
      ];
      const changes: [name: string, act: () => unknown][] = [
        ['refresh', () => model.refresh(true)],
        ['towns', form.supplyAll],
      ];
      field.focus();
      field.selectText(random.pick([0, field.getDOMValue().length]));
      for (let step = random.below(5); step > 0; step--) {
        const town = random.oneIn(6) ? pressTown(random) : undefined;
        if (town) {
          const former = { text: form.textOf(town), key: town.key };
          Object.assign(visit, { former, isPressed: true, hasReached: false });
          log.push(['press', town.key]);
        } else if (random.oneIn(8)) {
          const [name, act] = random.pick(changes);
          act();
          log.push(name);
          await pass(5);
        } else {
          const [name, act] = random.pick(steps);
          act();
          visit.isPressed = false;
          visit.hasReached ||= name === 'arrow';
          log.push(name);
        }
        await pass(random.pick([0, 0, 5, 50, 350]));
      }

      const { text } = form.shown();
      const end = random.pick(['Enter', 'Tab', 'next']);
      if (end === 'Enter') {
        key('ENTER');
      }
      if (end !== 'next') {
        page.opener.focus();
        await pass(random.pick([0, 3000]));
      }
      const left = index;
      index = (index + 1 + random.below(3)) % 4;
      form.turnTo(index);
      await pass(3000);
      log.push(end, index);

      const after = form.records();
      const saved = after[left]!;
      const story = JSON.stringify({ log, visit, text, before: before[left], saved });
      if (form.hasText) {
        const texts = [text.trim(), ...townsOf(text, form).map(form.textOf)];
        expect(
          texts.map((one) => one.toLowerCase()),
          story,
        ).toContain(saved.text.trim().toLowerCase());
      }
      if (form.hasKey) {
        expect(keysFor(text, visit, form), story).toContain(saved.key);
      }
      const others = before.with(left, saved);
      const next = shownAs(others[index]!, after[index]!, form);
      expect(after, story).toEqual(others.with(index, next));
      const shown = form.shown();
      const record = after[index]!;
      if (form.hasText) {
        expect(shown.text, story).toBe(record.text);
      }
      if (form.hasKey) {
        expect(shown.key, story).toBe(record.key);
      }
    }
  },
);
