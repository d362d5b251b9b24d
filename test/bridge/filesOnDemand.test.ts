/*
 * Requires each module of an on-demand file in a fresh app, to show that it finds there whatever
 * it depends on.
 */
import { expect, it } from 'vitest';
import { fileOfPath, filesOnDemand } from '../../tools/filesOnDemand.ts';
import { findSources, isTypesOnly } from '../../tools/modules.ts';
import { startApp } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const modules = findSources().filter((source) => !isTypesOnly(source));

/** They stand on a library that only an app has. */
const OF_APPS = /MicroChart|BulletChart|ComparisonChart|ColumnData|ComparisonData|MicroArea/;

it.each(Object.keys(filesOnDemand))(
  'the file of %s brings all that its modules need',
  async (file) => {
    const { app } = await startApp(dist, 'android');
    const names = modules
      .map(({ name }) => name)
      .filter((name) => fileOfPath(name) === file && !OF_APPS.test(name));
    expect(names.length).toBeGreaterThan(0);

    // A module that loads adds nothing to the list, and one that throws adds its name and message.
    // The joined text is therefore empty on success and names all failures at once otherwise.
    const failures = app.platform.run(`
    ${JSON.stringify(names)}.flatMap((name) => {
      try { kaw.ui.requireSync(name); return []; } catch (error) { return name + ': ' + error.message; }
    }).join('\\n')`);
    expect(failures).toBe('');
  },
);
