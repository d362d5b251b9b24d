/*
 * Drives a button the way a user would and compares what the page and the press handler report. As
 * a rule a test puts one button with the id "b" on the page through showButton, sends gestures or
 * changes properties, and reads the markup back. Effects that are due at once are checked straight
 * away, the others after nextRendering, so the place of each wait is part of what a test claims.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../src/kaw/base/Log.ts';
import { BadgeCustomData } from '../../../src/kaw/m/BadgeCustomData.ts';
import { Button } from '../../../src/kaw/m/Button.ts';
import { Label } from '../../../src/kaw/m/Label.ts';
import { Text } from '../../../src/kaw/m/Text.ts';
import { ToggleButton } from '../../../src/kaw/m/ToggleButton.ts';
import type { Settings } from '../../../src/kaw/ui/base/declared.ts';
import { documentChanges } from '../../support/documentChanges.ts';
import { type KeyName, keyDown, keyUp, mouse, press, tap, touch } from '../../support/gestures.ts';
import { byId, nextRendering, show, startPage } from '../../support/testControls.ts';

const ICON = 'kaw-icon://add';

async function showButton(settings: Settings<Button> = {}, ButtonClass = Button) {
  const pressed = vi.fn();
  // The press handler comes last, so the returned mock replaces one given in the settings, while a
  // given text wins over "Save".
  const button = new ButtonClass('b', { text: 'Save', ...settings, press: pressed });
  await show(button);
  return { button, pressed };
}

/** "+" is a key that goes down, "-" one that comes up. */
function type(strokes: string): void {
  for (const stroke of strokes.split(' ')) {
    (stroke[0] === '+' ? keyDown : keyUp)(stroke.slice(1) as KeyName, 'b');
  }
}

/** The texts that an attribute of the button refers to. */
const referredTexts = (attribute: string) =>
  byId('b')
    .getAttribute(attribute)
    ?.split(' ')
    .map((id) => byId(id).textContent) ?? [];
const isActive = () => byId('b-inner').classList.contains('kawMBtnActive');

beforeEach(startPage);
afterEach(() => vi.restoreAllMocks());

describe('pressing a button', () => {
  // Two downs before one up, as a held key sends them, count as one press. Escape or Shift during
  // a held Space calls the press off, and the next Space on its own counts again.
  it.each<[string, () => void, number]>([
    ['a click', () => press('b-BDI-content'), 1],
    ['a tap on its icon', () => tap('b-img'), 1],
    [
      'a press on the text that ends on the icon',
      () => press('b-BDI-content', { releaseOn: 'b-img' }),
      1,
    ],
    [
      'the same with the right key',
      () => press('b-BDI-content', { releaseOn: 'b-img', button: 2 }),
      0,
    ],
    ['a press that ends outside', () => press('b-img', { releaseOn: 'area' }), 0],
    ['Enter', () => type('+ENTER -ENTER'), 1],
    ['Space', () => type('+SPACE +SPACE -SPACE'), 1],
    ['Space that went down elsewhere', () => type('-SPACE'), 0],
    ['Space and Escape', () => type('+SPACE +ESCAPE -ESCAPE -SPACE'), 0],
    [
      'Space and Shift, then Space alone',
      () => type('+SPACE +SHIFT -SPACE -SHIFT +SPACE -SPACE'),
      1,
    ],
  ])('%s', async (_name, gesture, count) => {
    const { pressed } = await showButton({ icon: ICON });
    gesture();
    // The count is read before any wait, so a press must be reported within the gesture itself.
    // The active look has to be gone too, even after a gesture that did not count.
    expect([pressed.mock.calls.length, isActive()]).toEqual([count, false]);

    await nextRendering();
    // One plain press more must add exactly one, which shows that a broken-off gesture left
    // nothing behind that swallows or doubles the next.
    press('b');
    expect(pressed).toHaveBeenCalledTimes(count + 1);
  });

  it('stays held through a rendering, and is pressed once', async () => {
    const { button, pressed } = await showButton({ icon: ICON, activeIcon: 'kaw-icon://less' });
    mouse('mousedown', 'b', { buttons: 1 });
    // The new text causes a rendering between mouse down and mouse up, so the held state and its
    // icon must outlive it.
    button.setText('Saving');
    await nextRendering();
    expect([isActive(), button._image?.getSrc()]).toEqual([true, 'kaw-icon://less']);

    mouse('mouseup', 'b');
    mouse('click', 'b');
    expect([isActive(), button._image?.getSrc(), pressed.mock.calls.length]).toEqual([
      false,
      ICON,
      1,
    ]);
  });

  // A finger that ends where it began is a tap; one that has moved by 200 is a scroll and presses
  // nothing.
  it.each([
    ['taps', 0, 1],
    ['scrolls', 200, 0],
  ])('by a finger that %s while it is rendered', async (_gesture, y, count) => {
    const { button, pressed } = await showButton();
    touch('touchstart', 'b-content');
    button.setText('Saving');
    await nextRendering();
    touch('touchmove', 'b-content', { y });
    touch('touchend', 'b-content', { y });
    expect(pressed).toHaveBeenCalledTimes(count);
  });

  it('does nothing once it is disabled', async () => {
    const { button, pressed } = await showButton();
    // No rendering is awaited before the gestures, so the refusal cannot depend on one having
    // taken place.
    button.setEnabled(false);
    press('b');
    type('+ENTER -ENTER +SPACE -SPACE');
    expect(pressed).not.toHaveBeenCalled();
  });

  it('toggles a toggle button', async () => {
    const { button, pressed } = await showButton({}, ToggleButton);
    press('b');
    // Space let go while Shift is down does not toggle. The click gives true, Enter false and the
    // last Space true, which makes three events for four gestures.
    type('+SPACE +SHIFT -SPACE -SHIFT +ENTER -ENTER +SHIFT -SHIFT +SPACE -SPACE');
    await nextRendering();
    expect(pressed.mock.calls.map(([event]) => event.getParameter('pressed'))).toEqual([
      true,
      false,
      true,
    ]);
    expect(byId('b').getAttribute('aria-pressed')).toBe('true');
    expect(button.getAccessibilityInfo().description).toBe('Save Pressed');
  });

  it('is reached by its access key while Alt is held', async () => {
    await showButton();
    document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Alt' }));
    await nextRendering();
    expect(byId('b').getAttribute('data-zt5-accesskey')).toBe('s');
    document.dispatchEvent(new KeyboardEvent('keydown', { key: 's', altKey: true }));
    document.dispatchEvent(new KeyboardEvent('keyup', { key: 'Alt' }));
    await nextRendering();
    expect([document.activeElement?.id, byId('b-content').className]).toEqual([
      'b',
      'kawMBtnContent',
    ]);
  });
});

describe('the look of a button', () => {
  it.each<[Settings<Button>, string[]]>([
    [{ type: 'Back' }, ['b-iconBtn', 'b-content']],
    [{ type: 'Back', icon: ICON }, ['b-iconBtn', 'b-img', 'b-content']],
    [{ type: 'Critical', iconFirst: false }, ['b-content', 'b-img']],
    [{ text: '', icon: 'picture.png' }, ['b-img']],
  ])('%j has the parts %j, and keeps them', async (settings, ids) => {
    const { button } = await showButton(settings);
    expect([...byId('b-inner').children].map(({ id }) => id)).toEqual(ids);
    // A rendering without a change of properties must leave the document exactly as it is.
    expect(await documentChanges(() => button.rerender())).toEqual([]);
  });

  it('says that it is disabled by the attribute alone', async () => {
    await showButton({ type: 'Emphasized', enabled: false, width: '10rem', icon: ICON });
    const root = byId('b');
    expect(root.className).toBe('kawMBtnBase kawMBtn kawMBtnDisabled');
    expect([
      root.hasAttribute('disabled'),
      root.hasAttribute('aria-disabled'),
      root.style.minWidth,
    ]).toEqual([true, false, '4rem']);
  });

  it('changes between an icon and an image', async () => {
    const { button } = await showButton({ icon: ICON });
    button.setIcon('picture.png');
    await nextRendering();
    expect([byId('b-img').getAttribute('src'), byId('b-inner').children.length]).toEqual([
      'picture.png',
      2,
    ]);
  });

  // A visible text or a label from outside rules out an aria-label. An icon alone is named by its
  // tooltip or, failing that, by a name for the icon, here "Add". A tooltip that is not needed as
  // the name becomes a description, together with the meaning of the type.
  it.each<[Settings<Button>, string | null, string[], string[]]>([
    [{ tooltip: 'Tip', type: 'Accept' }, null, [], ['Tip', 'Accepts']],
    [{ ariaLabelledBy: 'label' }, null, ['Order', 'Save'], []],
    [{ text: '', icon: ICON, tooltip: 'Tip' }, 'Tip', [], []],
    [{ text: '', icon: ICON }, 'Add', [], []],
    [
      { text: '', icon: ICON, tooltip: 'Tip', type: 'Reject', ariaLabelledBy: 'label' },
      null,
      ['Order'],
      ['Tip', 'Rejects'],
    ],
  ])(
    '%j is named and described for screen readers',
    async (settings, label, names, descriptions) => {
      await show(new Label('label', { text: 'Order' }));
      await showButton(settings);
      expect([
        byId('b').getAttribute('aria-label'),
        referredTexts('aria-labelledby'),
        referredTexts('aria-describedby'),
      ]).toEqual([label, names, descriptions]);
    },
  );
});

describe('the badge of a button', () => {
  const shown = () => {
    const badges = document.querySelectorAll<HTMLElement>('.kawMBadgeIndicator');
    // A hidden badge stays in the page with its display set to none, so counting elements would
    // not tell.
    return [...badges]
      .filter(({ style }) => style.display !== 'none')
      .map(({ dataset }) => dataset.badge);
  };

  // "150" passes the limit of 99 and becomes "99+", but "150+" is shown as it is. With a limit of
  // 1000 the text still ends at "999+". A value that is no number leaves an empty text and no
  // description.
  it.each([
    ['1', 99, '1', ['1 item']],
    [5, 99, '5', ['5 items']],
    ['150', 99, '99+', ['More than 99 items']],
    ['150+', 99, '150+', ['More than 150 items']],
    ['1500', 1000, '999+', ['More than 999 items']],
    ['many', 99, '', []],
  ])('shows %j, with at most %i, as %j', async (value, max, text, descriptions) => {
    const { button } = await showButton({ customData: new BadgeCustomData({ value }) });
    button.setBadgeMaxValue(max);
    await nextRendering();
    expect([shown(), referredTexts('aria-describedby')]).toEqual([[text], descriptions]);
  });

  it('goes below the minimum and comes back above it', async () => {
    const data = new BadgeCustomData({ value: '3' });
    const { button } = await showButton({ customData: data });
    data.setValue(0);
    // The badge itself follows its data at once; the description for screen readers is looked at
    // after the next rendering.
    expect(shown()).toEqual([]);
    await nextRendering();
    expect(referredTexts('aria-describedby')).toEqual([]);

    data.setValue(7);
    expect(shown()).toEqual(['7']);
    button.addCustomData(new BadgeCustomData({ value: '8' }));
    expect([shown(), button.getCustomData().length]).toEqual([['8'], 1]);
    button.setBadgeMinValue(9);
    expect(shown()).toEqual([]);
  });

  it.each(['reports its end', 'never runs'])('leaves after an animation that %s', async (how) => {
    const data = new BadgeCustomData({ value: '3' });
    await showButton({ customData: data });
    const badge = byId('b-badge');
    badge.style.setProperty('animation-duration', '0.2s');
    // The fake clock has to be in place before the badge is told to leave, or a timer started by
    // that would run on real time.
    vi.useFakeTimers();
    data.setVisible(false);
    const during = shown();
    if (how === 'reports its end') {
      badge.dispatchEvent(new Event('animationend'));
    }
    // The animation lasts 200 ms. Waiting 300 covers an end that is never reported, while 1 is too
    // short for that, so in the other case the event must have done the work.
    vi.advanceTimersByTime(how === 'never runs' ? 300 : 1);
    vi.useRealTimers();
    expect([during, badge.style.display]).toEqual([['3'], 'none']);
  });

  it('refuses limits out of range, and controls without badges', () => {
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    // A maximum of 50 is accepted. A minimum of 0, a minimum of 51 above that maximum, and a
    // maximum of 10000 are each refused with a warning, so 50 still holds when 51 is formatted
    // below.
    const button = new Button()
      .setBadgeMaxValue(50)
      .setBadgeMinValue(0)
      .setBadgeMinValue(51)
      .setBadgeMaxValue(10000);
    new Text({ customData: new BadgeCustomData() }).getCustomData()[0].setValue('1');
    expect(warning.mock.calls.map(([text]) => text.split(' ')[0])).toEqual([
      'minValue',
      'minValue',
      'maxValue',
      'BadgeCustomData',
    ]);
    expect(button.badgeValueFormatter('51')).toBe('50+');
  });
});
