/*
 * Drives UI areas from creation through rendering and event handling to their end, with the static
 * area as a special case. Controls are placed in the element "area", and the cases await the next
 * rendering before they look at the DOM, because changes are collected and written later. The
 * shared list rendered tells which controls were written, so it shows both missing and needless
 * renderings. Every case starts from a fresh page.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import RenderingScheduler from '../../../../src/kaw/ui/core/RenderingScheduler.ts';
import StaticArea from '../../../../src/kaw/ui/core/StaticArea.ts';
import { UIArea } from '../../../../src/kaw/ui/core/UIArea.ts';
import type { Model } from '../../../../src/kaw/ui/model/Model.ts';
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

/**
 * The exclamation mark only quiets the type check. Once an area has gone, this still gives
 * undefined, and one case relies on that.
 */
const getArea = () => UIArea.registry.get('area')!;

beforeEach(startPage);

describe('UIArea.create', () => {
  it('answers one area for each element, found by its id', () => {
    const area = UIArea.create('area');
    expect(UIArea.create(byId('area'))).toBe(area);
    expect(area.getRootNode()).toBe(byId('area'));
    expect(byId('area').getAttribute('data-kaw-ui-area')).toBe('area');

    // An element without an id is given one, since the registry finds areas by id.
    const anonymous = document.createElement('div');
    const other = UIArea.create(anonymous);
    expect(anonymous.id).not.toBe('');
    expect(UIArea.registry.get(anonymous.id)).toBe(other);
    other.destroy();
    expect(UIArea.registry.get(anonymous.id)).toBeUndefined();
    expect(anonymous.hasAttribute('data-kaw-ui-area')).toBe(false);
  });

  it('refuses what is no element', () => {
    expect(() => UIArea.create('nobody')).toThrow("DOM element with ID 'nobody' not found in page");
    expect(() => UIArea.create('')).toThrow('vDomRef must not be null');
  });

  it('gives new areas the models of the core', () => {
    const model = { getBindingMode() {} } as Partial<Model> as Model;
    // The key is the string "undefined", the name under which the model without a name is kept;
    // getModel() without an argument finds it.
    UIArea.setCore({ oModels: { undefined: model } });
    try {
      expect(UIArea.create('area').getModel()).toBe(model);
    } finally {
      // The core is shared by all areas, so it is taken back even when the expectation fails.
      // Otherwise later cases would inherit the model.
      UIArea.setCore({});
    }
  });
});

describe('content of a UI area', () => {
  it('is written in order, among what else the root holds', async () => {
    await show(create(Box, 'b'), create(Box, 'c'));
    // This node belongs to no control and has no id, so it shows as the empty beginning of the
    // order strings: " a b c" is the rule followed by three controls.
    byId('area').prepend(document.createElement('hr'));
    const b = byId('b');

    create(Box, 'a').placeAt('area', 'first');
    await nextRendering();
    // Only the new control is written. The nodes of b and c stay as they are, which the comparison
    // of b below confirms.
    expect(rendered).toEqual(['a']);
    const order = () => [...byId('area').children].map(({ id }) => id).join(' ');
    expect(order()).toBe(' a b c');
    expect(byId('b')).toBe(b);

    // The content is a, b, c here, so index 2 is c. With c gone, d at index 1 goes between a and
    // b.
    getArea().getContent()[2].destroy();
    create(Box, 'd').placeAt('area', 1);
    await nextRendering();
    expect(order()).toBe(' a d b');

    // The position "only" removes the other controls but leaves the foreign node alone.
    create(Box, 'only').placeAt('area', 'only');
    await nextRendering();
    expect(order()).toBe(' only');
  });

  it('replaces what stood in for it, but no place of another area', async () => {
    // The text is a placeholder that goes when the area is first written. The element "area" lies
    // inside "page", so writing the outer area must spare it although no control of that area made
    // it.
    document.body.innerHTML = '<div id="page"><div id="area">Please wait</div></div>';
    create(Box, 'inner').placeAt('area');
    await nextRendering();
    create(Box, 'outer').placeAt('page');
    await nextRendering();
    expect([...byId('area').childNodes]).toEqual([byId('inner')]);
    expect([...byId('page').children]).toEqual([byId('area'), byId('outer')]);
  });

  it('can be created anew under its id, and goes with the area', async () => {
    await show(create(Box, 'a', { text: 'old' }), create(Box, 'b', { visible: false }));
    // The old node with the id "a" is still in the page when the new control of the same id is
    // made. The rendering has to put the new one in its place and not take the old node for it.
    getArea().getContent()[0].destroy();
    create(Box, 'a', { text: 'new' }).placeAt('area', 'first');
    await nextRendering();
    expect(byId('area').textContent).toBe('new');
    getArea().destroy();
    expect(byId('area').innerHTML).toBe('');
  });

  it('keeps the focus where it moves', async () => {
    document.body.insertAdjacentHTML('beforeend', '<div id="other"></div>');
    const [field, box] = [create(Field, 'field'), create(Box, 'box')];
    await show(field, box);
    const node = byId('field');
    node.focus();
    // Waits for the rendering, makes sure that the focus is still on the field, and answers the id
    // of the element that now holds it.
    const place = async () => {
      await nextRendering();
      expect(document.activeElement).toBe(byId('field'));
      return byId('field').parentElement!.id;
    };

    // The field is already content of the area, so inserting it again moves it from index 0 to
    // index 1, behind the box.
    getArea().insertContent(field, 1);
    expect(await place()).toBe('area');
    expect(node.previousSibling).toBe(byId('box'));
    box.addContent(field);
    expect(await place()).toBe('box');
    // The node itself has moved and was not written anew, so whatever the user has entered in it
    // can stay.
    expect(byId('field')).toBe(node);
    field.placeAt('other');
    expect(await place()).toBe('other');
    field.placeAt('area');
    expect(await place()).toBe('area');
  });

  it('is all that keeps an area whose element has left the page', async () => {
    const box = create(Box, 'box');
    await show(box);
    byId('area').remove();
    box.setText('x');
    await nextRendering();
    // The area survives the loss of its root as long as it has content, even through a rendering.
    // When the last control is destroyed, the next rendering drops the area too.
    expect(getArea()).toBeDefined();
    box.destroy();
    await nextRendering();
    expect(getArea()).toBeUndefined();
  });

  it('moves to another root with the id of the area', async () => {
    await show(create(Box, 'box'));
    byId('area').remove();
    document.body.innerHTML = '<div id="area"></div>';
    // A new element carries the old id, and creating the area for it brings the existing content
    // along without placing the box again.
    UIArea.create('area');
    await nextRendering();
    expect(byId('area').firstChild).toBe(byId('box'));
  });
});

describe('invalidation', () => {
  it('is told to the scheduler once, and covered by that of the whole area', async () => {
    const boxes = ['a', 'b', 'c'].map((id) => create(Box, id));
    await show(...boxes);
    // The spy comes after the first rendering, so that only the three calls below are counted.
    const schedule = vi.spyOn(RenderingScheduler, 'invalidateUIArea');
    for (const box of boxes) {
      box.invalidate();
    }
    expect(schedule).toHaveBeenCalledTimes(1);
    expect(Object.keys(getArea().mInvalidatedControls)).toEqual(['a', 'b', 'c']);

    // Three controls are already marked one by one. The invalidation of the area takes them in,
    // and each is still written just once.
    getArea().invalidate();
    boxes[0].invalidate();
    await nextRendering();
    expect(rendered).toEqual(['a', 'b', 'c']);
  });

  it('can be held back for a part of the tree', async () => {
    const inner = create(Box, 'inner');
    const outer = create(Box, 'outer', { content: [inner] });
    await show(outer);
    const area = getArea();

    // The answer tells whether this call began the suppression, so true comes first and false for
    // the repeated call. A caller can thus know whether it is the one who has to resume.
    expect([area.suppressInvalidationFor(outer), area.suppressInvalidationFor(outer)]).toEqual([
      true,
      false,
    ]);
    // The change is held back but not forgotten: nothing is written until the suppression ends,
    // and then only the inner control.
    inner.setText('new');
    await nextRendering();
    expect(rendered).toEqual([]);

    area.resumeInvalidationFor(outer);
    await nextRendering();
    expect(rendered).toEqual(['inner']);
    expect(() => area.resumeInvalidationFor(outer)).toThrow('has not yet been suppressed for');
    expect(() => area.suppressInvalidationFor({} as any)).toThrow('must be Control instance');
  });

  it('waits while rendering is suspended, and after the tasks that come first', async () => {
    const box = create(Box, 'box');
    await show(box);
    RenderingScheduler.suspend();
    box.setText('a');
    const order: string[] = [];
    // The names rendered so far are recorded together with the task. A result of just "task"
    // therefore proves that it ran before any control was written.
    RenderingScheduler.addPrerenderingTask(() => {
      order.push('task', ...rendered);
      box.setText('b');
    });
    await nextRendering();
    // Suspending holds back the tasks as well as the rendering.
    expect(order).toEqual([]);

    RenderingScheduler.resume('in the test');
    await nextRendering();
    expect(order).toEqual(['task']);
    // The text set inside the task is part of the same rendering, so the box goes from its old
    // text to "b" in one step and "a" never reaches the page.
    expect(byId('box').textContent).toBe('b');
    expect(rendered).toEqual(['box']);
  });
});

describe('events', () => {
  let handled: string[];
  let inner: any;
  let outer: any;

  beforeEach(async () => {
    handled = [];
    inner = create(Field, 'inner');
    outer = create(Box, 'outer', { content: [inner] });
    await show(outer);
    for (const control of [inner, outer]) {
      for (const type of ['click', 'tap', 'contextmenu', 'keydown', 'kawenter']) {
        // Each entry names the event type, the control that handles it and the control where it
        // arose, in this order. The last two differ as soon as the event has moved outwards.
        control[`on${type}`] = (event: any) => {
          handled.push(`${event.type} ${control.getId()} ${event.srcControl.getId()}`);
        };
      }
    }
  });

  // A keyboard event is needed for the key types, because a MouseEvent would drop the keyCode from
  // its settings.
  const fire = (type: string, init: object = {}) =>
    byId('inner').dispatchEvent(
      new (type.startsWith('key') ? KeyboardEvent : MouseEvent)(type, { bubbles: true, ...init }),
    );

  it('go from the control in which they arise to those around it', () => {
    fire('click');
    // At each control the tap that is made from the click comes before the click itself, and both
    // are done before the parent gets its turn. The source stays the inner control throughout.
    expect(handled).toEqual([
      'tap inner inner',
      'click inner inner',
      'tap outer inner',
      'click outer inner',
    ]);
  });

  it('stand for pseudo events', () => {
    fire('keydown', { keyCode: 13 });
    // With the shift key held, Enter is no longer the pseudo event kawenter, so this second press
    // adds a plain keydown only.
    fire('keydown', { keyCode: 13, shiftKey: true });
    expect(handled.filter((entry) => entry.endsWith('inner inner'))).toEqual([
      'kawenter inner inner',
      'keydown inner inner',
      'keydown inner inner',
    ]);
  });

  // The preparations are functions because the table is built before any control exists; they read
  // the variable inner when the case runs.
  it.each([
    ['a stopped propagation', () => (inner.onclick = (event: any) => event.stopPropagation())],
    ['a control that lets no event out', () => (inner.bStopEventBubbling = true)],
  ])('end at %s', (_case, prepare) => {
    prepare();
    fire('click');
    // The name outer can stand only in the place of the handling control, so an empty list means
    // that neither the tap nor the click got past the inner one.
    expect(handled.filter((entry) => entry.includes('outer'))).toEqual([]);
  });

  it('leave the browser its own menu', () => {
    // Two entries are one for each control. With the control key added, the count stays at two, so
    // the event is not passed on at all.
    fire('contextmenu', { shiftKey: true, altKey: true });
    expect(handled).toHaveLength(2);
    fire('contextmenu', { shiftKey: true, altKey: true, ctrlKey: true });
    expect(handled).toHaveLength(2);
  });

  it('are handled by the innermost area only, and not at all by a locked one', () => {
    const nested = document.createElement('div');
    byId('outer').append(nested);
    const innerArea = UIArea.create(nested);
    // The inner node now lies below two area roots, and the click bubbles through both. Were both
    // areas to handle it, the same entry would appear twice and the set would be smaller than the
    // list.
    nested.append(byId('inner'));
    fire('click');
    const once = handled.length;
    expect(new Set(handled).size).toBe(once);

    // The array is emptied in place because the handlers keep adding to it.
    handled.length = 0;
    innerArea.bLocked = true;
    getArea().bLocked = true;
    fire('click');
    expect(handled).toEqual([]);
  });

  it('let field groups be validated when the focus leaves them', async () => {
    const validated: string[] = [];
    const fields = [
      ['a1', ['A']],
      ['a2', ['A', 'B']],
      ['b', ['B']],
    ].map(([id, fieldGroupIds]) => {
      const field = create(Field, id as string, { fieldGroupIds });
      field.attachValidateFieldGroup((event: any) =>
        validated.push(`${id}: ${event.getParameter('fieldGroupIds')}`),
      );
      return field;
    });
    await show(...fields);
    // The check of the groups comes only after the focus has settled, hence the wait. Taking
    // everything out of the list leaves it empty for the next move.
    const moveTo = async (id: string) => {
      byId(id).focus();
      await nextRendering();
      return validated.splice(0);
    };
    expect(await moveTo('a1')).toEqual([]);
    // The groups go from A to A and B, so none is left. The next move goes from A and B to B, and
    // only A is validated, by the field that loses the focus.
    expect(await moveTo('a2')).toEqual([]);
    expect(await moveTo('b')).toEqual(['a2: A']);

    const pressEnter = () =>
      byId('b').dispatchEvent(new KeyboardEvent('keyup', { keyCode: 13, bubbles: true }));
    pressEnter();
    // Enter validates the groups of the field while the focus stays where it is.
    expect(validated).toEqual(['b: B']);
    // as a field does in which the key begins a new line
    fields[2].onkeyup = (event: any) => event.setMarked('enterKeyConsumedAsContent');
    // The list was not emptied, so the single entry is the one from the first press: a marked
    // event adds nothing.
    pressEnter();
    expect(validated).toEqual(['b: B']);
  });
});

describe('StaticArea', () => {
  it('is made on first use, as the first thing in the page', () => {
    // Asking is possible before the area exists, and the answer is then no.
    expect(StaticArea.contains(document.body)).toBe(false);
    const area = StaticArea.getUIArea();
    expect(StaticArea.getUIArea()).toBe(area);
    expect(document.body.firstElementChild).toBe(StaticArea.getDomRef());
    expect(StaticArea.getDomRef().id).toBe('kaw-ui-static');
    expect(StaticArea.contains(StaticArea.getDomRef())).toBe(true);
  });

  it('is refused while the document is being loaded', () => {
    vi.spyOn(document, 'readyState', 'get').mockReturnValue('loading');
    expect(() => StaticArea.getUIArea()).toThrow(
      'DOM is not ready yet. Static UIArea cannot be created.',
    );
  });

  it('is not rendered for the sake of dependents', async () => {
    const area = StaticArea.getUIArea();
    create(Box, 'box').placeAt('kaw-ui-static');
    await nextRendering();
    // The box was written by the rendering just before, so the list is cleared to show only what
    // the dependents cause.
    rendered.length = 0;
    // A dependent is added and destroyed before the next rendering. Neither step may mark the
    // area, since dependents have no part in its output.
    area.addDependent(create(Box, 'dependent'));
    area.getDependents()[0].destroy();
    await nextRendering();
    expect(rendered).toEqual([]);
  });

  it('keeps what others put there', async () => {
    const layer = document.createElement('div');
    // The layer is put there by hand and belongs to no control. It keeps its place, and the box is
    // written behind it.
    StaticArea.getDomRef().append(layer);
    create(Box, 'box').placeAt('kaw-ui-static');
    await nextRendering();
    expect([...StaticArea.getDomRef().children]).toEqual([layer, byId('box')]);
  });
});

it('logs a control that has no place in the document', () => {
  const info = vi.spyOn(Log, 'info').mockImplementation(() => {});
  // Without an area there is nothing to render into, so the call ends in a log entry and not in an
  // exception.
  create(Box, 'lost').rerender();
  expect(info.mock.calls[0][0]).toMatch(/^Couldn't rerender 'lost'/);
});
