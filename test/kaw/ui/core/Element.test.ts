/*
 * Tests the base class of controls without real rendering: the elements are plain test fields that
 * can nest, and show writes their nodes by hand with matching ids. The tests cover the registry of
 * ids, the choice of renderer, the way from a node to its element, event delegates, custom data,
 * and what becomes of nodes and focus when elements change. Elements register themselves globally,
 * so afterEach destroys what is left and empties the page; otherwise ids would collide in the next
 * test. Log.error is replaced before each test, which keeps it quiet and lets tests count its
 * calls.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import config from '../../../../src/kaw/base/config.ts';
import Log from '../../../../src/kaw/base/Log.ts';
import { CustomData } from '../../../../src/kaw/ui/core/CustomData.ts';
import { Element } from '../../../../src/kaw/ui/core/Element.ts';
import StaticArea from '../../../../src/kaw/ui/core/StaticArea.ts';
import Geometry from '../../../../src/kaw/ui/dom/Geometry.ts';
import createEvent from '../../../../src/kaw/ui/events/ControlEvent.ts';
import { platform } from '../../../support/platform.ts';

const Field: any = Element.extend('test.Field', {
  metadata: {
    properties: { visible: { type: 'boolean', defaultValue: true } },
    aggregations: { fields: { type: 'test.Field' } },
  },
});

/** Writes each field as an element around those of its children; the innermost are inputs. */
function show(field: any, parent: globalThis.Element = document.body): void {
  const children = field.getFields();
  // Fields without children become inputs because these can take the focus, which the focus tests
  // rely on; a div can not by default.
  const node = document.createElement(children.length ? 'div' : 'input');
  node.id = field.getId();
  node.setAttribute('data-kaw-ui', node.id);
  parent.append(node);
  for (const child of children) {
    show(child, node);
  }
}

let error: ReturnType<typeof vi.spyOn>;

beforeEach(() => {
  error = vi.spyOn(Log, 'error').mockImplementation(() => {});
});

afterEach(() => {
  // The values are collected before the loop, so a child may already be gone with its parent when
  // its turn comes. A second destroy must do no harm.
  for (const element of Object.values(Element.registry.all())) {
    element.destroy(true);
  }
  document.body.replaceChildren();
});

describe('ids', () => {
  it('belong to one element, until duplicates are allowed', () => {
    const first = new Field('f');
    expect(() => new Field('f')).toThrow("Error: adding element with duplicate id 'f'");
    expect(Element.getElementById('f')).toBe(first);

    // Any setting now reads as false, which turns the error for duplicate ids into a warning.
    vi.spyOn(config, 'get').mockReturnValue(false);
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    const second = new Field('f');
    expect(warning).toHaveBeenCalledWith("adding element with duplicate id 'f'");
    // The id belongs to the second element by now, so the end of the first must not remove that
    // entry.
    first.destroy();
    expect(Element.getElementById('f')).toBe(second);
  });

  it('are free again after a failed creation, and where a template was left over', () => {
    // The invalid layoutData makes the constructor fail. The child 'g' handed over with it must
    // not stay registered either, and 'f' must be free for the template below.
    const settings = { fields: new Field('g'), layoutData: 'none' };
    expect(() => new Field('f', settings)).toThrow('"none" is not valid');
    expect(Element.getElementById('g')).toBeUndefined();
    const template = new Field('f');
    // With this mark, a leftover template gives way to a new element with its id instead of
    // causing an error.
    template._kawui_candidateForDestroy = true;
    const successor = new Field('f');
    expect([template.isDestroyed(), Element.getElementById('f')]).toEqual([true, successor]);
  });

  it('of a template whose owner nobody knows are those of nobody, until it is used again', () => {
    const warning = vi.spyOn(Log, 'warning').mockImplementation(() => {});
    const template = new Field('f', { fields: new Field('g') });
    const bind = () => new Field({ fields: { path: '/', template } });
    // The binding's owner is gone but the template is not destroyed. It no longer counts in the
    // registry, yet its child can still be found by id.
    bind().destroy();
    expect([Element.registry.size, Element.getElementById('g')]).toEqual([
      0,
      template.getFields()[0],
    ]);

    // Using the template again registers it once more: the list, 'f' and 'g' make three.
    const list = bind();
    expect([Element.registry.size, warning.mock.calls.length]).toEqual([3, 1]);
    list.destroy();
    // The new element claims only 'g', but that id is part of the unowned template, so the whole
    // template is destroyed and one element remains.
    new Field('g');
    expect([Element.registry.size, template.isDestroyed()]).toEqual([1, true]);
  });
});

it('classes have the renderer that they declare, or that of their base, or more than that', () => {
  const render = () => {};
  const renderer = { apiVersion: 2, render, size: 1 };
  const rendererOf = (Class: any) => Class.getMetadata().getRenderer();
  const Base = Element.extend('test.Base', { renderer });
  // A partial renderer is completed from the base: render comes from there, while size is its own.
  const Derived = Base.extend('test.Derived', { renderer: { size: 2 } });

  expect(rendererOf(Base)).toBe(renderer);
  expect(rendererOf(Base.extend('test.Same'))).toBe(renderer);
  expect([rendererOf(Derived).render, rendererOf(Derived).size]).toEqual([render, 2]);
  expect(rendererOf(Base.extend('test.Function', { renderer: render }))).toEqual({ render });
  // An explicit null means no renderer at all, which differs from leaving the renderer out and so
  // getting that of the base.
  expect(rendererOf(Derived.extend('test.None', { renderer: null }))).toBeNull();
  // A string is taken as a module name with dots and resolved to the module itself.
  const byName = Base.extend('test.Named', { renderer: 'kaw.ui.core.InvisibleRenderer' });
  expect(rendererOf(byName)).toBe(kaw.ui.require('kaw/ui/core/InvisibleRenderer'));
});

it('finds the element to which a node belongs', () => {
  const inner = new Field('inner');
  const outer = new Field('outer', { fields: [inner] });
  show(outer);
  const popup = document.createElement('div');
  popup.setAttribute('data-kaw-ui-related', 'outer');
  popup.append(document.createElement('b'));
  // The popup now stands beside inner, within the node of outer, so its place and its relation
  // both point to outer.
  inner.getDomRef().after(popup);

  expect(Element.closestTo('input')).toBe(inner);
  expect(Element.closestTo(popup.firstElementChild)).toBe(outer);
  // Inside the node of inner the two disagree. By default the place in the document decides; with
  // true the related element does.
  inner.getDomRef().append(popup);
  expect(Element.closestTo(popup.firstElementChild)).toBe(inner);
  expect(Element.closestTo(popup.firstElementChild, true)).toBe(outer);
  // A jQuery object is still accepted, but costs one logged error.
  expect(Element.closestTo(inner.$())).toBe(inner);
  expect(error).toHaveBeenCalledOnce();
  expect([Element.closestTo('.none'), Element.closestTo(null)]).toEqual([undefined, undefined]);
  expect(() => Element.closestTo(5 as any)).toThrow("but not '5'");
});

describe('events', () => {
  it('run through delegates before, the own handler and delegates after', () => {
    const calls: unknown[] = [];
    const field = new Field('f');
    const note = (name: string) => ({
      ontap(this: unknown) {
        calls.push([name, this]);
      },
    });
    const [before, after, foreign] = [note('before'), note('after'), note('foreign')];
    field.ontap = () => calls.push('own');
    const receiver = {};
    // The second argument becomes this in the handler. The delegate added before the own handler
    // names none, so its this is the delegate itself.
    field.addEventDelegate(after, field).addEventDelegate(foreign, receiver);
    field.addDelegate(before, true);

    field._handleEvent(createEvent('tap'));
    expect(calls).toEqual([['before', before], 'own', ['after', field], ['foreign', receiver]]);
    // Delegate after was added with field, so naming receiver does not match and it stays. Foreign
    // is removed without naming a receiver.
    field.removeDelegate(before).removeEventDelegate(after, receiver).removeEventDelegate(foreign);
    calls.length = 0;
    field._handleEvent(createEvent('tap'));
    expect(calls).toEqual(['own', ['after', field]]);
  });

  it('of copies run through their own delegates, and those that others have added', () => {
    const calls: string[] = [];
    const Sensor = Field.extend('test.Sensor', {
      init(this: any) {
        // Runs for the copy too, so the copy has this delegate already. Taking over the original's
        // as well would add 'own of s' to the calls.
        this.addEventDelegate({ ontap: () => calls.push(`own of ${this.getId()}`) });
      },
    });
    const sensor = new Sensor('s');
    sensor.addEventDelegate({ ontap: () => calls.push('foreign') });
    sensor.clone('copy')._handleEvent(createEvent('tap'));
    expect(calls).toEqual(['own of s-copy', 'foreign']);
  });

  it('stop where a handler stops the others; new delegates wait for the next event', () => {
    const calls: string[] = [];
    const field = new Field();
    const late = { ontap: () => calls.push('late') };
    // The delegate is added while the event is on its way, so the handlers must be taken from a
    // list fixed before the first one runs.
    field.addEventDelegate({ ontap: () => field.addEventDelegate(late) });
    field.addEventDelegate({
      ontap(event: any) {
        calls.push('last');
        // In the first event this is false, so only the fixed list keeps late out. In the second
        // it is true, and late, registered by now, is not reached.
        event.stopImmediatePropagation(calls.length > 1);
      },
    });
    field._handleEvent(createEvent('tap'));
    field._handleEvent(createEvent('tap'));
    expect(calls).toEqual(['last', 'last']);
  });
});

describe('custom data', () => {
  it('can be given as plain records', () => {
    const field = new Field({ customData: [{ key: 'a', value: 1 }] });
    expect(field.data('a')).toBe(1);

    const fatal = vi.spyOn(Log, 'fatal').mockImplementation(() => {});
    // An empty record says nothing about which class to create for an aggregation of general
    // elements, so creation fails loudly.
    expect(() => new Field({ dependents: {} })).toThrow("Don't know how to create");
    expect(fatal).toHaveBeenCalledOnce();
  });

  it('is set, read and removed by its key', () => {
    const field = new Field({ customData: new CustomData({ key: 'a', value: 1 }) });
    const invalidate = vi.spyOn(field, 'invalidate');
    // The null for 'c' means removal and is harmless though there is no such key. Nothing here is
    // written to the document, so no rendering is asked for.
    field.data({ b: 2, c: null }).data('a', { x: 1 });
    expect(invalidate).not.toHaveBeenCalled();
    // The third argument writes the value to the document, which does need a rendering.
    field.data('shown', 'yes', true);
    expect(invalidate).toHaveBeenCalled();
    expect(field.data()).toEqual({ a: { x: 1 }, b: 2, shown: 'yes' });
    expect([field.data('b', null).data('b'), field.data('none')]).toEqual([null, null]);

    field.destroy();
    // Writing to a destroyed element logs an error but still returns it for chaining. Reading
    // gives null and logs nothing, hence two errors.
    expect([field.data('x', 1), field.data({ x: 1 }), field.data('x')]).toEqual([
      field,
      field,
      null,
    ]);
    expect(error.mock.calls.map((call: unknown[]) => call[0])).toEqual(
      Array(2).fill(
        `[FUTURE FATAL] Cannot create custom data on an already destroyed element '${field}'`,
      ),
    );
  });

  // The group marker is the one name allowed under the reserved prefix, and its value is reduced
  // to true or false: ' X ' counts as x after trimming and regardless of case, 'yes' does not. The
  // prefix is also refused in capitals.
  it.each([
    ['title', 'x', { key: 'data-title', value: 'x' }],
    ['kaw-ui-fastnavgroup', ' X ', { key: 'data-kaw-ui-fastnavgroup', value: 'true' }],
    ['kaw-ui-fastnavgroup', 'yes', { key: 'data-kaw-ui-fastnavgroup', value: 'false' }],
    ['title', 5, 'the value is not a string'],
    ['a:b', 'x', 'must be a valid kaw.ui.core.ID without any colon'],
    ['kaw-ui-own', 'x', "may not start with 'kaw-ui'"],
    ['KAW-UI', 'x', "may not start with 'kaw-ui'"],
  ])('%s with the value %s reaches the document as it may', (key, value, expected) => {
    const data = new CustomData({ key, value, writeToDom: true });
    const attribute = data._checkWriteToDom(new Field());
    // In the table a text stands for a refusal and is part of the logged message; a record is the
    // attribute to write.
    if (typeof expected === 'string') {
      expect(attribute).toBeNull();
      expect(error.mock.calls[0][0]).toContain(expected);
    } else {
      expect(attribute).toEqual(expected);
    }
    expect(data.setWriteToDom(false)._checkWriteToDom(new Field())).toBeNull();
  });
});

describe('the node of a destroyed element', () => {
  let field: any;

  beforeEach(() => {
    field = new Field('f', { fields: [new Field('g')] });
    // The parent matters: it is the one whose rendering would later clear away the node of a
    // destroyed child.
    new Field('form', { fields: [field] });
    show(field);
    const part = document.createElement('i');
    part.id = 'f-icon';
    field.getDomRef().setAttribute('data-kaw-ui-preserve', 'f');
    field.getDomRef().append(part);
  });

  // Without an argument the nodes wait for the parent's rendering under changed ids, so that a
  // successor can use the old ones. With true nothing will be rendered, so they go at once.
  it.each([
    [undefined, ['kaw-ui-destroyed-f', 'kaw-ui-destroyed-g', 'kaw-ui-destroyed-f-icon']],
    ['KeepDom', ['f', 'g', 'f-icon']],
    [true, []],
  ])('goes, or gives up its ids, or stays: %s', (argument, ids) => {
    field.destroy(argument);
    const nodes = [...document.querySelectorAll('[id]')];
    expect(nodes.map((node) => node.id)).toEqual(ids);
    expect(document.querySelector('[data-kaw-ui-preserve]')).toBeNull();
  });

  it('goes when nobody is there to render', () => {
    const node = field.getDomRef();
    // Without a parent no rendering would ever remove the node, so destroy has to do it directly.
    field.getParent().removeField(field);
    field.destroy();
    expect(node.isConnected).toBe(false);
  });

  it('goes at once from the static area: its parent is rendered elsewhere', () => {
    const popup = new Field('popup');
    new Field('owner').addDependent(popup);
    // The node stands in the static area and not inside that of the owner, so a rendering of the
    // owner would not reach it.
    const area = StaticArea.getDomRef();
    show(popup, area);
    popup.destroy();
    expect(area.childElementCount).toBe(0);
  });
});

describe('focus', () => {
  let form: any;
  const fieldOf = (id: string): any => Element.getElementById(id);
  const focused = () => document.activeElement!.id;

  beforeEach(() => {
    // Builds groups such as 'a' with the fields 'a1' and 'a2'. The focus starts on 'a2', the last
    // of its group.
    const group = (name: string) =>
      new Field(name, { fields: [1, 2].map((index) => new Field(name + index)) });
    form = new Field('form', { fields: [group('a'), group('b')] });
    show(form);
    fieldOf('a2').focus();
    expect(focused()).toBe('a2');
  });

  it.each<[string, string, () => void]>([
    ['a hidden field', 'a1', () => fieldOf('a2').setVisible(false)],
    [
      'a hidden field whose neighbour follows',
      'b1',
      () => {
        // With both fields of the first group hidden, no neighbour is left there, and the search
        // goes on into the next group.
        fieldOf('a2').setVisible(false);
        fieldOf('a1').setVisible(false);
      },
    ],
    [
      'a field that is replaced',
      'kaw-ui-destroyed-a2',
      () => {
        // The old node keeps the focus under its changed id, because a new field with the id 'a2'
        // is there to take it over when it is rendered.
        fieldOf('a2').destroy();
        fieldOf('a').addField(new Field('a2'));
      },
    ],
    ['a removed field', 'a1', () => fieldOf('a').removeField(fieldOf('a2'))],
    ['a removed group', 'b1', () => form.removeField(0)],
    ['a group whose fields all go', 'b1', () => fieldOf('a').destroyFields()],
    ['a field that moves', 'a2', () => fieldOf('b').addField(fieldOf('a2'))],
    ['a field hidden quietly', 'a2', () => fieldOf('a2').setProperty('visible', false, true)],
  ])('of %s goes to %s before the next rendering', async (_name, neighbour, change) => {
    // The change itself may leave the focus in place; it is moved in the work that the flush waits
    // for.
    change();
    await platform.flush();
    expect(focused()).toBe(neighbour);
  });

  it('stays where somebody else has put it meanwhile', async () => {
    fieldOf('a2').setVisible(false);
    // The move planned for the hidden field must notice that the focus has left it and give way.
    fieldOf('b2').focus();
    await platform.flush();
    expect(focused()).toBe('b2');
  });

  it('asked for a field that can not take it goes to the next one', async () => {
    // A disabled input ignores focus(), so a later step has to find the next field that can take
    // it.
    fieldOf('b1').getDomRef().disabled = true;
    fieldOf('b1').focus();
    await platform.flush();
    expect(focused()).toBe('b2');
  });

  it('is possible unless the field is out of sight or covered; without layout nobody knows', () => {
    const field = fieldOf('a1');
    expect(field.isFocusable()).toBe(true);

    const boxes = vi.spyOn(Geometry, 'boxOf');
    vi.spyOn(Geometry, 'windowSize').mockReturnValue({ width: 100, height: 100 });
    // The window ends at 100, so a box that starts at 200 is wholly out of sight.
    boxes.mockReturnValue({ x: 200, y: 0, width: 50, height: 50 });
    expect(field.isFocusable()).toBe(false);

    // This box reaches from 80 to 130, of which 80 to 100 is visible. The point to test is the
    // middle of the visible part: 90 across and 25 down.
    boxes.mockReturnValue({ x: 80, y: 0, width: 50, height: 50 });
    const layer = document.createElement('div');
    layer.className = 'kawUiBlockLayer';
    // The list is ordered from the top down, so a layer behind the field does no harm, while one
    // in front covers it.
    const elementsFromPoint = vi.fn(() => [field.getDomRef(), layer]);
    Object.assign(document, { elementsFromPoint });
    expect(field.isFocusable()).toBe(true);
    expect(elementsFromPoint).toHaveBeenCalledWith(90, 25);
    elementsFromPoint.mockReturnValue([layer, field.getDomRef()]);
    expect(field.isFocusable()).toBe(false);
    delete (document as any).elementsFromPoint;
  });
});
