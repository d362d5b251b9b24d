/*
 * Checks where the keyboard focus goes when controls are hidden, disabled, moved or destroyed, and
 * how controls learn that it has left them. The first group works on a form of three rows with two
 * buttons behind it, and the later ones test the enabled state and the focus handler by
 * themselves. Control changes show in the page only after the next rendering, so the tests wait
 * for it before they look at the active element.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { declareClass } from '../../../../src/kaw/ui/base/declareClass.ts';
import EnabledPropagator from '../../../../src/kaw/ui/core/EnabledPropagator.ts';
import FocusHandler from '../../../../src/kaw/ui/core/FocusHandler.ts';
import Reference from '../../../../src/kaw/ui/core/popup/Reference.ts';
import {
  Box,
  byId,
  create,
  Field,
  nextRendering,
  rendered,
  show,
  startPage,
} from '../../../support/testControls.ts';

class Input extends Field {
  static {
    declareClass(this, 'test.Input', { metadata: { library: 'test' } });
    // Called with the prototype as its this, so that all instances of the class take the state of
    // their containers into account.
    EnabledPropagator.call(this.prototype);
  }
}

class Panel extends Box {
  static {
    declareClass(this, 'test.Panel', { metadata: { library: 'test' } });
    EnabledPropagator.call(this.prototype);
  }
}

const focusedId = () => document.activeElement?.id;

beforeEach(startPage);

describe('the focus of a form', () => {
  beforeEach(async () => {
    // The order in the page decides who inherits the focus: fields a, b and c in rows of their
    // own, then the two buttons outside the form.
    const rows = ['a', 'b', 'c'].map((id) =>
      create(Box, `row-${id}`, { content: [create(Input, id)] }),
    );
    const form = create(Panel, 'form', { content: rows });
    const buttons = [create(Field, 'save'), create(Field, 'cancel')];
    await show(create(Box, 'page', { content: [form, ...buttons] }));
    byId('b').focus();
  });

  // Looks the control up by its id at the time of the call, so it also finds one created anew
  // under a known id.
  const field = (id: string) => FocusHandler.getControlFocusInfo(id)!.control as any;

  // The next field is preferred. The focus goes back to the previous one only if none is left
  // behind it in the form.
  it.each([
    ['hidden', () => field('b').setVisible(false), 'c'],
    ['disabled', () => field('b').setEnabled(false), 'c'],
    ['destroyed', () => field('b').destroy(), 'c'],
    ['taken out', () => field('b').getParent().removeAllContent(), 'c'],
    ['hidden with its row', () => field('b').getParent().setVisible(false), 'c'],
    [
      'hidden, the one behind it too',
      () => {
        // Both changes fall into one rendering, so c must not be chosen merely because it is still
        // visible in the page.
        field('c').setVisible(false);
        field('b').setVisible(false);
      },
      'a',
    ],
  ])('goes to the neighbour of a field that is %s', async (_case, change, neighbour) => {
    change();
    await nextRendering();
    expect(focusedId()).toBe(neighbour);
  });

  // With all three fields disabled, or the whole form, the focus leaves the form for the first
  // button behind it.
  it.each([
    ['the field', ['b'], 'c'],
    ['each field', ['b', 'a', 'c'], 'save'],
    ['the form', ['form'], 'save'],
  ])('comes back when %s is enabled again, unless the user has gone on', async (_, ids, heir) => {
    const enable = async (enabled: boolean) => {
      ids.forEach((id) => void field(id).setEnabled(enabled));
      await nextRendering();
      return focusedId();
    };
    // The entries are evaluated in order: disabling moves the focus to the heir, and enabling
    // brings it back to b.
    expect([await enable(false), await enable(true)]).toEqual([heir, 'b']);
    await enable(false);
    // From here on the user takes the focus elsewhere or goes on working, and the return to b must
    // then not happen.
    byId('cancel').focus();
    expect(await enable(true)).toBe('cancel');
    byId('b').focus();
    // The call runs up to its first await, so b is already disabled but not yet rendered when the
    // user moves on to the button.
    const disabled = enable(false);
    byId('cancel').focus();
    expect([await disabled, await enable(true)]).toEqual(['cancel', 'cancel']);
    byId('b').focus();
    await enable(false);
    // A key pressed in the heir counts as going on, even though the focus itself has not moved.
    byId(heir).dispatchEvent(new KeyboardEvent('keydown', { key: 'x' }));
    expect(await enable(true)).toBe(heir);
  });

  it('stays when another field is hidden', async () => {
    field('a').setVisible(false);
    await nextRendering();
    expect(focusedId()).toBe('b');
  });

  it.each(['', 'page'])(
    'leaves a field that is shown no more for the popup: "%s"',
    async (popup) => {
      byId(popup || 'form').tabIndex = -1;
      byId(popup)?.setAttribute(Reference.POPUP_ATTRIBUTE, '');
      const form = field('form');
      // The form stops rendering b while the control lives on, visible and enabled, so this
      // differs from the cases of hiding and destroying.
      form.getContent = () => [field('c')];
      form.invalidate();
      await nextRendering();
      expect(focusedId()).toBe(popup);
    },
  );

  // A new parent means that the element changes its place in the page, where the browser would
  // drop the focus.
  it('stays in a field that moves to another row', async () => {
    field('a').getParent().addContent(field('b'));
    await nextRendering();
    expect(byId('row-a').lastChild).toBe(byId('b'));
    expect(focusedId()).toBe('b');
  });

  it('comes back to a field that is created anew under its id', async () => {
    const row = field('b').getParent();
    byId('a').focus();
    byId('b').focus();
    // The id is free again only after the old field is destroyed, so the new one has to be created
    // after this.
    row.destroyContent();
    row.addContent(create(Input, 'b'));
    await nextRendering();
    expect(focusedId()).toBe('b');
  });
});

describe('EnabledPropagator', () => {
  it('lets a container disable what is in it', async () => {
    const input = create(Input, 'input');
    const panel = create(Panel, 'panel', { content: [create(Box, 'box', { content: [input] })] });
    await show(panel);

    panel.setEnabled(false);
    // The getter answers for the field and its containers together, while the property keeps the
    // field's own value. That is why enabling the panel later restores the field without touching
    // it.
    expect([input.getEnabled(), input.getProperty('enabled')]).toEqual([false, true]);
    await nextRendering();
    expect(byId('input').hasAttribute('disabled')).toBe(true);
    expect(rendered).toContain('input');

    // Switched off, the field goes by its own value again and ignores the disabled panel.
    input.useEnabledPropagator(false);
    expect(input.getEnabled()).toBe(true);
    input.useEnabledPropagator(true);
    panel.setEnabled(true);
    await nextRendering();
    expect(byId('input').hasAttribute('disabled')).toBe(false);
  });

  it('refuses what is no control', () => {
    expect(() => EnabledPropagator.call({ isA: () => false })).toThrow(
      'EnabledPropagator only supports subclasses of Control',
    );
  });
});

describe('FocusHandler', () => {
  let a: any;
  let b: any;
  const left = vi.fn();

  beforeEach(async () => {
    [a, b] = [create(Field, 'a'), create(Field, 'b')];
    a.onkawfocusleave = b.onkawfocusleave = left;
    await show(a, b);
    document.body.insertAdjacentHTML('beforeend', '<input id="outside">');
    // Leaves noted while the page was being built must not count.
    left.mockClear();
  });

  // Taking the calls out of the mock empties it, so each use reports only what happened since the
  // last one.
  const leaves = () =>
    left.mock.calls.splice(0).map(([event]) => [event.srcControl.getId(), event.relatedControlId]);

  it('tells a control when the focus leaves it, for another one or for nothing', async () => {
    byId('a').focus();
    byId('b').focus();
    expect(leaves()).toEqual([['a', 'b']]);
    byId('outside').focus();
    expect(leaves()).toEqual([['b', null]]);
    byId('a').focus();
    expect(leaves()).toEqual([]);
    byId('a').blur();
    // A blur without a new target is told only after the current turn, since the focus might still
    // come back.
    await null;
    expect(leaves()).toEqual([['a', null]]);
    byId('b').focus();
    expect(leaves()).toEqual([]);
  });

  it('tells nothing while the focus comes back within the turn, or only the window loses it', async () => {
    byId('a').focus();
    left.mockClear();
    byId('a').blur();
    byId('a').focus();
    // The event is sent by hand and the element remains the active one, as when the whole window
    // loses the focus.
    byId('a').dispatchEvent(new FocusEvent('blur'));
    await null;
    expect(leaves()).toEqual([]);
  });

  // The handler moves the focus while the first change is still being told. The second change has
  // to wait, or b would hear of its loss before the report of a is finished.
  it('handles a focus that moves meanwhile after the one before', () => {
    a.onkawfocusleave = (event: any) => {
      left(event);
      byId('a').focus();
    };
    byId('a').focus();
    left.mockClear();
    byId('b').focus();
    expect(focusedId()).toBe('a');
    expect(leaves()).toEqual([
      ['a', 'b'],
      ['b', 'a'],
    ]);
  });

  it('lets others change what is about to be restored', () => {
    byId('a').focus();
    const info = FocusHandler.getControlFocusInfo()!;
    const apply = vi.spyOn(a, 'applyFocusInfo');
    // An extender puts a new object into the event data instead of changing the stored one, so the
    // second restore starts from the original info.
    const extend = (event: any, data: any) => {
      data.info = { ...data.info, preventScroll: event.getParameter('domRef') === byId('a') };
    };
    FocusHandler.addFocusInfoExtender(extend);
    FocusHandler.restoreFocus({ ...info, patching: true });
    FocusHandler.removeFocusInfoExtender(extend);
    FocusHandler.restoreFocus({ ...info, patching: true });
    expect(apply.mock.calls.map(([given]: any) => given.preventScroll)).toEqual([true, undefined]);

    // Info for another control type, or info not marked as patching while the control still has
    // the focus, is not applied. The count stays at 2.
    FocusHandler.restoreFocus({ ...info, patching: true, type: 'test.Other' });
    FocusHandler.restoreFocus(info);
    expect(apply).toHaveBeenCalledTimes(2);
  });

  it('notes the focus only inside the element that is to be patched', () => {
    byId('a').focus();
    FocusHandler.storePatchingControlFocusInfo(byId('area'));
    expect(FocusHandler.getPatchingControlFocusInfo()).toMatchObject({
      id: 'a',
      patching: true,
      info: { preventScroll: true },
    });
    // The focused element lies outside b, so the earlier note is dropped and not kept.
    FocusHandler.storePatchingControlFocusInfo(byId('b'));
    expect(FocusHandler.getPatchingControlFocusInfo()).toBeNull();
  });
});
