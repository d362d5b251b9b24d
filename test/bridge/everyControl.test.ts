/*
 * Puts every concrete control that can stand alone through a whole life in a running app: made,
 * placed, invalidated, cloned and destroyed. Each goes through it twice, and the counts of
 * holdings and listeners after both rounds must agree, since the first round may create things
 * that stay shared. The global One carries the class from the loop into the code that live runs in
 * the app, so the controls have to be taken one after another.
 */
import { expect, it, onTestFinished } from 'vitest';
import { findSources, isTypesOnly } from '../../tools/modules.ts';
import { WatchedApp } from '../../tools/steady/WatchedApp.ts';
import { findClasses } from '../../tools/types/findClasses.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();

/** They are parts of others, and can't be rendered by themselves. */
const PARTS = [
  /^kaw\.ui\.integration\.cards\./,
  /^kaw\.ui\.core\.mvc\./,
  /\.(SelectionDetailsListItem|RangeInput|GrowingTrigger|ResponsiveGridLayout|Menu)$/,
  /\.(CalculationBuilder(Expression|Input)|MicroProcessFlowItem|TimelineItem|TargetFilterLinksCloud)$/,
];

it('every control can be made, rendered, copied and destroyed, and leaves nothing behind', async () => {
  const app = new WatchedApp(dist, 'android');
  onTestFinished(() => app.close());
  await app.platform.flush();
  const run = async (code: string) => {
    const value = app.platform.run(code);
    await app.platform.flush();
    return value;
  };
  await run(`document.body.append(document.createElement('main'))`);

  const live = async () => {
    await run(`window.one = new One(); one.placeAt(document.querySelector('main'))`);
    await run('one.invalidate()');
    await run('one.clone().destroy(); one.destroy()');
    // Work that is put off by a timer can still hold the control, so the counts are taken once no
    // timer is left.
    await app.waitUntil(() => app.platform.clock.timerCount === 0);
    return { ...app.countHoldings(), listeners: app.countListeners() };
  };
  const classes = findClasses(findSources().filter((source) => !isTypesOnly(source)));
  const names = [...classes.keys()].filter((name) => !PARTS.some((part) => part.test(name)));
  const faults: unknown[] = [];
  let count = 0;

  for (const name of names.sort()) {
    const isControl = await run(`
      window.One = kaw.ui.requireSync('${name.replaceAll('.', '/')}');
      One.prototype instanceof kaw.ui.requireSync('kaw/ui/core/Control') && !One.getMetadata().isAbstract()`);
    if (isControl) {
      count++;
      const first = await live(); // what is shared by all stays from the first time on
      app.forget();
      const second = await live();
      if (JSON.stringify(second) !== JSON.stringify(first) || app.getEscapes().length > 0) {
        faults.push([name, first, second, ...app.getEscapes()]);
        // Clears the recorded escapes, so that they are not blamed on the next control as well.
        app.forget();
      }
    }
  }
  expect(faults).toEqual([]);
  // Guards against a search that finds few or no controls, for which the list of faults would be
  // empty too.
  expect(count).toBeGreaterThan(250);
});
