/*
 * Checks the behaviours that an application builds and registers for its charts: their actions and
 * hooks, the events they raise, and how one replaces another. createBehavior makes one with a
 * single action whose hooks write to a list. The registry is shared and outlives a test, so each
 * cleanup removes the id that the tests use.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import interaction from '../../../../../src/kaw/viz/classic/api/interaction.ts';
import registry from '../../../../../src/kaw/viz/classic/behaviors/plugin/BehaviorManager.ts';

beforeEach(() => {
  vi.useFakeTimers();
  return () => {
    interaction.remove('mine');
    vi.useRealTimers();
  };
});

/** A behaviour with one action, whose hooks and handler note their names. */
function createBehavior(id: string, name = id) {
  const notes: string[] = [];
  // Makes a hook that notes its kind and the name, and answers nothing.
  const note = (what: string) => () => void notes.push(`${what} ${name}`);
  const behavior = new interaction.Behavior({ id });
  behavior.add({
    id: 'act',
    trigger: {
      ...{ name: 'click', targets: '*' },
      onAfterRegistered: note('in'),
      onBeforeUnregistered: note('out'),
    },
    handler: (...given) => given.join(),
  });
  return { behavior, notes };
}

it('runs the handlers of an action, and tells its hooks when it comes and goes', () => {
  const { behavior, notes } = createBehavior('mine');
  const plugin = behavior.getBehavior();
  // Cloned before the second handler is added, so the copy keeps the first alone. It joins its
  // arguments to "1,2", while the original answers with its last handler.
  const copy = plugin.clone();

  plugin.getActionById('act')!.addHandler(() => 'last');
  expect([plugin, copy].map((one) => one.trigger('act', 1, 2))).toEqual(['last', '1,2']);
  expect(plugin.trigger('unknown')).toBeUndefined();
  behavior.remove('act');
  // "in" comes twice, once for the original and once for the clone. "out" comes once, since only
  // the original loses its action.
  expect(notes).toEqual(['in mine', 'in mine', 'out mine']);
});

it('raises the events that it has been given, after their cause and until its end', () => {
  const plugin = createBehavior('mine').behavior.getBehavior();
  const heard = vi.fn();

  // Takes a list or a single name and can be chained; names added later stand in front.
  plugin.exposeMoreEvents(['opened', 'closed']).exposeMoreEvents('moved');
  expect(plugin._dispatchTypes).toEqual(['moved', 'opened', 'closed']);
  plugin.getDispatch()!.on('opened', heard);
  plugin.dispatchEvent('opened', 1);
  plugin.dispatchEvent('unknown');
  // An event is not raised during the call but from a timer, and an unknown name is ignored.
  expect(heard).not.toHaveBeenCalled();
  vi.runAllTimers();
  expect(heard.mock.calls).toEqual([[1]]);
  plugin.dispatchEvent('opened', 2);
  // The second event still waits on its timer here, and ending the plugin drops it.
  plugin.destroy();
  vi.runAllTimers();
  expect(heard).toHaveBeenCalledOnce();
});

it('has one behaviour for each id, which ends when another takes its place', () => {
  // The id is the same for both; the second argument tells their notes apart.
  const [first, second] = [createBehavior('mine', 'first'), createBehavior('mine', 'second')];

  interaction.add(createBehavior('').behavior);
  interaction.add(first.behavior);
  expect([registry.hasUpdate('mine'), registry.has('')]).toEqual([true, false]);
  expect(interaction.getBehaviorById('mine')!.getBehavior()).toBe(first.behavior.getBehavior());
  // An update is reported after the add, and no longer once the behaviour has been fetched.
  expect(registry.hasUpdate('mine')).toBe(false);
  interaction.add(second.behavior);
  expect([first.notes, second.notes]).toEqual([['in first', 'out first'], ['in second']]);
  interaction.remove('mine');
  // After the removal the API answers null, while the registry still gives a behaviour, but one
  // without actions.
  expect([interaction.getBehaviorById('mine'), registry.get('mine').getAllActions().size]).toEqual([
    null,
    0,
  ]);
});
