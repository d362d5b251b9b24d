import { expect, it } from 'vitest';
import Selection from '../../../../../src/kaw/viz/framework/common/svg/Selection.ts';
import Surface from '../../../../../src/kaw/viz/framework/common/svg/Surface.ts';

type Steps = (root: Selection<SVGGElement>, ...marks: Selection<SVGRectElement>[]) => unknown;

/** The markup and the answer, after the steps have been taken on a group of three marks. */
function outcomeOf(isSketch: boolean, steps: Steps): unknown[] {
  const outcome: unknown[] = [];

  Surface.draw(isSketch, () => {
    const root = Selection.create('g');
    // The class "mark ab" contains an "a" that a search for ".a" must not match, and the index as
    // x lets a step find a mark by attribute.
    const marks = ['a', 'b', 'ab'].map((name, x) =>
      root.append('rect', { class: `mark ${name}`, x, width: 2, height: 3 }),
    );
    // Arguments are evaluated from left to right, so the markup is read after the steps have
    // changed it.
    outcome.push(steps(root, ...marks) ?? null, root.node.outerHTML);
  });
  return outcome;
}

// Steps marked void are compared by markup alone; the others also by what they return.
it.each<[string, Steps]>([
  ['moves the first child to the end', (root, a) => void root.node.appendChild(a.node)],
  ['moves the last before the first', (_, a, _b, c) => a.node.before(c.node)],
  ['leaves a child where it is', (root, a, b) => void root.node.insertBefore(a.node, b.node)],
  ['moves a child to another parent', (_, a, b) => void a.node.appendChild(b.node)],
  ['replaces a child', (root, a, _b, c) => void root.node.replaceChild(a.node, c.node)],
  ['appends after a removal', (root, _a, _b, c) => void [c.remove(), root.append('g')]],
  ['empties a text', (root) => void root.text('x').empty()],
  [
    'escapes',
    (root) => root.attr('id', '"&').text('<&>').append('title').text('!').parent()?.text(),
  ],
  ['finds whole class names', (root) => root.selectAll('.a').length],
  ['finds by an attribute', (root) => root.select('[x="1"]')?.attr('class')],
  ['adds and removes classes', (_, a) => void a.classed('a c', true).classed('mark', false)],
  [
    'keeps styles apart',
    (root) => void root.styles({ top: '1px', left: '2px' }).style('top', null),
  ],
  ['refuses a second declaration', (root) => void root.style('display', 'none; top: 0')],
  ['measures shapes', ({ node }) => [node.getBBox().width, document.querySelector('svg')]],
])('a sketch %s as the document does', (_, steps) => {
  expect(outcomeOf(true, steps)).toEqual(outcomeOf(false, steps));
});

it('goes back to the document after a sketch, though that has failed', () => {
  const fail = () => {
    throw new Error('failed');
  };
  expect(() => Surface.draw(true, fail)).toThrow('failed');
  // The drawing mode is shared state, so it must be reset even when the callback throws, or later
  // elements would not be real ones.
  expect(Selection.create('g').node).toBeInstanceOf(SVGElement);
});
