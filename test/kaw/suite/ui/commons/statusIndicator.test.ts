/*
 * Checks how a status indicator turns a percentage into filled shapes: the polygons that cover a
 * shape, the split of the value among weighted groups, the colours and texts of thresholds, and
 * drawings read from SVG. A value goes from the indicator to its groups and on to their shapes,
 * which fill one after the other. That happens in an animation, so tests that read the outcome
 * first await the rendering and then the current animation.
 */
import { expect, it, onTestFinished, vi } from 'vitest';
import Log from '../../../../../src/kaw/base/Log.ts';
import { CustomShape } from '../../../../../src/kaw/suite/ui/commons/statusindicator/CustomShape.ts';
import { DiscreteThreshold } from '../../../../../src/kaw/suite/ui/commons/statusindicator/DiscreteThreshold.ts';
import { FillingOption } from '../../../../../src/kaw/suite/ui/commons/statusindicator/FillingOption.ts';
import { PropertyThreshold } from '../../../../../src/kaw/suite/ui/commons/statusindicator/PropertyThreshold.ts';
import { Rectangle } from '../../../../../src/kaw/suite/ui/commons/statusindicator/Rectangle.ts';
import { ShapeGroup } from '../../../../../src/kaw/suite/ui/commons/statusindicator/ShapeGroup.ts';
import { StatusIndicator } from '../../../../../src/kaw/suite/ui/commons/statusindicator/StatusIndicator.ts';
import filling from '../../../../../src/kaw/suite/ui/commons/statusindicator/util/filling.ts';
import { JSONModel } from '../../../../../src/kaw/ui/model/json/JSONModel.ts';
import { platform } from '../../../../support/platform.ts';

const box = { x: 0, y: 0, width: 100, height: 100 };

// The percentage measures how far the edge has travelled along its direction, not the area
// covered. At 45 degrees it starts in the corner 100,100, where x + y is 200, and at 25 percent it
// lies where x + y is 150, hence 100,50 and 50,100. The polygon isn't clipped to the box, as the x
// of -36.603 at 30 degrees shows.
it.each([
  [45, 50, '100,100 100,0 0,100 '],
  [45, 25, '100,100 100,50 50,100 '],
  [135, 50, '100,0 100,100 0,0 '],
  [225, 50, '0,0 0,100 100,0 '],
  [315, 50, '0,100 0,0 100,100 '],
  [30, 50, '100,100 100,21.132 -36.603,100 '],
])('an edge at %i degrees covers the polygon of %i percent', (angle, value, points) => {
  expect(filling.toText(filling.linear(box, angle, value))).toBe(points);
});

// The hand starts at the top centre and the polygon closes at the middle of the box. Ten percent
// is 36 degrees, so it meets the top edge at 50 + 50 * tan 36° = 86.327, or mirrored at 13.673.
// Corners that the hand has passed become points of their own.
it.each([
  [10, false, '50,0 86.327,0 50,50 '],
  [10, true, '50,0 13.673,0 50,50 '],
  [50, false, '50,0 100,0 100,100 50,100 50,50 '],
  [100, false, '50,0 100,0 100,100 0,100 0,0 50,0 50,50 '],
])(
  'a hand that has swept %i percent (against the clock: %s) covers %s',
  (value, isBack, points) => {
    expect(filling.toText(filling.circular(box, value, isBack))).toBe(points);
  },
);

// Groups fill in order, each up to its weight. With the weights 1, 2, 1 and 60 percent there are
// 2.4 of 4 to hand out: 1 fills the first group, 1.4 of 2 is 70 percent of the second, and nothing
// is left for the third. Weights that add up to 0 must give 0 rather than a division by zero.
it.each([
  [[1, 2, 1], 60, [100, 70, 0]],
  [[1, 1, 1], 100, [100, 100, 100]],
  [[3, 7], 10, [33.333, 0]],
  [[0, 0], 10, [0, 0]],
])('groups of the weights %j share %i percent as %j', (weights, value, shares) => {
  const groups = weights.map((weight) => new ShapeGroup({ weight }));
  const distribution = new StatusIndicator({ value, groups })._computeGroupValueDistribution();
  expect(distribution.map(({ newValue }) => newValue)).toEqual(shares);
});

it('shows a whole value also where groups share it unevenly', async () => {
  const groups = [3, 7].map((weight) => new ShapeGroup({ weight }));
  const indicator = new StatusIndicator({ value: 10, size: 'Small', showLabel: true, groups });
  await indicator._propagateValueToGroups();
  // The first group holds 33.333 percent of the weight 3, which adds back up to 9.9999 of 100. The
  // label must not show that rounding.
  expect(indicator.getLabel().getText()).toBe('10%');
});

it('shows a value that changes on its way, in the colour of its range', async () => {
  const shape = new Rectangle({ width: 10, height: 10 });
  const indicator = new StatusIndicator({
    size: 'Small',
    value: 20,
    showLabel: true,
    propertyThresholds: [
      new PropertyThreshold({ toValue: 100, fillColor: '#00ff00' }),
      new PropertyThreshold({ toValue: 50, fillColor: '#ff0000', ariaLabel: 'low' }),
    ],
    discreteThresholds: [new DiscreteThreshold({ value: 40, ariaLabel: 'half' })],
    groups: [new ShapeGroup({ shapes: [shape] })],
  });
  indicator.placeAt(document.body.appendChild(document.createElement('div')));
  onTestFinished(() => {
    indicator.destroy();
    document.body.replaceChildren();
  });
  await platform.flush();
  await indicator._currentAnimation;
  expect(shape.getDomRef('shape')!.getAttribute('fill')).toBe('#ff0000');
  expect(indicator.getDomRef()!.getAttribute('aria-valuetext')).toBe('20%, below half, low');

  // The second value is set while the first is still on its way. The promise is read after both
  // calls, so it belongs to the later run, which has to end at 80 in the colour of the upper
  // range.
  indicator.setValue(30);
  indicator.setValue(80);
  await indicator._currentAnimation;
  expect(shape.getDisplayedValue()).toBe(80);
  expect(shape.getDomRef('shape')!.getAttribute('fill')).toBe('#00ff00');
  expect(indicator.getLabel().getText()).toBe('80%');
});

it('keeps what it shows in step with its value, ranges, weights and shapes', async () => {
  const drawing = new CustomShape();
  const groups = [new Rectangle(), drawing].map((shape) => new ShapeGroup({ shapes: [shape] }));
  const indicator = new StatusIndicator({
    size: 'Small',
    value: 80,
    showLabel: true,
    propertyThresholds: [
      new PropertyThreshold({ toValue: 50, fillColor: '#ff0000' }),
      new PropertyThreshold({ toValue: 100, fillColor: '#00ff00' }),
    ],
    groups,
  });
  // The first flush renders, then the animation runs out, and the second flush takes in any
  // rendering that the animation has asked for.
  const settle = async () => {
    await platform.flush();
    await indicator._currentAnimation;
    await platform.flush();
  };
  indicator.placeAt(document.body.appendChild(document.createElement('div')));
  onTestFinished(() => {
    indicator.destroy();
    document.body.replaceChildren();
  });
  await settle();
  // the first group was full before the value came to its range
  expect(groups[0].getShapes()[0].getDomRef('shape')!.getAttribute('fill')).toBe('#00ff00');
  expect((indicator.getLabel().getDomRef() as HTMLElement).style.color).toBe('rgb(0, 255, 0)');

  // The drawing gets its shapes only now, without a new value. They must start from what their
  // group already shows: 80 percent of two equal groups is 100 for the first and 60 for the
  // second, hence the offset 0.6.
  drawing.setDefinition('<svg><rect width="1" height="1"/></svg>');
  await settle();
  expect(drawing._getShapes()[0].getDomRef('gradient')!.innerHTML).toContain('offset="0.6"');

  // With the weights 3 and 1, 80 percent is 3.2 of 4, so the first group stays full and the second
  // falls to 0.2, or 20 percent.
  groups[0].setWeight(3);
  await settle();
  expect(groups.map((group) => group._displayedValue)).toEqual([100, 20]);

  // Both values are set without a pause, so the run towards 0 must not leave a group behind its
  // final 100.
  indicator.setValue(0);
  indicator.setValue(100);
  await settle();
  expect(groups.map((group) => group._displayedValue)).toEqual([100, 100]);
});

it('keeps its drawing when the model is refreshed', async () => {
  const model = new JSONModel({ drawing: '<svg><rect width="10" height="10"/></svg>' });
  const shape = new CustomShape({ definition: '{/drawing}' });
  const indicator = new StatusIndicator({ groups: [new ShapeGroup({ shapes: [shape] })] });
  indicator.setModel(model).placeAt(document.body);
  await platform.flush();
  // The refresh brings the same definition again, and the rectangles made from it must still be in
  // the DOM afterwards.
  model.refresh(true);
  await platform.flush();
  expect(indicator.getDomRef()!.querySelectorAll('rect[width="10"]')).not.toHaveLength(0);
  indicator.destroy();
});

it('fills the parts of a drawing in their order, and takes nothing over that runs', () => {
  vi.spyOn(Log, 'fatal').mockReturnValue(undefined);
  const shape = new CustomShape();
  shape.setDefinition(
    '<svg viewBox="0 0 9 9"><rect data-shape-id="b" x="0.5" width="1" height="1"/>' +
      '<rect width="1" height="1"/><circle style="fill: red" r="1"/>' +
      '<path data-shape-id="a" d="M0,0H1" onclick="alert(1)"/><script>alert(1)</script>' +
      '<rect rx="1" width="2" height="2"/></svg>',
  );
  shape.addFillingOption(new FillingOption({ shapeId: 'b', order: 2, weight: 2 }));
  shape.addFillingOption(new FillingOption({ shapeId: 'a', order: 1 }));
  shape._updateDom(50);
  // Path a has the order 1 and so comes before rectangle b with the order 2, although b is drawn
  // first. The weights 1, 1, 2 and 1 add up to 5, and 50 percent of that is 2.5: the first two
  // shapes are filled, b gets 0.5 of its 2, which is 25 percent, and the last none. The circle
  // with its own fill doesn't take part.
  expect(
    shape
      ._getFillableShapes()
      .map((one) => [
        one.shape.getMetadata().getName().split('.').at(-1),
        one.shape.getDisplayedValue(),
      ]),
  ).toEqual([
    ['Rectangle', 100],
    ['Path', 100],
    ['Rectangle', 25],
    ['Rectangle', 0],
  ]);
  // Only rx is given for this rectangle, and as in SVG ry then takes the same value.
  expect(shape._getShapes().at(-1)!.getProperty('ry')).toBe(1);
  expect(Log.fatal).toHaveBeenCalledExactlyOnceWith("Unsupported node tag name ('script')");
  shape.destroy();
});
