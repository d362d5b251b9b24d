/*
 * Checks the three-dimensional charts from their bare geometry up to their drawn marks. The first
 * tests feed angles straight into the matrix, the visible faces and the box edges. The later ones
 * build a chart, let the fake clock run out, and then measure the SVG in screen or chart
 * coordinates. Much of the measuring rests on matrix columns: (a, b) is where a text or box has
 * its own rightward unit, and (c, d) its downward one. The clock has to run out before marks are
 * looked up.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import boxGeometry from '../../../../../src/kaw/viz/classic/modules/threeD/boxGeometry.ts';
import Point from '../../../../../src/kaw/viz/classic/modules/threeD/Point.ts';
import ProjectionMatrix from '../../../../../src/kaw/viz/classic/modules/threeD/ProjectionMatrix.ts';
import Vector from '../../../../../src/kaw/viz/classic/modules/threeD/Vector.ts';
import visibleFaces from '../../../../../src/kaw/viz/classic/modules/threeD/visibleFaces.ts';
import DataGraphics from '../../../../../src/kaw/viz/framework/common/util/DataGraphics.ts';
import SVG from '../../../../../src/kaw/viz/framework/common/util/SVG.ts';
import { click, drag, useDevice } from '../../../../support/chartInput.ts';
import { createClassicChart } from '../../../../support/classicCharts.ts';
import { crosstable } from '../../../../support/classicData.ts';
import type { ClassicModule } from '../../../../support/classicModule.ts';

beforeEach(() => {
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

const BOX = { width: 100, height: 50, depth: 30 };
/**
 * The turn about y comes first and the one about x second, because each step applies to the result
 * of those before; swapped, the same two angles would give another view.
 */
const view = (xAngle: number, yAngle: number) =>
  new ProjectionMatrix().rotateY(yAngle).rotateX(xAngle);

describe('the geometry of a space', () => {
  it('adds each step after those before', () => {
    // Point (1, 0, 0) moves to (2, 2, 3), doubles to (4, 4, 6), and the quarter turn makes x the
    // old z and z the negative old x: (6, 4, -4). Any other order of the steps gives other
    // numbers.
    const matrix = new ProjectionMatrix().translate(1, 2, 3).scale(2, 2, 2).rotateY(90);
    const { x, y, z } = new Point(1, 0, 0).transform(matrix);
    expect([x, y, z]).toEqual([6, 4, -4]);
    // A row of the matrix has four entries, so a vector of three must be refused instead of being
    // multiplied in part.
    expect(() => new Vector(1, 2, 3).dotProduct(matrix.row(0))).toThrow(
      'The vectors to be dot-producted must have same dimension, but the dimension of this vector is 3 and another one is 4.',
    );
  });

  it.each([
    [20, 50, 'top front right', { x0: 0, x1: 100, z0: 0, z1: 0 }],
    [20, -50, 'top front', { x0: 0, x1: 0, z0: 0, z1: 30 }],
    [20, 130, 'top right', { x0: 100, x1: 100, z0: 30, z1: 0 }],
    [-20, 50, 'front right', { x0: 0, x1: 0, z0: 30, z1: 0 }],
  ])('has the axes beside what is seen at %i and %i degrees: %s', (xAngle, yAngle, seen, edges) => {
    const faces = visibleFaces(view(xAngle, yAngle));
    const names = { top: faces.isRenderTP, front: faces.isRenderFT, right: faces.isRenderRT };
    // Unseen faces become empty lists, which flatMap drops; the seen ones keep the order top,
    // front, right that the table's names use.
    expect(
      Object.entries(names)
        .flatMap(([name, isSeen]) => (isSeen ? name : []))
        .join(' '),
    ).toBe(seen);
    // y0 is the height of BOX in each row, also for -20 degrees, where the top is not seen; just
    // the x and z edges move with the faces.
    expect(boxGeometry.axisEdges(faces, BOX)).toEqual({ y0: 50, ...edges });
  });

  it('has no label quite straight', () => {
    // Angles round to the nearest whole degree unless that is a multiple of 90. Then they go one
    // degree off, to the side they came from: 89.5 would round to 90 and becomes 89, while 90
    // itself becomes 91. 45.5 has no such trouble and becomes 46.
    const angles = [0, -0.5, 90, 89.5, 45.5, 359.5, 180, -270.5, 100.2];
    expect(angles.map(boxGeometry.snapLabelAngle)).toEqual([
      1, -1, 91, 89, 46, 359, 181, -271, 100,
    ]);
  });
});

/**
 * Three months are the categories and two lands the series. The negative value pulls the value
 * axis below zero, and the null stands for a mark without a length.
 */
const table = crosstable(
  [{ month: ['Jan', 'Feb', 'Mar'] }, { land: ['DE', 'FR'] }],
  [
    {
      sales: [
        [3, -2, 5],
        [1, null, 4],
      ],
    },
  ],
);

function drawSpace(type: string, angles = {}, options = {}) {
  const { svg, chart } = createClassicChart({
    type,
    dataset: table,
    options: { ...options, xyzcontainer: angles },
  });
  // The marks are collected once, after the last timer, so the list holds the finished elements in
  // the order they are painted.
  vi.runAllTimers();
  const main: ClassicModule = chart.controller!.rootUIComponent!.modules()['root.main'];
  const marks = [...svg.querySelectorAll('.v-datapoint')];
  return { svg, main, plot: main.modules().plot, marks };
}

/**
 * Gives the indexes of the category and of the series, in this order, from the data bound to the
 * mark.
 */
const memberOf = (mark: Element) => {
  const { dii_a1, dii_a2 } = DataGraphics.getContext<any>(mark).ctx.path;
  return [dii_a1, dii_a2];
};

it.each([
  ['3d_column', table],
  ['network', crosstable([{ from: ['a', 'b'], to: ['b', 'c'] }], [])],
])('draws a %s that has no room yet without a fault', (type, dataset) => {
  const { svg } = createClassicChart({ type, dataset, size: [0, 0] });
  vi.runAllTimers();
  // Without any width or height a division or a missing size would show up as one of these words
  // in an attribute.
  expect(svg.outerHTML).not.toMatch(/NaN|undefined/);
});

describe('3D bars and columns', () => {
  it.each(['3d_bar', '3d_column'])('%s end where their axis has their value', (type) => {
    const { main, marks } = drawSpace(type);
    const { xAxis, yAxis, plot } = main.modules();
    const isColumn = type === '3d_column';
    const scale = (isColumn ? yAxis : xAxis).scale();

    expect(scale.domain()).toEqual([-2, 5]);
    for (const mark of marks) {
      const { val } = DataGraphics.getContext<{ val: number | null }>(mark)!;
      const [front] = mark.querySelectorAll('rect');
      // The first four numbers of the transform are the matrix's a, b, c and d; the shift behind
      // them has no influence on a length.
      const [a, b, c, d] = front
        .getAttribute('transform')!
        .match(/-?[\d.e-]+/g)!
        .map(Number);
      // The rect's size is in its own units. Multiplied by the length of the matrix column that
      // belongs to its direction, it becomes the length as drawn: height goes with (c, d), width
      // with (a, b).
      const [step, side] = isColumn ? [Math.hypot(c, d), 'height'] : [Math.hypot(a, b), 'width'];
      const length = Number(front.getAttribute(side)) * step;
      // A null counts as 0 here, so its box must have no length; a negative value is compared by
      // its distance from zero.
      expect(length).toBeCloseTo(Math.abs(scale(val ?? 0) - scale(0)), 4);
    }
    expect(plot.valueScaleTitle()).toBe('sales');
  });

  it.each(
    ['3d_bar', '3d_column'].flatMap((type) =>
      [20, -30].flatMap((xAngle) =>
        [50, -50, 130, -130].map((yAngle) => [type, xAngle, yAngle] as const),
      ),
    ),
  )(
    '%s at %i and %i degrees fit into the chart, those in front over the others',
    (type, xAngle, yAngle) => {
      const { svg, plot, marks } = drawSpace(type, { xAngle, yAngle });
      const chart = svg.getBoundingClientRect();
      // How deep a member lies in the turned space, where a greater z is farther away. Bars have
      // their categories along y and columns along x. The value coordinate stays at 0 for each
      // member, so it cancels out when two are compared.
      const distanceOf = ([category, series]: number[]) => {
        const across = plot.axes()[type === '3d_bar' ? 'y' : 'x'].scale(category);
        const [x, y] = type === '3d_bar' ? [0, across] : [across, 0];
        return new Point(x, y, plot.axes().z.scale(series)).transform(plot.matrix()).z;
      };

      for (const [index, mark] of marks.entries()) {
        const box = mark.getBoundingClientRect();
        // The smallest of the four margins is enough: if it is positive, the mark keeps clear of
        // each edge of the chart.
        expect(
          Math.min(
            box.left - chart.left,
            chart.right - box.right,
            box.top - chart.top,
            chart.bottom - box.bottom,
          ),
        ).toBeGreaterThan(0);
        const [category, series] = memberOf(mark);
        for (const before of marks.slice(0, index).map(memberOf)) {
          // Later elements cover earlier ones, so those before must be farther away. This is asked
          // just of marks in the same row or column of the floor: (0, 0) and (1, 0) are compared,
          // (0, 0) and (1, 1) are not.
          if (before[0] === category || before[1] === series) {
            expect(distanceOf(before)).toBeGreaterThan(distanceOf([category, series]));
          }
        }
      }
    },
  );

  it.each([
    [20, 50],
    [20, -50],
    [60, 130],
  ])('have the titles of their axes beyond the labels at %i and %i degrees', (xAngle, yAngle) => {
    const title = { title: { visible: true } };
    const { svg } = drawSpace('3d_bar', { xAngle, yAngle }, { xAxis: title, zAxis: title });

    for (const axis of ['xAxis', 'zAxis']) {
      const [name] = svg.querySelectorAll<SVGTextElement>(`.v-m-${axis} .v-title`);
      const labels = [...svg.querySelectorAll<SVGTextElement>(`.v-m-${axis} .v-body text`)];
      // downwards, as the title has it
      const { c, d } = SVG.getTransformToElement(name, svg);
      // Projects the four corners of a text onto the title's downward direction. The corners go
      // through the text's own matrix first, so that label and title are measured in the same
      // chart coordinates whatever their slant.
      const depths = (text: SVGTextElement) => {
        const { x, y, width, height } = text.getBBox();
        const matrix = SVG.getTransformToElement(text, svg);
        return [x, x + width].flatMap((left) =>
          [y, y + height].map(
            (top) =>
              c * (matrix.a * left + matrix.c * top + matrix.e) +
              d * (matrix.b * left + matrix.d * top + matrix.f),
          ),
        );
      };
      // Without labels, Math.max would give -Infinity and the comparison below would hold for
      // nothing.
      expect(labels.length).toBeGreaterThan(1);
      // The title's nearest corner has to lie beyond the farthest corner of the labels.
      expect(Math.min(...depths(name))).toBeGreaterThan(Math.max(...labels.flatMap(depths)));
    }
  });

  it.each([
    [5, 10],
    [0, 45],
    [3, -60],
  ])('have labels clear of each other and of the boxes at %i and %i degrees', (xAngle, yAngle) => {
    const { svg, marks } = drawSpace('3d_column', { xAngle, yAngle });
    const labels = [...svg.querySelectorAll<SVGTextElement>('.v-m-xAxis .v-body text')];
    // Screen coordinates grow downwards, so the greatest bottom is the lowest point of the boxes.
    const floor = Math.max(...marks.map((mark) => mark.getBoundingClientRect().bottom));
    const places = labels.map((text) => {
      const { x, y, height } = text.getBBox();
      const { a, b, c, d, e, f } = SVG.getTransformToElement(text, svg);
      // The place of the text's top left corner across its own writing direction. Slanted labels
      // may overlap in their upright bounding boxes and still be clear of each other, which this
      // distance shows.
      return { height, line: c * (a * x + c * y + e) + d * (b * x + d * y + f) };
    });

    expect(labels.length).toBeGreaterThan(1);
    // The entries count from 0 although the first place is cut off, so places[index] is the
    // neighbour before the current label.
    for (const [index, { height, line }] of places.slice(1).entries()) {
      expect(Math.abs(line - places[index].line)).toBeGreaterThan(height);
    }
    for (const label of labels) {
      expect(label.getBoundingClientRect().bottom).toBeGreaterThan(floor);
    }
  });

  it('have one label where two axes meet, which is the name', () => {
    const names = Array.from({ length: 80 }, (_, index) => `Member ${index}`);
    // The first value is 0, so the value axis would have its "0" in the corner where the first
    // name stands; the name has to win.
    const values = [names.map((_, index) => index)];
    const { svg } = createClassicChart({
      type: '3d_column',
      dataset: crosstable([{ name: names }], [{ sales: values }]),
    });
    const labelsOf = (axis: string) =>
      [...svg.querySelectorAll(`.v-m-${axis} .v-body text`)].map(
        (text) => text.firstChild?.nodeValue,
      );

    expect(labelsOf('yAxis')).not.toContain('0');
    expect(labelsOf('yAxis').length).toBeGreaterThan(1);
    expect(labelsOf('xAxis')[0]).toBe('Member 0');
    expect(labelsOf('xAxis').at(-1)).toBe('Member 79');
  });

  it('tell in short how far they reach where whole numbers have no room', () => {
    const { svg } = createClassicChart({
      type: '3d_column',
      dataset: crosstable([{ name: ['China', 'India'] }], [{ people: [[1304887562, 1154676322]] }]),
      size: [343, 200],
    });
    const labels = [...svg.querySelectorAll('.v-m-yAxis .v-body text')];
    // The largest value, 1304887562, has to appear shortened to 1.3B.
    expect(labels.map((text) => text.textContent)).toContain('1.3B');
  });

  it('turn as the user drags them, and stay selected', () => {
    useDevice('mouse');
    const { svg, main, marks } = drawSpace('3d_column');
    const area = svg.querySelector('.v-m-main > .v-bound')!.getBoundingClientRect();
    // Turns an offset from the top left corner of the plot area into the client coordinates that
    // the pointer needs.
    const at = (x: number, y: number) => ({ on: svg, x: area.x + x, y: area.y + y });
    const selected = marks.find((mark) => memberOf(mark).join() === '0,0')!;
    const looks = () => marks.map((mark) => mark.getAttribute('style'));

    click(selected);
    vi.runAllTimers();
    const look = looks();
    // Two looks are left after the click: that of the selected mark and that of the others.
    expect(new Set(look).size).toBe(2);
    // The marks must keep the same styles through the turn, which shows that dragging neither
    // clears nor changes the selection.
    drag(at(20, 20), at(30, 24));
    expect([main.rotate(), looks()]).toEqual([{ xAngle: 22, yAngle: 45 }, look]);
    // A pull of 200 downwards stops at 90 degrees, where the space is seen straight from above.
    drag(at(20, 20), at(20, 220));
    expect(main.rotate().xAngle).toBe(90);
    // This drag starts 5 beyond the right edge of the area, so it turns nothing, although it ends
    // inside.
    drag(at(area.width + 5, 20), at(50, 50));
    expect(main.rotate()).toEqual({ xAngle: 90, yAngle: 45 });

    // other settings leave the view as it is
    main.properties({ xyzcontainer: {}, plotArea: { drawingEffect: 'glossy' } });
    expect(main.rotate().yAngle).toBe(45);
    // An angle of 0 is a setting like others and not a missing one, and xAngle, which is not
    // named, keeps what the user gave it.
    main.properties({ xyzcontainer: { yAngle: 0 } });
    expect(main.rotate()).toEqual({ xAngle: 90, yAngle: 0 });
  });
});
