/*
 * Checks how marks in a plot are shaped, filled, highlighted and greyed out, by reading the
 * attributes that end up on real SVG nodes. Each test gets a new drawing attached to the document
 * and a new effect manager, and timers are faked, so an animation stands still until a test runs
 * it to its end. Highlight settings are shared by all marks through DrawUtil, so tests on them put
 * them back afterwards.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import NodeSelection from '../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import DrawUtil from '../../../../src/kaw/viz/classic/util/DrawUtil.ts';
import EffectManager from '../../../../src/kaw/viz/classic/util/EffectManager.ts';

const SHADE = { factor: 0.7, constant: 0 };
let svg: NodeSelection<any, any>;
let effects: EffectManager;

beforeEach(() => {
  vi.useFakeTimers();
  const element = document.createElementNS('http://www.w3.org/2000/svg', 'svg');
  svg = NodeSelection.of(document.body.appendChild(element));
  effects = new EffectManager();
  // The returned function is the clean-up. Transitions are interrupted before the drawing goes,
  // and real timers come back last.
  return () => {
    svg.interrupt().remove();
    vi.useRealTimers();
  };
});

/**
 * Leaves only the command letters of a path, so "M0,0L0,0Z" becomes "MLZ" and two paths can be
 * compared without their numbers.
 */
const commandsOf = (path: string) => path.replace(/[^a-z]/gi, '');
const looksOf = (node: NodeSelection<any, any>, ...names: string[]) =>
  names.map((name) => node.attr(name));

describe('a marker', () => {
  // Both spellings, with a hyphen and in camel case, are understood, and an unknown type falls
  // back to a shape with four corners instead of failing.
  it.each([
    ['circle', 'M0,0A0,0 0 1,0 0,0A0,0 0 1,0 0,0z'],
    ['cross', 'M0,0H0V0H0V0H0V0H0V0H0V0H0Z'],
    ['diamond', 'M0,0L0,0 0,0 0,0Z'],
    ['triangle-left', 'M0,0L0,0 0,0Z'],
    ['triangleDown', 'M0,0L0,0 0,0Z'],
    ['intersection', 'M0,0L0,0L0,0L0,0L0,0L0,0L0,0L0,0L0,0L0,0L0,0L0,0Z'],
    ['squareWithRadius', 'M0,0L0,0Q0,0 0,0L0,0Q0,0 0,0L0,0Q0,0 0,0L0,0Q0,0 0,0Z'],
    ['unheard of', 'M0,0L0,0L0,0L0,0Z'],
  ])('%s grows out of its middle to its whole size', (graphType, collapsed) => {
    const node = svg.append('path');
    const ended = vi.fn();
    const path = DrawUtil.createMarkerData({ type: graphType, rx: 8, ry: 5, borderWidth: 2 });
    const graph = { node, graphType, fillColor: '#ff0000', animateTime: 200, endFunc: ended };

    DrawUtil.updateGraph(graph, effects, undefined, path);
    expect(node.attr('d')).toBe(collapsed);
    // Start and end need the same commands in the same order, or the numbers between them couldn't
    // be blended one by one.
    expect(commandsOf(path)).toBe(commandsOf(collapsed));

    vi.runAllTimers();
    expect(node.attr('d')).toBe(path);
    // The border is drawn half outside the path, so the path is smaller by 1 on each side: 2 * 8 -
    // 2 = 14 wide and 2 * 5 - 2 = 8 high.
    expect(node.node()!.getBBox()).toMatchObject({ x: -7, y: -4, width: 14, height: 8 });
    expect(ended).toHaveBeenCalledTimes(1);
  });

  // An alpha is written into the fill colour and takes the place of the opacity attribute. A
  // transparent mark gets its fill and nothing else.
  it.each([
    ['#ff0000', undefined, ['#ff0000', '2', '1', '0.5']],
    ['#ff0000', 0.3, ['rgba(255,0,0,0.3)', '2', null, '0.5']],
    ['transparent', undefined, ['transparent', null, null, null]],
  ])('filled with %s at an alpha of %s has its look at once', (fillColor, alpha, look) => {
    const node = svg.append('path');
    DrawUtil.updateGraph({ node, fillColor, borderWidth: 2, fillOpacity: 0.5 }, effects, alpha);
    expect(looksOf(node, 'fill', 'stroke-width', 'opacity', 'fill-opacity')).toEqual(look);
  });
});

describe('the look of a mark', () => {
  let mark: NodeSelection<any, any>;
  const look = () => looksOf(mark, 'stroke', 'stroke-width', 'fill-opacity');

  beforeEach(() => {
    mark = svg.append('rect', { fill: '#64c832' });
    // The highlight properties belong to DrawUtil and not to a mark, so borders set by one test
    // would otherwise colour the marks of the next.
    return () => DrawUtil.resetHighlightProperties();
  });

  it('has a darker border under the pointer and when it is selected', () => {
    DrawUtil.nodesHighlight(mark.node()!, SHADE, effects, true);
    // Each channel of the fill is multiplied by 0.7: 100, 200 and 50 become 70, 140 and 35, which
    // is #468c23. Under the pointer the border is 2 wide, for a selected mark 1.
    expect(look()).toEqual(['#468c23', '2', null]);
    DrawUtil.nodesHighlight([mark.node()!], SHADE, effects);
    expect(look()).toEqual(['#468c23', '1', '1']);
  });

  it('greys out beside selected marks, until none is left', () => {
    // The last argument tells whether the selection is empty now. While it isn't, the mark fades
    // to 0.4, and afterwards it returns to 1.
    DrawUtil.nodesUnhighlight(mark.node()!, false, false);
    expect(look()).toEqual(['none', null, '0.4']);
    DrawUtil.nodesUnhighlight(mark.node()!, false, true);
    expect(look()).toEqual(['none', null, '1']);
  });

  it('has the borders that its plot asks for', () => {
    const borders = { hoverBorderColor: '#999999', selectedBorderColor: '#000000' };
    Object.assign(DrawUtil.highlightProperties, borders);

    DrawUtil.nodesHighlight(mark.node()!, SHADE, effects, true);
    expect(look()[0]).toBe('#999999');
    DrawUtil.nodesHighlight(mark.node()!, SHADE, effects);
    expect(look()[0]).toBe('#000000');
  });

  it('goes by the last colour of a gradient that is there', () => {
    const gradient = svg.append('linearGradient', { id: 'sunset' });
    gradient.append('stop', { 'stop-color': '#ffffff' });
    gradient.append('stop', { 'stop-color': '#112233' });

    mark.attr('fill', 'url(#sunset)');
    expect(DrawUtil.getColorString(mark.node()!)).toBe('#112233');
    // A reference that leads nowhere is handed back unchanged, so callers may receive something
    // that isn't a colour.
    mark.attr('fill', 'url(#gone)');
    expect(DrawUtil.getColorString(mark.node()!)).toBe('url(#gone)');
  });
});
