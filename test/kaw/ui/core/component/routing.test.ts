/** A user finds their way in an application with routes, while its pages come late or not at all. */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Dialog } from '../../../../../src/kaw/m/Dialog.ts';
import type { NavContainer } from '../../../../../src/kaw/m/NavContainer.ts';
import { ComponentContainer } from '../../../../../src/kaw/ui/core/ComponentContainer.ts';
import ControlBehavior from '../../../../../src/kaw/ui/core/ControlBehavior.ts';
import type { Element } from '../../../../../src/kaw/ui/core/Element.ts';
import type { View } from '../../../../../src/kaw/ui/core/mvc/View.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { press } from '../../../../support/gestures.ts';
import { platform } from '../../../../support/platform.ts';
import { create, defineComponent, later, logged, newName, place, serve, viewText } from './apps.ts';

// The mode is shared by all controls, hence it is set back after each test.
beforeEach(() => ControlBehavior.setAnimationMode('none'));
afterEach(() => ControlBehavior.setAnimationMode('full'));

const PAGES = {
  List: '<Page><Button id="first"/><Button id="second"/></Page>',
  Order: '<Page><Button id="pay"/></Page>',
  Help: '<Page><Button id="call"/></Page>',
};

interface Address {
  newHash: string;
  isNewPlace: boolean;
}

/**
 * Builds a running application: the views are served first, then the component is created and
 * placed, and the router starts last. The settings are spread over the routing defaults, so a test
 * can name another aggregation, and the root can hold any control with the id "pages".
 */
async function start(settings = {}, root = '<NavContainer id="pages"/>') {
  // Differs from the component's own name, because defineComponent draws another one.
  const viewPath = newName();
  serve(viewPath, '/Root.view.xml', viewText(root));
  for (const [name, content] of Object.entries(PAGES)) {
    serve(viewPath, `/${name}.view.xml`, viewText(content));
  }
  const routing = {
    config: {
      routerClass: 'kaw.m.routing.Router',
      viewPath,
      controlId: 'pages',
      controlAggregation: 'pages',
      ...settings,
    },
    routes: [
      { name: 'list', pattern: '', target: 'list' },
      { name: 'order', pattern: 'orders/{id}', target: 'order' },
      { name: 'help', pattern: 'besök', target: 'help' },
    ],
    targets: {
      list: { viewName: 'List', viewId: 'list' },
      order: { viewName: 'Order', viewId: 'order' },
      help: { viewName: 'Help', viewId: 'help' },
    },
  };
  const component = await create(
    defineComponent(
      { rootView: `${viewPath}.Root`, routing },
      { metadata: { interfaces: ['kaw.ui.core.IAsyncContentCreation'] } },
    ),
  );
  place(new ComponentContainer({ component }));
  const router = component.getRouter()!;
  const matched: unknown[] = [];
  const addresses: Address[] = [];
  // Both listeners are attached before the router starts, so nothing it reports is missed.
  router.attachEvent('routeMatched', (event) => matched.push(event.getParameters()));
  router.oHashChanger.attachEvent('hashChanged', (event) =>
    addresses.push(event.getParameters() as Address),
  );
  router.initialize();
  await platform.flush();
  // Drops the match of the start page, so that matched[0] is the first one a test causes itself.
  matched.length = 0;

  const pages = (component.getRootControl() as View).byId<NavContainer>('pages')!;
  const idOf = (view: string, id: string) => component.byId<View>(view)!.createId(id);
  // The call is optional because "pages" may be a control without a current page, such as the VBox
  // of the last test.
  const shown = () => component.getLocalId(pages.getCurrentPage?.()?.getId() ?? '');
  return { viewPath, component, router, pages, matched, addresses, idOf, shown };
}

it('shows no page that arrives when the user has gone on to an unknown address', async () => {
  const { viewPath, router, shown } = await start();
  const [order, deliver] = later<string>();
  // Takes the place of the answer given in start. The response hangs on a promise, so the page
  // stays under way until the test delivers it. Replacing one dot is enough, as a name from
  // newName has just one.
  platform.network.answer(
    kaw.ui.require.toUrl(`${viewPath.replace('.', '/')}/Order.view.xml`),
    () => order.then((body) => ({ body })),
  );
  router.navTo('order', { id: 1 });
  // Fits none of the three patterns, so no other page takes over. The late one must still not
  // appear, and the list stays.
  router.oHashChanger.setHash('nowhere');
  deliver(viewText(PAGES.Order));
  await platform.flush();
  expect(shown()).toBe('list');
});

it('shows what was asked for last, however long other pages take', async () => {
  const { viewPath, router, matched, shown } = await start();
  const [order, deliver] = later<string>();
  platform.network.answer(
    kaw.ui.require.toUrl(`${viewPath.replace('.', '/')}/Order.view.xml`),
    () => order.then((body) => ({ body })),
  );

  router.navTo('order', { id: 1 }).navTo('help');
  // Repeats the check until it holds, while the request for the order page is still open.
  await vi.waitFor(() => expect(shown()).toBe('help'));
  deliver(viewText(PAGES.Order));
  await platform.flush();
  // The overtaken route must not report a match either, not even after its view has arrived.
  expect([shown(), matched]).toEqual(['help', [{ name: 'help', arguments: {} }]]);

  // The slash belongs to the value and must not split the address into a further segment: the id
  // comes back as "a/1". This also shows that the page which came too late can still be opened.
  router.navTo('order', { id: 'a/1' });
  await platform.flush();
  expect([shown(), matched.at(-1)]).toEqual(['order', { name: 'order', arguments: { id: 'a/1' } }]);
});

it.each(['/Order.view.xml', '/Order.controller.js'])(
  'tries again at the next press when %s could not be loaded',
  async (file) => {
    const { viewPath, router, addresses, shown } = await start();
    // Script text for the loader, with the view path written into it. The view names this
    // controller, so a failure of either file keeps the page away.
    const controller = `kaw.ui.define(['kaw/ui/core/mvc/Controller'], (Base) => Base.extend('${viewPath}.Order'))`;
    const view = viewText(PAGES.Order, `controllerName="${viewPath}.Order"`);
    serve(viewPath, '/Order.view.xml', view);
    serve(viewPath, '/Order.controller.js', controller);
    const url = kaw.ui.require.toUrl(viewPath.replace('.', '/') + file);
    // Fails just the file under test; the other one keeps its good answer.
    platform.network.answer(url, { status: 503 });

    router.navTo('order', { id: 1 });
    await platform.flush();
    expect([shown(), logged.at(-1)]).toEqual(['list', 'The route "order" could not be shown']);

    serve(viewPath, file, file.endsWith('js') ? controller : view);
    // The hash is already "orders/1" from the failed attempt, so this call must load again
    // although the address stays the same. That is why just one entry is expected in addresses.
    router.navTo('order', { id: 1 });
    await platform.flush();
    expect([shown(), addresses]).toEqual(['order', [{ newHash: 'orders/1', isNewPlace: true }]]);
  },
);

it.each([false, true])('shows a page whose formatter fails, the first: %s', async (isFirst) => {
  const { viewPath, component, router, pages, matched, addresses, shown } = await start();
  component.setModel(new JSONModel({}));
  // The path "/" gives the formatter the whole model, which is an empty object. It has no filter
  // method, so count throws a TypeError.
  const content = `<Text text="{path: '/', formatter: '.count'}"/>`;
  serve(viewPath, '/Order.view.xml', viewText(content, `controllerName="${viewPath}.Order"`));
  serve(
    viewPath,
    '/Order.controller.js',
    `kaw.ui.define(['kaw/ui/core/mvc/Controller'], (Base) => Base.extend('${viewPath}.Order', {
      count: (rows) => rows.filter(Boolean).length,
    }))`,
  );

  // With the list gone, the order page enters an empty container instead of following another
  // page.
  if (isFirst) {
    pages.removeAllPages();
  }
  router.navTo('order', { id: 1 });
  await platform.flush();
  // The failing formatter stops neither the page nor the match. The id went in as the number 1 and
  // comes back as the string "1", since it is read from the hash.
  expect([shown(), matched]).toEqual(['order', [{ name: 'order', arguments: { id: '1' } }]]);
  expect(component.byId<View>('order')!.getDomRef()).toBeTruthy();
  expect(logged.at(-1)).toContain('order has failed');
  // The order page did appear, so leaving it counts as a new place, unlike leaving a page that
  // never came.
  router.navTo('help');
  expect(addresses.at(-1)).toEqual({ newHash: 'besök', isNewPlace: true });
});

it.each([true, false])(
  'leaves no way back to a page that never came, having failed: %s',
  async (fails) => {
    const { viewPath, router, addresses } = await start();
    // The tag is never closed, so the answer is not well-formed XML and no view can come of it.
    serve(viewPath, '/Order.view.xml', '<View>');
    router.navTo('order', { id: 1 });
    // With the flush, the loading has already failed when the user goes on; without it, the user
    // leaves while the page is still under way. Both must give the same addresses.
    if (fails) {
      await platform.flush();
    }
    router.navTo('help');
    expect(addresses).toEqual([
      { newHash: 'orders/1', isNewPlace: true },
      { newHash: 'besök', isNewPlace: false },
    ]);
    // Lets the pending loading settle before the component is destroyed.
    await platform.flush();
  },
);

// The part from "?" on does not count towards the id, so the first gives "7". "%C3%B6" is "ö" in
// UTF-8, which makes "besök". The third ends in an incomplete escape and cannot be decoded, and
// the last lacks the id its pattern asks for; both must end as unknown addresses, not as
// exceptions.
it.each([
  ['orders/7?state=a/b', { name: 'order', arguments: { id: '7' } }],
  ['bes%C3%B6k', { name: 'help', arguments: {} }],
  ['orders/%E0%A4%A', undefined],
  ['orders', undefined],
])('follows the address "%s"', async (hash, expected) => {
  const { router, matched, shown } = await start();
  router.oHashChanger.replaceHash(hash);
  await platform.flush();
  expect([matched[0], logged]).toEqual([
    expected,
    expected ? [] : [`No route fits the hash "${hash}"`],
  ]);

  // Attached only now, so the first unknown address is logged and this one is not: the count stays
  // at 0 or 1 as before.
  router.attachEvent('bypassed', () => router.getTargets().display('help'));
  router.oHashChanger.replaceHash('elsewhere');
  await platform.flush();
  expect([shown(), logged.length]).toEqual(['help', expected ? 0 : 1]);
});

it('leads back to where the user was, and closes what was open on the page', async () => {
  const { component, router, idOf } = await start();
  // Picks the second button, so that a return to the first one on the page would not pass.
  press(idOf('list', 'second'));
  router.navTo('order', { id: 1 });
  await platform.flush();
  const dialog = new Dialog();
  // Ties the dialog to the order view, so leaving that page is what has to close it.
  component.byId<View>('order')!.addDependent(dialog);
  dialog.open();
  await platform.flush();

  router.navTo('list');
  await platform.flush();
  expect([document.activeElement?.id, dialog.isOpen()]).toEqual([idOf('list', 'second'), false]);
});

it('keeps the order of views that stand side by side', async () => {
  const settings = { controlAggregation: 'items' };
  const { router, pages } = await start(settings, '<VBox id="pages"/>');
  // Not awaited, so both pages load at the same time. They must stand in the order they were asked
  // for, after the list that the start has already shown.
  router.getTargets().display('order');
  await router.getTargets().display('help');
  // A view's name carries its path, as in "apps.a0.Order", of which the last part is compared.
  const names = (pages as Element).findElements().map((view) => (view as View).sViewName);
  expect(names.map((name) => name?.split('.').at(-1))).toEqual(['List', 'Order', 'Help']);
});
