/**
 * The records that cards have been handed by their openers. Nobody can ask for these again, and an opener doesn't while
 * its user is further down in its pages. So what is saved in one card goes into the others that have the same record:
 * else the next form would open with the former values, and send them.
 */
import deepEqual from '../../../../base/util/deepEqual.ts';
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import idOf from '../../../model/idOf.ts';
import { JSONModel } from '../../../model/json/JSONModel.ts';
import sentValues from '../../model/sentValues.ts';
import { DataFeed } from '../../util/DataFeed.ts';
import mapLeaves from '../../util/mapLeaves.ts';
import type { Card } from '../Card.ts';

type Data = Record<string, unknown>;

/** By the names of the card's models. */
interface Handed {
  /** What the opener hands over again at the next press, until it has read its data anew. */
  given: Record<string, object>;
  /** As they are saved, without what is typed there. */
  records: Record<string, Data>;
  /** The same with what the card's latest form is sending. */
  sent: Record<string, Data>;
  /** Their own ids, and for a list that of the record around it. */
  ids: Record<string, unknown>;
}

interface Change {
  former: Data;
  saved: Data;
  /** The ids of the records around it, the outermost first. */
  within?: unknown[];
}

const handed = new Map<Card, Handed>();

const handedRecords = {
  /**
   * Answers what the card's models are to have of that data, which its opener hands over. It is a copy: what is typed there
   * must neither show in the opener nor when the card is opened again, unless it is saved.
   */
  follow(card: Card, given: Record<string, object>): Record<string, object> {
    const opener = card.getOpener();
    const data = copy(given);
    const own: Handed = { given, records: copy(given) as Record<string, Data>, sent: {}, ids: {} };
    for (const [name, part] of Object.entries(given)) {
      own.ids[name] = Array.isArray(part) ? idAround(part, opener) : idOf(part);
    }
    // who opens a record again while that is being saved would send the former values after it, or those of an earlier save
    for (const [sender, { records, sent }] of [...handed].reverse()) {
      for (const name of sender._outbox.isEmpty ? [] : Object.keys(sent)) {
        const changes = followUp(sender, { former: records[name], saved: sent[name] });
        const change = opener && changes.get(opener);
        if (change) {
          for (const [part, value] of Object.entries(data)) {
            replace({ id: own.ids[part], value }, change);
          }
        }
      }
    }
    handed.set(card, own);
    const names = Object.keys(given).filter((name) => isIn(opener, given[name]));
    card._outbox.onSubmit = () => {
      const sent = Object.fromEntries(names.map((name) => [name, readSent(card, name)]));
      own.sent = sent;
      return () => {
        const former = own.records;
        own.records = { ...former, ...sent };
        for (const name of names) {
          const change = { former: former[name], saved: sent[name] };
          passOn(card, change, given[name]);
        }
      };
    };
    return data;
  },

  /** The card has ended. */
  forget(card: Card): void {
    card._outbox.whenEmpty(() => handed.delete(card));
  },
};

export default handedRecords;

/**
 * Whether the opener has the record. It doesn't have a new one, whose values are to stay out of the next one: an app hands
 * over the same data for both, with the same id, such as 0, or without any.
 */
function isIn(opener: Card | undefined, given: object): boolean {
  const id = idOf(given);
  const isGiven = (record: Data) =>
    id === undefined ? deepEqual(given, record, 100, true) : idOf(record) === id;
  return !!opener && findRecords(dataOf(opener), isGiven).length > 0;
}

/** Into the cards that have opened the sender, and into others to which these have handed records. */
function passOn(sender: Card, change: Change, given: unknown): void {
  const [formerly, sent] = [change.former, change.saved].map((record) => sentValues.get(record));
  if (sent === formerly && deepEqual(change.former, change.saved, 100)) {
    return;
  }
  const cards = new Set<Card>();
  // one without an id is found nowhere else, and can be handed over again
  const found = new Set(isPlainObject(given) ? [given as Data] : []);
  for (const [opener, followed] of followUp(sender, change)) {
    const children = [...handed.keys()].filter((card) => card.getOpener() === opener);
    for (const card of [opener, ...children]) {
      if (card !== sender) {
        const { records = {}, given: own = {} } = handed.get(card) ?? {};
        const data: unknown[] = [...Object.values(records), ...Object.values(own)];
        // one that has ended may still be sending, and its save is known by these records
        if (!card.isDestroyed()) {
          cards.add(card);
          data.push(...dataOf(card));
        }
        for (const record of data.flatMap((part) => find(part, followed))) {
          found.add(record);
        }
      }
    }
  }
  // not before, since what is left could be taken for the one that is meant
  for (const record of found) {
    write(record, change);
  }
  for (const card of cards) {
    for (const model of card._models.findData()) {
      DataFeed.write(() => model.checkUpdate());
    }
    card._reportChange();
  }
}

/**
 * What has changed for each card that has opened the sender. Where that was handed a record with the changed one in a
 * list, those above are to find it there: the first line of an order can have the same id and values as that of the
 * next one. The rest of the outer record can be newer there, as after each save where the service counts its versions.
 */
function followUp(sender: Card, change: Change): Map<Card, Change> {
  const changes = new Map<Card, Change>();
  let followed = change;
  for (let card = sender.getOpener(); card; card = card.getOpener()) {
    changes.set(card, followed);
    const { former, within = [] } = followed;
    const { records = {}, ids = {} } = handed.get(card) ?? {};
    const outer = Object.keys(records).find((name) => {
      const part = { part: records[name] };
      const isOther = ids[name] !== undefined && !isSame(records[name], former);
      return isOther && findHolders(part, find(part, followed)).length > 0;
    });
    if (outer) {
      followed = { ...followed, within: [ids[outer], ...within] };
    }
  }
  return changes;
}

/**
 * The id of the opener's record that has this list. An app hands over a copy, and the lists of several records can be the
 * same: then it is the copy itself, which no record has as its id.
 */
function idAround(list: unknown[], opener: Card | undefined): unknown {
  const data = opener && dataOf(opener);
  const own = findWith(data, (member) => member === list);
  const holders = own.length > 0 ? own : findWith(data, (member) => deepEqual(member, list, 100));
  return holders.length > 1 ? list : idOf(holders[0]);
}

function dataOf(card: Card): unknown[] {
  return [...card._models.findData()].map((model) => model.getData());
}

/** In all of the data. */
function replace(data: unknown, change: Change): void {
  for (const record of find(data, change)) {
    write(record, change);
  }
}

function find(data: unknown, { former, within = [] }: Change): Data[] {
  const outer = within.reduce<unknown[]>(
    (places, id) => places.flatMap((place) => findRecords(place, (record) => idOf(record) === id)),
    [data],
  );
  const [exact, similar] = [toKey, toOutline].map((read) =>
    outer.flatMap((place) => findRecords(place, (record) => isSame(record, former, read))),
  );
  // the service may have added to its lists and parts what the form had not sent
  const found = [...new Set(exact.length > 0 ? exact : similar)];
  // nobody knows which one is meant, and another one must not get what was typed
  return found.length > 1 && findHolders(outer, found).length > 1 ? [] : found;
}

/**
 * The records in whose lists these are, since entries can be counted anew in each. What is also a member, such as the
 * customer of an order, is the same everywhere.
 */
function findHolders(data: unknown, found: unknown[]): unknown[] {
  const isFound = (member: unknown) => found.includes(member);
  const holders = findWith(data, (member) => Array.isArray(member) && member.some(isFound));
  const isMember = findWith(data, isFound).length > 0;
  return isMember ? [] : [...new Set(holders.map((holder) => idOf(holder) ?? holder))];
}

/** The records that have such a member. */
function findWith(data: unknown, isMeant: (member: unknown) => boolean): Data[] {
  return findRecords(data, (one) => !Array.isArray(one) && Object.values(one).some(isMeant));
}

/** Its other members can be newer than the form. */
function write(record: Data, { former, saved }: Change): void {
  for (const [name, value] of Object.entries(saved)) {
    if (!deepEqual(value, former[name], 100)) {
      record[name] = copy(value);
    }
  }
  handSent(saved, record);
}

function handSent(from: object, to: object): void {
  const sent = sentValues.get(from);
  if (sent) {
    sentValues.set(to, sent);
  }
}

/** Also in what an extension brings, which can refer to itself. */
function findRecords(
  data: unknown,
  isMeant: (record: Data) => boolean,
  seen = new Set<unknown>(),
): Data[] {
  if (!(Array.isArray(data) || isPlainObject(data)) || seen.has(data)) {
    return [];
  }
  seen.add(data);
  const inner = Object.values(data).flatMap((value) => findRecords(value, isMeant, seen));
  return isMeant(data as Data) ? [data as Data, ...inner] : inner;
}

/** Another record can have the same id, or what somebody is typing. A new one is often handed over with an empty id. */
function isSame(record: Data, former: Data, read = toKey): boolean {
  const id = idOf(former) ?? '';
  return (
    id !== '' &&
    idOf(record) === id &&
    Object.entries(former).every(([name, value]) => deepEqual(read(record[name]), read(value), 100))
  );
}

/**
 * What the user has picked or typed is a text, also where the service has numbers, and none is empty. Of a part, as the
 * customer of an order, it is the id alone: the rest can still be that of the one before.
 */
function toKey(value: unknown): unknown {
  return mapLeaves(idOf(value) ?? value, (leaf) =>
    typeof leaf === 'number' ? String(leaf) : (leaf ?? ''),
  );
}

/** Lists, and parts without an id, only have to be there. */
function toOutline(value: unknown): unknown {
  const key = toKey(value);
  if (Array.isArray(key)) {
    return [];
  }
  return isPlainObject(key) ? {} : key;
}

function readSent(card: Card, name: string): Data {
  const model = card.getModel<JSONModel>(name);
  // by that the card can hand it on, as all else that is typed
  if (model) {
    card.getBaseContent()?.writeData(model);
  }
  const sent = new JSONModel(copy(model?.getData() ?? {}));
  const record: Data = sent.getData();
  const unwritten = card.getBaseContent()?.findUnwritten() ?? [];
  for (const { path, value, input } of unwritten.filter((one) => one.model === model)) {
    if (input) {
      const entry = [input.id, { shown: input.shown, value }] as const;
      sentValues.set(record, new Map([...(sentValues.get(record) ?? []), entry]));
    } else {
      const isText = typeof value === 'string';
      sent.setProperty(path, isText ? toKindOf(sent.getProperty(path), value) : copy(value));
    }
  }
  return record;
}

/** Inputs tell all values as texts, also several choices. */
function toKindOf(former: unknown, text: string): unknown {
  if (Array.isArray(former)) {
    return text ? text.split(',') : [];
  }
  if (typeof former === 'boolean') {
    return text === 'true';
  }
  return typeof former === 'number' && text && !Number.isNaN(Number(text)) ? Number(text) : text;
}

/** With what was sent of the records in it. */
function copy<Value>(value: Value): Value {
  if (Array.isArray(value)) {
    return value.map(copy) as Value;
  }
  if (!isPlainObject(value)) {
    return value;
  }
  const twin = Object.fromEntries(Object.entries(value).map(([name, part]) => [name, copy(part)]));
  handSent(value, twin);
  return twin as Value;
}
