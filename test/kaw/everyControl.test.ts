/*
 * Puts control classes found in the sources through two full lives and gathers what goes wrong
 * into one list. The first life settles what is created once and then shared. The second is
 * measured against the element registry, the listeners of the page and the container. Errors that
 * are logged count from both lives, because their list is emptied just once per class.
 */
import { expect, it, vi } from 'vitest';
import Log from '../../src/kaw/base/Log.ts';
import { Control } from '../../src/kaw/ui/core/Control.ts';
import ElementRegistry from '../../src/kaw/ui/core/ElementRegistry.ts';
import { findSources, isTypesOnly } from '../../tools/modules.ts';
import { findClasses } from '../../tools/types/findClasses.ts';
import { platform } from '../support/platform.ts';

/** They are parts of others, and can't be rendered by themselves. */
const PARTS = [
  /^kaw\.ui\.integration\.cards\./,
  /^kaw\.ui\.core\.mvc\./,
  /\.(SelectionDetailsListItem|RangeInput|GrowingTrigger|ResponsiveGridLayout|Menu)$/,
  /\.(CalculationBuilder(Expression|Input)|MicroProcessFlowItem|TimelineItem|TargetFilterLinksCloud)$/,
];

/** Counts the listeners of the page that are there after an action and were not before. */
async function countListeners(action: () => Promise<void>): Promise<number> {
  const listeners = new Map<unknown, number>();
  const spies = [window, document].flatMap((target: EventTarget) => {
    const [add, remove] = [target.addEventListener, target.removeEventListener];
    // The floor of 0 keeps the removal of a listener that was there before the action from
    // cancelling a later addition.
    const note = (listener: unknown, step: number) =>
      listeners.set(listener, Math.max((listeners.get(listener) ?? 0) + step, 0));
    return [
      vi.spyOn(target, 'addEventListener').mockImplementation((...args: any) => {
        // A listener for one event removes itself without a call of removeEventListener, so
        // counting it would report a leak.
        note(args[1], args[2]?.once ? 0 : 1);
        return (add as any).apply(target, args);
      }),
      vi.spyOn(target, 'removeEventListener').mockImplementation((...args: any) => {
        note(args[1], -1);
        return (remove as any).apply(target, args);
      }),
    ];
  });
  await action();
  for (const spy of spies) {
    spy.mockRestore();
  }
  return [...listeners.values()].filter((count) => count > 0).length;
}

it('every control can be made, rendered, copied and destroyed, and leaves nothing behind', async () => {
  const said: string[] = [];
  vi.spyOn(Log, 'warning').mockImplementation(() => {});
  vi.spyOn(Log, 'error').mockImplementation((text) => {
    said.push(String(text));
  });
  const place = document.body.appendChild(document.createElement('div'));
  // Sources that hold nothing but types have no class that could be loaded at run time.
  const classes = findClasses(findSources().filter((source) => !isTypesOnly(source)));
  const faults: string[] = [];
  let count = 0;

  for (const name of [...classes.keys()].sort()) {
    const ControlClass: any = kaw.ui.requireSync(name.replaceAll('.', '/'));
    // Control itself drops out here too, as its prototype is no instance of itself.
    const isTried =
      ControlClass?.prototype instanceof Control &&
      !ControlClass.getMetadata().isAbstract() &&
      !PARTS.some((part) => part.test(name));
    if (!isTried) {
      continue;
    }
    count++;
    const live = async () => {
      const control = new ControlClass();
      control.placeAt(place);
      await platform.flush();
      // Asks for a second rendering, so that updating an existing element is tried as well as
      // creating it.
      control.invalidate();
      await platform.flush();
      control.clone().destroy();
      control.destroy();
      await platform.flush();
    };
    try {
      await live(); // what is shared by all stays from the first time on
      const before = new Set(Object.keys(ElementRegistry.all()));
      const listeners = await countListeners(live);
      const left = Object.values(ElementRegistry.all()).filter((one) => !before.has(one.getId()));
      if (left.length + place.childElementCount + listeners + said.length > 0) {
        faults.push([name, `${listeners} listeners`, place.innerHTML, ...left, ...said].join(' '));
      }
    } catch (error) {
      // A control that throws is noted like a leak, and the loop goes on to the next class.
      faults.push(`${name}: ${error}`);
    }
    // Emptied in place, since the spy on Log.error holds this same array.
    said.length = 0;
    // Remains of one control would otherwise be blamed on the next.
    place.replaceChildren();
  }
  expect(faults).toEqual([]);
  // Without a lower bound, a search that finds no classes would pass with an empty list of faults.
  expect(count).toBeGreaterThan(250);
}, 120_000);
