/*
 * Exercises what controls share: invalidation, placement, style classes, browser events,
 * destruction and the busy and blocked layers, with the animation mode at the end. startPage
 * prepares the page before each test, show puts controls on it, and nextRendering waits for the
 * rendering that a change has asked for. The list called rendered tells which controls were
 * written, so an empty list proves that a change caused no rendering. The busy tests share one box
 * with a field inside and look for its layer by the id 'box-busyIndicator'.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { declareClass } from '../../../../src/kaw/ui/base/declareClass.ts';
import AnimationMode from '../../../../src/kaw/ui/core/AnimationMode.ts';
import ControlBehavior from '../../../../src/kaw/ui/core/ControlBehavior.ts';
import { RenderManager } from '../../../../src/kaw/ui/core/RenderManager.ts';
import ResizeHandler from '../../../../src/kaw/ui/core/ResizeHandler.ts';
import { UIArea } from '../../../../src/kaw/ui/core/UIArea.ts';
import Interaction from '../../../../src/kaw/ui/performance/trace/Interaction.ts';
import { key, press } from '../../../support/gestures.ts';
import {
  Box,
  byId,
  create,
  Field,
  nextRendering,
  Raw,
  rendered,
  show,
  startPage,
} from '../../../support/testControls.ts';

/** A field whose output depends on itself alone. */
class PureField extends Field {
  static {
    declareClass(this, 'test.PureField', {
      metadata: { library: 'test' },
      renderer: {
        apiVersion: 4,
        render: (rm: any, field: any) => rm.voidStart('input', field).voidEnd(),
      },
    });
  }
}

beforeEach(startPage);

describe('invalidate', () => {
  it('reaches the first rendered ancestor of a control that was never rendered', async () => {
    const outer = create(Box, 'outer');
    await show(outer);
    const inner = create(Box, 'inner');
    // The last argument suppresses invalidation, so outer does not yet know that it has new
    // content to write.
    outer.addAggregation('content', create(Box, 'middle', { content: [inner] }), true);
    await nextRendering();
    expect(rendered).toEqual([]);

    // Neither inner nor middle has DOM, so the request has to climb to outer, which then writes
    // all three.
    inner.setText('new');
    await nextRendering();
    expect(rendered).toEqual(['outer', 'middle', 'inner']);
  });

  it('does not disturb the parent of an invisible control that was never rendered', async () => {
    const outer = create(Box, 'outer');
    await show(outer);
    // An invisible control has nothing to show, so a change of its text is no reason to render
    // outer, unlike in the test above.
    const inner = create(Box, 'inner', { visible: false });
    outer.addAggregation('content', inner, true);
    inner.setText('new');
    await nextRendering();
    expect(rendered).toEqual([]);
  });
});

describe('placeAt', () => {
  it('puts a control into the content of another one', async () => {
    const outer = create(Box, 'outer', { content: [create(Box, 'a')] });
    await show(outer);
    // The container may be given by id or as an object. With 'b' placed first, index 1 lies
    // between 'b' and 'a'.
    create(Box, 'b').placeAt('outer', 'first');
    create(Box, 'c').placeAt(outer, 1);
    await nextRendering();
    expect([...byId('outer').children].map(({ id }) => id)).toEqual(['b', 'c', 'a']);
  });

  // The first container has no content to add to; the second has it, but the position is unknown.
  // Either way the call must warn and leave outer empty.
  it.each([
    ['raw', 'last', 'placeAt cannot be processed because container raw does not have'],
    ['outer', 'middle', 'Position middle is not supported for function placeAt.'],
  ])('places nothing and warns: %s, %s', (container, position, message) => {
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    create(Raw, 'raw');
    const outer = create(Box, 'outer');
    create(Box, 'box').placeAt(container, position);
    expect(outer.getContent()).toEqual([]);
    expect(warning.mock.calls[0][0]).toContain(message);
  });

  it('waits until the core is ready', () => {
    // The real function is taken before the spy replaces it; calling kaw.ui.require inside the spy
    // would run into the spy again.
    const { require } = kaw.ui;
    const waiting: (() => void)[] = [];
    vi.spyOn(kaw.ui, 'require').mockImplementation(((name: any) =>
      name === 'kaw/ui/core/Core'
        ? { ready: (callback: () => void) => waiting.push(callback) }
        : require(name)) as any);
    const box = create(Box, 'box').placeAt('area');
    // Until the callback runs, the control has no parent, so placeAt must have put off the whole
    // placement and not just the rendering.
    expect(box.getParent()).toBeNull();
    waiting[0]();
    expect(box.getParent()).toBe(UIArea.registry.get('area'));
  });
});

describe('style classes', () => {
  it('show at once and without rendering', async () => {
    // Surplus blanks and the repeated name must drop out, leaving a and b.
    const box = create(Box, 'box').addStyleClass(' a  b a');
    await show(box);
    // From a and b, the first toggle removes b and adds c. Removing x changes nothing, and the
    // forced toggle keeps a where a plain one would remove it.
    box.toggleStyleClass('b c').removeStyleClass('x').toggleStyleClass('a', true);
    await nextRendering();
    expect(byId('box').className).toBe('box a c');
    // A query with several names is true only if all of them are set.
    expect([box.hasStyleClass('a c'), box.hasStyleClass('a b'), rendered]).toEqual([
      true,
      false,
      [],
    ]);
    expect(box.clone('copy').aCustomStyleClasses).toEqual(['a', 'c']);
  });

  it('are common to controls that share their list', async () => {
    const menu = create(Box, 'menu').addStyleClass('a');
    const popup = create(Box, 'popup');
    // Both the list and the map are shared, so adding and removing must change them in place. A
    // fresh array in menu would leave popup with the old classes.
    popup.aCustomStyleClasses = menu.aCustomStyleClasses;
    popup.mCustomStyleClassMap = menu.mCustomStyleClassMap;
    menu.addStyleClass('b').removeStyleClass('a');
    await show(popup);
    expect([byId('popup').className, popup.hasStyleClass('b')]).toEqual(['box b', true]);
  });
});

describe('browser events', () => {
  it('are detached by event, handler and listener', async () => {
    const box = create(Box, 'box');
    await show(box);
    const listener = { handle: vi.fn() };
    box.attachBrowserEvent('click', listener.handle, listener);
    // The listener is part of what identifies a registration. Leaving it out matches nothing, so
    // the click is still heard.
    box.detachBrowserEvent('click', listener.handle);
    byId('box').click();
    expect(listener.handle.mock.contexts).toEqual([listener]);

    box.detachBrowserEvent('click', listener.handle, listener);
    byId('box').click();
    expect(listener.handle).toHaveBeenCalledTimes(1);
  });

  it('end with the control', async () => {
    const box = create(Box, 'box');
    const clicked = vi.fn();
    await show(box);
    const node = byId('box');
    // KeepDom leaves the node in the page, so the click does fire; silence proves that the handler
    // was detached from the node.
    box.attachBrowserEvent('click', clicked).destroy('KeepDom');
    node.click();
    expect(clicked).not.toHaveBeenCalled();
  });
});

describe('destroy', () => {
  it('leaves nothing in the document or with the services', async () => {
    const [box, hidden] = [create(Box, 'box'), create(Box, 'hidden', { visible: false })];
    await show(box, hidden);
    const resized = vi.spyOn(ResizeHandler, 'deregisterAllForControl');
    // The indicator is still waiting for its delay here, so destroy must also cancel the pending
    // call.
    box.setBusy(true);
    box.destroy();
    hidden.destroy();
    // An invisible control leaves a placeholder node under this id. It has to go at once, while
    // the node of box is checked after the next rendering.
    expect(byId('kaw-ui-invisible-hidden')).toBeNull();
    await nextRendering();
    expect(byId('area').innerHTML).toBe('');
    expect(resized).toHaveBeenCalledWith('box');
    expect(box._busyIndicatorDelayedCallId).toBeUndefined();
  });

  it('takes along what was kept aside for the control', async () => {
    const box = create(Box, 'box');
    await show(create(Box, 'outer', { content: [box] }));
    byId('box').setAttribute('data-kaw-ui-preserve', 'box');
    // This moves the marked node out of outer into the 'kaw-ui-preserve' area, where rendering the
    // parent again would not remove it. Destroying the control has to find it there.
    RenderManager.preserveContent(byId('outer'));
    const kept = byId('box');
    expect(kept.parentElement!.id).toBe('kaw-ui-preserve');
    box.destroy();
    expect(kept.isConnected).toBe(false);
  });
});

describe('busy indicator', () => {
  const layer = () => byId('box-busyIndicator');
  let box: any;

  beforeEach(async () => {
    box = create(Box, 'box', { content: [create(Field, 'field')] });
    await show(box);
  });
  afterEach(() => vi.useRealTimers());

  it('appears after its delay, unless the control is ready before', () => {
    vi.useFakeTimers();
    const hidden = vi.spyOn(Interaction, 'notifyHideBusyIndicator');
    // The repeated call must not start a second delay. At 999 ms one is still left, and clearing
    // busy then must keep the layer from showing up 10 ms later.
    box.setBusy(true).setBusy(true);
    vi.advanceTimersByTime(999);
    box.setBusy(false);
    vi.advanceTimersByTime(10);
    expect([layer(), byId('box').className]).toEqual([null, 'box']);
    expect(hidden).toHaveBeenCalledTimes(1);

    box.setBusy(true);
    vi.advanceTimersByTime(1000);
    expect(layer().className).toContain('kawUiBlockLayer');
    expect(byId('box').className).toBe('box kawUiLocalBusy');
    expect(byId('box').getAttribute('aria-busy')).toBe('true');
    box.setBusy(false);
    expect([layer(), byId('box').className]).toEqual([null, 'box']);
    expect(byId('box').hasAttribute('aria-busy')).toBe(false);
  });

  it('takes the focus, comes back after a rendering and gives the focus back', async () => {
    byId('field').focus();
    // With a delay of 0 the layer is there when setBusy returns, so the focus can be checked
    // without waiting.
    box.setBusyIndicatorDelay(0).setBusy(true);
    expect(document.activeElement).toBe(layer());

    box.setText('new');
    await nextRendering();
    await nextRendering();
    // Rendering replaces the content of box, so the layer has to be put back, once and with the
    // focus on it.
    expect(byId('box').querySelectorAll('.kawUiBlockLayer')).toHaveLength(1);
    expect(document.activeElement).toBe(layer());
    box.setBusy(false);
    expect(document.activeElement).toBe(byId('field'));
  });

  it('has the next key replace the text that comes meanwhile, as after the Tab key, but not what is being typed', () => {
    const field = byId('field') as HTMLInputElement;
    field.focus();
    // Changes the text while the field is covered and returns the selection found after the focus
    // has come back.
    const selectionAfter = (text: string) => {
      box.setBusyIndicatorDelay(0).setBusy(true);
      field.value = text;
      box.setBusy(false);
      return [field.selectionStart, field.selectionEnd];
    };

    field.value = '12';
    field.select();
    // All of '12' was selected, so all of '250' has to be, from 0 to 3. Keeping the old end would
    // leave the last digit unselected.
    expect(selectionAfter('250')).toEqual([0, 3]);
    // A caret behind the text means that somebody is typing. It must stay a caret, or the next key
    // would wipe out the text.
    field.setSelectionRange(3, 3);
    expect(selectionAfter('250')).toEqual([3, 3]);
  });

  it('takes the focus that comes from outside later, and lets Escape through to what is around', async () => {
    const around = create(Box, 'around', { content: [create(Field, 'before'), box] });
    const closed = vi.fn();
    around.onkawescape = closed;
    await show(around);
    byId('before').focus();
    box.setBusyIndicatorDelay(0).setBusy(true);
    // The focus was outside when the layer appeared, so it is caught only now, and the field that
    // asked for it becomes the one to return to.
    byId('field').focus();
    expect(document.activeElement).toBe(layer());

    // The layer lies inside around, whose Escape handler must still hear the key although box is
    // busy.
    key('ESCAPE', layer());
    key('ENTER', layer());
    expect(closed).toHaveBeenCalledTimes(1);
    box.setBusy(false);
    expect(document.activeElement).toBe(byId('field'));
  });

  it.each([0, 1000])('keeps presses and keys away, %i ms before it appears', (delay) => {
    const heard: string[] = [];
    box.setBusyIndicatorDelay(delay);
    box.ontap = () => {
      // The first press makes the control busy from within its own handler, so what follows in the
      // loop must be kept away.
      heard.push('tap');
      box.setBusy(true);
    };
    box.onkeydown = () => heard.push('key');
    for (let time = 0; time < 3; time += 1) {
      // With a delay of 0 later presses land on the layer. With 1000 there is none yet, so they
      // hit box itself and must be swallowed there.
      press(layer() ?? box);
      key('ENTER', box);
    }
    box.setBusy(false);
    press(box);
    // One tap comes from the start of the loop and one from after the release. The keys sent to
    // box in between are not heard.
    expect(heard).toEqual(['tap', 'tap']);
  });

  // An input can not hold the layer as a child, so the layer stands behind it as a sibling, inside
  // the parent's node. Rendering the parent must not lose it there.
  it('stays when only the parent is rendered, also behind an element without children', async () => {
    const field = create(PureField, 'pure');
    box.addContent(field);
    field.setBusyIndicatorDelay(0);
    await nextRendering();
    field.setBusy(true);
    box.setText('new');
    await nextRendering();
    expect(byId('pure').nextElementSibling).toBe(byId('pure-busyIndicator'));
  });

  it('covers a part of the control, or warns when that is missing', () => {
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    // No node has the id 'box-part' yet. The test later gives that id to the field, and the layer
    // then follows that node directly.
    box.setBusyIndicatorDelay(0).setBusy(true, 'part');
    expect(warning.mock.calls[0][0]).toMatch(/^BusyIndicator could not be rendered/);
    box.setBusy(false);
    byId('field').id = 'box-part';
    box.setBusy(true, 'part');
    expect(layer().previousSibling).toBe(byId('box-part'));
  });

  it('gives the focus back to a control that was blocked, and not when it is only busy no more', () => {
    byId('field').focus();
    box.setBlocked(true);
    const blockedLayer = byId('box-blockedLayer');
    // Being busy comes and goes while the control is blocked. The focus must not slip back to the
    // field under the remaining layer.
    box.setBusyIndicatorDelay(0).setBusy(true).setBusy(false);
    expect(document.activeElement).toBe(blockedLayer);
    box.setBlocked(false);
    expect(document.activeElement).toBe(byId('field'));
  });

  it('gives the focus back when a busy part inside is free before what is around it', async () => {
    const around = create(Box, 'around', { content: [box] });
    await show(around);
    byId('field').focus();
    for (const part of [box, around]) {
      part.setBusyIndicatorDelay(0).setBusy(true);
    }
    // The field is still covered by the layer of around, so the focus can not return yet; where it
    // came from must be remembered until around is free as well.
    box.setBusy(false);
    around.setBusy(false);
    expect(document.activeElement).toBe(byId('field'));
  });

  it('shares the layer of a blocked control', () => {
    const layers = () => byId('box').querySelectorAll('.kawUiBlockLayer').length;
    box.setBusyIndicatorDelay(0).setBlocked(true);
    // A blocked control has the layer without the busy animation in it.
    expect([layers(), byId('box').querySelector('.kawUiLocalBusyIndicator')]).toEqual([1, null]);
    box.setBusy(true);
    expect(layers()).toBe(1);
    // The layer stays as long as one of the two states holds, whichever ends first, and goes with
    // the last.
    box.setBlocked(false);
    expect(layers()).toBe(1);
    box.setBlocked(true).setBusy(false);
    expect(layers()).toBe(1);
    box.setBlocked(false);
    expect(layers()).toBe(0);
  });
});

describe('ControlBehavior', () => {
  it('knows the animation mode and tells its changes', () => {
    expect(ControlBehavior.getAnimationMode()).toBe('full');
    const changed: string[] = [];
    const listen = (event: any) => changed.push(event.animationMode);
    ControlBehavior.attachChange(listen);

    // The first call is reported although the mode already reads 'full'; the second 'none' is not,
    // because it repeats the one before.
    ControlBehavior.setAnimationMode(AnimationMode.full);
    ControlBehavior.setAnimationMode(AnimationMode.none);
    ControlBehavior.setAnimationMode(AnimationMode.none);
    ControlBehavior.detachChange(listen);
    expect(changed).toEqual(['full', 'none']);
    expect(() => ControlBehavior.setAnimationMode('wild' as any)).toThrow('animationMode');
  });
});
