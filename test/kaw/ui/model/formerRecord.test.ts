/*
 * Searches the element classes found in the sources for properties that keep a value of the former
 * record when the next one has none. For each class, an instance bound to an empty record from the
 * start is compared with one that first saw a full record. Properties that differ are collected
 * over all classes and checked at the end against the list of known exceptions, so that one run
 * names them all.
 */
import { afterEach, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import type { PropertyInfo } from '../../../../src/kaw/ui/base/metadata/PropertyInfo.ts';
import type { Control } from '../../../../src/kaw/ui/core/Control.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';
import { findSources, isTypesOnly } from '../../../../tools/modules.ts';
import { findClasses } from '../../../../tools/types/findClasses.ts';
import { platform } from '../../../support/platform.ts';

afterEach(() => vi.useRealTimers());

/** These stay on purpose, or are settings that no record has. */
const KEPT = [
  'kaw.m.Table.contextualWidth',
  'kaw.m.TimePickerClock.selectedValue',
  'kaw.m.TimePickerClocks.displayFormat',
  'kaw.m.TimePickerClocks.value',
  'kaw.m.TimePickerInputs.displayFormat',
  'kaw.m.TimePickerInputs.value',
  'kaw.suite.ui.commons.FeedTile.defaultImages',
  'kaw.suite.ui.commons.ProcessFlow.zoomLevel',
  'kaw.suite.ui.commons.Timeline.data',
  'kaw.suite.ui.commons.Timeline.modelFilter',
  'kaw.suite.ui.commons.networkgraph.Group.collapsed',
  'kaw.ui.core.CommandExecution.command',
  'kaw.ui.integration.cards.Footer.detectVisibility',
];

/** Values that differ from the defaults. Limits are left out: what lies outside of them changes with them. */
function makeRecord(properties: PropertyInfo[]): Record<string, unknown> {
  const otherValue = (property: PropertyInfo) => {
    const type = property.getType()!;
    const values = Object.values(type.getEnumValues() ?? [true, false, 7, '7px', 'text', ['text']]);
    // Takes the first candidate that is valid and isn't the default: a boolean with default true
    // gets false. If none fits, the result is undefined.
    return values.find((value) => value !== property.getDefaultValue() && type.isValid(value));
  };
  return Object.fromEntries(
    properties
      .filter(({ name }) => !/^(min|max)$/.test(name))
      .map((property) => [property.name, otherValue(property)]),
  );
}

it.each([undefined, '', 'n/a'])(
  'no control or item keeps a value of the former record where the next one has %j',
  async (value) => {
    // Only the date is held still; timers stay real for the asynchronous work of the controls.
    vi.useFakeTimers({ toFake: ['Date'] });
    for (const level of ['error', 'warning', 'fatal'] as const) {
      vi.spyOn(Log, level).mockImplementation(() => {});
    }
    const kept: string[] = [];
    const classes = findClasses(findSources().filter((source) => !isTypesOnly(source)));
    for (const [name, metadata] of classes) {
      if (
        metadata.isAbstract() ||
        !metadata.isA('kaw.ui.core.Element') ||
        /\.(viz|mvc|calendar)\./.test(name)
      ) {
        continue;
      }
      const One = metadata.getClass() as typeof Control;
      const properties = Object.values(metadata.getAllProperties());
      const full = makeRecord(properties);
      const names = Object.keys(full);
      const empty = Object.fromEntries(names.map((member) => [member, value]));
      const bindings = Object.fromEntries(names.map((member) => [member, `{/${member}}`]));
      // With a single record both steps use it, so the fresh instance goes through the same two
      // steps as the moved one.
      const show = (...records: object[]) => {
        const one = new One(bindings);
        const model = new JSONModel(records[0]);
        for (const change of [() => one.setModel(model), () => model.setData(records.at(-1)!)]) {
          try {
            change();
          } catch {
            // who makes the change hears that a value doesn't fit
          }
        }
        // Read before the instance is destroyed, and as text, so that equal arrays or objects from
        // two instances count as equal.
        const shown = names.map((member) => JSON.stringify(metadata.getProperty(member)!.get(one)));
        one.destroy();
        return shown;
      };
      const fresh = show(empty);
      const moved = show(full, empty);
      kept.push(
        ...names.filter((_, i) => moved[i] !== fresh[i]).map((member) => `${name}.${member}`),
      );
    }
    await platform.flush();
    expect(kept.filter((name) => !KEPT.includes(name))).toEqual([]);
  },
  60_000,
);
