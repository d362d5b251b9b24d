/** A page with one focused button, for tests of what opens above it. */
import { afterEach, beforeEach, vi } from 'vitest';
import { Button } from '../../../../src/kaw/m/Button.ts';
import type { EventProvider } from '../../../../src/kaw/ui/base/EventProvider.ts';
import type { Control } from '../../../../src/kaw/ui/core/Control.ts';
import ControlBehavior from '../../../../src/kaw/ui/core/ControlBehavior.ts';
import Device from '../../../../src/kaw/ui/Device.ts';
import type { Box } from '../../../../src/kaw/ui/dom/Geometry.ts';
import { platform } from '../../../support/platform.ts';

/**
 * These are read once at load, before a test replaces them, so that afterEach can put back the
 * very objects that Device began with.
 */
const { system, support } = Device;
/**
 * Filled by own() and emptied by the cleanup after each test; splice(0) takes everything out, so
 * nothing is destroyed a second time after the next test.
 */
const owned: { destroy(): void }[] = [];

/**
 * It is an object and not a plain export, so that importers read the button of the current test.
 * Until beforeEach has run, opener is undefined in spite of its type.
 */
export const page = { opener: undefined as unknown as Button };

beforeEach(async () => {
  useDevice('desktop');
  vi.spyOn(window, 'innerWidth', 'get').mockReturnValue(1024);
  vi.spyOn(window, 'innerHeight', 'get').mockReturnValue(768);
  page.opener = await show(new Button('opener', { text: 'Open' }));
  page.opener.focus();
});

afterEach(async () => {
  vi.useRealTimers();
  // What was owned last goes first. show() owns the area before the control, so the control is
  // destroyed while its area is still in the document.
  for (const object of owned.splice(0).reverse()) {
    object.destroy();
  }
  await platform.flush();
  vi.restoreAllMocks();
  ControlBehavior.setAnimationMode('full');
  Object.assign(Device, { system, support });
});

export function useDevice(kind: 'desktop' | 'phone' | 'tablet'): void {
  const [desktop, phone, tablet] = ['desktop', 'phone', 'tablet'].map((each) => each === kind);
  // The spread starts from the values at load, not from the current ones, so a second call in a
  // test carries nothing over from the first. A phone, for example, has touch, and a desktop has
  // none.
  Device.system = { ...system, phone, desktop, tablet, combi: false };
  Device.support = { ...support, touch: !desktop };
}

/** It is destroyed after the test. */
export function own<Owned extends { destroy(): void }>(object: Owned): Owned {
  owned.push(object);
  return object;
}

export async function show<Shown extends Control>(control: Shown): Promise<Shown> {
  const area = document.body.appendChild(document.createElement('div'));
  own({ destroy: () => area.remove() });
  own(control).placeAt(area);
  await platform.flush();
  return control;
}

export const flush = () => platform.flush();

export async function wait(milliseconds: number): Promise<void> {
  // Under fake timers this resolves only when the test advances them.
  await new Promise((resolve) => setTimeout(resolve, milliseconds));
  await flush();
}

export const focusedId = () => document.activeElement?.id;

/** The names of the events as they are fired, each with the id of what the parameter holds. */
export function record(source: EventProvider, names: string[], parameter = ''): string[] {
  const log: string[] = [];
  for (const name of names) {
    source.attachEvent(name, (event) => {
      const id = event.getParameter(parameter)?.getId();
      // An entry is the bare name when the parameter holds nothing or something without an id. The
      // returned array goes on growing as events are fired.
      log.push(id ? `${name} ${id}` : name);
    });
  }
  return log;
}

export const LIFE = ['beforeOpen', 'afterOpen', 'beforeClose', 'afterClose'];

/** Gives the elements with these ids what a layout would. What is not given follows their styles. */
export function supplyBoxes(boxes: Record<string, Partial<Box>>): void {
  // The real method is taken before the spy replaces it; otherwise boxOf would call itself without
  // end.
  const { getBoundingClientRect } = Element.prototype;
  function boxOf(this: Element): DOMRect {
    const real = getBoundingClientRect.call(this);
    // The defaults apply only to what is undefined, so a given 0 stays 0, and an element whose id
    // is not listed keeps its whole real box.
    const {
      x = real.x,
      y = real.y,
      width = real.width,
      height = real.height,
    } = boxes[this.id] ?? {};
    return new DOMRect(x, y, width, height);
  }
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(boxOf);
  for (const [name, size] of [
    ['offsetWidth', 'width'],
    ['offsetHeight', 'height'],
  ] as const) {
    // The offset sizes come from the same box, so a supplied width of 17.5 is read as 17.5 in both
    // ways.
    vi.spyOn(HTMLElement.prototype, name, 'get').mockImplementation(function (this: Element) {
      return boxOf.call(this)[size];
    });
  }
}
