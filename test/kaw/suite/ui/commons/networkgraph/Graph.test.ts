/*
 * Checks when a graph lays out its nodes and lines, what it draws, and how it reports data or
 * layouts that fail. Each test builds a graph with `makeGraph`, shows it, and counts the
 * `graphReady` and `failure` events after each flush. Where timing matters, `SlowLayout` hands the
 * end of each layout run to the test, so runs can overlap, end in reverse order or outlive the
 * graph. `CornerLayout` adds bends to the lines, to show what a later layout must remove.
 */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../../src/kaw/base/Log.ts';
import { Coordinate } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Coordinate.ts';
import { Group } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Group.ts';
import { Line } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Line.ts';
import { LayoutTask } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/layout/LayoutTask.ts';
import { NoopLayout } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/layout/NoopLayout.ts';
import { Node } from '../../../../../../src/kaw/suite/ui/commons/networkgraph/Node.ts';
import { JSONModel } from '../../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { openOrders } from '../../../../../support/openOrders.ts';
import { platform } from '../../../../../support/platform.ts';
import { lines, makeGraph, nodes, show } from './graphs.ts';

it('draws bound data, and lays it out once for each change of it', async () => {
  const graphReady = vi.fn();
  const model = new JSONModel({
    nodes: [
      { key: 'a', title: 'A', x: 0 },
      { key: 'b', title: 'B', x: 300 },
    ],
    lines: [{ from: 'a', to: 'b' }],
  });
  const graph = await show(
    makeGraph({
      graphReady,
      nodes: {
        path: '/nodes',
        template: new Node({ key: '{key}', title: '{title}', x: '{x}', y: 0 }),
      },
      lines: { path: '/lines', template: new Line({ from: '{from}', to: '{to}' }) },
    }).setModel(model),
  );
  const titles = () =>
    Array.from(
      graph.getDomRef()!.querySelectorAll('.kawSuiteUiCommonsNetworkNodeTitle'),
      (text) => text.textContent,
    );
  const path = () => graph.getLines()[0].getDomRef('path')!.getAttribute('d');
  // The line runs from 160, the right edge of the node at 0, to 300, the left edge of the other
  // one.
  expect([graphReady.mock.calls.length, titles(), path()]).toEqual([
    1,
    ['A', 'B'],
    'M160,16 L300,16',
  ]);

  // Both changes fall before one flush and must share a layout: the count goes from 1 to 2, not to
  // 3.
  model.setProperty('/nodes/1/title', 'New');
  model.setProperty('/nodes/1/x', 400);
  await platform.flush();
  expect([graphReady.mock.calls.length, titles(), path()]).toEqual([
    2,
    ['A', 'New'],
    'M160,16 L400,16',
  ]);

  // A status changes only colours, not positions, so the node is updated without another layout.
  graph.getNodes()[0].setStatus('Error');
  await platform.flush();
  expect(graphReady).toHaveBeenCalledTimes(2);
  expect(graph.getDomRef()!.querySelectorAll('.kawSuiteUiCommonsNetworkElementError')).toHaveLength(
    2,
  );
});

// In turn: a line to a node that does not exist, a key used twice, a node in an unknown group, and
// a group that is its own parent.
it.each([
  [{ lines: lines('ax') }, /'x'/],
  [{ nodes: nodes('aa') }, /'a' exists more than once/],
  [{ nodes: nodes('a', { group: 'x' }) }, /the group 'x'/],
  [{ groups: [new Group({ key: 'g', parentGroupKey: 'g' })] }, /lies in itself/],
])('says what does not fit together, and is ready without a drawing', async (settings, message) => {
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const failure = vi.fn();
  const graphReady = vi.fn();
  const graph = await show(
    makeGraph({
      nodes: nodes('a'),
      ...settings,
      graphReady,
      failure: (event) => failure(event.getParameter('type'), event.getParameter('message')),
    }),
  );
  // The event names the inconsistency itself; the entry in the log, checked next, also has to
  // mention `setSizeLimit`.
  expect(failure).toHaveBeenCalledExactlyOnceWith(
    'InconsistentModel',
    expect.stringMatching(message),
  );
  expect(error.mock.calls[0][0]).toContain('setSizeLimit');
  expect(graph.getDomRef()!.querySelector('.kawSuiteNetworkGraphErrorText')).not.toBeNull();
  // Ready is reported even though only an error text is shown, so code that waits for the event
  // does not wait forever.
  expect(graphReady).toHaveBeenCalledOnce();
});

// The line is there from the start, while its nodes 1 and 2 arrive with a request. Until then its
// ends are unknown, which must not be reported as a failure. Only when the request fails, with
// status 500, does the graph report one, and it draws nothing.
it.each([
  { state: 0, failures: 0, drawn: 2 },
  { state: 500, failures: 1, drawn: 0 },
])('waits for nodes that come after their lines, or fail to: $state', async (given) => {
  const error = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const failure = vi.fn();
  const { model, failures } = openOrders(2);
  failures.push(given.state);
  const graph = makeGraph({
    failure,
    nodes: { path: '/Orders', template: new Node({ key: '{ID}', title: '{Note}', x: 0, y: 0 }) },
    lines: lines('12'),
  });
  await show(graph.setModel(model));
  expect(failure).toHaveBeenCalledTimes(given.failures);
  expect(error.mock.calls.length > 0).toBe(given.failures > 0);
  expect(graph.getDomRef()!.querySelectorAll('.kawSuiteUiCommonsNetworkNodeTitle')).toHaveLength(
    given.drawn,
  );
});

/** Its runs end when the test says so. */
class SlowLayout extends NoopLayout {
  /**
   * In the order in which the layouts were started, so `runs[1]` is the second one.
   */
  runs: { task: LayoutTask; resolve: () => void; reject: (reason: unknown) => void }[] = [];

  override layout(): LayoutTask {
    // Created before the task, so that the callback has an object to put `resolve` and `reject`
    // into; the task itself is added to the same object.
    const run = {} as (typeof this.runs)[0];
    run.task = new LayoutTask((resolve, reject) => Object.assign(run, { resolve, reject }));
    this.runs.push(run);
    return run.task;
  }
}

it('draws once, when the last of overlapping layouts has ended, and not after its end', async () => {
  const layoutAlgorithm = new SlowLayout();
  const graphReady = vi.fn();
  const graph = await show(makeGraph({ layoutAlgorithm, graphReady, nodes: nodes('a') }));
  // Starts a second layout while the first is still running. The first is terminated by that, but
  // it has not ended yet.
  graph.invalidate();
  await platform.flush();
  const [first, second] = layoutAlgorithm.runs;
  expect([first.task.isTerminated(), second.task.isTerminated()]).toEqual([true, false]);

  second.resolve();
  await platform.flush();
  // The newer layout is done, but the graph waits for the terminated one as well, and draws only
  // after that.
  expect([graphReady.mock.calls.length, graph.getBusy()]).toEqual([0, true]);
  first.resolve();
  await platform.flush();
  expect([graphReady.mock.calls.length, graph.getBusy()]).toEqual([1, false]);

  graph.invalidate();
  await platform.flush();
  graph.destroy();
  // This run ends after the graph is destroyed and must have no effect: the count below stays at
  // one.
  layoutAlgorithm.runs[2].resolve();
  await platform.flush();
  expect(graphReady).toHaveBeenCalledOnce();
});

it('stays in view while a change of it is laid out', async () => {
  const layoutAlgorithm = new SlowLayout();
  const graph = await show(
    makeGraph({
      layoutAlgorithm,
      nodes: nodes('a', { status: 'Error' }),
    }),
  );
  const seen = () => {
    const parts = ['NodeTitle', 'GraphLegendEntry'].map((name) =>
      graph.getDomRef()!.querySelector(`.kawSuiteUiCommonsNetwork${name}`),
    );
    return parts.map((part) => part?.textContent).join();
  };
  layoutAlgorithm.runs[0].resolve();
  await platform.flush();

  for (const title of ['Hub', 'Harbour']) {
    graph.getNodes()[0].setTitle(title);
    await platform.flush();
    // The old drawing, title and legend, remains visible while the new layouts run. The node has
    // no DOM reference in that time, so the drawing no longer counts as its own.
    expect([seen(), graph.getNodes()[0].getDomRef()]).toEqual(['Node a,Error', null]);
  }
  // Ended in reverse order. The result must still be the latest title, and not that of the run
  // that ended last.
  layoutAlgorithm.runs[2].resolve();
  layoutAlgorithm.runs[1].resolve();
  await platform.flush();
  expect(seen()).toBe('Harbour,Error');
});

it('does not fail for a node that comes at the end of a layout', async () => {
  const layoutAlgorithm = new SlowLayout();
  const failure = vi.fn();
  const graph = await show(makeGraph({ layoutAlgorithm, failure, nodes: nodes('a') }));
  // The node has no coordinates and comes before the first run ends, but is not part of that run.
  // Instead of failing for them, the graph has to start a second layout.
  graph.addNode(new Node({ key: 'b' }));
  layoutAlgorithm.runs[0].resolve();
  await platform.flush();
  expect([failure.mock.calls.length, layoutAlgorithm.runs.length]).toEqual([0, 2]);
});

it('is no longer busy when a layout fails, and draws with the next one', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  const layoutAlgorithm = new SlowLayout();
  const [graphReady, failure] = [vi.fn(), vi.fn()];
  const graph = await show(
    makeGraph({
      layoutAlgorithm,
      graphReady,
      nodes: nodes('a'),
      failure: (event) => failure(event.getParameter('message')),
    }),
  );
  // A layout may reject with a plain object; its `text` becomes the message of the failure event.
  layoutAlgorithm.runs[0].reject({ stacktrace: 'at x', text: 'No engine' });
  await platform.flush();
  expect([failure.mock.calls, graph.getBusy()]).toEqual([[['No engine']], false]);

  // Without x the node cannot be placed, as this layout assigns no coordinates. The message names
  // the node by its key a, not by its new title.
  graph.getNodes()[0].setTitle('b').resetProperty('x');
  await platform.flush();
  layoutAlgorithm.runs[1].resolve();
  await platform.flush();
  expect(failure).toHaveBeenLastCalledWith('Missing coordinates: Node(a)');

  graph.getNodes()[0].setX(1);
  graph.invalidate();
  await platform.flush();
  layoutAlgorithm.runs[2].resolve();
  await platform.flush();
  // Only the third run was drawn; the two that failed did not report ready.
  expect(graphReady).toHaveBeenCalledOnce();
});

/** Leads every line over a corner. */
class CornerLayout extends NoopLayout {
  override layout(): LayoutTask {
    // Adds one bend to each line and removes none, so bends of an earlier layout would pile up if
    // the graph did not clear them first.
    for (const line of this._getGraph()!.getLines()) {
      line.setSource({ x: 0, y: 0 });
      line.setTarget({ x: 90, y: 90 });
      line.addBend({ x: 90, y: 0 });
    }
    return new LayoutTask((resolve) => resolve());
  }
}

it('leaves nothing of a former layout, but all that the application has placed', async () => {
  const [own, other] = lines('ab bc');
  // Of three coordinates the first and the last are the ends of the line, so only the middle one
  // counts as a bend.
  const bends = ['0,0', '200,150', '400,0'].map((point) => {
    const [x, y] = point.split(',').map(Number);
    return new Coordinate({ x, y });
  });
  bends.map((point) => own.addCoordinate(point));
  const graph = await show(makeGraph({ nodes: nodes('abc'), lines: [own, other] }));
  const bendsOf = () => graph.getLines().map((line) => line.getBends().length);
  expect(bendsOf()).toEqual([1, 0]);

  graph.setLayoutAlgorithm(new CornerLayout());
  await platform.flush();
  // Each line has one bend more, that of the layout: 1 + 1 and 0 + 1. The next layout has to take
  // away just these and leave the one placed by the application.
  expect(bendsOf()).toEqual([2, 1]);
  graph.setLayoutAlgorithm(new NoopLayout());
  await platform.flush();
  expect(bendsOf()).toEqual([1, 0]);
});

it('explains the colours in use, in the words of the application if it has some', async () => {
  const graph = await show(
    makeGraph({ nodes: nodes('ab', { status: 'Error' }), lines: lines('ab') }),
  );
  const legend = () => graph.getDomRef('legend')!.textContent;
  // Both nodes share the status, so it is listed once.
  expect(legend()).toBe('Error');
  graph.setCustomLegendLabel({ label: '<Late>', status: 'Error', isNode: true });
  // Labels are kept apart for nodes and lines. No line has this status yet, so 'Lost' does not
  // appear until one gets it below. There is no flush in between: the legend has to follow each
  // change at once.
  graph.setCustomLegendLabel({ label: 'Lost', status: 'Error', isNode: false });
  expect(legend()).toBe('<Late>');
  graph.getLines()[0].setStatus('Error');
  expect(legend()).toBe('<Late>Lost');
});
