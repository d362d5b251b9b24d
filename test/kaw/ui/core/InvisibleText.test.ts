/*
 * Covers texts meant for screen readers: hidden text controls, shared texts from library bundles
 * and the live regions for announcements. A text is either rendered with other controls or written
 * into the static area, and both ways must give the same element. Later changes go directly to the
 * DOM without a rendering. Bundle texts and the message object exist once and are shared, so tests
 * put back what they change globally, such as the language and the timers.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../src/kaw/base/Log.ts';
import ControlBehavior from '../../../../src/kaw/ui/core/ControlBehavior.ts';
import { InvisibleMessage } from '../../../../src/kaw/ui/core/InvisibleMessage.ts';
import { InvisibleText } from '../../../../src/kaw/ui/core/InvisibleText.ts';
import StaticArea from '../../../../src/kaw/ui/core/StaticArea.ts';
import {
  Box,
  byId,
  create,
  nextRendering,
  show,
  startPage,
} from '../../../support/testControls.ts';

const statics = () => [...StaticArea.getDomRef().children].map((node) => node.id);

describe('invisible text', () => {
  // Applies to this group alone; the groups below work on the page as they find it.
  beforeEach(startPage);

  it('is rendered like the markup that it writes itself', async () => {
    const text = new InvisibleText('t', { text: 'a < "b"' });
    await show(text);
    // Works on a copy, so that taking off the rendering marker leaves the live element as it is.
    const rendered = byId('t').cloneNode(true) as Element;
    rendered.removeAttribute('data-kaw-ui-render');
    const written = document.createElement('div');
    written.innerHTML = text.getRendererMarkup();
    // Compares structure and attributes whatever the order of the attributes, which a comparison
    // of strings would not allow.
    expect(written.firstElementChild!.isEqualNode(rendered)).toBe(true);
    expect(written.textContent).toBe('a < "b"');
  });

  it('shows a new text at once, without a rendering', async () => {
    const text = new InvisibleText('t');
    await show(text);
    const invalidate = vi.spyOn(text, 'invalidate');
    text.setText('<b>');
    expect(byId('t').innerHTML).toBe('&lt;b&gt;');
    expect(invalidate).not.toHaveBeenCalled();
  });

  it('stays in the static area while others are rendered there, and goes when it is destroyed', async () => {
    const text = new InvisibleText('t', { text: 'here' }).toStatic();
    create(Box, 'b', { text: 'popup' }).placeAt(StaticArea.STATIC_UIAREA_ID);
    await nextRendering();
    // The order counts too: rendering the box into the area neither removes nor moves the text
    // that was there.
    expect(statics()).toEqual(['t', 'b']);
    text.destroy();
    expect(statics()).toEqual(['b']);
  });

  it('waits until there is a static area', async () => {
    const error = new Error('DOM is not ready yet.');
    // The first access throws, later ones reach the real area. toStatic must keep this error to
    // itself and place the text afterwards.
    vi.spyOn(StaticArea, 'getDomRef').mockImplementationOnce(() => {
      throw error;
    });
    new InvisibleText('t', { text: 'later' }).toStatic();
    await nextRendering();
    expect(statics()).toEqual(['t']);
  });

  it('has no state and no tooltip', () => {
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    const text = new InvisibleText({ visible: false, busy: true, tooltip: 'x' });
    // The three values keep their defaults despite the settings, and each attempt is logged.
    expect([text.getVisible(), text.getBusy(), text.getTooltip()]).toEqual([true, false, null]);
    expect(warning.mock.calls.map(([message]) => message).sort()).toEqual([
      'Aggregation tooltip is not supported by control kaw.ui.core.InvisibleText.',
      'Property busy is not supported by control kaw.ui.core.InvisibleText.',
      'Property visible is not supported by control kaw.ui.core.InvisibleText.',
    ]);
  });
});

describe('texts of libraries', () => {
  it('has one element for each, in the current language', () => {
    const id = InvisibleText.getStaticId('kaw.ui.core', 'BUSY_TEXT');
    // A second request returns the same id, so repeated use does not add elements.
    expect(InvisibleText.getStaticId('kaw.ui.core', 'BUSY_TEXT')).toBe(id);
    expect(document.querySelectorAll(`[id="${id}"]`)).toHaveLength(1);
    expect(byId(id).textContent).toBe('Please wait');

    // placeholders are no bindings
    const withPlaceholder = InvisibleText.getStaticId('kaw.ui.core', 'EnterNumberMin');
    expect(byId(withPlaceholder).textContent).toContain('{0}');

    const language = Localization.getLanguage();
    Localization.setLanguage('de');
    // The existing element gets the new text under its old id, so references from other controls
    // hold. The language is global and has to be set back for later tests.
    expect(byId(id).textContent).toBe('Bitte warten');
    Localization.setLanguage(language);
    expect(byId(id).textContent).toBe('Please wait');
  });

  it('has none without output for screen readers', () => {
    vi.spyOn(ControlBehavior, 'isAccessibilityEnabled').mockReturnValue(false);
    const before = statics();
    // This key is not requested anywhere above, so an element made earlier cannot distort the
    // comparison.
    expect(InvisibleText.getStaticId('kaw.ui.core', 'VALUE_STATE_ERROR')).toBe('');
    expect(statics()).toEqual(before);
  });
});

describe('invisible message', () => {
  const polite = () => byId('__invisiblemessage-polite');
  const assertive = () => byId('__invisiblemessage-assertive');

  it('exists once', () => {
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    const message = InvisibleMessage.getInstance();
    // A constructor that returns an object makes new yield that object: the second call gives the
    // existing instance and a warning.
    expect(new InvisibleMessage('other')).toBe(message);
    expect(warning).toHaveBeenCalledTimes(1);
    expect(document.querySelectorAll('[aria-live]')).toHaveLength(2);
    expect(assertive().outerHTML).toBe(message.getAssertiveInstance());
  });

  it('announces in the region of the mode, and each text for three seconds', () => {
    // Must come before the first announcement, or its timer would run on the real clock.
    vi.useFakeTimers();
    const info = vi.spyOn(Log, 'info').mockImplementation(() => {});
    const message = InvisibleMessage.getInstance();
    message.announce('now', 'Assertive');
    expect([polite().textContent, assertive().textContent]).toEqual(['', 'now']);
    expect(info).not.toHaveBeenCalled();

    message.announce('first');
    expect(info.mock.calls[0]![0]).toContain('You have entered an invalid mode.');
    vi.advanceTimersByTime(1000);
    message.announce('second', 'Polite');
    // The clock now stands at 3500 ms. The timers started at 0 have ended at 3000, yet "second",
    // announced at 1000, must survive them. It goes at 4000, after the next 500 ms.
    vi.advanceTimersByTime(2500);
    expect([polite().textContent, assertive().textContent]).toEqual(['second', '']);
    vi.advanceTimersByTime(500);
    expect(polite().textContent).toBe('');
    vi.useRealTimers();
  });
});
