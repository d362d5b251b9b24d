/*
 * Checks how EffectManager turns a fill request into something an SVG fill can hold. A plain
 * request comes back as a colour string; a glossy one adds a gradient to the defs element in use
 * and comes back as a reference to it. Each test starts with a new manager and an empty defs, and
 * the helpers follow that reference to read the gradient.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import NodeSelection from '../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import EffectManager, {
  type FillEffectRequest,
} from '../../../../src/kaw/viz/classic/util/EffectManager.ts';

/**
 * Both are replaced before each test. The helpers read them when called, so a test that moves the
 * manager to another defs must assign it here too.
 */
let effects: EffectManager;
let defs: NodeSelection<any, any>;

const createDefs = () =>
  NodeSelection.of(document.createElementNS('http://www.w3.org/2000/svg', 'svg')).append('defs');

/**
 * The request is spread last, so a test can override any of the defaults.
 */
const glossy = (request: FillEffectRequest) =>
  effects.register({ drawingEffect: 'glossy', fillColor: '#336699', ...request });

/** The gradient that a fill refers to. */
const gradientOf = (fill: string) => defs.select(`#${fill.slice('url(#'.length, -1)}`).node()!;

/**
 * Each stop becomes one string of offset, colour and opacity, such as "0 #7094b8 1".
 */
const stopsOf = (fill: string) =>
  [...gradientOf(fill).children].map((stop) =>
    ['offset', 'stop-color', 'stop-opacity'].map((name) => stop.getAttribute(name)).join(' '),
  );

beforeEach(() => {
  effects = new EffectManager();
  defs = createDefs();
  effects.container(defs);
});

describe('EffectManager', () => {
  // Opacity is applied only when it is given and not 0, and an alpha within the colour wins over
  // it: 0.5 stays although 0.8 is asked for. What cannot be read as a colour, including hex with
  // four digits, becomes black, but None is kept. An object with an rgb method works as a colour
  // too.
  it.each([
    ['None', undefined, 'None'],
    ['#ABC', undefined, '#aabbcc'],
    ['#abcd', undefined, '#000000'],
    ['#1x2', undefined, '#000000'],
    ['url(#p)', undefined, '#000000'],
    [undefined, undefined, '#000000'],
    ['rgba(255, 0, 0, 0.5)', 0.8, 'rgba(255,0,0,0.5)'],
    ['#ff0000', 1, 'rgba(255,0,0,1)'],
    ['#ff0000', 0, '#ff0000'],
    ['hsla(120,100%,50%,0.3)', undefined, 'rgba(0,255,0,0.3)'],
    [{ rgb: () => ({ r: 1, g: 2, b: 3 }) }, undefined, '#010203'],
  ])('writes %j at opacity %s as %s', (fillColor, opacity, expected) => {
    expect(effects.register({ drawingEffect: 'normal', fillColor }, opacity)).toBe(expected);
  });

  // Radius counts only for sectors, so the second request reuses the first gradient, while radii 5
  // and 6 make two. The expected stops are #336699 mixed with 30% and 50% white, darkened by 10%,
  // and mixed with 10% white; for red, 51 + 0.3 * 204 gives 112, which is hex 70.
  it('shares a gradient between shapes that look the same', () => {
    const first = glossy({ direction: 'vertical' });
    expect(glossy({ direction: 'vertical', radius: 5 })).toBe(first);
    expect(stopsOf(first)).toEqual([
      '0 #7094b8 1',
      '0.2 #99b3cc 1',
      '0.8 #2e5c8a 1',
      '1 #4775a3 1',
    ]);

    const others = [
      glossy({ direction: 'horizontal' }),
      glossy({ direction: 'vertical', graphType: 'circle' }),
      glossy({ graphType: 'sector', radius: 5 }),
      glossy({ graphType: 'sector', radius: 6 }),
      effects.register(
        { drawingEffect: 'glossy', fillColor: '#336699', direction: 'vertical' },
        0.5,
      ),
    ];
    expect(new Set([first, ...others]).size).toBe(6);
    // A line gets the plain colour, so no seventh gradient is added.
    expect(glossy({ graphType: 'line' })).toBe('#336699');
    expect(defs.node()!.children).toHaveLength(6);
  });

  // The direction names depend on the shape, and an unknown one falls back to a default. The name
  // toString is found on every object, so it must not be mistaken for a known shape.
  it.each([
    ['triangle-left', 'vertical', ['0%', '0%', '100%', '0%']],
    ['cubeTop', 'BottomUp', ['0%', '100%', '0%', '0%']],
    ['cubeTop', 'elsewhere', ['0%', '0%', '100%', '0%']],
    ['background', 'horizontal', ['100%', '0%', '0%', '0%']],
    ['toString', undefined, ['0%', '0%', '0%', '100%']],
  ])('runs the gradient of a %s that lies "%s" from %j', (graphType, direction, expected) => {
    const gradient = gradientOf(glossy({ graphType, direction }));
    expect(['x1', 'y1', 'x2', 'y2'].map((name) => gradient.getAttribute(name))).toEqual(expected);
  });

  // The grey lies midway between the strongest and the weakest channel: red gives 255 / 2, rounded
  // to 128 or hex 80. Grey gradients are kept apart from coloured ones, so switching back returns
  // the earlier reference.
  it('is grey for placeholder data alone', () => {
    const colored = glossy({});
    effects.ghostEffect(true);
    expect(effects.register({ fillColor: '#ff0000' })).toBe('#808080');
    const grey = glossy({});
    expect(stopsOf(grey)[3]).toBe('1 #757575 1');
    effects.ghostEffect(false);
    expect([glossy({}), grey === colored]).toEqual([colored, false]);
  });

  // The reference must stay the same, because shapes already drawn point to it. Destroying twice
  // is allowed, and plain colours can still be asked for afterwards.
  it('takes its gradients along when the chart is drawn elsewhere', () => {
    const fill = glossy({});
    defs = createDefs();
    effects.container(defs);
    expect([gradientOf(fill).nodeName, glossy({})]).toEqual(['linearGradient', fill]);

    effects.destroy();
    effects.destroy();
    expect(effects.register({ fillColor: 'red' })).toBe('#ff0000');
  });
});
