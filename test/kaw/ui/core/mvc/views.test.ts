/*
 * Builds views and fragments from XML or code and checks the controls, controllers and log entries
 * that come out. Modules and XML files are registered or served under fresh names first, then a
 * view is created and its content read back, mostly as a list of texts. Providers and
 * preprocessors are static state shared by the tests, which is why they are reset after each one.
 * Where rendering matters, the view is placed in the page and the platform is flushed before the
 * DOM is read.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { Button } from '../../../../../src/kaw/m/Button.ts';
import type { Label } from '../../../../../src/kaw/m/Label.ts';
import { Text } from '../../../../../src/kaw/m/Text.ts';
import { VBox } from '../../../../../src/kaw/m/VBox.ts';
import { Element } from '../../../../../src/kaw/ui/core/Element.ts';
import ExtensionPoint, {
  type ExtensionPointEntry,
} from '../../../../../src/kaw/ui/core/ExtensionPoint.ts';
import { Fragment } from '../../../../../src/kaw/ui/core/Fragment.ts';
import { Controller } from '../../../../../src/kaw/ui/core/mvc/Controller.ts';
import { ControllerExtension } from '../../../../../src/kaw/ui/core/mvc/ControllerExtension.ts';
import ControllerExtensionProvider from '../../../../../src/kaw/ui/core/mvc/ControllerExtensionProvider.ts';
import { View } from '../../../../../src/kaw/ui/core/mvc/View.ts';
import { XMLView } from '../../../../../src/kaw/ui/core/mvc/XMLView.ts';
import type { Stashable } from '../../../../../src/kaw/ui/core/StashedControlSupport.ts';
import XMLTemplateProcessor from '../../../../../src/kaw/ui/core/XMLTemplateProcessor.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { platform } from '../../../../support/platform.ts';
import {
  create,
  createView,
  defineComponent,
  defineModule,
  logged,
  NAMESPACES,
  newName,
  place,
  serve,
  viewText,
} from '../component/apps.ts';

const textsOf = (controls: Element[]) => controls.map((control) => (control as Text).getText());

/**
 * Registers a controller class as a module and returns its name, ready for a controllerName
 * attribute. The fresh name keeps the controllers of different tests apart.
 */
function defineController(members: object): string {
  const name = newName();
  defineModule(name, Controller.extend(name, members), '.controller');
  return name;
}

// These registrations sit on the classes, not on a view, so without the reset they would also act
// on views of later tests.
afterEach(() => {
  ExtensionPoint.registerExtensionProvider(null);
  ControllerExtensionProvider.registerExtensionProvider(null);
  delete View._mPreprocessors.XML;
});

describe('reading XML', () => {
  it('makes values, bindings, templates, associations, data and handlers of attributes', async () => {
    const onPress = vi.fn();
    const controllerName = defineController({ onPress, shout: (text: string) => `${text}!` });
    // String.raw keeps the backslashes. A normal template literal would turn \{b\} into {b}, and
    // the attribute would then look like a binding instead of the plain text 'a {b}'.
    const view = await createView(
      String.raw`<Label id="label" labelFor="button" text="a \{b\}" required="true" class="x y"/>
      <Button id="button" press=".onPress" binding="{/0}" tooltip="{name}" data:key="k" xmlns:data="kaw.ui.core.CustomData"/>
      <VBox id="box" items="{/}"><items><Text text="{path: 'name', formatter: '.shout'}"/></items></VBox>`,
      { id: 'v', models: new JSONModel([{ name: 'A' }, { name: 'B' }]) },
      `controllerName="${controllerName}" height="2rem"`,
    );
    const [label, button] = [view.byId<Label>('label')!, view.byId<Button>('button')!];
    button.firePress();

    // The association is written as 'button' but must come back as 'v--button': ids inside the
    // view get its id as prefix, and so must references to them.
    expect([
      label.getText(),
      label.getRequired(),
      label.getLabelFor(),
      label.hasStyleClass('y'),
    ]).toEqual(['a {b}', true, 'v--button', true]);
    // The tooltip 'A' depends on two attributes: binding="{/0}" sets the context to the first
    // entry, and the relative {name} is resolved against it.
    expect([button.getTooltip(), button.data('key'), view.getHeight()]).toEqual(['A', 'k', '2rem']);
    // Comparing the list of contexts checks two things: the handler ran exactly once, and 'this'
    // was the controller.
    expect(onPress.mock.contexts).toEqual([view.getController()]);
    expect([textsOf(view.byId<VBox>('box')!.getItems()), logged]).toEqual([['A!', 'B!'], []]);
  });

  it('asks for the second class only when the first control is made', async () => {
    const name = newName();
    const made: string[] = [];
    // Runs once for each control made from a subclass of Base and records whether the file of
    // Second had been requested by then. The first control must find no such request; the second
    // can't exist without one, hence 'first' and 'late'.
    const init = () =>
      void made.push(
        platform.network.requests.filter(({ url }) => url.includes('Second')).length
          ? 'late'
          : 'first',
      );
    // Base is defined directly, so only First and Second have to come over the network.
    defineModule(`${name}.Base`, Text.extend(`${name}.Base`, { init }));
    for (const tag of ['First', 'Second']) {
      serve(
        name,
        `/${tag}.js`,
        `kaw.ui.define(['./Base'], (Base) => Base.extend('${name}.${tag}'))`,
      );
    }
    const view = await createView(
      '<a:First text="1"/><Text text="2"/><a:Second text="3"/>',
      {},
      `xmlns:a="${name}"`,
    );
    expect([textsOf(view.getContent()), made]).toEqual([
      ['1', '2', '3'],
      ['first', 'late'],
    ]);
  });

  it('lets an inner required name hide an outer one', async () => {
    defineModule('required.outer', { say: () => 'outer' });
    defineModule('required.inner', { say: () => 'inner' });
    const text = `text="{path: '/', formatter: 'F.say'}"`;
    // Both texts use the same formatter name. The first has a core:require of its own, which
    // covers that element alone; the sibling after it sees the F of the view's root again.
    const view = await createView(
      `<Text core:require="{F: 'required/inner'}" ${text}/><Text ${text}/>`,
      { models: new JSONModel({}) },
      `core:require="{F: 'required/outer'}"`,
    );
    expect(textsOf(view.getContent())).toEqual(['inner', 'outer']);
  });

  it.each([
    [`<Text core:require="{'1a': 'b'}"/>`, "invalid identifier: '1a' on Node: Text"],
    [`<Text core:require="{a: ''}"/>`, "invalid value '' under key 'a'"],
    ['<Nothing/>', 'Nothing'],
    ['<MessageToast/>', 'no class of managed objects'],
    ['<VBox items="plain"/>', 'at <VBox>'],
    ['<Text><Text/></Text>', 'without default aggregation'],
    ['<Text', 'cannot be parsed'],
  ])('fails for %s and leaves nothing behind', async (content, message) => {
    // The text with the id 'a' comes before the faulty markup, so in the cases that parse there is
    // a control that could be left over. Both the view and 'v--a' must be gone after the
    // rejection, or their ids would stay taken.
    await expect(createView(`<Text id="a"/>${content}`, { id: 'v' })).rejects.toThrow(message);
    expect(['v', 'v--a'].map((id) => Element.getElementById(id))).toEqual([undefined, undefined]);
  });

  it('only logs faulty settings in a view of the older factory', async () => {
    const view: View = kaw.ui.view({
      type: 'XML',
      async: true,
      viewContent: viewText('<VBox items="plain"/>'),
    });
    // The same markup makes createView reject in the cases above. Here the promise resolves and
    // the VBox is kept as the single content.
    expect((await view.loaded()).getContent()).toHaveLength(1);
    view.destroy();
  });

  it.each([false, true])('nests views and fragments, with async %s', async (async) => {
    const name = newName();
    const onPress = vi.fn();
    serve(name, '/Inner.view.xml', viewText('<Text id="t"/>'));
    serve(name, '/Part.fragment.xml', `<Button ${NAMESPACES} id="b" press=".onPress"/>`);
    // The same fragment is used twice. Without an id its button becomes 'v--b', with the id 'f' it
    // becomes 'v--f--b'; two uses without an id would give the same id twice.
    const viewContent = viewText(`<mvc:XMLView id="i" viewName="${name}.Inner"/>
      <core:Fragment fragmentName="${name}.Part"/><core:Fragment id="f" fragmentName="${name}.Part"/>`);
    const view = new XMLView('v', {
      viewContent,
      async,
      controller: Object.assign(new Controller(), { onPress }),
    });
    await view.loaded();
    view.byId<Button>('f--b')?.firePress();

    // The fragments themselves don't appear among the elements, only their buttons do. The text of
    // the inner view carries both prefixes, 'v--i--t'.
    expect(
      view
        .findElements(true)
        .map((each) => each.getId())
        .sort(),
    ).toEqual(['v--b', 'v--f--b', 'v--i', 'v--i--t']);
    expect(onPress).toHaveBeenCalledTimes(1);
    view.destroy();
  });

  it('makes a stashed control in its place when it is asked for', async () => {
    const view = await createView(
      '<VBox id="box"><Text id="s" stashed="true" text="1"/><Text text="2"/></VBox>',
    );
    const texts = () => textsOf(view.byId<VBox>('box')!.getItems());
    // The stashed control already holds its place in the aggregation, but its text reads as empty
    // until it is unstashed. That keeps the later one at the second position before and after.
    expect(texts()).toEqual(['', '2']);
    await view.byId<Text & Stashable>('s')!.unstash(true);
    expect(texts()).toEqual(['1', '2']);
  });

  // Without a provider the default content is used, and the point 'last', having none, adds
  // nothing. A working provider replaces the default. If the provider can't be loaded, even the
  // default is left out and two complaints are logged.
  it.each([
    [undefined, ['1', 'default', '2'], 0],
    ['providers/good', ['1', 'point', '2', 'last'], 0],
    ['providers/missing', ['1', '2'], 2],
  ])('fills extension points with the provider %s', async (provider, texts, complaints) => {
    // Inserting at the given index matters: it puts 'point' between '1' and '2' rather than at the
    // end.
    const applyExtensionPoint = ({
      targetControl,
      aggregationName,
      index,
      name,
    }: ExtensionPointEntry) =>
      targetControl?.insertAggregation(aggregationName, new Text({ text: name }), index);
    if (provider === 'providers/good') {
      defineModule(provider, { applyExtensionPoint });
    }
    ExtensionPoint.registerExtensionProvider(() => provider);
    const view = await createView(
      `<Text text="1"/><core:ExtensionPoint name="point"><Text text="default"/></core:ExtensionPoint>
      <Text text="2"/><core:ExtensionPoint name="last"/>`,
    );
    expect([
      textsOf(view.getContent()),
      logged.filter((text) => text.includes('point')).length,
    ]).toEqual([texts, complaints]);
  });

  it('maps bindings to their models', () => {
    const map = XMLTemplateProcessor._calculatedModelMapping;
    // The name 'a' is mapped twice, and the later path '/z' wins over '/x'.
    expect(map('{a>/x},{b>/y},{a>/z}')).toMatchObject({ a: { path: '/z' }, b: { path: '/y' } });
    expect(() => map('{a>/x};{b>/y}')).toThrow("Missing delimiter ','");
  });
});

describe('rendering an XML view', () => {
  it('writes markup around its controls, without script, and follows its content', async () => {
    const view = place(
      await createView(
        `<h:p onclick="x()" style="color: red">a<Text text="b"/></h:p><h:script>x()</h:script><VBox><h:b>c<Text text="d"/></h:b></VBox>`,
      ),
    );
    await platform.flush();
    const root = view.getDomRef()!;
    // The paragraph keeps its style but loses onclick. The script is dropped along with its text,
    // as otherwise 'x()' would turn up in the text of the root.
    expect([
      root.querySelector('p')?.getAttributeNames(),
      root.querySelector('b')?.textContent,
      root.textContent,
    ]).toEqual([['style'], 'cd', 'abcd']);

    view.addContent(new Text({ text: 'e' }));
    await platform.flush();
    expect(view.getDomRef()?.textContent).toBe('abcde');

    // The index counts controls, not pieces of markup. Position 0 is therefore just before the
    // text 'b', inside the paragraph and after its letter 'a', which gives 'a0b'.
    view.insertContent(new Text({ text: '0' }), 0);
    await platform.flush();
    expect([root.querySelector('p')?.textContent, root.textContent]).toEqual(['a0b', 'a0bcde']);
  });

  // The template is repeated for two rows, with markup between its controls. If the rows shared
  // the id 'name', they would clash, so each copy needs ids that differ from the other's.
  it('repeats markup in a template, with ids of its own for each row', async () => {
    const view = await createView(
      '<VBox items="{/}"><HBox><h:b><Text id="name" text="{name}"/></h:b></HBox></VBox>',
      { models: new JSONModel([{ name: 'A' }, { name: 'B' }]) },
    );
    place(view);
    await platform.flush();
    expect(view.getDomRef()?.textContent).toBe('AB');
  });

  it('shows a view inside another again after both were hidden', async () => {
    const name = newName();
    serve(name, '.view.xml', viewText('<Text text="inner "/>'));
    const view = await createView(`<mvc:XMLView viewName="${name}"/><Text text="outer"/>`);
    const box = place(new VBox({ items: view }));
    // The last step is the critical one: the inner view has already been rendered and hidden, and
    // its text must come back with the outer one.
    for (const visible of [true, false, true]) {
      box.setVisible(visible);
      await platform.flush();
    }
    expect(box.getDomRef()?.textContent).toBe('inner outer');
  });

  it('keeps its markup while its parent is hidden, and shows the controls as they are by then', async () => {
    const view = await createView('<h:p><Text id="t" text="old"/></h:p>');
    const box = place(new VBox({ items: view }));
    await platform.flush();
    const paragraph = box.getDomRef()?.querySelector('p');

    // The text changes while nothing of the view is shown. Showing it again must reuse the same
    // paragraph node, which toBe checks by identity, yet display the new text. The query for
    // 'kaw-ui-temporary' makes sure that no helper element stays in the document.
    box.setVisible(false);
    await platform.flush();
    view.byId<Text>('t')?.setText('new');
    box.setVisible(true);
    await platform.flush();
    expect(box.getDomRef()?.querySelector('p')).toBe(paragraph);
    expect([paragraph?.textContent, document.querySelector('[id^=kaw-ui-temporary]')]).toEqual([
      'new',
      null,
    ]);
  });
});

describe('views and their controllers', () => {
  it('applies the customizing of the owner: another view, and extensions around the hooks', async () => {
    const calls: string[] = [];
    const hooksOf = (who: string) => ({
      onInit: () => void calls.push(`+${who}`),
      onExit: () => void calls.push(`-${who}`),
    });
    const member = ControllerExtension.extend(newName(), { ...hooksOf('member'), help() {} });
    const controller = defineController({ ...hooksOf('own'), member });
    defineModule('custom.special', hooksOf('special'), '.controller');
    serve('custom', '/Other.view.xml', viewText('', `controllerName="${controller}"`));
    // The view 'apps.Main' is replaced by 'custom.Other', whose controller is then extended. The
    // key with '#main' applies to the view with that id and takes precedence over the general one:
    // 'custom.general' is never defined here, and still nothing is logged.
    const extensions = {
      'kaw.ui.viewReplacements': { 'apps.Main': { viewName: 'custom.Other', async: false } },
      'kaw.ui.controllerExtensions': {
        [controller]: 'custom.general',
        [`${controller}#main`]: 'custom.special',
      },
    };
    const component = await create(
      defineComponent({
        extends: { extensions },
        rootView: { viewName: 'apps.Main', id: 'main', async: true },
      }),
    );
    // The methods have to be read before the component is destroyed, since that ends the
    // controller as well.
    const methods = ((await component.rootControlLoaded()) as View)
      .getController()!
      .getPublicMethods();
    component.destroy();

    // Start hooks run from the controller outwards to its extensions, exit hooks in exactly the
    // reverse order.
    expect(calls).toEqual(['+own', '+member', '+special', '-special', '-member', '-own']);
    // A method of a member extension is listed under its path, 'member.help', while the member
    // itself is not a method and stays out.
    expect([methods['member.help'], methods.member, logged]).toEqual([
      { reloadNeeded: true },
      undefined,
      [],
    ]);
  });

  it('runs an on-demand preprocessor first, and only for a view that asks', async () => {
    // Appends a letter to the text of the first control, so that the final text shows which
    // preprocessors ran and in which order.
    const append = (text: string) => (root: globalThis.Element) => {
      const first = root.firstElementChild!;
      first.setAttribute('text', first.getAttribute('text') + text);
    };
    XMLView.registerPreprocessor('xml', append('a'));
    XMLView.registerPreprocessor('XML', append('b'), 'XML', false, true);
    // A second on-demand preprocessor is refused with a log entry, so no 'c' ever shows up.
    XMLView.registerPreprocessor('xml', append('c'), false, true);
    const plain = await createView('<Text text=""/>');
    const asking = await createView('<Text text=""/>', {
      preprocessors: { xml: [{ preprocessor: append('d') }, {}] },
      cache: {},
    });

    // The plain view gets only the normal 'a'. The asking view starts with the on-demand 'b', goes
    // on with 'a' and ends with its own 'd', which makes 'bad'.
    expect([plain, asking].flatMap((view) => textsOf(view.getContent()))).toEqual(['a', 'bad']);
    expect(logged).toEqual([expect.stringContaining('only one on-demand')]);
  });

  it('builds a typed view, and gives its copy a controller of its own', async () => {
    const [name, onInit, heard] = [newName(), vi.fn(), vi.fn()];
    const controllerName = defineController({ onInit });
    const members = {
      getControllerName: () => controllerName,
      getAutoPrefixId: () => true,
      createContent: () => new Text('t'),
    };
    defineModule(name, View.extend(name, members));
    const view = await View.create({
      viewName: `module:${name.replace('.', '/')}`,
      height: '1rem',
    });
    // The handler is attached with the original's controller as listener. The copy must not keep
    // that one: its handler has to run on the controller made for the copy, which is why onInit is
    // counted twice.
    const copy = view.attachBeforeExit(heard, view.getController()).clone();
    const controller = copy.getController();

    // Finding 't' through byId shows that the automatic prefix was applied to content created in
    // code.
    expect([copy.byId('t'), copy.getHeight()]).toEqual([copy.getContent()[0], '1rem']);
    copy.destroy();
    expect(heard.mock.contexts[0]).toBe(controller);
    expect(onInit).toHaveBeenCalledTimes(2);
    view.destroy();
  });

  it('gives the copy of a view each handler of its XML once', async () => {
    const onLeave = vi.fn();
    const attributes = `controllerName="${defineController({ onLeave })}" beforeExit=".onLeave"`;
    // Copying the handlers of the original and also reading the XML again would call onLeave
    // twice. The original isn't destroyed here, so the count comes from the copy alone.
    (await createView('', {}, attributes)).clone().destroy();
    expect(onLeave).toHaveBeenCalledTimes(1);
  });

  it('adds the extensions of a provider, and goes on without those of one that fails', async () => {
    // The first call answers with an extension; later calls fail once the rejection is set below.
    const getControllerExtensions = vi.fn().mockResolvedValueOnce([{ say: () => 'provided' }]);
    defineModule(
      'providers.Controllers',
      class {
        getControllerExtensions = getControllerExtensions;
      },
    );
    ControllerExtensionProvider.registerExtensionProvider('providers.Controllers');
    const name = defineController({ say: () => 'own' });
    // Creates a new controller on each call, so the provider is asked anew each time.
    const say = async () => Reflect.get(await Controller.create({ name }), 'say')();

    expect(await say()).toBe('provided');
    getControllerExtensions.mockRejectedValue('down');
    expect([await say(), logged]).toEqual([
      'own',
      [expect.stringContaining("Error 'down' thrown")],
    ]);
  });

  it('loads a fragment into the view, and destroys one that comes after the view has gone', async () => {
    const name = newName();
    serve(name, '.fragment.xml', `<Text ${NAMESPACES} id="t"/>`);
    const view = await createView('', {}, `controllerName="${defineController({})}"`);
    const controller = view.getController()!;
    expect([await controller.loadFragment({ name })]).toEqual(view.getDependents());
    expect(controller.byId('t')).toBe(view.getDependents()[0]);

    // The view is destroyed while the fragment is still on its way. The promise still resolves,
    // but to a destroyed control, so nothing is left that no one owns. With addToDependents off,
    // the view would not have held it either.
    const coming = controller.loadFragment({ name, id: 'late', addToDependents: false });
    view.destroy();
    await platform.flush();
    expect(((await coming) as Text).isDestroyed()).toBe(true);
  });
});

describe('what had no connection at the first try is loaded at the next one', () => {
  const inView = (markup: string) =>
    `<mvc:View xmlns:mvc="kaw.ui.core.mvc" xmlns="kaw.m">${markup}</mvc:View>`;

  it.each([
    ['late', (definition: string) => Fragment.load({ definition })],
    ['view--late', (markup: string) => XMLView.create({ id: 'view', definition: inView(markup) })],
  ])('for %s', async (id, load) => {
    const name = newName();
    const path = name.replace('.', '/');
    const [library, control] = name.split('.');
    const markup = `<${control} id="late" xmlns="${library}"/>`;
    // The first request is answered with 503, and the rejection is awaited before the file is
    // served. The second attempt works only if the failed load isn't remembered and the id 'late'
    // wasn't left registered.
    platform.network.answer(kaw.ui.require.toUrl(`${path}.js`), { status: 503 });
    await expect(load(markup)).rejects.toThrow(path);

    const code = `kaw.ui.define(['kaw/m/Text'], (Text) => Text.extend('${name}', { renderer: {} }))`;
    serve(name, '.js', code);
    await load(markup);
    expect(Element.getElementById(id)).toBeInstanceOf(Text);
  });
});

describe('fragments', () => {
  // The shape of the answer depends on the number of controls: undefined for none, the control
  // itself for one, an array for several.
  it.each([
    ['', undefined],
    ['<Text/>', expect.any(Text)],
    ['<Text/><Text/>', [expect.any(Text), expect.any(Text)]],
  ])('answers the controls of "%s"', async (content, expected) => {
    const definition = `<core:FragmentDefinition ${NAMESPACES}>${content}</core:FragmentDefinition>`;
    expect(await Fragment.load({ definition })).toEqual(expected);
  });

  it('builds a fragment of code under its owner, without a request', async () => {
    const owner = await create(defineComponent());
    kaw.ui.jsfragment('apps.Code', {
      createContent: ({ text }: { text: string }) => new Text({ text }),
    });
    // The object given as controller reaches createContent as its argument, which is where the
    // text 'a' comes from. Running as the owner puts the owner's id on the control.
    const text = (await owner.runAsOwner(() =>
      Fragment.load({ name: 'apps.Code', type: 'JS', controller: { text: 'a' } }),
    )) as Text;
    expect([text.getText(), text._sOwnerId, platform.network.requests]).toEqual([
      'a',
      owner.getId(),
      [],
    ]);
    await expect(Fragment.load({ name: 'apps.Code', type: 'Other' })).rejects.toThrow(
      'No type for the fragment',
    );
  });
});
