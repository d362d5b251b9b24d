/*
 * Exercises the small helpers behind drawing: bounds, background layers, event dispatch and a loop
 * that stands in for recursion. The drawing tests work on an SVG group outside the page and
 * compare the resulting nodes, where order matters because SVG paints later siblings on top.
 */
import { expect, it, vi } from 'vitest';
import EventDispatch from '../../../../../src/kaw/viz/classic/base/EventDispatch.ts';
import Base from '../../../../../src/kaw/viz/classic/elements/common/Base.ts';
import BackgroundUtil from '../../../../../src/kaw/viz/classic/modules/util/BackgroundUtil.ts';
import BoundUtil from '../../../../../src/kaw/viz/classic/modules/util/BoundUtil.ts';
import NodeSelection from '../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import functional from '../../../../../src/kaw/viz/classic/util/functional.ts';

const createGroup = () =>
  NodeSelection.of(document.createElementNS('http://www.w3.org/2000/svg', 'svg')).append('g');

it('keeps one bound, which has the last size and the first look', () => {
  const group = createGroup();
  group.append('text');
  // A negative width draws nothing, so the text is still alone.
  BoundUtil.drawBound(group, -1, 5);
  expect(group.node()!.innerHTML).toBe('<text></text>');

  BoundUtil.drawBound(group, 10, 0, null, true);
  // The same rect takes the new size and the x, and it stays in front of the text in the markup,
  // which puts it behind the text on screen.
  BoundUtil.drawBound(group, 20, 30, { x: 4 });
  expect(group.node()!.innerHTML).toBe(
    '<rect class="v-bound" fill="transparent" width="20" height="30" x="4"></rect><text></text>',
  );
});

it('draws the background behind everything, in one layer of its own', () => {
  const group = createGroup();
  // one further down belongs to somebody else
  group.append('g').append('g', { class: 'v-backgroundutil' });
  const setters = { setWidth: vi.fn(), setHeight: vi.fn(), setProperties: vi.fn() };
  const draw = vi.fn();
  // The background is a function that carries setters, so the helper can both configure it and
  // call it with the layer.
  const background = Object.assign(draw, setters);
  const options = { width: 3, height: 4, properties: { border: {} } };

  BackgroundUtil.drawBackground(group, background, options);
  expect(BackgroundUtil.drawBackground(group, background, options)).toBe(background);
  // The decoy's parent and one layer make two; a new layer for the second drawing would make
  // three.
  expect(group.node()!.children).toHaveLength(2);
  const layers = draw.mock.calls.map(([selection]) => selection.node());
  expect(layers).toEqual([group.node()!.firstElementChild, group.node()!.firstElementChild]);
  expect(setters.setWidth).toHaveBeenCalledWith(3);
});

it('raises events that were added later, until it is destroyed', () => {
  const heard: unknown[] = [];
  const events = new EventDispatch(['ready']).addEventTypes(['scroll']);
  events.on('scroll.legend', (position) => heard.push(position));
  events.scroll(5);
  // The function is taken out before the end, to show that even a kept reference reaches no
  // listener afterwards.
  const { scroll } = events;
  events.destroy();
  scroll(6);
  expect(heard).toEqual([5]);

  const element = new Base()._exposeMoreEvents(['drag']);
  element.dispatch()!.on('drag', () => heard.push('drag'));
  element.getDispatch()!.drag();
  element.destroy();
  // Ending an element twice must do no harm.
  element.destroy();
  expect(heard).toEqual([5, 'drag']);
});

it('repeats a step without depth', () => {
  // The three functions are the test for the end, the result, and the arguments of the next step.
  // From (2, 0) it goes to (1, 2) and (0, 3), and answers 3. With 100,000 steps, nested calls
  // could exhaust the stack.
  const sum = functional.tailrec<[count: number, total: number], number>(
    (count) => count === 0,
    (_count, total) => total,
    (count, total) => [count - 1, total + count],
  );
  expect(sum(100_000, 0)).toBe(5_000_050_000);
});
