/*
 * Covers the component tree: frames and autosizing, visibility, hit testing, conversion of points,
 * events and the end of a tree. Nearly all of it works on the same four boxes, built anew before
 * each test, and `record` writes the events of several components into one list so that their
 * order can be compared.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import autosizing from '../../../../../src/kaw/viz/classic/mvc/autosizing.ts';
import MouseEvent from '../../../../../src/kaw/viz/classic/mvc/MouseEvent.ts';
import TouchEvent from '../../../../../src/kaw/viz/classic/mvc/TouchEvent.ts';
import UIComponent from '../../../../../src/kaw/viz/classic/mvc/UIComponent.ts';

/**
 * By default a component's position is its centre; with this pin it is the top left corner, which
 * keeps the sums below simple.
 */
const NO_PIN = { x: 0, y: 0 };

/** A component whose position is its top left corner. */
function box(x: number, y: number, width: number, height: number, parent?: UIComponent) {
  const component = new UIComponent({ pin: NO_PIN, position: { x, y }, size: { width, height } });
  parent?.append(component);
  return component;
}

/** Collects the events of the components as "name: event". */
function record(components: Record<string, UIComponent>, ...types: string[]): string[] {
  const heard: string[] = [];

  for (const [name, component] of Object.entries(components)) {
    for (const type of types) {
      component.on(type, () => heard.push(`${name}: ${type}`));
    }
  }
  return heard;
}

let top: UIComponent;
let first: UIComponent;
let second: UIComponent;
let inner: UIComponent;

/** Two boxes in a third; the second covers the right half of the first, and has a box inside. */
beforeEach(() => {
  top = box(0, 0, 100, 100);
  first = box(10, 10, 40, 40, top);
  second = box(30, 20, 40, 40, top);
  inner = box(5, 5, 10, 10, second);
  top.markAttached();
});

describe('place and size', () => {
  it('tell of what has changed, when all of it is set', () => {
    const component = new UIComponent();
    const frames: unknown[] = [];
    const heard = record({ component }, 'sizeChanged', 'positionChanged');
    component.on('sizeChanged', () => frames.push(component.frame()));

    expect(component.frame()).toEqual({ x: -0.5, y: -0.5, width: 1, height: 1 });
    // The first three calls change nothing, as 0 and -5 are refused and 1 by 1 is the size
    // already. The frame alone raises events, one of each type.
    component.width(0).width(-5).size(1, 1).frame(0, 0, 100, 50);
    expect(heard).toEqual(['component: sizeChanged', 'component: positionChanged']);
    // The listener for the size already sees the new place too, so both must be set before either
    // event goes out.
    expect(frames).toEqual([{ x: 0, y: 0, width: 100, height: 50 }]);
    expect(component.position()).toEqual({ x: 50, y: 25 });
    expect(component.container.style).toMatchObject({ left: '0px', top: '0px', width: '100px' });
  });

  it('go on to the children, also after all listeners were removed', () => {
    const { FlexibleWidth, FlexibleTopMargin } = UIComponent.Autosizing;

    first.autoResizingMask = FlexibleWidth | FlexibleTopMargin;
    // This removes all listeners of the type, so the children's resizing must not hang on one of
    // them.
    top.un('sizeChanged');
    top.size(150, 120);
    // The parent grows by 50 and 20. The width takes the 50 and becomes 90; the top margin takes
    // the 20 and becomes 30.
    expect(first.frame()).toEqual({ x: 10, y: 30, width: 90, height: 40 });
    expect(first.container.style.width).toBe('90px');
  });

  // The parent grows from 100 to 150, and the margins are 10 and 50 around a width of 40. Flag 1
  // frees the left margin, 2 the width and 4 the right margin; free parts share the 50 by their
  // lengths. With 3 that is 10 to 40, so x gains 10 and the width 40. With 0 the margins share it:
  // 10 + 50 × 10 / 60 = 18.333. With 5 the frame stays as it is.
  it.each([
    [0, [18.333, 40]],
    [1, [60, 40]],
    [2, [10, 90]],
    [3, [20, 80]],
    [4, [10, 40]],
    [5, [10, 40]],
    [6, [10, 62.222]],
    [7, [15, 60]],
  ])('follow the parent with the flags %i', (flags, [x, width]) => {
    const frame = { x: 10, y: 0, width: 40, height: 1 };
    const [old, size] = [100, 150].map((length) => ({ width: length, height: 1 }));
    const result = autosizing.follow(frame, flags, old, size);

    expect(result.x).toBeCloseTo(x, 2);
    expect(result.width).toBeCloseTo(width, 2);
  });
});

describe('what is seen', () => {
  it('changes for a component before and after it does for those inside', () => {
    const heard = record({ top, second, inner }, 'beforeHide', 'afterHide', 'afterShow');

    second.markHide();
    // Hiding again is silent. So is hiding `top` for the two boxes that are already out of sight.
    second.markHide();
    top.markHide();
    // The parent is still hidden, so nothing appears yet; the events follow once `top` is shown.
    second.markShow();
    expect(heard).toEqual([
      'second: beforeHide',
      'inner: beforeHide',
      'inner: afterHide',
      'second: afterHide',
      'top: beforeHide',
      'top: afterHide',
    ]);
    top.markShow();
    expect(heard.slice(6)).toEqual(['inner: afterShow', 'second: afterShow', 'top: afterShow']);
  });

  it('is found in front first, and never where it is hidden', () => {
    // The first point lies in all three smaller boxes and goes to the deepest one in front. The
    // second lies in `first` and `second`, of which the later child wins.
    expect([top.hitTest(36, 26), top.hitTest(45, 45), top.hitTest(15, 15)]).toEqual([
      inner,
      second,
      first,
    ]);
    second.sendToBack();
    expect(top.hitTest(36, 26)).toBe(first);
    first.markHide();
    // With `first` hidden, its points fall through to what is behind. The right edge at 100 is
    // already outside.
    expect([top.hitTest(36, 26), top.hitTest(15, 15), top.hitTest(100, 5)]).toEqual([
      inner,
      top,
      undefined,
    ]);
  });
});

it('brings points from one component to another', () => {
  // The origin of `inner` is at 35, 25 in `top`, and `first` begins at 10, 10, which leaves 25,
  // 15.
  expect(first.pointFrom(0, 0, inner)).toEqual({ x: 25, y: 15 });
  expect(second.pointFrom({ x: 1, y: 1 }, inner)).toEqual({ x: 6, y: 6 });
  expect(inner.pointFrom(1, 1, second)).toEqual({ x: -4, y: -4 });
  expect(inner.pointTo({ x: 0, y: 0 })).toEqual({ x: 35, y: 25 });
  second.detach();
  // The two no longer have an ancestor in common, so the point comes back unchanged.
  expect(inner.pointFrom(1, 1, first)).toEqual({ x: 1, y: 1 });
});

describe('events', () => {
  it('of the mouse go up, each time with the point in the space of the component', () => {
    const places: unknown[] = [];
    const listen = (component: UIComponent, then?: (event: MouseEvent) => void) =>
      component.on('click', (event: MouseEvent) => {
        // The point has to be read inside the listener, since the event carries another one at the
        // next component.
        places.push(event.currentLocalXY);
        then?.(event);
      });
    const click = () =>
      inner.fireMouseEvent(new MouseEvent('click', inner, true, { x: 1, y: 2 }, { x: 0, y: 0 }));

    listen(second);
    listen(top);
    click();
    expect(places).toEqual([
      { x: 6, y: 7 },
      { x: 36, y: 27 },
    ]);
    // Without this the old listener would note the click as well, and the count would be 4.
    second.un('click');
    listen(second, (event) => event.stopPropagation());
    click();
    expect(places).toHaveLength(3);
  });

  it('of fingers know the component of each', () => {
    // The place on the page is fixed, so that 40, 40 becomes 5, 15 in the component.
    vi.spyOn(inner, 'pagePosition').mockReturnValue({ x: 35, y: 25 });
    const node = inner.container.appendChild(document.createElement('b'));
    const touches = [node, document.body].map((target, identifier) => ({
      identifier,
      target,
      pageX: 40,
      pageY: 40,
    }));
    // The lists are all touches, the changed ones and those on the target, in this order. The
    // finger on the body belongs to no component and is left out; the one on a plain node inside
    // goes to `inner`.
    const event = TouchEvent.buildFrom3TouchArray('touchstart', inner, touches, touches, []);

    expect([event.touches.length(), event.targetTouches.length()]).toEqual([1, 0]);
    expect(event.changedTouches.item(0)).toMatchObject({
      target: inner,
      localXY: { x: 5, y: 15 },
      pageXY: { x: 40, y: 40 },
    });
  });
});

it('leaves nothing of a tree that ends', () => {
  document.body.append(top.container);
  const heard = record({ inner }, 'afterHide');

  top.destroy();
  expect(heard).toEqual(['inner: afterHide']);
  expect(top.container.isConnected).toBe(false);
  // The lookup from node to component must be cleared for descendants too.
  expect(UIComponent.of(inner.container)).toBeUndefined();
});
