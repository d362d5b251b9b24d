/*
 * Checks what an avatar shows for its source, initials, colours and badge, and how it opens its
 * detail box. The look helper reduces the rendered avatar to one string, so that a picture, an
 * icon and initials can be compared alike. Before each test the page is set up anew, and /face.png
 * is the one picture that the network is told to answer; /gone.png stands for a source that fails.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../src/kaw/base/Log.ts';
import { Avatar } from '../../../src/kaw/m/Avatar.ts';
import { Text } from '../../../src/kaw/m/Text.ts';
import type { Settings } from '../../../src/kaw/ui/base/declared.ts';
import { key, press } from '../../support/gestures.ts';
import { platform } from '../../support/platform.ts';
import { byId, nextRendering, show, startPage } from '../../support/testControls.ts';

/** The initials, the name of the icon or the picture that the avatar shows. */
function look(avatar: Avatar): string | null | undefined {
  const picture = byId('a').querySelector<HTMLElement>('.kawFAvatarImageHolder');
  const icon = byId('a-icon') && avatar.getAggregation('_icon')?.getSrc()?.split('//')[1];
  return picture?.style.backgroundImage ?? icon ?? byId('a').textContent;
}

beforeEach(() => {
  startPage();
  platform.network.answer('/face.png', 'picture');
});
afterEach(() => vi.restoreAllMocks());

describe('Avatar', () => {
  // A failed picture falls back to the initials, and then to an icon. Four letters or a digit are
  // no valid initials and cost one warning, while letters with accents are fine.
  it.each<[Settings<Avatar>, string, number]>([
    [{ src: '/face.png', initials: 'AB' }, 'url("/face.png")', 0],
    [{ src: '/gone.png', initials: 'AB' }, 'AB', 0],
    [{ src: '/gone.png' }, 'person', 0],
    [{ src: 'kaw-icon://email', initials: 'AB' }, 'email', 0],
    [{ src: 'kaw-icon://unheard-of', displayShape: 'Square' }, 'product', 0],
    [{ initials: 'ÖÉß' }, 'ÖÉß', 0],
    [{ initials: 'ABCD' }, 'person', 1],
    [{ initials: 'A1' }, 'person', 1],
  ])('%j shows %s', async (settings, expected, warnings) => {
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    const avatar = new Avatar('a', settings);
    await show(avatar);
    expect([look(avatar), warning.mock.calls.length]).toEqual([expected, warnings]);
  });

  it('shows nothing of its former values, nor fails for a former source', async () => {
    const avatar = new Avatar('a', { src: 'kaw-icon://email', badgeIcon: 'kaw-icon://add' });
    await show(avatar);
    avatar.setSrc('kaw-icon://call').setBadgeIcon('kaw-icon://edit');
    await nextRendering();
    expect([look(avatar), avatar.getAggregation('_badge')?.getSrc()]).toEqual([
      'call',
      'kaw-icon://edit',
    ]);

    // Rendered at once so that the missing picture is requested; its failure comes after the
    // source has changed and must not replace the new picture.
    avatar.setSrc('/gone.png').rerender();
    avatar.setSrc('/face.png');
    await nextRendering();
    expect(look(avatar)).toBe('url("/face.png")');
  });

  it('gives up three initials that are found too wide', async () => {
    const avatar = new Avatar('a', {
      initials: 'WWW',
      displaySize: 'Custom',
      customDisplaySize: '20px',
    });
    await show(avatar);
    expect(look(avatar)).toBe('WWW');
    // All elements now claim to be 20 pixels wide, as much as the whole avatar, so the initials
    // are found too wide at the next rendering.
    vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(20);
    avatar.invalidate();
    await nextRendering();
    expect(look(avatar)).toBe('person');
  });

  it('keeps a random colour until another is shown, and has one colour for its badge', async () => {
    // There are ten colours: 0.25 gives the third and 0.99 the tenth. The second "Random" draws no
    // new number, otherwise 0.99 would be used up there.
    vi.spyOn(Math, 'random').mockReturnValueOnce(0.25).mockReturnValueOnce(0.99);
    const avatar = new Avatar('a', { initials: 'A', badgeIconColor: 'Accent7' });
    const colors = (['Random', 'Random', 'Accent2', 'Random'] as const).map((color) =>
      avatar.setBackgroundColor(color)._getActualBackgroundColor(),
    );
    expect(colors).toEqual(['Accent3', 'Accent3', 'Accent2', 'Accent10']);
    await show(avatar);
    avatar.setBadgeIconColor('Accent4');
    // Read without waiting for a rendering, so the class has to be exchanged in place, with
    // Accent7 removed.
    expect(byId('a').className.match(/BadgeColor\w+/g)).toEqual(['BadgeColorAccent4']);
  });

  it('opens the detail box that it has', async () => {
    // A text control with its own open function does as a detail box here, as the avatar just has
    // to call it.
    const [first, second] = [0, 1].map(() => Object.assign(new Text(), { open: vi.fn() }));
    const avatar = new Avatar('a', { src: '/face.png', badgeIcon: 'kaw-icon://add' });
    await show(avatar.setDetailBox(first).setDetailBox(second));
    // While there is a detail box, its own badge icon takes precedence over the one that was set.
    expect(avatar.getAggregation('_badge')?.getSrc()).toBe('kaw-icon://zoom-in');
    press('a');
    key('SPACE', 'a');
    avatar.setDetailBox(null);
    press('a');
    // The pointer and SPACE open the second box once each. The replaced box is never opened, and
    // the press after the removal does nothing.
    expect([first.open.mock.calls.length, second.open.mock.calls.length]).toEqual([0, 2]);
    // The avatar listens to its own press event for the sake of the box, so the listener has to go
    // along with it.
    expect(avatar.setDetailBox(first).destroyDetailBox().hasListeners('press')).toBe(false);
  });
});
