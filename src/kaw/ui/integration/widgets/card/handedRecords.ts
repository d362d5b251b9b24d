/**
 * The records that cards have been handed by their openers. Nobody can ask for these again, and an opener doesn't while
 * its user is further down in its pages. So what is saved in one card goes into the others that have the same record:
 * else the next form would open with the former values, and send them.
 */
import deepEqual from '../../../../base/util/deepEqual.ts';
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import { JSONModel } from '../../../model/json/JSONModel.ts';
import sentValues from '../../model/sentValues.ts';
import { DataFeed } from '../../util/DataFeed.ts';
import type { Card } from '../Card.ts';
import recordPlaces, { type Place } from './recordPlaces.ts';

type Data = Record<string, unknown>;

/** Records and places are by the names of the card's models. */
interface Handed {
  /** What the opener hands over again at the next press, until it has read its data anew. */
  given: Record<string, object>;
  /** As they are saved, without what is typed there. */
  records: Record<string, Data>;
  /** Several where the opener has the same record more than once. */
  places: Record<string, Place[]>;
  /** What the card's forms are sending, the latest one last. */
  sent: Change[][];
  /** What others were sending at the opening. The card has had it since then, or something newer. */
  known: Change[];
}

interface Change {
  places: Place[];
  former: Data;
  saved: Data;
  /** Whether the server has taken it. */
  isTaken?: boolean;
}

const handed = new Map<Card, Handed>();

const handedRecords = {
  /**
   * Answers what the card's models are to have of that data, which its opener hands over. It is a copy: what is typed there
   * must neither show in the opener nor when the card is opened again, unless it is saved.
   */
  follow(card: Card, given: Record<string, object>): Record<string, object> {
    const opener = card.getOpener();
    const places: Handed['places'] = {};
    const latest: Handed['given'] = {};
    for (const [name, part] of Object.entries(given)) {
      [places[name], latest[name]] = findInOpener(part, opener);
    }
    // the opener doesn't have a new one, whose values are to stay out of the next one
    const names = Object.keys(given).filter((name) => places[name].length > 0);
    const data = copy(latest) as Record<string, Data>;

    // who opens a record again while that is being saved would send the former values after it
    const sending = [...handed].flatMap(([sender, { sent }]) =>
      isSending(sender, opener) ? [sent] : [],
    );
    let awaited = sending.flatMap((sent) => sent.at(-1) ?? []);
    const own: Handed = { given, records: data, places, known: sending.flat(2), sent: [] };
    handed.set(card, own);
    const former = copy(data);
    for (const change of awaited) {
      for (const name of names) {
        writeAll(locate(card, name, data[name]), change);
      }
    }
    own.records = copy(data);

    card._outbox.onSubmit = () => {
      const sent: Change[] = names.map((name) => ({
        places: places[name],
        former: copy(own.records[name]),
        saved: readSent(card, name),
      }));
      own.sent.push(sent);
      const shown = copy(data);
      return () => {
        // what was refused before has gone out with it, or been given up
        own.sent = own.sent.slice(own.sent.indexOf(sent) + 1);
        // what has been refused since the opening is saved by this form
        const hasRefused = awaited.some(({ isTaken }) => !isTaken);
        awaited = [];
        sent.forEach((change, index) => {
          const name = names[index];
          change.isTaken = true;
          change.former = hasRefused ? former[name] : change.former;
          // the next one can take it back
          for (const next of own.sent) {
            next[index].former = change.saved;
          }
          write(own.records[name], change);
          // an adaptive form writes nothing into its data, and would show the former values when it is drawn anew
          write(data[name], { ...change, former: shown[name] }, shown[name]);
          passOn(card, change, given[name]);
        });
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

function isSending(card: Card, opener: Card | undefined): boolean {
  return !card._outbox.isEmpty && !!opener && openersOf(card).includes(opener);
}

/** The places of what is handed over, and the latest of it: none where the opener doesn't know which one is meant. */
function findInOpener(given: object, opener: Card | undefined): [Place[], latest: object] {
  const all = (opener ? modelsOf(opener) : []).flatMap(([name, model]) =>
    locate(opener!, name, model.getData()),
  );
  const found = all.filter(([part]) => part === given || isCopy(given, part));
  const places = distinct(found);
  if (places.length > 0) {
    // the first lines of two orders can be the same, and the other one must not get what was typed
    const same = found.filter(([part]) => part === given);
    return [recordPlaces.areTold(places) ? places : distinct(same), given];
  }
  const newer = all.filter(([part]) => isNewer(part, given));
  if (distinct(newer).length === 1) {
    return [distinct(newer), newer[0][0]];
  }
  const counts = all.map(([part]) => countShared(given, part));
  const most = counts.reduce((highest, count) => Math.max(highest, count), 2);
  const own = distinct(all.filter((_, index) => counts[index] === most));
  return [own.length === 1 ? own : [], given];
}

/**
 * Other members can be handed over beside those of the record, such as the id of its order. That has a few of them, too,
 * if its own id is the same.
 */
function countShared(given: object, part: object): number {
  const key = recordPlaces.keyOf(given);
  const members = Object.entries(given).filter(([name]) => name in part);
  const isRecord = !!key && recordPlaces.keyOf(part) === key;
  return isRecord && isCopy(Object.fromEntries(members), part) ? members.length : 0;
}

/** An app can hand over a whole record as it was shown before the opener's latest data. */
function isNewer(part: object, given: object): boolean {
  const key = recordPlaces.keyOf(given);
  const [names, own] = [given, part].map((record) => Object.keys(record).sort());
  return !!key && recordPlaces.keyOf(part) === key && deepEqual(names, own);
}

function distinct(found: [unknown, Place][]): Place[] {
  return [...new Set(found.map(([, place]) => place))];
}

/**
 * Maybe with some of its members alone. Without an id, only all of them tell it from a new record. An app has an empty
 * text where there is nothing.
 */
function isCopy(given: unknown, part: unknown, isWhole = !recordPlaces.keyOf(given)): boolean {
  if (typeof given !== 'object' || !given) {
    return String(given ?? '') === String(part ?? '');
  }
  const [handed, own] = [Object.entries(given), Object(part)];
  return (
    typeof part === 'object' &&
    (!isWhole || handed.length === Object.keys(own).length) &&
    handed.every(([name, value]) => (name in own || !isWhole) && isCopy(value, own[name], true))
  );
}

/** Into the cards that have opened the sender, and into others to which these have handed records. */
function passOn(sender: Card, change: Change, given: unknown): void {
  const [formerly, sent] = [change.former, change.saved].map((record) => sentValues.get(record));
  if (sent === formerly && deepEqual(change.former, change.saved, 100)) {
    return;
  }
  const openers = openersOf(sender);
  const others = [...handed.keys()].filter((card) => openers.includes(card.getOpener()!));
  const cards = [...new Set([...openers, ...others])].filter((card) => card !== sender);
  for (const card of cards) {
    update(card, change);
  }
  // it can be handed over again, and without an id it is found nowhere else
  if (isPlainObject(given)) {
    write(given as Data, change);
  }
  for (const card of cards.filter((card) => !card.isDestroyed())) {
    for (const model of card._models.findData()) {
      DataFeed.write(() => model.checkUpdate());
    }
    card._reportChange();
  }
}

function update(card: Card, change: Change): void {
  const { given = {}, records = {}, known = [] } = handed.get(card) ?? {};
  for (const [name, part] of Object.entries(given)) {
    writeAll(locate(card, name, part), change);
  }
  if (known.includes(change)) {
    return;
  }
  for (const [name, model] of card.isDestroyed() ? [] : modelsOf(card)) {
    const saved = find(locate(card, name, records[name]), change);
    for (const [record, place] of find(locate(card, name, model.getData()), change)) {
      const [own] = saved.find((one) => one[1] === place) ?? [];
      write(record, change, own);
    }
  }
  // one that has ended may still be sending, and its save is known by its records
  for (const [name, part] of Object.entries(records)) {
    writeAll(locate(card, name, part), change);
  }
}

function openersOf(card: Card): Card[] {
  const opener = card.getOpener();
  return opener ? [opener, ...openersOf(opener)] : [];
}

function modelsOf(card: Card): [name: string, JSONModel][] {
  const names = new Map(Object.entries(card.oModels).map(([name, model]) => [model, name]));
  return [...card._models.findData()].map((model) => [names.get(model) ?? '', model]);
}

/** All records and lists in data of that model. What was handed over goes on from its place in the opener. */
function locate(card: Card, name: string, data: unknown): [object, Place][] {
  const places = handed.get(card)?.places[name] ?? [];
  const own = `${card.getId()} ${name}[${recordPlaces.keyOf(data) ?? ''}]`;
  return (places.length > 0 ? places : [own]).flatMap((place) => recordPlaces.findAll(data, place));
}

function find(parts: [object, Place][], { places }: Change): [Data, Place][] {
  const lasting = places.filter(recordPlaces.isLasting);
  return parts.filter(
    (part): part is [Data, Place] => lasting.includes(part[1]) && isPlainObject(part[0]),
  );
}

function writeAll(parts: [object, Place][], change: Change): void {
  for (const [record] of find(parts, change)) {
    write(record, change);
  }
}

/** What has been typed there, by which the record differs from its own saved values, stays. */
function write(record: Data, { former, saved }: Change, own = record): void {
  for (const [name, value] of Object.entries(saved)) {
    const isTyped = [own, former].every((one) => !deepEqual(record[name], one[name], 100));
    if (!isTyped && !deepEqual(value, former[name], 100)) {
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
      // the record of another maker begins empty, and has an id of the same kind
      sent.setProperty(path, isText ? toKindOf(model?.getProperty(path), value) : copy(value));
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
