/*
 * Checks how a selection binds data to nodes, creates and removes nodes to match, and passes data
 * on to callbacks, children and listeners. Joining again on the same root is the central case:
 * nodes that still have data are kept, others go, and the order in the document follows the data.
 * Every test makes its own root, so no nodes are shared.
 */
import { describe, expect, it } from 'vitest';
import NodeSelection from '../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import { mouse } from '../../../../support/gestures.ts';

function createRoot() {
  const svg = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  document.body.append(svg);
  return NodeSelection.of(svg);
}

const texts = (selection: NodeSelection) => selection.nodes().map((node) => node.textContent);

describe('NodeSelection', () => {
  it('joins nested data, and tells callbacks the datum, the index and the group', () => {
    const root = createRoot();
    const series = [
      { name: 'a', points: [1, 2] },
      { name: 'b', points: [3] },
    ];
    // Drawing twice finds the earlier nodes again by the classes that the join gave them.
    const draw = () =>
      root
        .selectAll(':scope > .series')
        .join('g', series, { class: 'series' })
        .selectAll('.point')
        .join('text', (one: (typeof series)[0]) => one.points, { class: 'point' })
        .text((point, index, group) => `${point}@${group}.${index}`);

    expect(texts(draw())).toEqual(['1@0.0', '2@0.1', '3@1.0']);
    series[0].points = [];
    series[1].points = [3, 4];
    // The first series is empty now, yet the points of the second still report group 1.
    expect(texts(draw())).toEqual(['3@1.0', '4@1.1']);
    expect(root.text()).toBe('3@1.04@1.1');
  });

  it('lets a node follow its key, and puts all in the order of the data', () => {
    const root = createRoot();
    const draw = (...names: string[]) =>
      root.selectAll('text').join('text', names, {}, (name) => name);
    const [a, b, c] = draw('a', 'b', 'c').nodes();
    // The nodes for "c" and "b" move to their new places, "a" is removed, and the repeated key "x"
    // gets two nodes of its own instead of one shared.
    const after = draw('c', 'x', 'b', 'x').nodes();

    expect([after[0], after[2]]).toEqual([c, b]);
    expect(new Set(after).size).toBe(4);
    expect([...root.node()!.children]).toEqual(after);
    expect(a.isConnected).toBe(false);
  });

  it('takes entered nodes into the selection, before the nodes of later data', () => {
    const root = createRoot();
    root.selectAll('text').join('text', ['b', 'd']);
    // A sibling without data stands last, so new nodes can't simply be counted from the end of the
    // root.
    root.append('rect');

    const joined = root.selectAll('text').data(['a', 'b', 'c', 'd'], String);
    expect([joined.size(), joined.exit().size()]).toEqual([2, 0]);
    // Appending fills the gaps in the joined selection itself, which is why its size grows from 2
    // to 4 and a later call writes to old and new nodes alike.
    expect(joined.enter().append('text').size()).toBe(2);
    expect(joined.size()).toBe(4);
    joined.text(String);
    expect(root.text()).toBe('abcd');
  });

  it('hands the datum down to what it selects, appends and inserts', () => {
    const root = createRoot();
    const groups = root.selectAll('g').join('g', [1, 2]);
    groups.append('text');
    // The texts were appended while the data was still 1 and 2. Selecting them again hands down
    // the present values, so they show 10 and 20.
    groups.datum((value) => value * 10);
    groups.insert('rect', 'text');

    expect(
      groups
        .select('text')
        .nodes()
        .map((_, index) => index),
    ).toEqual([0, 1]);
    expect(texts(groups.select('text').text((value) => value))).toEqual(['10', '20']);
    expect(groups.select('rect').datum()).toBe(10);
    expect(groups.node()!.firstElementChild!.localName).toBe('rect');
    expect(groups.filter((value) => value > 10).nodes()).toEqual([groups.nodes()[1]]);
  });

  it('makes HTML in HTML, and SVG in an "svg" there', () => {
    const host = NodeSelection.of(document.createElement('div'));
    // The kind of a new element depends on its parent: "svg" starts SVG content even inside HTML,
    // and what goes into it follows.
    const names = ['table', 'span', 'svg'].map((tag) => host.append(tag).node());
    names.push(host.select('svg').append('g').node()!);

    const areMarkup = names.map((node) => node instanceof HTMLElement);
    expect(areMarkup).toEqual([true, true, false, false]);
  });

  it('tells listeners the present datum, and anybody the current event', () => {
    const root = createRoot();
    const calls: unknown[] = [];
    const bars = root.selectAll('rect').join('rect', ['old']);
    bars.on('click.a', () => calls.push('replaced'));
    // The same event with the same name replaces the listener before it. The datum is looked up
    // when the event comes, so the click reports "new" although the listener was added with "old".
    bars.on('click.a', (event, datum) => calls.push([datum, NodeSelection.currentEvent === event]));
    bars.on('click.b', () => calls.push('removed')).on('click.b', null);
    bars.datum('new');
    mouse('click', bars.node());

    expect(calls).toEqual([['new', true]]);
    // The current event is cleared after the listeners have run.
    expect(NodeSelection.currentEvent).toBeNull();
  });
});
