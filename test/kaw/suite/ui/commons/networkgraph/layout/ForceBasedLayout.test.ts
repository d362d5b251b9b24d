/*
 * Lets a physical simulation place the nodes and checks the result, the time limit, calling off
 * and failure. `layOut` draws a graph with the layout and hands it back, or rejects if the layout
 * fails. To reach the last cases, `answerForSimulation` stands between the layout and the loader
 * and supplies a simulation that never rests, or an error; it has to be called before the layout
 * is made to run.
 */
import { expect, it, vi } from 'vitest';
import Log from '../../../../../../../src/kaw/base/Log.ts';
import { ForceBasedLayout } from '../../../../../../../src/kaw/suite/ui/commons/networkgraph/layout/ForceBasedLayout.ts';
import forceSimulation from '../../../../../../../src/kaw/ui/thirdparty/forceSimulation.ts';
import { lines, nodes } from '../graphs.ts';
import { faultsOf, layOut, randomGraph } from './laidOut.ts';

it('keeps nodes apart, and joined ones near each other', async () => {
  const layoutAlgorithm = new ForceBasedLayout({ maximumDuration: 20_000 });
  // a and b share three lines, one of them backwards, g has a line to itself, and h has none.
  const joined = 'ab ab ba cd de ef fc gg';
  const graph = await layOut({ layoutAlgorithm, nodes: nodes('abcdefgh'), lines: lines(joined) });
  expect(faultsOf(graph).filter((fault) => fault.includes('lies on'))).toEqual([]);
  const centerOf = (key: string) => graph.getNodeByKey(key)!.getCenterPosition();
  const distance = (p: { x: number; y: number }, q: typeof p) => Math.hypot(p.x - q.x, p.y - q.y);
  const lengthOf = ([from, to]: string) => distance(centerOf(from), centerOf(to));
  // In each pair the first two nodes are joined by a line and the second two are not.
  for (const [near, far] of [
    ['ab', 'ae'],
    ['cd', 'ch'],
    ['ef', 'eg'],
  ]) {
    expect(lengthOf(near), near).toBeLessThan(lengthOf(far));
  }

  // of three lines, the middle one leads through both centres
  const [first, middle, last] = graph.getLines().map((line) => line._getPoints());
  // The middle line is not moved aside, so it starts at the centre of a, whereas the first one
  // starts more than 1 away.
  expect(distance(middle[0], centerOf('a'))).toBeCloseTo(0);
  expect(distance(first[0], last[1])).toBeCloseTo(0);
  expect(distance(first[0], centerOf('a'))).toBeGreaterThan(1);
});

it('ends in time, and writes nothing once it is called off', async () => {
  // the nodes never come to rest: without the limit, this would take for good
  const simulate = ((...args) => {
    const simulation = forceSimulation(...args);
    // A true result asks for another step, so this simulation goes on until the 50 milliseconds
    // are over.
    return { step: () => simulation.step() || true };
  }) as typeof forceSimulation;
  answerForSimulation((use) => use(simulate));
  const layoutAlgorithm = new ForceBasedLayout({ maximumDuration: 50 });
  const graph = await layOut({ ...randomGraph(3), layoutAlgorithm });
  // groups are not drawn, so collapsed ones hide nothing
  expect(graph.getNodes().filter((node) => !node.getDomRef())).toEqual([]);

  const [node] = graph.getNodes();
  node.setX(5);
  // The run is called off right after it starts, so the 5 set by hand must survive.
  await layoutAlgorithm.layout().terminate();
  expect(node.getX()).toBe(5);
});

it('fails where the simulation can not be had', async () => {
  vi.spyOn(Log, 'error').mockImplementation(() => {});
  answerForSimulation((_, fail) => fail(new Error('No network')));
  await expect(
    layOut({ layoutAlgorithm: new ForceBasedLayout(), nodes: nodes('a') }),
  ).rejects.toThrow('No network');
});

/** In place of the loader, which answers for all other modules. */
function answerForSimulation(
  answer: (use: (value: unknown) => void, fail: (error: Error) => void) => void,
): void {
  // Kept before the spy takes its place, since calling `kaw.ui.require` from inside the mock would
  // lead back into the mock.
  const { require } = kaw.ui;
  vi.spyOn(kaw.ui, 'require').mockImplementation(((names: string[], use: never, fail: never) =>
    names[0].includes('thirdparty')
      ? answer(use, fail)
      : require(names, use, fail)) as typeof require);
}
