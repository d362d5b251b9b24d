/*
 * Lays out small graphs in layers and checks both the resulting order of the nodes and the traffic
 * with the worker that computes it. A fake worker takes the place of the global one and is handed
 * out by a fresh pool, so a test can count requests, hold answers back or let them fail. Unless
 * told otherwise, the fake runs the real engine in the same thread, so the places are real ones.
 */
import { afterEach, expect, it, vi } from 'vitest';
import Localization from '../../../../../../../src/kaw/base/i18n/Localization.ts';
import Log from '../../../../../../../src/kaw/base/Log.ts';
import { Graph } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/Graph.ts';
import { Group } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/Group.ts';
import LayeredEngineWrapper from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/layout/LayeredEngineWrapper.ts';
import { ObjectPool } from '../../../../../../../src/kaw/ui/base/ObjectPool.ts';
import layeredEngine, {
  type EngineRequest,
} from '../../../../../../../src/kaw/ui/thirdparty/layeredEngine.ts';
import { key } from '../../../../../../support/gestures.ts';
import { platform } from '../../../../../../support/platform.ts';
import { show } from '../../../../../m/popups/page.ts';
import { lines, nodes } from '../graphs.ts';
import { layOut } from './laidOut.ts';

afterEach(() => vi.unstubAllGlobals());

/** The keys of the nodes from left to right, or where they stand in a column from top to bottom. */
function orderOf(graph: Graph): string {
  const places = graph.getNodes().map((node) => node.getCenterPosition());
  // Centres are compared, because nodes of different widths in one column need not share their
  // left edge.
  const isColumn = places.every(({ x }) => x === places[0].x);
  return graph
    .getNodes()
    .toSorted((a, b) => a.getX()! - b.getX()! || a.getY()! - b.getY()!)
    .map((node) => node.getKey())
    .join(isColumn ? '/' : '');
}

it.each([
  ['LeftRight', 'abc', 'cba'],
  ['RightLeft', 'cba', 'abc'],
  ['TopBottom', 'a/b/c', 'a/b/c'],
  ['BottomTop', 'c/b/a', 'c/b/a'],
] as const)('follows the lines %s, also in languages from right to left', async (...row) => {
  const [orientation, ...orders] = row;
  for (const [index, order] of orders.entries()) {
    // The first order of a row is for left to right, the second for right to left. The nodes are
    // handed over as b, c, a, so no expected order can come from the order of creation.
    vi.spyOn(Localization, 'getRTL').mockReturnValue(index === 1);
    const graph = await layOut({ orientation, nodes: nodes('bca'), lines: lines('ab bc') });
    expect(orderOf(graph)).toBe(order);
  }
});

it('refuses nested groups, and moves nothing', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const [node] = nodes('a', { group: 'inner' });
  const groups = [
    new Group({ key: 'outer' }),
    new Group({ key: 'inner', parentGroupKey: 'outer' }),
  ];
  await expect(layOut({ nodes: [node], groups })).rejects.toThrow("doesn't support hierarchical");
  // The node keeps the place it had, as the refusal comes before anything is placed.
  expect(node.getX()).toBe(0);
});

/** Answers with the real engine, a moment later; or as the test says. */
function useWorkers(answer?: (worker: FakeWorker) => void): FakeWorker[] {
  // The list is handed out before it is filled: each worker adds itself when the pool creates it,
  // so a test reads it after a layout has begun.
  const workers: FakeWorker[] = [];
  class Worker extends FakeWorker {
    constructor(url: string) {
      super(url);
      workers.push(this);
      this.answer = answer;
    }
  }
  vi.stubGlobal('Worker', Worker);
  // A new pool holds no worker from an earlier test, so the next request has to create one from
  // the class stubbed above.
  LayeredEngineWrapper._pool = new ObjectPool(LayeredEngineWrapper._pool._PooledClass);
  return workers;
}

class FakeWorker {
  onmessage: ((event: { data: unknown }) => void) | null = null;
  onerror: ((event: object) => void) | null = null;
  answer?: (worker: FakeWorker) => void;
  requests = 0;
  terminate = vi.fn();

  url: string;

  constructor(url: string) {
    this.url = url;
  }

  postMessage(request: Pick<EngineRequest, 'graph' | 'options'>): void {
    this.requests += 1;
    const reply = (data: unknown) => this.onmessage?.({ data });
    if (this.answer) {
      // The answer comes from a timer, after postMessage has returned. It is looked up when the
      // timer fires, so a test may replace it between requests.
      setTimeout(() => this.answer!(this));
    } else {
      // The copy stands for what a real worker receives: the engine can't change the caller's
      // objects. Results and errors both arrive through onmessage, and the receiver tells them
      // apart by their content.
      layeredEngine.layout({ ...structuredClone(request), success: reply, error: reply });
    }
  }
}

it('has a worker do it, which the next graph uses again', async () => {
  const workers = useWorkers();
  for (const keys of ['ab', 'abc']) {
    const graph = await layOut({ nodes: nodes(keys), lines: lines('ba') });
    // The line leads from b to a, and c has none, so each order with b before a will do.
    expect(orderOf(graph)).toMatch(/^ba|^cba|^bca/);
  }
  expect(workers.map(({ requests }) => requests)).toEqual([2]);
  expect(workers[0].url).toMatch(/kaw\/ui\/thirdparty\/layeredLayoutWorker\.js$/);
});

it('asks nothing for a change that moves nothing, and takes no keys while the worker is asked', async () => {
  const workers = useWorkers();
  const graph = new Graph({ nodes: nodes('ab'), lines: lines('ab') });
  // The listener has to be attached before the step that makes the graph ready, or the event could
  // be missed. That is why isReady() is called first in both Promise.all lists.
  const isReady = () => new Promise((resolve) => graph.attachEventOnce('graphReady', resolve));
  await Promise.all([isReady(), show(graph)]);
  graph.setFocus({ item: graph.getNodes()[0] });
  graph.invalidate();
  await Promise.all([isReady(), platform.flush()]);
  expect(workers[0].requests).toBe(1);

  // From here on the worker stays silent, so the layout for the added node remains pending while
  // the key is pressed. The focus must then stay on the first node.
  workers[0].answer = () => {};
  graph.addNode(nodes('c')[0]);
  await platform.flush();
  key('ARROW_RIGHT');
  expect(graph.getFocus()!.item).toBe(graph.getNodes()[0]);
  expect(workers[0].requests).toBe(2);
});

it('lays out only the last of the changes that come while the worker is busy', async () => {
  const workers = useWorkers(() => {});
  const graph = new Graph({ nodes: nodes('a') });
  await show(graph);
  for (const node of nodes('bcd')) {
    graph.addNode(node);
    await platform.flush();
  }
  // The request for a alone is still open. It is now answered with an error, and the graph must
  // become ready all the same, since b, c and d have outdated that request. One more request
  // covers all four nodes, which makes two in total.
  workers[0].answer = undefined;
  workers[0].onmessage!({ data: { stacktrace: 'at x', text: 'Too large' } });
  await new Promise((resolve) => graph.attachGraphReady(resolve));
  expect(workers.map(({ requests }) => requests)).toEqual([2]);
  // Without lines the nodes share a column, so four nodes need four different heights.
  expect(new Set(graph.getNodes().map((node) => node.getY())).size).toBe(4);
});

it('does without workers that fail, and tells what the engine found wrong', async () => {
  const broken = useWorkers((worker) => worker.onerror?.({}));
  for (const _run of [1, 2]) {
    expect(orderOf(await layOut({ nodes: nodes('ab'), lines: lines('ba') }))).toBe('ba');
  }
  // Each run got a worker of its own, which was ended once after its error. The order was still
  // right, so the layout had been computed without it.
  expect(broken.map(({ terminate }) => terminate.mock.calls.length)).toEqual([1, 1]);

  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const data = { stacktrace: 'at x', text: 'Too large' };
  // Unlike onerror, a message with an error text comes from the engine itself, so it fails the
  // layout instead of starting another attempt.
  useWorkers((worker) => worker.onmessage?.({ data }));
  await expect(layOut({ nodes: nodes('ab') })).rejects.toThrow('Too large');
});
