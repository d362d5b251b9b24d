/*
 * Tests how a requested fill becomes a paint string, and the colour arithmetic behind it. Requests
 * go into an effect manager, which answers with a plain colour or with a url reference to a
 * gradient or pattern that it has put into its container. The tests therefore check both the
 * answer and the children of that container. Registered colour names are shared by the module,
 * whereas effect managers are made anew.
 */
import { describe, expect, it } from 'vitest';
import {
  EffectManager,
  type FillRequest,
} from '../../../../../src/kaw/viz/framework/common/effect/EffectManager.ts';
import drawGraph from '../../../../../src/kaw/viz/framework/common/mark/drawGraph.ts';
import { Selection } from '../../../../../src/kaw/viz/framework/common/svg/Selection.ts';
import ColorUtils from '../../../../../src/kaw/viz/framework/common/util/ColorUtils.ts';
import NameColorUtils from '../../../../../src/kaw/viz/framework/common/util/NameColorUtils.ts';

/**
 * Gives a test its own manager and an empty container, so that the children it counts come from
 * its own requests.
 */
function withDefinitions() {
  const effects = new EffectManager();
  const defs = Selection.create('defs').node;
  effects.container(defs);
  return { effects, defs };
}

const valuesOf = (element: Element, name: string) =>
  [...element.children].map((child) => child.getAttribute(name));

describe('fills', () => {
  // Channels are rounded: 50% of 255 is 127.5, which becomes 128, or 80 in hexadecimal. References
  // outside the document, unknown names and null end up black. The name "constructor" is there
  // because a plain object inherits it, so a careless lookup would find something.
  it.each<[FillRequest['fillColor'], string]>([
    ['#FF0000', '#ff0000'],
    ['Red', '#ff0000'],
    ['rgb(100%, 50%, 0%)', '#ff8000'],
    ['rgba(1, 2, 3, 0.5)', 'rgba(1,2,3,0.5)'],
    ['hsl(210, 50%, 40%)', '#336699'],
    ['hsla(210,50%,40%,0)', 'rgba(51,102,153,0)'],
    [{ rgb: () => ({ r: 1, g: 2, b: 3 }) }, '#010203'],
    ['TRANSPARENT', 'transparent'],
    ['url(#Stripes)', 'url(#Stripes)'],
    ['url(https://outside.example/a#b)', '#000000'],
    ['url(#a) url(//outside.example)', '#000000'],
    ['constructor', '#000000'],
    [null, '#000000'],
  ])('paints %j as %s', (fillColor, paint) => {
    expect(withDefinitions().effects.register({ fillColor })).toBe(paint);
  });

  it('defines a gradient once for each colour, direction and radius of a sector', () => {
    const { effects, defs } = withDefinitions();
    const glossy = (more?: FillRequest) =>
      effects.register({ fillColor: '#336699', drawingEffect: 'glossy', ...more });

    // The argument of expect is evaluated first, so the gradient is already in the container when
    // its id is read.
    expect(glossy()).toBe(`url(#${defs.firstElementChild!.id})`);
    expect(valuesOf(defs.children[0], 'stop-color')).toEqual([
      '#7094b8',
      '#99b3cc',
      '#2e5c8a',
      '#4775a3',
    ]);
    // Five requests leave four definitions: a radius alone changes nothing, while the direction
    // does, and so does the radius once the shape is a sector.
    glossy({ radius: 5 });
    glossy({ direction: 'horizontal' });
    glossy({ graphType: 'sector', radius: 5 });
    glossy({ graphType: 'sector', radius: 6 });
    expect(valuesOf(defs, 'x2')).toEqual(['0%', '100%', '0%', '0%']);
  });

  it('mirrors the stripes of negative values but not their ground', () => {
    const { effects, defs } = withDefinitions();
    const request = { fillColor: 'red', patternEffect: 'hatching' };

    // The two spreads pass distinct objects, so the shared definition must be found by the values
    // of the request, not by its identity.
    expect(effects.register({ ...request })).toBe(effects.register({ ...request }));
    effects.register({ ...request, isNegative: true });
    // The first child of a pattern is its ground and stays untransformed; only the stripes are
    // flipped.
    expect([...defs.children].map((pattern) => valuesOf(pattern, 'transform'))).toEqual([
      [null, null],
      [null, 'translate(0,7)scale(1,-1)'],
    ]);
    expect(valuesOf(defs.children[1], 'fill')).toEqual(['white', '#ff0000']);
  });

  it('falls back to the colour where there is nothing to define or nowhere to put it', () => {
    const { effects } = withDefinitions();
    const fillColor = 'red';

    // The two similar names differ: nonFill leaves the shape transparent, noFill keeps the colour.
    // An inherited name such as toString is no pattern, and a manager without a container cannot
    // define one.
    expect(effects.register({ fillColor, patternEffect: 'nonFill' })).toBe('transparent');
    expect(effects.register({ fillColor, patternEffect: 'noFill' })).toBe('#ff0000');
    expect(effects.register({ fillColor, patternEffect: 'toString' })).toBe('#ff0000');
    expect(new EffectManager().register({ fillColor, patternEffect: 'lattice' })).toBe('#ff0000');
  });

  it("prefers the template's effects, and takes the colour out of a ghost", () => {
    const { effects, defs } = withDefinitions();
    // The null entry switches the effect off for circles, so the first request yields a flat
    // colour and defines nothing. Pure red has a lightness of 50%, which without saturation is
    // #808080.
    const glossy = { default: () => Selection.create('radialGradient'), circle: null };
    effects.setTemplate({ drawingEffects: { glossy }, isGhost: true });

    expect(
      effects.register({ fillColor: '#f00', drawingEffect: 'glossy', graphType: 'circle' }),
    ).toBe('#808080');
    effects.register({ fillColor: '#f00', drawingEffect: 'glossy' });
    expect([...defs.children].map(({ localName }) => localName)).toEqual(['radialGradient']);
  });

  it('draws an unfilled marker as an outline, and forgets the outline when it is filled again', () => {
    const { effects } = withDefinitions();
    const marker = Selection.create('path');
    const options = { node: marker.node, rx: 4, ry: 4, fillColor: 'red', bgColor: '#111111' };

    // Both calls draw on the same node, so the second has to remove the stroke that the first one
    // set.
    drawGraph({ ...options, patternEffect: 'noFill' }, effects);
    expect([marker.attr('fill'), marker.attr('stroke')]).toEqual(['#111111', '#ff0000']);
    drawGraph(options, effects);
    expect([marker.attr('fill'), marker.attr('stroke')]).toEqual(['#ff0000', null]);
  });
});

describe('colours', () => {
  // Percentages are points added or subtracted, not factors: #336699 has a lightness of 40%, and
  // darken(20%) brings it to 20%. Results stop at the limits, so lighten(200%) gives white. A
  // setting that is itself a colour replaces the base.
  it.each([
    ['darken(20%)', '#1a334d'],
    ['lighten(20%)', '#6699cc'],
    ['lighten(200%)', '#ffffff'],
    ['desaturate(25%)', '#4d6680'],
    ['greyscale()', '#666666'],
    ['#0f0', 'rgba(0,255,0,1)'],
  ])('makes of #336699 by %s %s', (setting, color) => {
    expect(new EffectManager().parseColorProperty(setting, '#336699')).toBe(color);
  });

  it('writes colours in the other space', () => {
    expect(ColorUtils.rgbToString([255, 0, 0], 'hsl')).toBe('hsl(0,100%,50%)');
    expect(ColorUtils.rgbToString([0, 0, 255], 'hsla', 0)).toBe('hsla(240,100%,50%,1)');
    // The hue is a fraction of a full turn here, so 1/3 means 120 degrees.
    expect(ColorUtils.hslToString([1 / 3, 1, 0.5], 'rgb')).toBe('rgb(0,255,0)');
  });

  it('chooses label colours by what the fill shows over its background', () => {
    // A transparent background counts as white: at an opacity of 0.2, red is 255 * 0.8 = 204 (cc),
    // and blue is 128 * 0.2 + 204, about 230 (e6).
    const over = (opacity: number) => ColorUtils.getMixedColor('#000080', 'transparent', opacity);

    expect(over(0.2)).toBe('#cccce6');
    expect([over(1), over(0.2)].map(ColorUtils.getDataLabelColor)).toEqual(['#ffffff', '#000000']);
  });

  it('lets no paint through that points out of the picture', () => {
    // In CSS the escape \75 is the letter u, so the last text is a url as well. The third tries
    // capitals and a leading space.
    const paints = ['url(#a)', 'burlywood', ' URL(//outside.example)', '\\75rl(//outside.example)'];
    expect(paints.map(ColorUtils.safePaint)).toEqual([
      'url(#a)',
      'burlywood',
      '#000000',
      '#000000',
    ]);
  });

  it('converts names only once some are registered', () => {
    // This has to come before the first registration, as the names stay registered in the module
    // afterwards.
    expect(NameColorUtils.convertColor('foo')).toBe('foo');
    NameColorUtils.register({ brand: '#123456', blue: '' }).register({ other: 'red' });

    const kept = [' Red ', '#ABC', 'rgba(0,0,0,0.5)', 'blue', 'grey', 'transparent', 'none'];
    const refused = ['foo', 'Brand', '#ABCD', 'rebeccapurple', 'constructor'];
    expect(NameColorUtils.convertColor('brand')).toBe('#123456');
    expect(kept.map(NameColorUtils.convertColor)).toEqual(kept);
    // The set folds equal answers together, so a single black proves that no refused name got
    // through. "Brand" shows that registered names are case-sensitive.
    expect(new Set(refused.map(NameColorUtils.convertColor))).toEqual(new Set(['#000000']));
  });
});
