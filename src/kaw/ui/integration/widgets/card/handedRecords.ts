/**
 * The records that cards have been handed by their openers. Nobody can ask for these again, and an opener doesn't while
 * its user is further down in its pages. So what is saved in one card goes into the others that have the same record:
 * else the next form would open with the former values, and send them.
 */
import deepEqual from '../../../../base/util/deepEqual.ts';
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import idOf from '../../../model/idOf.ts';
import { JSONModel } from '../../../model/json/JSONModel.ts';
import { DataFeed } from '../../util/DataFeed.ts';
import mapLeaves from '../../util/mapLeaves.ts';
import type { Card } from '../Card.ts';

type Data = Record<string, unknown>;

/** By the names of the card's models. */
interface Handed {
  /** As they are saved, without what is typed there. */
  records: Record<string, Data>;
  /** The same with what the card's latest form is sending. */
  sent: Record<string, Data>;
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
    const own: Handed = { records: copy(given) as Record<string, Data>, sent: {} };
    // who opens a record again while that is being saved would send the former values after it, or those of an earlier save
    for (const [sender, { records, sent }] of [...handed].reverse()) {
      for (const name of sender._outbox.isEmpty ? [] : Object.keys(sent)) {
        const changes = followUp(sender, { former: records[name], saved: sent[name] });
        const change = opener && changes.get(opener);
        if (change) {
          replace(data, change);
        }
      }
    }
    handed.set(card, own);
    card._outbox.onSubmit = () => {
      const names = Object.keys(own.records);
      const sent = Object.fromEntries(names.map((name) => [name, readSent(card, name)]));
      own.sent = sent;
      return () => {
        const former = own.records;
        own.records = sent;
        for (const name of names) {
          const change = { former: former[name], saved: sent[name] };
          // one without an id is found nowhere else, and can be handed over again
          if (isPlainObject(given[name])) {
            write(given[name], change);
          }
          passOn(card, change);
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

/** Into the cards that have opened the sender, and into others to which these have handed records. */
function passOn(sender: Card, change: Change): void {
  if (deepEqual(change.former, change.saved, 100)) {
    return;
  }
  for (const [opener, followed] of followUp(sender, change)) {
    const children = [...handed.keys()].filter((card) => card.getOpener() === opener);
    for (const card of [opener, ...children]) {
      if (card !== sender && !card.isDestroyed()) {
        replace(handed.get(card)?.records, followed);
        for (const model of card._models.findData()) {
          replace(model.getData(), followed);
          DataFeed.write(() => model.checkUpdate());
        }
        card._reportChange();
      }
    }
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
    const outer = Object.values(handed.get(card)?.records ?? {}).find(
      (record) =>
        idOf(record) !== undefined && !isSame(record, former) && isEntry(record, followed),
    );
    if (outer) {
      followed = { ...followed, within: [idOf(outer), ...within] };
    }
  }
  return changes;
}

/** Only the entries of a list are counted anew in each record: its customer can be that of others, too. */
function isEntry(outer: Data, change: Change): boolean {
  const found: unknown[] = find(outer, change);
  const hasAsMember = (holder: Data) =>
    !Array.isArray(holder) && Object.values(holder).some((value) => found.includes(value));
  return found.length > 0 && findRecords(outer, hasAsMember).length === 0;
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
  const found = outer.flatMap((place) => findRecords(place, (record) => isSame(record, former)));
  return [...new Set(found)];
}

/** Its other members can be newer than the form. */
function write(record: Data, { former, saved }: Change): void {
  for (const [name, value] of Object.entries(saved)) {
    if (!deepEqual(value, former[name], 100)) {
      record[name] = copy(value);
    }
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
function isSame(record: Data, former: Data): boolean {
  const id = idOf(former) ?? '';
  return (
    id !== '' &&
    idOf(record) === id &&
    Object.entries(former).every(([name, value]) => deepEqual(record[name], value, 100))
  );
}

function readSent(card: Card, name: string): Data {
  const model = card.getModel<JSONModel>(name);
  // by that the card can hand it on, as all else that is typed
  if (model) {
    card.getBaseContent()?.writeData(model);
  }
  const sent = new JSONModel(copy(model?.getData() ?? {}));
  for (const unwritten of card.getBaseContent()?.findUnwritten() ?? []) {
    if (unwritten.model === model) {
      const { path, value } = unwritten;
      const isText = typeof value === 'string';
      sent.setProperty(path, isText ? toKindOf(sent.getProperty(path), value) : value);
    }
  }
  return sent.getData();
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

function copy<Value>(value: Value): Value {
  return mapLeaves(value, (leaf) => leaf) as Value;
}
