/**
 * The records that cards have been handed by their openers. Nobody can ask for these again, and an opener doesn't while
 * its user is further down in its pages. So what is saved in one card goes into the others that have the same record:
 * else the next form would open with the former values, and send them.
 */
import deepEqual from '../../../../base/util/deepEqual.ts';
import idOf from '../../../model/idOf.ts';
import type { JSONModel } from '../../../model/json/JSONModel.ts';
import mapLeaves from '../../util/mapLeaves.ts';
import type { Card } from '../Card.ts';

type Data = Record<string, unknown>;

/** For each card, by the names of its models: the records as they are saved, without what is typed there. */
const handed = new Map<Card, Record<string, Data>>();

const handedRecords = {
  /** The card's opener has just given it models with that data. */
  follow(card: Card, data: Record<string, object>): void {
    const records = copy(data) as Record<string, Data>;
    handed.set(card, records);
    card._outbox.onSubmit = () => {
      const sent = Object.keys(records).map((name) => copy(dataOf(card, name)));
      return () => {
        for (const [index, name] of Object.keys(records).entries()) {
          const former = records[name];
          records[name] = sent[index];
          passOn(card, former, sent[index]);
        }
      };
    };
  },

  /** The card has ended. */
  forget(card: Card): void {
    handed.delete(card);
  },
};

export default handedRecords;

function passOn(sender: Card, former: Data, saved: Data): void {
  const id = idOf(former);
  if (id === undefined || deepEqual(former, saved, 100)) {
    return;
  }
  const root = rootOf(sender);
  const change = (data: unknown) => {
    for (const record of findRecords(data, id)) {
      // another one can have the same id, or what somebody is typing
      if (Object.keys(former).every((name) => deepEqual(record[name], former[name], 100))) {
        Object.assign(record, copy(saved));
      }
    }
  };
  const relatives = [...handed.keys()].filter((card) => rootOf(card) === root);
  for (const card of new Set([...relatives, ...openersOf(sender)])) {
    if (card !== sender && !card.isDestroyed()) {
      change(handed.get(card));
      for (const model of card._models.findData()) {
        change(model.getData());
        model.checkUpdate();
      }
      card._reportChange();
    }
  }
}

function findRecords(data: unknown, id: unknown): Data[] {
  if (typeof data !== 'object' || !data) {
    return [];
  }
  const inner = Object.values(data).flatMap((value) => findRecords(value, id));
  return idOf(data) === id ? [data as Data, ...inner] : inner;
}

function dataOf(card: Card, name: string): Data {
  return card.getModel<JSONModel>(name)?.getData() ?? {};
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
