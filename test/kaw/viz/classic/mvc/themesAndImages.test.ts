/*
 * Checks two managers that outlive a single test: one for themes, one for images. The theme test
 * collects change events and compares them with the final settings. The image tests catch the
 * elements that are created and fire their load or error events by hand, so that nothing depends
 * on a real download and the order of arrival is known.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import ImageManager from '../../../../../src/kaw/viz/classic/mvc/ImageManager.ts';
import ThemeManager from '../../../../../src/kaw/viz/classic/mvc/ThemeManager.ts';

it('keeps the first settings of a theme, and tells of changes', () => {
  const changes: unknown[] = [];
  const settings = { color: 'red' };

  ThemeManager.on({
    defaultThemeChanged: (...change) => changes.push(change),
    themeSettingChanged: (...change) => changes.push(change),
  });
  ThemeManager.installTheme('dark', settings);
  ThemeManager.installTheme('dark', { color: 'blue' });
  // The manager must hold a copy, or this would change the theme. The old value red in the event
  // below shows that neither blue nor green got in.
  settings.color = 'green';
  // No theme called light is installed, so the first call is ignored; the last one changes
  // nothing. One event is left.
  ThemeManager.defaultTheme('light').defaultTheme('dark').defaultTheme('dark');
  ThemeManager.updateThemeSetting('dark', 'color', 'white');
  ThemeManager.updateThemeSetting('light', 'color', 'white');

  expect(changes).toEqual([
    ['', 'dark'],
    ['dark', 'color', 'red', 'white'],
  ]);
  expect(ThemeManager.getThemeSettings('dark')).toEqual({ color: 'white' });
  expect([ThemeManager.defaultTheme(), ThemeManager.hasThemeInstalled('light')]).toEqual([
    'dark',
    false,
  ]);
});

describe('images', () => {
  // The original is bound before the spy is set, as the spy would otherwise call itself without
  // end.
  const createElement = document.createElement.bind(document);
  let started: HTMLImageElement[];
  const arrive = (index: number) => started[index].dispatchEvent(new Event('load'));

  beforeEach(() => {
    started = [];
    vi.spyOn(document, 'createElement').mockImplementation((tag) => {
      started.push(createElement(tag) as HTMLImageElement);
      return started.at(-1)!;
    });
    // The ids live on in the manager, so leftovers of an earlier test would count as loaded.
    for (const id of 'abc') {
      ImageManager.disposeImage(id);
    }
  });

  it('are shared by all ids of an address, and go with the last of them', () => {
    const done = vi.fn();

    ImageManager.loadImage('a', '/one.png', done);
    ImageManager.loadImage('b', '/one.png', done);
    arrive(0);
    arrive(1);
    // The id is taken, so the new address is ignored: the callback hears a bare true at once, and
    // no third element is made.
    ImageManager.loadImage('a', '/two.png', done);
    expect(done.mock.calls).toEqual([
      [true, { id: 'a', url: '/one.png' }],
      [true, { id: 'b', url: '/one.png' }],
      [true],
    ]);
    expect(started).toHaveLength(2);
    // Both ids were requested before either arrived, hence two elements, but they end up with one
    // image, that of the first.
    expect(ImageManager.getImage('a')).toBe(ImageManager.getImage('b'));
    expect(ImageManager.getImage('a')!.width(5).width()).toBe(5);

    ImageManager.disposeImage('a');
    expect([ImageManager.hasImage('a'), ImageManager.getImage('b')!.getBitmap()]).toEqual([
      false,
      started[0],
    ]);
    ImageManager.disposeImage('b');
    ImageManager.loadImage('c', '/one.png');
    arrive(2);
    // After the last id was disposed, the same address is loaded afresh into a third element.
    expect(ImageManager.getImage('c')!.getBitmap()).toBe(started[2]);
  });

  it('are counted as they arrive, failed ones too', () => {
    const [progress, done] = [vi.fn(), vi.fn()];
    const requests = [...'abc'].map((id) => ({ id, url: id === 'c' ? '' : `/${id}.png` }));

    ImageManager.loadImages(requests, progress, done);
    started[1].dispatchEvent(new Event('error'));
    arrive(0);
    // The share counts finished requests, whether they worked or not. The last to finish goes to
    // `done` instead of `progress`.
    expect(progress.mock.calls).toEqual([
      [1 / 3, false, requests[2]],
      [2 / 3, false, requests[1]],
    ]);
    expect(done.mock.calls).toEqual([[true, requests[0]]]);
    // The method is passed without its object, so it must not rely on `this`.
    expect([...'abc'].map(ImageManager.hasImage)).toEqual([true, false, false]);

    // An empty list has nothing to wait for, and `done` is called right away.
    ImageManager.loadImages([], progress, done);
    expect(done).toHaveBeenLastCalledWith(true);
  });
});
