/** What an app's developer learns where the app is not yet all that the runtime needs. */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { NativeApp } from '../../tools/NativeApp.ts';
import { prepareStart } from '../../tools/startBuilt.ts';
import { PLATFORMS } from '../support/app.ts';
import { useBuild } from '../support/built.ts';

const dist = useBuild();
const examples = join(import.meta.dirname, '../../examples');

describe.each(PLATFORMS)('on %s', (name) => {
  // The change is applied to the window after it is prepared and before the runtime starts, so the
  // runtime meets the altered host from its first line. Closing is registered before both, so a
  // start that throws still releases the platform.
  async function start(files: Record<string, string>, change?: (window: any) => void) {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    vi.spyOn(console, 'assert').mockImplementation(() => {});
    const host = prepareStart(dist, name, { files, time: 'controlled' });
    onTestFinished(() => host.platform.close());
    change?.(host.platform.window);
    host.start();
    const app = new NativeApp(host.platform);
    await app.call('refreshCard', 'a', 'https://files.example/column/manifest.json');
    return app;
  }

  it('answers cards with an error where it can find no resources', async () => {
    const missing = join(dist, 'missing');
    const app = await start({
      'https://cards.example/resources/': missing,
      'https://files.example/': examples,
    });
    const { content } = app.manifestOf('a')!['kaw.card'];
    expect(content.message).toMatchObject({
      title: 'The runtime could not be started',
      description: expect.stringContaining('resources/'),
    });

    await app.call('refreshCard', 'b', 'https://files.example/column/manifest.json');
    // The second card asks for the same manifest after the failed start. It has to get the same
    // message, not wait for a runtime that does not come.
    expect(app.manifestOf('b')!['kaw.card'].content).toEqual(content);
  });

  it('does without a timeline, and names a measurement that is none', async () => {
    const app = await start({ 'https://files.example/': examples }, (window) => {
      window.performance.addEntry = undefined;
      // A number is no valid measurement. Resolving the card does not depend on it, so the title
      // still arrives; only drawing the image fails, with a message that names the function to
      // correct.
      window.Integration.getTextSize = () => 42;
    });
    expect(app.manifestOf('a')!['kaw.card'].header.title).toBe('Revenue by month');
    await expect(app.imageOf('a', [400, 300])).rejects.toThrow('getTextSize has to answer');
  });

  it('draws charts once a file of the runtime comes that has failed before', async () => {
    const app = await start({ 'https://files.example/': examples }, (window) => {
      window['kaw-ui-config'] = { language: 'de' };
    });
    const file = 'resources/kaw/ui/core/cldr/en.json';
    app.platform.network.answer(file, { status: 503 });
    await expect(app.imageOf('a', [400, 300])).rejects.toThrow('en.json');

    // The same path first answers 503 and then with the real content of the build. The second
    // drawing succeeds only if the failed load has not been remembered as final.
    app.platform.network.answer(file, readFileSync(join(dist, file), 'utf8'));
    await expect(app.imageOf('a', [400, 300])).resolves.toContain('Revenue');
  });
});
