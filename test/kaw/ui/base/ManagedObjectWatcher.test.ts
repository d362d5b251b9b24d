/*
 * Checks that two watchers on one managed object report independently. Each collects into its own
 * array, and a single chain of setters, mutators and bindings feeds both before one disconnects
 * and the object is destroyed.
 */
import { expect, it } from 'vitest';
import { ManagedObject } from '../../../../src/kaw/ui/base/ManagedObject.ts';
import {
  type Change,
  ManagedObjectWatcher,
} from '../../../../src/kaw/ui/base/ManagedObjectWatcher.ts';

const Box = ManagedObject.extend('test.Box', {
  metadata: {
    properties: { a: 'int', b: 'int' },
    aggregations: { items: { type: 'test.Box' }, rest: { type: 'test.Box' } },
    associations: { target: {} },
  },
});

it('reports what it was asked to watch, each watcher for itself', () => {
  const box = new Box('box');
  const child = new Box('child');
  const changes: Change[] = [];
  const watcher = new ManagedObjectWatcher((change) => changes.push(change));
  const all: string[] = [];
  const other = new ManagedObjectWatcher(({ type, name }) => all.push(`${type} ${name}`));
  watcher.observe(box, { properties: ['a'] });
  // A second observe call on the same object adds to the first, so both a and b are reported; rest
  // is in neither call and stays silent.
  watcher.observe(box, { properties: ['b'], aggregations: ['items'], destroy: true });
  other.observe(box, { properties: true, associations: true, bindings: true });

  box.setA(1).setB(2).addItem(child).addRest(new Box()).setTarget('x');
  box.removeItem(child);
  box.bindProperty('a', '/a').unbindProperty('a', true);
  expect(changes).toMatchObject([
    { object: box, type: 'property', name: 'a', old: 0, current: 1 },
    { name: 'b', current: 2 },
    { type: 'aggregation', name: 'items', mutation: 'insert', child },
    { type: 'aggregation', name: 'items', mutation: 'remove', child },
  ]);
  // The argument true of unbindProperty keeps the value, so unbinding adds a binding entry but no
  // property entry.
  expect(all).toEqual(['property a', 'property b', 'association target', 'binding a', 'binding a']);

  other.disconnect();
  box.setA(3);
  box.destroy();
  expect(changes.slice(4).map(({ type }) => type)).toEqual(['property', 'destroy']);
  expect(all).toHaveLength(5);
  // Once one watcher has disconnected and the object is destroyed, no observer may remain
  // attached.
  expect(box._observer).toBeUndefined();
});
