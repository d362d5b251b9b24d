/*
 * Checks what moves or scales the view of a graph: zoom steps, wheel, dragging, redraws and the
 * map, and finally the texts of the tooltips. Sizes and positions of elements are simulated for
 * each test, so the expected numbers follow from a fixed view and from where the scroller stands.
 * Scroll events are sent by hand where the graph has to learn of a new position. Most steps change
 * the graph first and wait for the redraw before they read the DOM.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { CustomListItem } from '../../../../../../src/kaw/m/CustomListItem.ts';
import { Link } from '../../../../../../src/kaw/m/Link.ts';
import { List } from '../../../../../../src/kaw/m/List.ts';
import { ElementAttribute } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/ElementAttribute.ts';
import type { Graph } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Graph.ts';
import { GraphMap } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/GraphMap.ts';
import { Group } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Group.ts';
import { JSONModel } from '../../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { mouse, press, touch } from '../../../../../support/gestures.ts';
import { platform } from '../../../../../support/platform.ts';
import { lines, makeGraph, nodes, show } from './graphs.ts';

/** The view is 400 by 300; the picture moves in it as the scroller does. */
beforeEach(() => {
  const isScroller = (element: Element) => element.id.endsWith('-scroller');
  vi.spyOn(Element.prototype, 'clientWidth', 'get').mockReturnValue(400);
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(300);
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(function (this: Element) {
    // An element outside any scroller finds none, and the defaults leave it at 0.
    const { scrollLeft = 0, scrollTop = 0 } = this.closest('[id$=-scroller]') ?? {};
    return isScroller(this)
      ? new DOMRect(0, 0, 400, 300)
      : new DOMRect(
          -scrollLeft,
          -scrollTop,
          Number(this.getAttribute('width')),
          Number(this.getAttribute('height')),
        );
  });
});

/**
 * Both look the element up at each call, because a redraw can replace it.
 */
const svgOf = (graph: Graph) => graph.getDomRef('networkGraphSvg')!;
const scrollerOf = (graph: Graph) => graph.getDomRef('scroller')!;

/** By 30 pixels. Answers where the scroller is then. */
function drag(scroller: Element, target: Element): number {
  // Starting at 100, the move from 50 to 20 scrolls by 30 to 130. The move after mouseup must no
  // longer count, or the result would be 150.
  scroller.scrollLeft = 100;
  mouse('mousedown', target, { clientX: 50 });
  mouse('mousemove', target, { clientX: 20 });
  mouse('mouseup', target);
  mouse('mousemove', target, { clientX: 0 });
  return scroller.scrollLeft;
}

it('zooms in steps around the pointer, and keeps the level when it is drawn anew', async () => {
  const graph = await show(makeGraph({ nodes: nodes('abcdefgh') }));
  const zoomChanged = vi.fn();
  graph.attachZoomChanged(zoomChanged);
  // The width is taken before any zooming, as the measure for the drawn size further down.
  const [point, width] = [{ x: 300, y: 100 }, graph._iWidth];
  // A positive deltaY goes one step up and a negative one a step down; 0 counts as up, as the last
  // level shows.
  const levels = [1, 1, -1, 0].map((deltaY) => {
    graph._zoom({ deltaY, point });
    return graph._fZoomLevel;
  });
  expect([levels, zoomChanged.mock.calls.length]).toEqual([[1.1, 1.25, 1.1, 1.25], 4]);
  // The place under the pointer stays there while the level changes, save for less than two
  // pixels.
  expect(Math.abs(graph.getCorrectMousePosition(point).x - point.x)).toBeLessThan(2);

  // A level between the steps is allowed. The next step down from 1.7 then leads to 1.5.
  graph._zoom({ zoomLevel: 1.7 });
  graph._zoom({ deltaY: -1 });
  expect(graph._fZoomLevel).toBe(1.5);
  graph._zoom({ zoomLevel: 2 });
  graph.invalidate();
  await platform.flush();
  const svg = svgOf(graph);
  // Zooming doubles the width of the picture but leaves its viewBox alone, so the coordinates
  // inside remain those of level 1.
  expect([svg.getAttribute('width'), svg.getAttribute('viewBox')]).toEqual([
    String(2 * width),
    `0 0 ${width} ${graph._iHeight}`,
  ]);

  graph._fitToScreen();
  expect([
    graph._fZoomLevel,
    svg.classList.contains('kawSuiteUiCommonsNetworkGraphZoomedOut'),
  ]).toEqual([0.25, true]);
});

it('follows the wheel and the mouse, unless these are for something else', async () => {
  const graph = await show(makeGraph({ nodes: nodes('abcdefgh'), enableWheelZoom: false }));
  const scroller = scrollerOf(graph);
  const turn = (init: WheelEventInit) => {
    // The event must be cancelable, or defaultPrevented would stay false whatever the graph does.
    // A negative deltaY of the wheel zooms in, the reverse of the sign that _zoom takes.
    const event = new WheelEvent('wheel', {
      bubbles: true,
      cancelable: true,
      deltaY: -50,
      ...init,
    });
    svgOf(graph).dispatchEvent(event);
    return [event.defaultPrevented, graph._fZoomLevel];
  };
  // With wheel zoom switched off, a plain turn is left to the browser, and one with the control
  // key still zooms. A turn that comes too soon changes no level but is held back from the browser
  // all the same.
  expect([turn({}), turn({ ctrlKey: true }), turn({ ctrlKey: true })]).toEqual([
    [false, 1],
    [true, 1.1],
    // too soon after the last step
    [true, 1.1],
  ]);

  expect([
    drag(scroller, svgOf(graph)),
    drag(scroller, graph.getNodes()[0].getDomRef('wrapper')!),
  ]).toEqual([130, 100]);
});

it('is dragged as far as the mouse goes also where the graph of a new row has taken its place', async () => {
  const template = new CustomListItem({ content: makeGraph({ nodes: nodes('abcdefgh') }) });
  const list = await show(new List({ models: new JSONModel({ rows: [{}] }) }));
  const places: number[] = [];
  // Binding the same path again replaces the row, and with it the graph made from the template.
  // The template is marked as shareable because it is used twice.
  for (const path of ['/rows', '/rows']) {
    list.bindAggregation('items', { path, template, templateShareable: true });
    await platform.flush();
    const [row] = list.getItems() as CustomListItem[];
    const [graph] = row!.getContent() as Graph[];
    // The drawing may come later than the row itself, and there is nothing to drag before it
    // exists.
    await vi.waitUntil(() => svgOf(graph!));
    places.push(drag(scrollerOf(graph!), svgOf(graph!)));
  }
  expect(places).toEqual([130, 130]);
});

it('shows again where the user had scrolled to when its tab has taken it away meanwhile', async () => {
  // An element with at least one rectangle passes for visible, so the graph behaves as if it were
  // on screen.
  vi.spyOn(Element.prototype, 'getClientRects').mockReturnValue([new DOMRect()] as never);
  const graph = await show(makeGraph({ nodes: nodes('abcdefgh') }));
  scrollerOf(graph).scrollLeft = 100;
  // Setting scrollLeft here is followed by the event by hand, from which the graph can note the
  // position.
  scrollerOf(graph).dispatchEvent(new Event('scroll'));
  // With its DOM gone, the graph can't read the old position while it is drawn again, so it has to
  // have remembered it.
  graph.getDomRef()!.remove();
  graph.invalidate();
  await platform.flush();
  expect(scrollerOf(graph).scrollLeft).toBe(100);
});

it('shows in a map what is seen, and scrolls to what is pressed there', async () => {
  const graph = await show(makeGraph({ nodes: nodes('abcdefgh'), lines: lines('ab') }));
  const map = await show(new GraphMap({ graph }));
  await platform.flush();
  const frame = () =>
    ['x', 'width'].map((name) => Number(map.getDomRef('mapNavigator')!.getAttribute(name)));
  // The frame is as wide as the view, 400 at level 1.
  expect(frame()).toEqual([3, 400]);
  // The map draws the nodes too, but an id may occur just once in the document.
  expect(document.querySelectorAll(`[id="${graph.getNodes()[0].getId()}"]`)).toHaveLength(1);

  mouse('mousedown', map.getDomRef('svg'), { clientX: 1000 });
  scrollerOf(graph).dispatchEvent(new Event('scroll'));
  // What is pressed moves to the middle of the view: 1000 less half of 400 is 800. The touch at
  // 600 below leads to 400 in the same way.
  expect([scrollerOf(graph).scrollLeft, frame()]).toEqual([800, [800, 400]]);
  mouse('mouseup', map.getDomRef('svg'));
  touch('touchstart', map.getDomRef('svg'), { x: 1000 });
  touch('touchmove', map.getDomRef('svg'), { x: 600 });
  expect(scrollerOf(graph).scrollLeft).toBe(400);
  graph._zoom({ zoomLevel: 2 });
  // At level 2 the view shows half as much of the graph, 400 / 2 = 200.
  expect(frame()[1]).toBe(200);

  graph.destroy();
  await platform.flush();
  // The map must let go of a graph that is destroyed.
  expect(map.getGraph()).toBeUndefined();
});

it('tells in a tooltip what is known of an element', async () => {
  // This text, like the title {x} below, is given through a setter and must appear with its braces
  // unchanged.
  const link = new Link().setText('{braces}');
  const graph = await show(
    makeGraph({
      nodes: [
        ...nodes('a'),
        ...nodes('b', {
          group: 'g',
          description: 'Much',
          attributes: new ElementAttribute({ label: 'Size', value: '3' }),
          actionLinks: link,
        }),
      ],
      groups: [new Group({ key: 'g', title: 'All', x: 0, y: 0 })],
      lines: lines('ab', { title: 'Way', arrowOrientation: 'ChildOf' }),
    }),
  );
  const [a, b] = graph.getNodes();
  a.setTitle('{x}');
  // The title was changed after the first drawing, so the redraw has to finish before a tooltip is
  // opened.
  await platform.flush();
  const textOf = async (open: () => void) => {
    open();
    await platform.flush();
    // An element's tooltip opens in one of two popovers, so the open one is looked for. It is
    // closed after reading, or the next call could find it instead of its own.
    const popover = [graph._tooltip._getDetails(), graph._tooltip._getTitlePopover()].find((each) =>
      each.isOpen(),
    );
    const texts = popover!
      .getDomRef()!
      .querySelectorAll('.kawMText, .kawMTitle, .kawMSLITitle, .kawMSLITitleOnly, a');
    const found = Array.from(texts, (text) => text.textContent);
    popover!.close();
    await platform.flush();
    return found;
  };
  // A node without a description or attributes shows its title alone.
  expect(await textOf(() => graph._tooltip.openDetail({ item: a }))).toEqual(['{x}']);
  expect(await textOf(() => graph._tooltip.openDetail({ item: b }))).toEqual([
    'Node b',
    'Much',
    'Size',
    '3',
  ]);
  expect(await textOf(() => graph._tooltip.openLinks(b, null))).toEqual(['Links', '{braces}']);
  expect(
    await textOf(() =>
      press(
        graph
          .getLines()[0]
          .getDomRef()!
          .querySelector('.kawSuiteUiCommonsNetworkLineInvisibleWrapper'),
      ),
    ),
  ).toEqual(['Way', '{x}', 'Node b']);
  // The menu of a group lists its title and the nodes in it, so a, which has no group, is left
  // out.
  expect(await textOf(() => press(graph.getGroups()[0].getDomRef('menu')))).toEqual([
    'All',
    'Node b',
  ]);
});
