/*
 * Checks which bindings an info chart accepts and with what message it refuses the others. A
 * shared helper builds a table without rows, narrows the feed definitions to the chart type and
 * runs the validation, so the outcome rests on fields and bindings alone. Accepted cases must not
 * throw, and refused ones must throw an error that contains the given text.
 */
import { expect, it } from 'vitest';
import PieBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/PieBindings.ts';
import TimeYCombinationBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/TimeYCombinationBindings.ts';
import XYBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/XYBindings.ts';
import YYBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/YYBindings.ts';
import bindingValidationUtil from '../../../../../src/kaw/viz/framework/binding/bindingValidationUtil.ts';
import narrowFeedTable from '../../../../../src/kaw/viz/framework/binding/narrowFeedTable.ts';
import { bindingsOf, catchErrors, table } from '../../../../support/dataModels.ts';

/**
 * Types can share a table and still differ, since the type is also passed on when it is narrowed:
 * a column takes "hidden" on its category axis, an area does not.
 */
const TABLES = {
  column: XYBindings,
  area: XYBindings,
  pie: PieBindings,
  scatter: YYBindings,
  bubble: YYBindings,
  time: TimeYCombinationBindings,
};
/**
 * The cases spread these and add or replace single feeds, so each refused one differs from a valid
 * set in few places.
 */
const XY = { valueAxis: ['m'], valueAxis2: ['m'] };
const TIME = { valueAxis: ['m', 'm'], color: ['*'] };

type Case = [type: keyof typeof TABLES, bindings: Record<string, string[]>];

/** The field "hidden" is there only when it is bound. */
function check(...[type, bindings]: Case): void {
  const hidden = Object.values(bindings).flat().includes('hidden')
    ? [{ id: 'hidden', inResult: true }]
    : [];
  // The accepted cases leave "note" unbound and still pass, while an unbound "d" is refused.
  const data = table([{ id: 'd', dataType: 'Date' }, '#m', 'note', ...hidden], [], ['note']);
  bindingValidationUtil.acceptable(
    data,
    narrowFeedTable(TABLES[type], type),
    bindingsOf(bindings),
    `info/${type}`,
  );
}

it.each<Case>([
  ['column', { categoryAxis: ['d', '*', 'hidden'], valueAxis: ['m'] }],
  ['pie', { color: ['d', 'hidden'], size: ['m'] }],
  ['scatter', { ...XY, color: ['d'] }],
  ['time', { ...TIME, timeAxis: ['d'] }],
])('accepts a %s with %j', (type, bindings) => {
  expect(() => check(type, bindings)).not.toThrow();
});

// The order within a feed counts too: a pie accepts ['d', 'hidden'] for its color but refuses
// ['hidden', 'd']. "other" is in no table and is reported as no dimension.
it.each<[string, ...Case]>([
  ['"bubbleWidth" needs at least 1', 'bubble', { ...XY, color: ['d'] }],
  ['"valueAxis" takes at most 1', 'scatter', { ...XY, valueAxis: ['m', 'm'] }],
  ['"color" does not take the measure names', 'scatter', { ...XY, color: ['*'] }],
  ['"color" takes nothing but', 'time', { ...TIME, timeAxis: ['d'], color: ['d'] }],
  ['"note" in "timeAxis" is no date', 'time', { ...TIME, timeAxis: ['note'] }],
  ['"d" in "size" is no measure', 'pie', { color: ['d'], size: ['d'] }],
  ['"other" in "color" is no dimension', 'pie', { color: ['other'], size: ['m'] }],
  ['"d" is not bound', 'scatter', XY],
  ['not supported for this chart', 'area', { categoryAxis: ['d', 'hidden'], valueAxis: ['m'] }],
  [
    '"inResult" field cannot be bound to feeding "color".',
    'column',
    { categoryAxis: ['d'], color: ['hidden'], valueAxis: ['m'] },
  ],
  ['must appear after all regular dimensions', 'pie', { color: ['hidden', 'd'], size: ['m'] }],
])('refuses with %s', (message, type, bindings) => {
  catchErrors();
  expect(() => check(type, bindings)).toThrow(message);
});
