/*
 * Checks helpers shared by the controls: touches translated into mouse events, dragging and
 * sorting, a proxy that shows a control elsewhere, and the full-screen layer. The touch cases
 * record which mouse events reach an element and compare that list with the expected one. The
 * full-screen cases share one box, whose inner part is already in the layer when a test begins,
 * and a callback that takes it out again. Rendering is deferred, so a change has to be flushed
 * before the DOM shows it.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { Button } from '../../../../../src/kaw/m/Button.ts';
import { Dialog } from '../../../../../src/kaw/m/Dialog.ts';
import { Input } from '../../../../../src/kaw/m/Input.ts';
import { NavContainer } from '../../../../../src/kaw/m/NavContainer.ts';
import { Text } from '../../../../../src/kaw/m/Text.ts';
import { VBox } from '../../../../../src/kaw/m/VBox.ts';
import { ControlProxy } from '../../../../../src/kaw/suite/ui/commons/ControlProxy.ts';
import Utils from '../../../../../src/kaw/suite/ui/commons/Utils.ts';
import FullScreenUtil from '../../../../../src/kaw/suite/ui/commons/util/FullScreenUtil.ts';
import Device from '../../../../../src/kaw/ui/Device.ts';
import interactions from '../../../../../src/kaw/ui/dom/interactions.ts';
import type { ControlEvent } from '../../../../../src/kaw/ui/events/ControlEvent.ts';
import { key, mouse, press } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';

describe('a finger on an element that a mouse can drag', () => {
  const sent: string[] = [];
  let element: HTMLElement;

  beforeEach(() => {
    // The array is emptied in place because the listeners and the tests hold the same one. The
    // element is new for each test, so listeners from earlier tests stay on elements that get no
    // more events.
    sent.length = 0;
    element = document.createElement('div');
    document.body.append(element);
    for (const type of ['mouseover', 'mousemove', 'mousedown', 'mouseup', 'mouseout', 'click']) {
      element.addEventListener(type, (event) => {
        const { clientX, clientY } = event as MouseEvent;
        sent.push(`${type} ${clientX},${clientY}`);
      });
    }
  });

  // Sends a touch event built from a plain Event, with the touch lists assigned by hand. The count
  // is the number of fingers still down after the event, so the last touchend passes 0. The return
  // value tells whether a handler prevented the default, which can't happen when cancelable is
  // false.
  const send = (type: string, fingers: number, cancelable = true) => {
    const point = {
      identifier: 0,
      target: element,
      clientX: 3,
      clientY: 4,
      screenX: 3,
      screenY: 4,
    };
    const event = new Event(type, { bubbles: true, cancelable });
    Object.assign(event, { touches: Array(fingers).fill(point), changedTouches: [point] });
    element.dispatchEvent(event);
    return event.defaultPrevented;
  };

  it('moves it as a mouse would, and only one finger counts', () => {
    Utils._setupMobileDraggable(interactions(element));
    expect([send('touchstart', 1), send('touchmove', 1), send('touchend', 0)]).toEqual([
      true,
      true,
      true,
    ]);
    // The touchstart yields the first three events, the touchmove one mousemove, and the touchend
    // the last three. All carry the position of the finger, 3,4.
    expect(sent).toEqual(
      ['mouseover', 'mousemove', 'mousedown', 'mousemove', 'mouseup', 'mouseout', 'click'].map(
        (type) => `${type} 3,4`,
      ),
    );
  });

  it('leaves it alone when the finger only stops a flick', () => {
    Utils._setupMobileDraggable(interactions(element));
    // The scroll comes first and the touchstart can't be cancelled, as when a finger lands on a
    // page that is still moving. Not even the mouseover may be sent then.
    document.dispatchEvent(new Event('scroll'));
    send('touchstart', 1, false);
    send('touchend', 0);
    expect(sent).toEqual([]);
  });

  it.each([
    [
      'a second finger',
      [
        ['touchstart', 1],
        ['touchstart', 2],
        ['touchmove', 2],
        ['touchend', 1],
      ],
    ],
    [
      'two more fingers',
      [
        ['touchstart', 1],
        ['touchstart', 3],
        ['touchend', 2],
        ['touchend', 1],
      ],
    ],
    [
      'a cancelled touch',
      [
        ['touchstart', 1],
        ['touchcancel', 0],
      ],
    ],
  ] as const)('ends without a click after %s, and can be dragged again', (_case, events) => {
    Utils._setupMobileDraggable(interactions(element));
    for (const [type, fingers] of events) {
      send(type, fingers);
    }
    // The drag that the first finger began still has to be closed by mouseup and mouseout, or the
    // element would believe the button held. The click is left out, since the gesture was no tap.
    expect(sent.map((entry) => entry.split(' ')[0])).toEqual([
      'mouseover',
      'mousemove',
      'mousedown',
      'mouseup',
      'mouseout',
    ]);
    // A fresh touchstart must give its three events again, which fails if the interrupted gesture
    // leaves its state behind.
    sent.length = 0;
    send('touchstart', 1);
    expect(sent).toHaveLength(3);
  });

  it('is left to the browser on the desktop', () => {
    // The argument is evaluated before the mocked value takes effect, so the spread copies the
    // real browser data and replaces mobile alone.
    vi.spyOn(Device, 'browser', 'get').mockReturnValue({ ...Device.browser, mobile: false });
    Utils._setupMobileDraggable(interactions(element));
    expect([send('touchstart', 1), sent]).toEqual([false, []]);
  });
});

it('drags with the mouse, sorts, and tells who takes what is dropped', () => {
  const [list, first, second] = ['ul', 'li', 'li'].map((name) => document.createElement(name));
  list.append(first, second);
  document.body.append(list);
  const events: string[] = [];
  interactions(list).sortable({
    distance: 0,
    stop: (_event, { item }) => void events.push(item[0].tagName),
  });
  interactions(first).draggable({ distance: 0, start: () => void events.push('start') });

  // The move and the release go to the body, because a drag has to go on after the pointer has
  // left the element. With a distance of 0 the single mousemove is enough to start it.
  const drag = (element: HTMLElement) => {
    mouse('mousedown', element, { buttons: 1 });
    mouse('mousemove', document.body, { buttons: 1 });
    mouse('mouseup', document.body);
  };
  // The second item has no draggable of its own, so the list sorts it and reports LI. The first
  // one is itself draggable and takes the gesture, so the list reports no second stop.
  drag(second);
  drag(first);
  expect(events).toEqual(['LI', 'start']);
});

describe("a control in another place than its owner's", () => {
  it('shows there, and takes the classes that the proxy gets', async () => {
    const text = new Text({ text: 'moved' });
    const proxy = new ControlProxy();
    // Classes and place are given while the proxy has no control yet. It must remember both, and
    // the page stays empty until setControl.
    proxy.addStyleClass('early late').placeAt('content');
    await platform.flush();
    expect(document.getElementById('content')!.childElementCount).toBe(0);

    proxy.setControl(text).addStyleClass('last');
    // Additions reach the control, whether made before or after setControl. Removing and toggling
    // on the proxy leave the control's classes as they were: early and last stay, and own never
    // arrives.
    proxy.removeStyleClass('early').toggleStyleClass('last').toggleStyleClass('own');
    await platform.flush();
    const root = text.getDomRef()!;
    expect([root.parentElement!.id, root.textContent]).toEqual(['content', 'moved']);
    expect(['early', 'late', 'last', 'own'].map((name) => text.hasStyleClass(name))).toEqual([
      true,
      true,
      true,
      false,
    ]);

    // The proxy does not own the control, so destroying the proxy leaves it alive and the test has
    // to destroy it separately.
    proxy.destroy();
    expect(text.bIsDestroyed).toBe(false);
    text.destroy();
  });
});

describe('a control that fills the page', () => {
  const presses = vi.fn();
  let box: VBox;
  let button: Button;

  const layer = () => document.querySelector<HTMLElement>('.kawSuiteUiCommonsFullScreen');
  // Reads the children of the box in the DOM. While the inner box is in the layer, its place is
  // kept by an element without text, which is why the middle entry is then empty.
  const order = () => Array.from(box.getDomRef()!.children, (item) => item.textContent);
  // A regular function, so that the mock records in its contexts the control it is called on. The
  // callback passes itself along again when it takes the control out of the layer.
  const toggle = vi.fn(function (this: VBox) {
    FullScreenUtil.toggleFullScreen(inner, false, button, toggle);
  });
  let inner: VBox;

  beforeEach(async () => {
    presses.mockClear();
    toggle.mockClear();
    button = new Button({ text: 'press', press: presses });
    inner = new VBox({ items: [button] });
    box = new VBox({ items: [new Text({ text: 'before' }), inner, new Text({ text: 'after' })] });
    box.placeAt('content');
    // The controls must be in the DOM before the inner box can be moved into the layer.
    await platform.flush();
    FullScreenUtil.toggleFullScreen(inner, true, button, toggle);
  });

  it('lies in a layer through renderings, still answers, and comes back to its place', async () => {
    expect([layer()!.textContent, order()]).toEqual(['press', ['before', '', 'after']]);
    expect(document.activeElement).toBe(button.getFocusDomRef());
    press(button);
    expect(presses).toHaveBeenCalledOnce();

    // First the button alone is rendered again, then the whole box around the vacated place.
    // Neither may pull the content out of the layer or lose the focus.
    button.setText('own rendering');
    await platform.flush();
    box.invalidate();
    await platform.flush();
    expect([layer()!.textContent, order()]).toEqual(['own rendering', ['before', '', 'after']]);
    expect(document.activeElement).toBe(button.getFocusDomRef());

    key('ESCAPE');
    expect(toggle.mock.contexts).toEqual([inner]);
    expect([layer(), order()]).toEqual([null, ['before', 'own rendering', 'after']]);
    box.destroy();
  });

  it('takes the focus also over a dialog, and comes back there by a key that does not close it', async () => {
    // Undoes the full screen from the setup, so that the box can first be rendered inside the
    // dialog.
    FullScreenUtil.toggleFullScreen(inner, false, button, toggle);
    const field = new Input();
    inner.addItem(field);
    const dialog = new Dialog({ content: box }).open();
    await platform.flush();
    FullScreenUtil.toggleFullScreen(inner, true, button, toggle);
    field.focus();
    await platform.flush();
    expect(document.activeElement).toBe(field.getFocusDomRef());

    // as a search does that closes its suggestions
    field.addEventDelegate({ onkawescape: (event: ControlEvent) => event.setMarked() });
    // The field marks this first Escape as handled, so the layer stays. The second one, pressed
    // after the focus has moved to the button, closes the layer but must not go on to the dialog.
    key('ESCAPE');
    expect(layer()).not.toBe(null);
    button.focus();
    key('ESCAPE');
    await platform.flush();
    expect([layer(), dialog.isOpen()]).toEqual([null, true]);
    dialog.destroy();
  });

  it('makes way for the page to which its user goes on', async () => {
    const pages = [new Text({ text: 'list' }), box];
    const container = new NavContainer({ pages, initialPage: box });
    container.placeAt('content');
    await platform.flush();
    container.to(pages[0], 'show');
    // Checked without a flush: the callback has run and the layer is gone by the time the
    // navigation call returns.
    expect([toggle.mock.contexts, layer()]).toEqual([[inner], null]);
    container.destroy();
  });

  it('leaves nothing when it is destroyed', async () => {
    box.destroy();
    await platform.flush();
    expect(layer()).toBe(null);
  });
});
