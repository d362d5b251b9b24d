/*
 * Checks two helpers around the Timeline: the register that creates objects lazily behind
 * generated getters, and the change handlers by which an adaptation tool hides parts of the
 * header. The second test walks the path of such a tool: it asks the design-time description for
 * an action, lets the handler named there complete a change, and applies it to a rendered
 * timeline. A property handler has to be plugged into the mapper before that, because it does the
 * actual setting.
 */
import { expect, it, vi } from 'vitest';
import { Text } from '../../../../../src/kaw/m/Text.ts';
import description from '../../../../../src/kaw/suite/ui/commons/designtime/Timeline.ts';
import {
  type Change,
  PropertyChangeMapper,
  type SpecificInformation,
} from '../../../../../src/kaw/suite/ui/commons/flexibility/changeHandler/PropertyChangeMapper.ts';
import changeHandlers from '../../../../../src/kaw/suite/ui/commons/flexibility/Timeline.ts';
import type { Timeline } from '../../../../../src/kaw/suite/ui/commons/Timeline.ts';
import { ManagedObjectRegister } from '../../../../../src/kaw/suite/ui/commons/util/ManagedObjectRegister.ts';
import { flush } from '../../../m/popups/page.ts';
import { showTimeline } from './timelines.ts';

it('makes a registered object once, on first use, and destroys it with its getter', () => {
  const register = new ManagedObjectRegister();
  const factory = vi.fn(() => new Text());
  register.register('fooBar', factory);
  expect(register.isObjectInitialized('FooBar')).toBe(false);

  // The getter is generated from the name with its first letter raised, so the type does not know
  // it and Reflect.get has to fetch it.
  const text = Reflect.get(register, 'getFooBar')();
  register.destroyObject('fooBar');
  expect([register.getObject('FooBar') === text, factory.mock.calls]).toEqual([true, [['FooBar']]]);

  register.destroyAll();
  expect([text.isDestroyed(), 'getFooBar' in register, register.getObject('FooBar')]).toEqual([
    true,
    false,
    null,
  ]);
});

it('lets an adaptation tool hide the filter button', async () => {
  const apply = (change: Change, control: Timeline) =>
    control.setProperty(String(change.getContent().property), change.getContent().newValue);
  PropertyChangeMapper.propertyChangeHandler = {
    completeChangeContent() {},
    applyChange: apply,
    revertChange() {},
  };
  const timeline = await showTimeline('own entries');
  const button = timeline.getAggregation('filterIcon');
  const information: SpecificInformation = { removedElement: { id: button.getId() } };
  // Content is read anew on each call, because it is undefined until the handler has filled it in.
  const change = { getContent: () => information.content! };
  expect(description.aggregations.sortIcon.propagateMetadata(button)).toBeUndefined();
  expect(
    description.aggregations.headerBar.propagateMetadata(button)?.actions.remove.changeType,
  ).toBe('hideToolbarItem');

  changeHandlers.hideToolbarItem.completeChangeContent(change, information);
  changeHandlers.hideToolbarItem.applyChange(change, timeline);
  await flush();
  expect([button.getVisible(), change.getContent().property]).toEqual([
    false,
    ['showItemFilter', 'showTimeFilter'],
  ]);
});
