/**
 * The records that cards have been handed by their openers. Nobody can ask for these again, and an opener doesn't while
 * its user is further down in its pages. So what is saved in one card goes into the others that have the same record:
 * else the next form would open with the former values, and send them.
 */
import deepEqual from '../../../../base/util/deepEqual.ts';
import isPlainObject from '../../../../base/util/isPlainObject.ts';
import idOf from '../../../model/idOf.ts';
import type { JSONModel } from '../../../model/json/JSONModel.ts';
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

const handed = new Map<Card, Handed>();

const handedRecords = {
  /** To be called before the card gets models with that data, from its opener. */
  follow(card: Card, data: Record<string, object>): void {
    // who opens a record again while that is being saved would send the former values after it
    for (const [sender, { records, sent }] of findRelatives(card)) {
      for (const name of sender._outbox.isEmpty ? [] : Object.keys(sent)) {
        replace(data, records[name], sent[name]);
      }
    }
    const own: Handed = { records: copy(data) as Record<string, Data>, sent: {} };
    handed.set(card, own);
    card._outbox.onSubmit = () => {
      const names = Object.keys(own.records);
      const sent = Object.fromEntries(names.map((name) => [name, copy(dataOf(card, name))]));
      own.sent = sent;
      return () => {
        const former = own.records;
        own.records = sent;
        own.sent = deepEqual(own.sent, sent, 100) ? {} : own.sent;
        for (const name of names) {
          passOn(card, former[name], sent[name]);
        }
      };
    };
  },

  /** The card has ended. */
  forget(card: Card): void {
    card._outbox.whenEmpty(() => handed.delete(card));
  },
};

export default handedRecords;

function passOn(sender: Card, former: Data, saved: Data): void {
  if (deepEqual(former, saved, 100)) {
    return;
  }
  const relatives = findRelatives(sender).map(([card]) => card);
  for (const card of new Set([...relatives, ...openersOf(sender)])) {
    if (card !== sender && !card.isDestroyed()) {
      replace(handed.get(card)?.records, former, saved);
      for (const model of card._models.findData()) {
        replace(model.getData(), former, saved);
        DataFeed.write(() => model.checkUpdate());
      }
      card._reportChange();
    }
  }
}

/** In all of the data. Another record can have the same id, or what somebody is typing. */
function replace(data: unknown, former: Data, saved: Data): void {
  const id = idOf(former);
  for (const record of id === undefined ? [] : findRecords(data, id)) {
    if (Object.keys(former).every((name) => deepEqual(record[name], former[name], 100))) {
      Object.assign(record, copy(saved));
    }
  }
}

/** Also in what an extension brings, which can refer to itself. */
function findRecords(data: unknown, id: unknown, seen = new Set<unknown>()): Data[] {
  if (!(Array.isArray(data) || isPlainObject(data)) || seen.has(data)) {
    return [];
  }
  seen.add(data);
  const inner = Object.values(data).flatMap((value) => findRecords(value, id, seen));
  return idOf(data) === id ? [data as Data, ...inner] : inner;
}

function dataOf(card: Card, name: string): Data {
  return card.getModel<JSONModel>(name)?.getData() ?? {};
}

/** All that were handed records by the same card, or by one that it has opened. */
function findRelatives(card: Card): [Card, Handed][] {
  const root = rootOf(card);
  return [...handed].filter(([other]) => rootOf(other) === root);
}

function rootOf(card: Card): Card {
  return openersOf(card).at(-1) ?? card;
}

function openersOf(card: Card): Card[] {
  const opener = card.getOpener();
  return opener ? [opener, ...openersOf(opener)] : [];
}

function copy<Value>(value: Value): Value {
  return mapLeaves(value, (leaf) => leaf) as Value;
}
