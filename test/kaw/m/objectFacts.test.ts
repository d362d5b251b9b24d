/*
 * Checks the small controls that state facts about an object: their visible text, their
 * description for screen readers, and where they can be pressed or focused. The tests render a
 * control with show, act on parts found by id suffix, and await nextRendering when a change has to
 * reach the DOM. Some descriptions are read from controls that were never rendered. The last test
 * runs one keyboard rule over several controls, including an avatar and an image.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Localization from '../../../src/kaw/base/i18n/Localization.ts';
import { Avatar } from '../../../src/kaw/m/Avatar.ts';
import { Image } from '../../../src/kaw/m/Image.ts';
import { Link } from '../../../src/kaw/m/Link.ts';
import { ObjectAttribute } from '../../../src/kaw/m/ObjectAttribute.ts';
import { ObjectIdentifier } from '../../../src/kaw/m/ObjectIdentifier.ts';
import { ObjectMarker } from '../../../src/kaw/m/ObjectMarker.ts';
import { ObjectNumber } from '../../../src/kaw/m/ObjectNumber.ts';
import { ObjectStatus } from '../../../src/kaw/m/ObjectStatus.ts';
import { Text } from '../../../src/kaw/m/Text.ts';
import type { Settings } from '../../../src/kaw/ui/base/declared.ts';
import { key, keyDown, press } from '../../support/gestures.ts';
import { byId, nextRendering, show, startPage } from '../../support/testControls.ts';

beforeEach(startPage);
// The language is global and the attribute tests switch it to French, so it is put back for the
// tests that expect English words.
afterEach(() => Localization.setLanguage('en'));

describe('ObjectAttribute', () => {
  // The colon comes from the language: French puts a space before it. Without a title there is no
  // colon at all. A text direction wraps the value, but not the title, in right-to-left marks.
  it.each<[string, Settings<ObjectAttribute>, string]>([
    ['en', { title: 'Price', text: '12' }, 'Price: 12'],
    ['fr', { title: 'Price', text: '12' }, 'Price : 12'],
    ['en', { text: '12' }, '12'],
    ['en', { title: 'Price', text: '12', textDirection: 'RTL' }, 'Price: \u200f12\u200f'],
    ['en', { title: 'Price', text: '12', active: true }, 'Price: 12'],
  ])('in %s shows %j as %j', async (language, settings, expected) => {
    Localization.setLanguage(language);
    await show(new ObjectAttribute('o', settings));
    expect(byId('o').textContent).toBe(expected);
    // a long one goes on in further lines
    expect(byId('o').querySelector('.kawMTextNoWrap')).toBeNull();
  });

  it('follows its custom content without changing it', async () => {
    const content = new Text({ text: '12', emptyIndicatorMode: 'On' });
    // The custom content takes precedence over the text setting, which must not appear anywhere.
    await show(
      new ObjectAttribute('o', { title: 'Price', text: 'unused', customContent: content }),
    );
    expect([byId('o').textContent, content.getText()]).toEqual(['Price: 12', '12']);
    // The change is made on the content and not on the attribute, which still has to follow it.
    // The empty indicator consists of a visible dash and a hidden wording, so both turn up in
    // textContent.
    content.setText('');
    await nextRendering();
    expect(byId('o').textContent).toBe('Price: –Empty value');
  });

  it('is pressed and focused at its value', async () => {
    const pressed = vi.fn();
    const attribute = new ObjectAttribute('o', {
      title: 'Price',
      text: '12',
      active: true,
      press: pressed,
    });
    await show(attribute);
    press('o-title');
    press('o-text');
    key('ENTER', 'o-text');
    // Three actions but two calls: the title does not react, while a press and Enter on the value
    // each fire once.
    expect([pressed.mock.calls.length, attribute.getFocusDomRef()?.id]).toEqual([2, 'o-text']);

    // With a link as content, the focus belongs to the link itself instead of the attribute's own
    // text element.
    attribute.setCustomContent(new Link('link', { text: 'More' }));
    await nextRendering();
    expect(attribute.getFocusDomRef()?.id).toBe('link');
  });
});

describe('ObjectIdentifier', () => {
  it('shows the title that it has now, as a text or a link', async () => {
    const titlePress = vi.fn();
    const identifier = new ObjectIdentifier('o', {
      title: 'Old',
      text: 'No. 1',
      ariaLabelledBy: ['a', 'b'],
      titlePress,
    });
    await show(identifier);
    // The title is not active yet, so this press must not fire. The list of calls further down,
    // with its single entry, proves it.
    press('o-txt');
    // Braces given to a setter are plain text and not a binding, so they have to be shown as they
    // are.
    identifier.setTitle('{New}');
    await nextRendering();
    expect(byId('o-txt').textContent).toBe('{New}');

    identifier.setTitleActive(true);
    await nextRendering();
    // Presses an element inside the link, yet the event has to report the link as its domRef. The
    // press on the text below the title must not fire.
    press(byId('o-link').firstElementChild);
    press('o-text');
    expect(titlePress.mock.calls.map(([event]) => event.getParameter('domRef').id)).toEqual([
      'o-link',
    ]);
    // The labels given by the application come first, followed by an id that is not fixed here,
    // and then the text of the identifier.
    expect(byId('o-link').getAttribute('aria-labelledby')).toMatch(/^a b \S+ o-text/);
    expect(byId('o').textContent).toBe('{New}No. 1');
    expect(identifier.getAccessibilityInfo()).toMatchObject({
      type: 'Name of the object Link',
      description: '{New} No. 1',
    });
  });
});

describe('ObjectMarker', () => {
  // Additional info changes the wording: UnsavedBy names the person, and Draft puts the info
  // behind its own text. Flagged shows just an icon, Draft just text, and a marker without a type
  // shows neither.
  it.each<[Settings<ObjectMarker>, string, boolean]>([
    [{ type: 'LockedBy' }, 'Locked by another user', true],
    [{ type: 'UnsavedBy', additionalInfo: 'Anna' }, 'Unsaved changes by Anna', true],
    [{ type: 'Draft', additionalInfo: 'Anna' }, 'Draft Anna', false],
    [{ type: 'Flagged' }, '', true],
    [{}, '', false],
  ])('%j shows %j', async (settings, text, hasIcon) => {
    await show(new ObjectMarker('o', settings));
    expect([
      byId('o').textContent,
      !!byId('o').querySelector('[data-kaw-ui-icon-content]'),
    ]).toEqual([text, hasIcon]);
  });

  it('is pressed once at its icon, however often it was rendered', async () => {
    const pressed = vi.fn();
    const marker = new ObjectMarker('o', {
      type: 'Flagged',
      reactiveAreaMode: 'Overlay',
      press: pressed,
    });
    await show(marker);
    // A second rendering must not attach the press handler again, or one press would be counted
    // twice.
    marker.rerender();
    press('o-icon');
    expect([pressed.mock.calls.length, byId('o-inner').title]).toEqual([1, 'Flagged']);
    expect(byId('o').classList).toContain('kawMLnkLargeReactiveArea');
  });
});

describe('ObjectStatus', () => {
  // The parts follow a fixed order: title, text, wording of the state, tooltip. An empty
  // announcement text silences the state, an indication colour is read as its number, and an
  // active status adds that it is a button. An active status with nothing to show stays without a
  // description.
  it.each<[Settings<ObjectStatus>, string]>([
    [
      { title: 'Order', text: 'Late', state: 'Error', tooltip: 'Tip' },
      'Order Late Invalid entry Tip',
    ],
    [{ text: 'Late', state: 'Error', stateAnnouncementText: '' }, 'Late'],
    [{ text: 'Late', state: 'Indication05', active: true }, 'Late Color 5 Status button'],
    [{ emptyIndicatorMode: 'On' }, 'Empty value'],
    [{ active: true }, ''],
  ])('%j is described as %j', (settings, expected) => {
    expect(new ObjectStatus(settings).getAccessibilityInfo().description).toBe(expected);
  });

  it('refuses a state that it does not know', () => {
    const status = new ObjectStatus('o', { state: 'Error' });
    expect(() => status.setState('Red')).toThrow(
      '"Red" is not a value of the enums kaw.ui.core.ValueState or kaw.ui.core.IndicationColor for property "state" of kaw.m.ObjectStatus#o',
    );
    // The elements are evaluated from left to right: the first shows that the refused value left
    // Error in place, and then null resets the state to None.
    expect([status.getState(), status.setState(null).getState()]).toEqual(['Error', 'None']);
  });

  it('shows the icon that it has now, and nothing while it is empty', async () => {
    const status = new ObjectStatus('o', { icon: 'kaw-icon://add' });
    await show(status);
    status.setIcon('late.png');
    await nextRendering();
    // Listing the children shows that the new image replaced the old icon instead of joining it.
    expect([...byId('o-statusIcon').children].map((icon) => icon.getAttribute('src'))).toEqual([
      'late.png',
    ]);
    status.setIcon('');
    await nextRendering();
    // Without icon and text the element stays in the page, but is hidden and has no children.
    expect([byId('o').style.display, byId('o').children.length]).toEqual(['none', 0]);
  });

  it('is pressed only while it is active', async () => {
    const pressed = vi.fn();
    const status = new ObjectStatus('o', { text: 'Late', press: pressed });
    await show(status);
    // Both rounds run without waiting for a rendering. The inactive round adds nothing, and the
    // active one adds a press and a Space, which makes two.
    for (const active of [false, true]) {
      status.setActive(active);
      press('o-text');
      key('SPACE', 'o');
    }
    expect(pressed).toHaveBeenCalledTimes(2);
  });
});

describe('ObjectNumber', () => {
  it('says its state in words', async () => {
    await show(new ObjectNumber('o', { number: '1,200', unit: 'EUR', state: 'Success' }));
    expect([...byId('o').children].map((part) => part.textContent)).toEqual([
      '1,200',
      'EUR',
      'Valid entry',
    ]);
  });
});

// The rows hold functions, so each control is created inside its test, after startPage has run.
it.each([
  ['an avatar', () => new Avatar({ initials: 'A', press() {} })],
  ['an attribute', () => new ObjectAttribute({ text: 'a', active: true })],
  ['an image', () => new Image({ press() {} })],
  ['a marker', () => new ObjectMarker({ type: 'Draft', press() {} })],
  ['a status', () => new ObjectStatus({ text: 'a', active: true })],
])('%s that has lost the focus while Space was held can be left by Tab', async (_name, create) => {
  const [control, other] = [create(), new Link({ text: 'other' })];
  await show(control, other);
  control.focus();
  // Space goes down and is never released on the control, as the focus moves away first. If the
  // control still took Space as held after coming back, it could swallow Tab and trap keyboard
  // users.
  keyDown('SPACE');
  other.focus();
  control.focus();
  expect(keyDown('TAB').defaultPrevented).toBe(false);
});
