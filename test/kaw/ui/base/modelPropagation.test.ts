/*
 * Checks how models, binding contexts and propagation listeners travel down a tree of managed
 * objects, and when bindings are made, kept or dropped on the way. Before each test a fresh chain
 * of root, branch and leaf is built without a model; tests then set models or contexts high up and
 * read properties further down. Spies on updateBindings and invalidate show where work must not
 * happen or must happen once. Later tests cover bindings from constructor settings, templates and
 * factories, and composite values.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Log from '../../../../src/kaw/base/Log.ts';
import { declareClass } from '../../../../src/kaw/ui/base/declareClass.ts';
import { ManagedObject } from '../../../../src/kaw/ui/base/ManagedObject.ts';
import { JSONModel } from '../../../../src/kaw/ui/model/json/JSONModel.ts';

/**
 * Children in nodes are held by the node itself, while shown passes them on to the nodes of
 * whatever getInner returns. Only nodes is bindable, which gives bindNodes and unbindNodes.
 */
class Node extends ManagedObject {
  static {
    declareClass(this, 'test.Node', {
      metadata: {
        properties: { text: 'string', other: 'string', record: 'object', records: 'object[]' },
        aggregations: {
          nodes: { type: 'test.Node', bindable: true },
          shown: {
            type: 'test.Node',
            forwarding: { getter: 'getInner', aggregation: 'nodes' },
          },
          inner: { type: 'test.Node', multiple: false },
        },
      },
    });
  }
}
const create = (...args: any[]): any => new Node(...args);

let model: JSONModel;
let root: any;
let branch: any;
let leaf: any;

beforeEach(() => {
  // The text at the top and the texts in the list differ, so a result tells which path was
  // resolved: "one" for /text, "a" and "b" for the two entries.
  model = new JSONModel({ text: 'one', list: [{ text: 'a' }, { text: 'b' }] });
  leaf = create('leaf');
  branch = create('branch', { nodes: [leaf] });
  root = create('root', { nodes: [branch] });
});

it('bindings arise by themselves when a model reaches them, and the leaves hear of it first', () => {
  const heard: string[] = [];
  const loose = create('loose');
  // Neither model exists yet; only the binding information is stored, and the bindings follow when
  // a model arrives.
  loose.bindProperty('text', '/text').bindProperty('other', 'named>/text');
  leaf.addNode(loose);
  for (const node of [root, branch, leaf, loose]) {
    node.attachModelContextChange(() => heard.push(node.getId()));
  }

  root.setModel(model);
  // The default model has arrived but "named" has not, so the second property still shows its
  // default.
  expect([loose.getText(), loose.getOther()]).toEqual(['one', '']);
  expect(heard).toEqual(['loose', 'leaf', 'branch', 'root']);
  expect(loose.getModel()).toBe(model);

  branch.setModel(new JSONModel({ text: 'two' }), 'named');
  expect(loose.getOther()).toBe('two');
  // Removing the model ends the binding but keeps its information, hence isBound stays true. The
  // second null changes nothing.
  root.setModel(null).setModel(null);
  expect([loose.getModel(), loose.getBinding('text'), loose.isBound('text')]).toEqual([
    undefined,
    undefined,
    true,
  ]);
  // Root hears of its model being set and removed; the model set on branch does not travel upward.
  expect(heard.filter((id) => id === 'root')).toHaveLength(2);
});

it('what nobody adds to is handed down as it is', () => {
  root.setModel(model);
  // Branch adds nothing of its own, so the very same record is shared instead of copied.
  expect(leaf.oPropagatedProperties).toBe(branch.oPropagatedProperties);
  expect(leaf.oPropagatedProperties.oModels).toEqual({ undefined: model });

  const update = vi.spyOn(leaf, 'updateBindings');
  // Even a repeated full propagation must not touch bindings when what arrives is unchanged.
  branch.propagateProperties(true);
  expect(update).not.toHaveBeenCalled();
  create().setModel(new JSONModel()).addNode(branch);
  expect(update).toHaveBeenCalledOnce();
});

it('a child keeps its bindings when it moves, also by way of nowhere, and loses them outside', async () => {
  root.setModel(model);
  leaf.bindProperty('text', '/text');
  const binding = leaf.getBinding('text');
  // Adding to another parent moves the node directly, without an explicit removal.
  root.addNode(leaf);
  root.removeNode(leaf);
  expect(leaf.getModel()).toBeUndefined();
  // The model is gone immediately after the removal, but the binding is not dropped at once.
  // Coming back before the microtask below lets the same binding instance survive.
  branch.addNode(leaf);
  await Promise.resolve();
  expect([leaf.getBinding('text'), leaf.getModel()]).toEqual([binding, model]);

  branch.removeNode(leaf);
  create().addNode(leaf);
  await Promise.resolve();
  // Dropping the binding does not reset the property, so the last value remains.
  expect([leaf.getModel(), leaf.getBinding('text'), leaf.getText()]).toEqual([
    undefined,
    undefined,
    'one',
  ]);
});

it('contexts are inherited, replaced, and hidden by null', () => {
  root.setModel(model).setBindingContext(model.getContext('/list/0'));
  leaf.bindProperty('text', 'text');
  expect(leaf.getText()).toBe('a');

  branch.setBindingContext(model.getContext('/list/1'));
  expect(leaf.getText()).toBe('b');
  // Null is a value of its own and blocks the inherited context; undefined removes the own
  // setting, so that root's /list/0 applies again.
  branch.setBindingContext(null);
  expect(leaf.getBindingContext()).toBeNull();
  branch.setBindingContext(undefined);
  expect(leaf.getText()).toBe('a');

  branch.bindElement('/list/1');
  // The element binding counts for the children, which see /list/1, while the context that branch
  // itself inherits stays at /list/0.
  expect([leaf.getText(), branch._getBindingContext().getPath()]).toEqual(['b', '/list/0']);
  branch.unbindElement();
  expect(leaf.getText()).toBe('a');
});

it('what an object binding had found ends for everything below when it leads nowhere any more', () => {
  root.setModel(model).bindElement('/list/0');
  leaf.bindProperty('text', 'text');
  // A relative path with no context to start from resolves to nothing, and the old result must not
  // linger in the leaf.
  root.bindElement('nowhere');
  expect([leaf.getText(), leaf.getBindingContext()]).toEqual(['', undefined]);

  root.bindElement('/list/0');
  leaf.setModel(new JSONModel({ list: [{ text: 'own' }] }));
  // The context found by root carries its path over to the leaf's own model: /list/0 plus text
  // gives "own" there.
  expect(leaf.getText()).toBe('own');
  // The leaf keeps its own model, yet the context came from root and ends with root's model.
  root.setModel(null);
  expect([leaf.getText(), leaf.getBindingContext()]).toEqual(['', undefined]);
});

it('everything below an object with a binding of its own follows it to another parent, once', () => {
  root.setModel(model).setModel(model, 'named').setBindingContext(model.getContext('/'));
  branch.bindElement('list');
  leaf.bindProperty('text', 'named>/text');
  const elsewhere = create().setModel(model);
  const update = vi.spyOn(leaf, 'updateBindings');

  // The new parent offers the default model but neither "named" nor a context. Both losses must
  // reach the leaf in a single update.
  elsewhere.addNode(branch);
  expect([leaf.getModel('named'), leaf.getBinding('text')]).toEqual([undefined, undefined]);
  expect(update).toHaveBeenCalledOnce();
});

it('settings bring models before what is bound to them', () => {
  // The bound settings stand before models here, so the order in the record must not matter.
  const node = create({
    text: '{text}',
    other: '{m>/text}',
    nodes: { path: '/list', template: create({ text: '{text}' }) },
    objectBindings: { undefined: { path: '/list/1' } },
    models: { undefined: model, m: model },
  });
  expect([node.getText(), node.getOther()]).toEqual(['b', 'one']);
  expect(node.getNodes().map((child: any) => child.getText())).toEqual(['a', 'b']);
  expect(
    create({
      models: model,
      bindingContexts: model.getContext('/list/0'),
      text: '{text}',
    }).getText(),
  ).toBe('a');
});

it('a record serves as many bindings as the caller likes', () => {
  // Both objects get this same record. If a binding stored its state in it, the second would
  // disturb the first, and destroying a could end the binding of b.
  const info = { path: 'text' };
  const [a, b] = [0, 1].map((index) =>
    create({ models: model, bindingContexts: model.getContext(`/list/${index}`), text: info }),
  );
  model.setProperty('/list/0/text', 'A');
  model.setProperty('/list/1/text', 'B');
  expect([a.getText(), b.getText()]).toEqual(['A', 'B']);
  a.destroy();
  model.setProperty('/list/1/text', 'C');
  expect(b.getText()).toBe('C');
});

it('aggregations can be left out, also for children that come from elsewhere', () => {
  branch.mSkipPropagation.nodes = true;
  root.setModel(model).addNode(create('late'));
  // This child already has the model from root and must lose it on entering an aggregation that is
  // left out of propagation.
  branch.addNode(root.getNodes()[1]);
  expect(branch.getNodes().map((node: any) => node.getModel())).toEqual([undefined, undefined]);
});

it('a text from outside may name any model, there or not', () => {
  // Every plain object inherits a member called constructor, so a careless lookup by name would
  // find a function instead of no model.
  const node = create({ models: model, text: '{constructor>/text}' });
  expect(node.getText()).toBe('');
  expect(node.setModel(model, 'constructor').getText()).toBe('one');
});

it('records that change in place reach the property with the next check of the model', () => {
  const data = { record: { a: 1 }, records: [{ a: 1 }] };
  const node = create({ models: new JSONModel(data), record: '{/record}', records: '{/records}' });
  const invalidate = vi.spyOn(node, 'invalidate');

  // The object reference stays the same, so the change shows only when contents are compared.
  data.record.a = 2;
  node.getModel().checkUpdate();
  expect(invalidate).toHaveBeenCalledTimes(1);
  data.records[0].a = 2;
  node.getModel().checkUpdate();
  node.getModel().checkUpdate();
  // One more for the changed array entry; the second check finds nothing new and adds none.
  expect(invalidate).toHaveBeenCalledTimes(2);
});

it('children that another object holds get what the declaring object has', () => {
  const inner = create();
  const outer = create({ inner });
  outer.getInner = () => inner;
  inner.setModel(new JSONModel(), 'private');
  // The leaf ends up among the children of inner but follows outer, so it sees both models set
  // there and not the private one.
  outer.addShown(leaf).setModel(model).setModel(model, 'late');
  expect([leaf.getModel(), leaf.getModel('late'), leaf.getModel('private')]).toEqual([
    model,
    model,
    undefined,
  ]);
});

it('propagation listeners are called with every object that they reach', () => {
  const reached: string[] = [];
  const listener = (node: ManagedObject) => reached.push(node.getId());
  const update = vi.spyOn(leaf, 'updateBindings');
  root.addPropagationListener(listener);
  expect(reached).toEqual(['leaf', 'branch', 'root']);
  // Adding a listener changes no models, so bindings are left alone.
  expect(update).not.toHaveBeenCalled();

  root.setModel(model, 'm');
  // A model change alone does not call the listeners again; a newly added child does.
  expect(reached).toHaveLength(3);
  leaf.addNode(create('new'));
  expect(reached.at(-1)).toBe('new');
  root.removePropagationListener(listener);
  leaf.addNode(create('later'));
  expect(reached.at(-1)).toBe('new');
});

describe('templates', () => {
  const warning = () => vi.spyOn(Log, 'warning').mockImplementation(() => {});

  beforeEach(() => {
    root.setModel(model);
  });

  it('stay alive while nobody says who owns them, and may come back', () => {
    const warn = warning();
    const template = create('template', { text: '{text}' });
    // Without templateShareable the ownership is open, so unbinding only marks the template as a
    // candidate for destruction.
    leaf.bindNodes('/list', template).unbindNodes();
    expect([leaf.getNodes(), template.isDestroyed(), template._kawui_candidateForDestroy]).toEqual([
      [],
      false,
      true,
    ]);
    // Using a marked template again clears the mark and logs a warning.
    leaf.bindNodes('/list', template);
    expect(warn).toHaveBeenCalledOnce();
    expect(template._kawui_candidateForDestroy).toBeUndefined();
  });

  it.each([
    [true, false],
    [false, true],
  ])('with templateShareable %s are destroyed: %s', (templateShareable, isDestroyed) => {
    const template = create({ text: '{text}' });
    const bind = () => leaf.bindNodes({ path: '/list', template, templateShareable });
    bind();
    // Binding again with the same template must still yield both children, also when the template
    // is not shareable.
    bind();
    expect(leaf.getNodes().map((node: any) => node.getText())).toEqual(['a', 'b']);
    leaf.destroy();
    expect(template.isDestroyed()).toBe(isDestroyed);
  });

  it('and factories make children for the owner of the bound object', () => {
    const owned: any = ManagedObject.runWithOwner(() => create(), 'app');
    const factory = vi.fn((id: string) => create(id));
    owned.setModel(model).bindNodes('/list', factory);
    // The stored information is used for a second binding: two entries bound twice make four
    // factory calls, so the factory must not run twice per child.
    const info = owned.getBindingInfo('nodes');
    owned.bindNodes({ path: '/list', factory: info.factory });
    // The children are created after runWithOwner has ended and still belong to the owner of the
    // bound object.
    expect(owned.getNodes().map(ManagedObject.getOwnerIdFor)).toEqual(['app', 'app']);
    expect(factory).toHaveBeenCalledTimes(4);
    expect(() => leaf.bindNodes('/list')).toThrow(
      'Missing template or factory function for aggregation nodes of test.Node#leaf !',
    );
    // The failed call leaves nothing behind that a later model could turn into a binding.
    expect(leaf.setModel(model).getBinding('nodes')).toBeUndefined();
  });
});

it('fixed values need no model', () => {
  const parts = [{ value: 'a' }, { value: 2, formatter: (value: number) => value + 1 }];
  leaf.bindProperty('text', { parts });
  leaf.bindProperty('other', { parts, formatter: (a: string, b: number) => `${b}-${a}` });
  // The second part is formatted first, 2 to 3. Without an outer formatter the parts are joined by
  // a space; with one, it receives "a" and 3.
  expect([leaf.getText(), leaf.getOther()]).toEqual(['a 3', '3-a']);
  // Plain unbinding resets the property to its default; true keeps the current value.
  leaf.unbindProperty('text').unbindProperty('other', true);
  expect([leaf.getText(), leaf.getOther()]).toEqual(['', '3-a']);
});
