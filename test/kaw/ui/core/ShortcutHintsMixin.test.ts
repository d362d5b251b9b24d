/*
 * Runs hint configurations on a small button control and reads the hint text back from the
 * document. A case adds its configurations before the control is rendered, then dispatches mouse
 * events or moves the focus and looks at what the page shows. Shortcuts come from a
 * CommandExecution module that is defined anew before each case and answers from a fixed table.
 * The phone flag of Device is shared state as well, so it is set back before each case.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { declareClass } from '../../../../src/kaw/ui/base/declareClass.ts';
import { Control } from '../../../../src/kaw/ui/core/Control.ts';
import type { RendererInterface } from '../../../../src/kaw/ui/core/rendering/RendererInterface.ts';
import { ShortcutHintsMixin } from '../../../../src/kaw/ui/core/ShortcutHintsMixin.ts';
import HintRegistry from '../../../../src/kaw/ui/core/shortcut/HintRegistry.ts';
import Device from '../../../../src/kaw/ui/Device.ts';
import { byId, nextRendering, show, startPage } from '../../../support/testControls.ts';

/**
 * The inner b node gives events a place to arise below the root of the control, and gives a hint a
 * second node to belong to. The description of a shortcut reaches the button through
 * accessibilityState, so the renderer has to call it for aria-describedby to appear.
 */
class Command extends Control {
  static {
    declareClass(this, 'test.Command', {
      metadata: {
        library: 'kaw.ui.core',
        events: { press: {} },
        associations: {
          ariaDescribedBy: {
            type: 'kaw.ui.core.Control',
            multiple: true,
            singularName: 'ariaDescribedBy',
          },
        },
      },
      renderer: {
        apiVersion: 2,
        render(rm: RendererInterface, control: Control) {
          rm.openStart('button', control).accessibilityState(control).openEnd();
          rm.openStart('b', `${control.getId()}-part`).openEnd().close('b').close('button');
        },
      },
    });
  }
}

const create = (settings: object = {}): any => new Command('c', settings as any);

/**
 * The command name sits as a property on the listener function itself. A plain function has none,
 * so attaching one brings no hint.
 */
const listenerOf = (command: string) => Object.assign(() => {}, { _kawui_commandName: command });

/**
 * Gives undefined when there is no hint node. It says nothing of visibility: a hint that is hidden
 * for the moment still has its text.
 */
const hint = () => document.querySelector('.kawUiHintText')?.textContent;

/**
 * relatedTarget is the node to which the pointer goes on a mouseout; null means that it leaves for
 * nowhere in the page.
 */
const point = (id: string, type = 'mouseover', relatedTarget: Element | null = null) =>
  byId(id).dispatchEvent(new MouseEvent(type, { bubbles: true, relatedTarget }));

beforeEach(() => {
  startPage();
  Device.system.phone = false;
  // A name outside this table, such as "lost", makes find answer undefined, which is how a missing
  // command looks to the hints.
  const commands: Record<string, string> = { save: 'Ctrl+S', send: 'Ctrl+Enter' };
  kaw.ui.define('kaw/ui/core/CommandExecution', [], () => ({
    find: (_control: object, name: string) =>
      commands[name] && { _getCommandInfo: () => ({ shortcut: commands[name] }) },
  }));
  // Requiring the module at once runs its factory, so it is already there when a hint asks for a
  // command without waiting.
  kaw.ui.requireSync('kaw/ui/core/CommandExecution');
});

describe('hints', () => {
  it('show the shortcut of the command behind an event, after the tooltip', async () => {
    const control = create({ press: listenerOf('save'), tooltip: 'Save' });
    ShortcutHintsMixin.addConfig(control, { event: 'press', addAccessibilityLabel: true });
    await show(control);
    const description = byId(byId('c').getAttribute('aria-describedby')!);
    expect(description.textContent).toBe('Ctrl+S');

    // The event arises on the inner node and bubbles, yet the hint is that of the whole button.
    point('c-part');
    expect(hint()).toBe('Save (Ctrl+S)');
    // From the inner node to the button the pointer stays within the control, so the hint must not
    // close. Only the next mouseout, without a related target, ends it.
    point('c-part', 'mouseout', byId('c'));
    expect(hint()).toBe('Save (Ctrl+S)');
    point('c', 'mouseout');
    expect(hint()).toBeUndefined();

    byId('c').focus();
    expect(hint()).toBe('Save (Ctrl+S)');
    // The hint is open through the focus at this point, so destroying the control has to remove
    // three things: the open hint, the description node and the registration.
    control.destroy();
    expect(hint()).toBeUndefined();
    expect(description.isConnected).toBe(false);
    expect(HintRegistry.isDOMIDRegistered('c')).toBe(false);
  });

  it('come with a command that is attached later', async () => {
    const control = create();
    ShortcutHintsMixin.addConfig(control, { event: 'press', addAccessibilityLabel: true });
    await show(control);
    control.attachPress(() => {});
    point('c');
    expect(hint()).toBeUndefined();

    control.attachPress(listenerOf('send'));
    // The hint can follow the new listener only after the next rendering, which also writes
    // aria-describedby.
    await nextRendering();
    point('c');
    expect(hint()).toBe('Ctrl+Enter');
    expect(byId('c').hasAttribute('aria-describedby')).toBe(true);
  });

  it('show fixed texts and texts of the library, each at its node', async () => {
    const control = create();
    ShortcutHintsMixin.addConfig(control, { message: 'Whole' });
    // The suffix is put after the control id: "c" and "-part" give the node "c-part", so both
    // configurations live on one control without meeting.
    ShortcutHintsMixin.addConfig(control, {
      messageBundleKey: 'BUSY_TEXT',
      domrefid_suffix: '-part',
    });
    await show(control);
    point('c');
    expect(hint()).toBe('Whole');
    point('c', 'mouseout');
    point('c-part');
    expect(hint()).toBe('Please wait');
  });

  it('have no text for a command that is missing', async () => {
    const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
    const control = create({ press: listenerOf('lost') });
    ShortcutHintsMixin.addConfig(control, { event: 'press', addAccessibilityLabel: true });
    await show(control);
    expect(error).toHaveBeenCalledWith(
      'Error on retrieving command shortcut. Command lost was not found!',
    );
    expect(byId('c').hasAttribute('aria-describedby')).toBe(false);
    point('c');
    expect(hint()).toBeUndefined();
  });

  it('wait for a node in sight, and go aside while it moves', async () => {
    const control = create();
    ShortcutHintsMixin.addConfig(control, { message: 'Here' });
    await show(control);
    // Focus opens a hint too, so it is taken away first and the pointer alone decides what
    // follows.
    byId('c').blur();
    byId('area').style.display = 'none';
    point('c');
    expect(hint()).toBeUndefined();

    byId('area').style.display = '';
    // Showing a hint takes time, and the faked clock lets that time pass at once. It starts only
    // after the awaited rendering is done.
    vi.useFakeTimers();
    const box = vi.spyOn(byId('c'), 'getBoundingClientRect');
    const moveTo = (x: number) => box.mockReturnValue(new DOMRect(x, 10, 20, 20));
    // With a width of 20 the node reaches from -5 to 15. Being partly in sight is not enough for a
    // hint.
    moveTo(-5);
    point('c');
    expect(hint()).toBeUndefined();
    moveTo(5);
    point('c');
    // The container exists as soon as the pointer arrives but stays hidden until the delay has
    // passed.
    const { style } = document.querySelector<HTMLElement>('.kawUiHintContainer')!;
    expect(style.visibility).toBe('hidden');
    vi.advanceTimersByTime(1500);
    expect(style.visibility).toBe('visible');

    // The jump from 5 to 50 is noticed within 500 ms without any event, and the hint returns once
    // the node has rested for a while.
    moveTo(50);
    vi.advanceTimersByTime(500);
    expect(style.visibility).toBe('hidden');
    vi.advanceTimersByTime(1000);
    expect(style.visibility).toBe('visible');
    vi.useRealTimers();
  });

  it('are not for phones', () => {
    // The flag has to be set before addConfig, which then registers nothing at all.
    Device.system.phone = true;
    ShortcutHintsMixin.addConfig(create(), { message: 'x' });
    expect(HintRegistry.isDOMIDRegistered('c')).toBe(false);
  });
});
