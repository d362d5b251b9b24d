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
import { own, page, useDevice } from '../popups/page.ts';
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
const hasKeyOf = (entry: Partial<Entry>) => (town: Entry) => town.key === entry.key;
const townsFrom = (start: string) =>
  TOWNS.filter(({ text }) => isSame(text.slice(0, start.length), start));

/** One or two fields over four records, bound in some way, whose towns may be there, come late, or be searched. */
function openForm(random: Random) {
  const isPhone = random.oneIn(4);
  if (isPhone) {
    useDevice('phone');
  }
  const Field = random.pick([Input, Input, ComboBox]);
  const bound = random.pick(['value selectedKey', 'selectedKey value', 'selectedKey', 'value']);
  const arrival = random.pick(['there', 'there', 'late', 'searched']);
  const completes = Field === ComboBox || !random.oneIn(4);
  const hasFormat = Field === Input && random.oneIn(4);
  const hasText = bound.includes('value');
  const hasKey = bound.includes('selectedKey');
  const isTable = hasText && random.oneIn(4);

  const makeRecord = (from = RECORDS) => {
    const { text, key: own } = random.pick(from);
    return { ...(hasText && { text }), ...(hasKey && { key: own }) };
  };
  const records = Array.from({ length: 4 }, () => makeRecord());
  const model = new JSONModel({
    records,
    items: arrival === 'there' ? structuredClone(TOWNS) : [],
  });
  const supply = (towns: Entry[]) => model.setProperty('/items', structuredClone(towns));

  const makeField = () => {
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
    return field;
  };
  const fields = Array.from({ length: random.oneIn(3) ? 2 : 1 }, makeField);
  const box = own(new VBox({ models: model, items: fields })).placeAt('content');
  const owners = random.oneIn(2) ? [box] : fields;

  return {
    model,
    isPhone,
    fields,
    hasText,
    hasKey,
    /** A whole name that is typed always finds its town. */
    finds: arrival === 'there' && completes,
    textOf: ({ text, key: own }: Entry) => (hasFormat ? `(${own}) ${text}` : text),
    supplyAll: () => arrival !== 'searched' && supply(TOWNS),
    /** Somebody else has saved the record. */
    change: (index: number) =>
      model.setProperty(
        `/records/${index}`,
        makeRecord(RECORDS.filter((one) => (hasText ? one.text : one.key))),
      ),
    turnTo(index: number) {
      for (const owner of owners) {
        owner.bindElement(`/records/${index}`);
      }
    },
    records: () =>
      (model.getProperty('/records') as Partial<Entry>[]).map(({ text = '', key: own }) => ({
        text,
        key: own ?? '',
      })),
  };
}

const shownBy = (field: ComboBox | Input): Entry => ({
  text: field.getDOMValue(),
  key: field.getSelectedKey(),
});

type Form = ReturnType<typeof openForm>;

/** What the user has done to a record so far. */
interface Visit {
  /** What stood there before, or was pressed since. */
  former: Entry;
  /** What others have replaced since. Who is back there by typing leaves it to them. */
  replaced: string[];
  isPressed: boolean;
  hasReached: boolean;
}

const townsOf = (text: string, { textOf }: Form) =>
  TOWNS.filter((town) => isSame(town.text, text) || textOf(town) === text);

/** The keys that belong to the text that the user leaves behind. */
function keysFor(text: string, visit: Visit, form: Form): string[] {
  const { former, replaced, isPressed, hasReached } = visit;
  const keys = townsOf(text, form).map((town) => town.key);
  if (replaced.includes(text)) {
    return [...keys, former.key, ''];
  }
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
  const town = TOWNS.find(hasKeyOf(record));
  const isGiven = !record.text && !!town && now.text === textOf(town);
  return isGiven ? { ...record, text: now.text } : record;
}

function pressTown(field: ComboBox | Input, random: Random): Entry | undefined {
  const rows = [...document.querySelectorAll(`#${field.getId()}-popup .kawMLIB`)].filter((row) =>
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
    const { fields, model } = form;
    const log: unknown[] = [];
    const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);
    let index = 0;
    form.turnTo(index);
    await pass(3000);

    for (let round = 0; round < 6; round++) {
      const field = random.pick(fields);
      // where the keys go: on a phone, into the dialog that a touch of the field opens
      const dialogInput = () => {
        const inner = document.getElementById(`${field.getId()}-popup-input-inner`);
        return inner && isDisplayed(inner) ? (inner as HTMLInputElement) : null;
      };
      const inner = () => dialogInput() ?? field._getInner()!;
      const enter = async () => {
        if (form.isPhone && !dialogInput()) {
          press(field._getInner()!);
          await pass(1000);
        }
      };
      const over = (text: string) => () => {
        inner().select();
        type(text);
      };
      const empty = () => {
        inner().select();
        backspace();
      };
      const undo = (text: string) => {
        inner().value = text;
        inner().select();
        inner().dispatchEvent(new Event('input', { bubbles: true }));
      };
      const before = form.records();
      const visit: Visit = {
        former: shownBy(field),
        replaced: [],
        isPressed: false,
        hasReached: false,
      };
      log.push(`field ${fields.indexOf(field)}`);
      const reach = () => form.isPhone || key('ARROW_DOWN');
      const takeOver = () => {
        form.change(index);
        visit.replaced.push(visit.former.text);
        visit.former = form.records()[index]!;
      };
      const steps: [name: string, act: () => unknown][] = [
        ...TYPED.map((text): [string, () => unknown] => [text, over(text)]),
        ['letter', () => type('e')],
        ['backspace', () => backspace()],
        ['empty', empty],
        ['Escape', () => key('ESCAPE')],
        ['undo', () => undo(visit.former.text)],
        ['arrow', reach],
        ['arrow', reach],
      ];
      const changes: [name: string, act: () => unknown][] = [
        ['refresh', () => model.refresh(true)],
        ['towns', form.supplyAll],
        // a phone's dialog goes on with the text that it was opened with
        ...(form.isPhone ? [] : [['others', takeOver] as [string, () => unknown]]),
      ];
      field.focus();
      field.selectText(random.pick([0, field.getDOMValue().length]));
      for (let step = random.below(6); step > 0; step--) {
        await enter();
        const town = random.oneIn(6) ? pressTown(field, random) : undefined;
        if (town) {
          const former = { text: form.textOf(town), key: town.key };
          Object.assign(visit, { former, isPressed: true, hasReached: false });
          log.push(['press', town.key]);
        } else if (random.oneIn(5)) {
          const [name, act] = random.pick(changes);
          act();
          visit.isPressed &&= name !== 'others';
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

      const end = random.pick(dialogInput() ? ['Enter', 'ok', 'close'] : ['Enter', 'Tab', 'next']);
      const text = end === 'close' ? visit.former.text : inner().value;
      if (end === 'Enter') {
        key('ENTER');
      } else if (dialogInput()) {
        press(`${field.getId()}-popup-${end}`);
      }
      if (form.isPhone) {
        await pass(1000);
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
        // a record with a key alone may have got the text of its town
        const given = visit.former.text
          ? []
          : ['', ...TOWNS.filter(hasKeyOf(saved)).map(form.textOf)];
        const others = visit.replaced.includes(text) ? [visit.former.text.trim()] : [];
        const texts = [text.trim(), ...townsOf(text, form).map(form.textOf), ...given, ...others];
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
      const record = after[index]!;
      for (const shown of fields.map(shownBy)) {
        if (form.hasText) {
          expect(shown.text, story).toBe(record.text);
        }
        if (form.hasKey) {
          expect(shown.key, story).toBe(record.key);
        }
      }
    }
  },
);
