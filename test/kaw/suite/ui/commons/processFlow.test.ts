/*
 * Puts a real ProcessFlow into the page and checks its layout, its error reports, its answers to
 * focus, keys, wheel and clicks, and how lineRecord merges the lines of a cell. Where a control is
 * needed, show turns short step records into nodes and lanes, places the flow and waits for the
 * rendering; drawn then turns the calculated matrix into strings that can be compared. Rendering
 * is deferred, so a changed property reaches the DOM with the next platform.flush, and elements
 * are looked up again after it.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { ProcessFlow } from '../../../../../src/kaw/suite/ui/commons/ProcessFlow.ts';
import { ProcessFlowConnectionLabel } from '../../../../../src/kaw/suite/ui/commons/ProcessFlowConnectionLabel.ts';
import { ProcessFlowLaneHeader } from '../../../../../src/kaw/suite/ui/commons/ProcessFlowLaneHeader.ts';
import { ProcessFlowNode } from '../../../../../src/kaw/suite/ui/commons/ProcessFlowNode.ts';
import lineRecord from '../../../../../src/kaw/suite/ui/commons/processflow/lineRecord.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { platform } from '../../../../support/platform.ts';

/**
 * Short form of a node: show renames id and lane to nodeId and laneId and hands the other
 * properties on to ProcessFlowNode as they are, so a step can also carry state or
 * titleAbbreviation.
 */
interface Step {
  id: string;
  lane?: string;
  children?: unknown[];
  [name: string]: unknown;
}

/**
 * Each character of lanes becomes one lane, with its index as the position: 'ABC' gives A at 0, B
 * at 1 and C at 2. The settings are spread first, so they cannot replace the lanes and nodes built
 * here.
 */
async function show(steps: Step[], settings = {}, lanes = 'ABC') {
  const flow = new ProcessFlow({
    ...settings,
    lanes: [...lanes].map(
      (id, position) => new ProcessFlowLaneHeader({ laneId: id, position, text: id }),
    ),
    nodes: steps.map(
      ({ id: nodeId, lane: laneId = 'A', ...others }) =>
        new ProcessFlowNode({ nodeId, laneId, title: nodeId, ...others }),
    ),
  });
  const onError = vi.fn();
  // Attached before placeAt, so that an error raised by the first rendering is counted as well.
  flow.attachOnError(onError);
  flow.placeAt(document.body.appendChild(document.createElement('div')));
  onTestFinished(() => {
    flow.destroy();
    document.body.replaceChildren();
  });
  await platform.flush();
  return { flow, onError };
}

/** On what has the focus. */
async function pressKey(key: string, keyCode: number): Promise<void> {
  // The active element is looked up for each of the two events: when keydown moves the focus,
  // keyup arrives at the newly focused element, as it does with a real keyboard.
  for (const type of ['keydown', 'keyup']) {
    document.activeElement!.dispatchEvent(
      new KeyboardEvent(type, {
        key,
        keyCode,
        which: keyCode,
        bubbles: true,
      } as KeyboardEventInit),
    );
  }
  await platform.flush();
}

/** The ids of the nodes, row by row; a line is "-", and an empty cell ".". */
const drawn = (flow: ProcessFlow) =>
  flow._internalCalcMatrix!.map((cells) =>
    cells
      .slice(1, -1)
      .map((cell) => (cell instanceof ProcessFlowNode ? cell.getNodeId() : cell ? '-' : '.'))
      .join(''),
  );

// In an expected row, lanes and the gaps between them alternate, up to the last lane that holds a
// node. In the first case node 2 in lane C is farther away than node 3 in lane B and gets the row
// of its parent: '1---2' is node 1, a gap, lane B crossed by the line, another gap and node 2.
// Node 3 follows one row below as '.-3..'.
it.each([
  [
    'farther children first, on the row of their parent',
    [
      { id: '1', children: ['2', '3'] },
      { id: '2', lane: 'C' },
      { id: '3', lane: 'B' },
    ],
    {},
    ['1---2', '.-3..'],
  ],
  [
    'roots in rows of their own, those with numbers for ids first',
    [{ id: 'x' }, { id: '10' }, { id: '2' }],
    {},
    ['2', '10', 'x'],
  ],
  [
    'a child of two parents once',
    [
      { id: '1', children: ['3'] },
      { id: '2', children: ['3'] },
      { id: '3', lane: 'B' },
    ],
    {},
    ['1-3', '2-.'],
  ],
  [
    'free places filled, where that is wanted',
    [
      { id: '1', lane: 'B' },
      { id: '2', children: ['3'] },
      { id: '3', lane: 'B' },
    ],
    { layoutOptimized: true },
    ['2-1', '.-3'],
  ],
])('places %s', async (_, steps, settings, rows) => {
  const { flow } = await show(steps, settings);
  expect(drawn(flow)).toEqual(rows);
});

it('splits a lane for children that stand in it, and leaves nothing behind when it draws again', async () => {
  // Nodes 2 and 3 stand in the lane of their parent, so lane A needs two more columns, A# and A##;
  // lane C is listed although no node stands in it.
  const { flow } = await show([
    { id: '1', children: ['2'] },
    { id: '2', children: ['3'] },
    { id: '3', children: ['4'] },
    { id: '4', lane: 'B' },
  ]);
  expect(drawn(flow)).toEqual(['1-2-3-4']);
  expect(flow._getOrCreateLaneMap().map((lane) => lane.getLaneId())).toEqual([
    ...['A', 'A#', 'A##', 'B', 'C'],
  ]);
  // Taken before the redraw, so that the last expectation looks at the controls of the first
  // drawing, which have to be destroyed and not merely dropped.
  const [lanes, connections] = [
    flow.getAggregation('_mergedLanes')!,
    flow.getAggregation('_connections')!,
  ];
  flow.invalidate();
  await platform.flush();
  expect(flow.getAggregation('_mergedLanes')).toHaveLength(2);
  expect(flow.getAggregation('_connections')).toHaveLength(3);
  expect([...lanes, ...connections].every((control: any) => control.bIsDestroyed)).toBe(true);
});

/**
 * 300 different lane ids, from code point 0x4e00 to 0x4f2b. Each takes a single UTF-16 unit, so
 * slice and at, which count units, agree with the spread in show, which counts code points.
 */
const MANY_LANES = String.fromCodePoint(...Array.from({ length: 300 }, (_, lane) => 0x4e00 + lane));

// Without a third element lanes is undefined and show uses its default 'ABC', which is why lane Z
// is unknown. In the last case 300 nodes without children need 300 rows, and as they stand in the
// last lane the rows span 300 lanes: 90,000 cells before the gaps are counted.
it.each<[string, Step[], lanes?: string]>([
  ['a child that is no node', [{ id: '1', children: ['9'] }]],
  [
    'nodes in a circle',
    [
      { id: '1', children: ['2'] },
      { id: '2', lane: 'B', children: ['1'] },
    ],
  ],
  ['a node that names itself', [{ id: '1', children: ['1'] }]],
  ['an unknown lane', [{ id: '1', lane: 'Z' }]],
  ['an id that is used twice', [{ id: '1' }, { id: '1' }]],
  [
    'more cells than a page can hold',
    [...MANY_LANES].map((id) => ({ id, lane: MANY_LANES.at(-1) })),
    MANY_LANES,
  ],
])('reports %s, and draws no table', async (_, steps, lanes) => {
  vi.spyOn(Log, 'error').mockReturnValue(undefined);
  const { flow, onError } = await show(steps, {}, lanes);
  expect(onError).toHaveBeenCalledOnce();
  expect(flow.getDomRef('table')).toBeNull();
});

it('shows many steps that follow each other', async () => {
  const lanes = MANY_LANES.slice(0, 200);
  // The slice yields the next id as the single child. For the last step slice(200, 201) lies past
  // the end and is empty, so the chain ends without naming an unknown child.
  const steps = [...lanes].map((id, lane) => ({
    id,
    lane: id,
    children: [...lanes].slice(lane + 1, lane + 2),
  }));
  const { flow, onError } = await show(steps, {}, lanes);
  expect(onError).not.toHaveBeenCalled();
  expect(drawn(flow)).toEqual([[...lanes].join('-')]);
});

it('draws all that a changed step concerns, also when the flow could not be shown before', async () => {
  const log = vi.spyOn(Log, 'error').mockImplementation(() => {});
  const { flow } = await show([
    { id: 'a', children: ['b'], state: 'Positive' },
    { id: 'b', lane: 'B', children: ['lost'], state: 'Neutral' },
  ]);
  const heads = () =>
    ['positive', 'negative', 'neutral'].map(
      (state) => flow.getDomRef()!.querySelectorAll(`th [aria-label*="${state}"]`).length,
    );
  expect([heads(), log.mock.calls.length]).toEqual([[0, 0, 0], 2]);

  const [a, b] = flow.getNodes();
  // Taking away the reference to a child that does not exist is enough to get the table: lane A
  // then tells positive and lane B neutral, hence 1, 0, 1.
  b.setChildren(null);
  await platform.flush();
  expect(heads()).toEqual([1, 0, 1]);
  a.setState('Negative');
  await platform.flush();
  expect(heads()).toEqual([0, 1, 1]);
});

it('dims what neither is highlighted nor selected, and gives labels back their presses', async () => {
  const label = new ProcessFlowConnectionLabel({ text: 'late' });
  const { flow } = await show(
    [
      { id: '1', children: [{ nodeId: '2', connectionLabel: label }] },
      { id: '2', lane: 'B' },
    ],
    { showLabels: true },
  );
  const pressed = vi.fn();
  flow.attachLabelPress(({ getParameters }: any) => pressed(getParameters));
  flow.getNodes()[0].setHighlighted(true);
  flow.invalidate();
  await platform.flush();
  expect(flow.getNodes()[1]._getDisplayState()).toBe('Dimmed');
  expect(label.getEnabled()).toBe(false);

  flow.getNodes()[0].setHighlighted(false);
  flow.invalidate();
  await platform.flush();
  expect(label.getEnabled()).toBe(true);
  // The flow has been drawn several times by now, so a press handler added to the label at each
  // drawing would be heard more than once here.
  label.firePress();
  expect(pressed).toHaveBeenCalledOnce();
});

it('leads through the nodes by keys, and fires one press for one key', async () => {
  const { flow } = await show([
    { id: '1', children: ['2', '3'] },
    { id: '2', lane: 'B' },
    { id: '3', lane: 'B' },
  ]);
  const pressed = vi.fn();
  flow.attachNodePress((event: any) => pressed(event.getParameters().getNodeId()));
  (flow.getNodes()[0].getDomRef()!.parentElement as HTMLElement).focus();
  await pressKey('ArrowRight', 39);
  await pressKey('ArrowDown', 40);
  expect(document.activeElement).toBe(flow.getNodes()[2].getDomRef()!.parentElement);
  // pressKey sends keydown and keyup; reacting to both would put '3' into the list twice.
  await pressKey('Enter', 13);
  expect(pressed.mock.calls).toEqual([['3']]);
});

it('can take the focus also where it has only lanes', async () => {
  const { flow } = await show([]);
  flow.focus();
  expect(flow.getDomRef()!.contains(document.activeElement)).toBe(true);
});

it('stays with the node that has the focus when others come before it', async () => {
  const { flow } = await show([]);
  const model = new JSONModel({ ids: ['1', '2'] });
  const pressed = vi.fn();
  const template = new ProcessFlowNode({ nodeId: '{}', laneId: 'A' });
  flow.attachNodePress((event: any) => pressed(event.getParameters().getNodeId()));
  flow.setModel(model).bindAggregation('nodes', { path: '/ids', template });
  await platform.flush();

  (flow.getNodes()[1].getDomRef()!.parentElement as HTMLElement).focus();
  // Node 2 moves from index 1 to index 2. A focus restored by position would land on node 1, and
  // Enter would report '1'.
  model.setProperty('/ids', ['0', '1', '2']);
  await platform.flush();
  await pressKey('Enter', 13);
  expect(pressed.mock.calls).toEqual([['2']]);
});

it('takes a press on a text of a node for one on the node, and without nodes one on a lane for its own', async () => {
  const { flow } = await show([{ id: '1' }]);
  const [pressed, headerPressed] = [vi.fn(), vi.fn()];
  flow.attachNodePress(pressed);
  flow.attachHeaderPress(headerPressed);
  flow.getNodes()[0].getDomRef('nodeid-anchor-title')!.click();
  flow.getLanes()[0].getDomRef()!.click();
  expect([pressed, headerPressed].map((one) => one.mock.calls.length)).toEqual([1, 0]);

  flow.destroyNodes();
  await platform.flush();
  flow.getLanes()[0].getDomRef()!.click();
  expect(headerPressed).toHaveBeenCalledOnce();
});

it('tells no states of steps that have gone, and leaves those that the application gives', async () => {
  const { flow } = await show([{ id: '1', state: 'Positive' }]);
  const texts = () =>
    Array.from(flow.getDomRef()!.querySelectorAll('th [aria-label]'), (head) =>
      head.getAttribute('aria-label'),
    ).filter((text) => /^[ABC]/.test(text!));
  expect(texts()).toEqual(['A, Status 100% positive', 'B', 'C']);

  flow.destroyNodes();
  // No node stands in lane B, so 3 out of a total of 3 makes its 100%. Lane A loses its status
  // together with its last node.
  flow.getLanes()[1].setState([{ state: 'Negative', value: 3 }]);
  await platform.flush();
  expect(texts()).toEqual(['A', 'B, Status 100% negative', 'C']);
});

it('counts lanes in their order, whatever their numbers', async () => {
  const { flow } = await show(
    [
      { id: '1', children: ['2'] },
      { id: '2', lane: 'B' },
    ],
    {},
    'AB',
  );
  // The positions become 5 and 15. A matrix indexed by these numbers would get empty columns; by
  // rank the row stays '1-2'.
  for (const [index, lane] of flow.getLanes().entries()) {
    lane.setPosition(10 * index + 5);
  }
  await platform.flush();
  expect(drawn(flow)).toEqual(['1-2']);
});

it('shows a picture in the head of a lane', async () => {
  const { flow } = await show([{ id: '1' }]);
  const [lane] = flow.getLanes();
  for (const src of ['cast.png', 'kaw-icon://edit', 'fitting.png']) {
    lane.setIconSrc(src);
    await platform.flush();
    const isPicture = src.endsWith('.png');
    expect(lane.getDomRef('lh-icon')!.getAttribute('src')).toBe(isPicture ? src : null);
  }
});

it('shows again where the user had scrolled to', async () => {
  const { flow } = await show([{ id: '1' }]);
  const container = flow._getScrollContainer()!;
  container.scrollLeft = 300;
  container.dispatchEvent(new Event('scroll'));
  for (const isVisible of [false, true]) {
    flow.setVisible(isVisible);
    await platform.flush();
  }
  expect(flow._getScrollContainer()!.scrollLeft).toBe(300);
});

it('names small steps by their abbreviations, and where they have none by their titles', async () => {
  const { flow } = await show([{ id: 'Order', titleAbbreviation: 'Ord.' }, { id: 'Pay' }]);
  flow.setZoomLevel('Three');
  await platform.flush();
  expect(flow.getNodes().map((node) => node.getDomRef()!.textContent)).toEqual(['Ord.', 'Pay']);
});

it('keeps a level that it is given, and reports an unknown one', async () => {
  const { flow, onError } = await show([{ id: '1' }], { zoomLevel: 'One' });
  expect(flow.zoomIn()).toBe('One');
  expect(flow.zoomOut()).toBe('Two');
  vi.spyOn(Log, 'error').mockReturnValue(undefined);
  flow.setZoomLevel('Five' as 'Four');
  expect(onError).toHaveBeenCalledOnce();
  expect(flow.getZoomLevel()).toBe('Two');
});

it('zooms by one level, however fast the wheel turns', async () => {
  const { flow } = await show([{ id: '1' }], { zoomLevel: 'One' });
  // The three turns come without a wait in between; if each of them counted, the level would end
  // at Four.
  for (let turn = 0; turn < 3; turn++) {
    flow._getScrollContainer()!.dispatchEvent(new WheelEvent('wheel', { deltaY: 100 }));
  }
  expect(flow.getZoomLevel()).toBe('Two');
});

it('joins all lines of a cell: what is sure goes before what is planned, what is selected before the rest', () => {
  const part = (flowLine: string, targetNodeState: any, displayState: any, hasArrow = false) => ({
    ...{ flowLine, targetNodeState, displayState, hasArrow },
  });
  // 'lr' and 'lt' share the left side: Positive makes the type Normal despite Planned, and
  // Selected goes before Highlighted. 'lt' and 'tb' share the top, where Highlighted goes before
  // Dimmed. One part with an arrow is enough for the cell.
  const { left, top, arrow } = lineRecord.create([
    part('lr', 'Planned', 'Selected', true),
    part('lt', 'Positive', 'Highlighted'),
    part('tb', 'Planned', 'Dimmed'),
  ]);
  expect(left).toEqual({ draw: true, type: 'Normal', state: 'Selected' });
  expect(top).toEqual({ draw: true, type: 'Normal', state: 'Highlighted' });
  expect(arrow).toBe(true);
});
