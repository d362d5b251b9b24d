/*
 * Checks how a chart model finds, measures and drops its data points, and how selectors pick them.
 * The tests build a fresh column model with two series, sales (1, 2) and cost (3 and a big
 * number), over the categories DE and 2020. Results are compared by the value a point shows, which
 * makes the expected lists readable as the points themselves. A fresh model per test matters
 * because some tests change its series or points.
 */
import { describe, expect, it } from 'vitest';
import XYBindings from '../../../../../src/kaw/viz/chart/metadata/bindings/XYBindings.ts';
import ContextBuilder from '../../../../../src/kaw/viz/framework/chartmodel/ContextBuilder.ts';
import DataPointIterator from '../../../../../src/kaw/viz/framework/chartmodel/DataPointIterator.ts';
import DataSelector from '../../../../../src/kaw/viz/framework/chartmodel/DataSelector.ts';
import type ModelDataPoint from '../../../../../src/kaw/viz/framework/chartmodel/ModelDataPoint.ts';
import { modelOf, table } from '../../../../support/dataModels.ts';

/**
 * One more than 2 to the power of 53, which a number cannot hold exactly, so it stays text.
 */
const BIG = '9007199254740993';

/** Its points show 1, 2, 3 and a big number. */
function createModel() {
  // "goal" is not bound to a feed, yet selectors can use it: a maximum of 0 finds both points of
  // the DE row.
  const data = table(
    ['land', '#sales', '#cost', '#goal'],
    [
      [{ v: 'DE' }, 1, 3, 0],
      [2020, 2, BIG, 7],
    ],
  );
  const bindings = { categoryAxis: ['land'], color: ['*'], valueAxis: ['sales', 'cost'] };
  return modelOf({ type: 'column', family: 'xy', feeds: XYBindings, data, bindings });
}

function shown(points: ModelDataPoint[]): unknown[] {
  // The context names the measure of the point, and that name is the key of its value.
  return points.map((point) => point.context()[point.context().measureNames!]);
}

describe('the data model', () => {
  it('finds data points by address, test and id', () => {
    const model = createModel();
    const [first, second] = model.getDataPoints();

    // The first argument is the category and the second the series, with -1 for no limit: (-1, 1)
    // gives the whole cost series, [0] both points of DE.
    expect(
      [
        model.getDataPoints(-1, 1),
        model.getDataPoints([0]),
        model.getDataPoints((point) => point === second),
      ].map(shown),
    ).toEqual([[3, BIG], [1, 3], [2]]);
    // "constructor" must not reach a member that every object inherits.
    expect([model.getDataPoint(`${first.id + 1}`), model.getDataPoint('constructor')]).toEqual([
      second,
      undefined,
    ]);
  });

  it('drops empty series and placeholders, and the other points keep their ids at new addresses', () => {
    const model = createModel();
    const point = model.getDataPoints(1, 1)[0];

    // Marks the sales series as empty and puts a placeholder in place of the 3. Only the rebuild
    // applies this: the big point is left, now in series 0, while its row index stays 1.
    model.getInitSeries()[0].isEmpty = true;
    model.getInitSeries()[1][0] = { isNullValue: true, valueAxis: 0 };
    model.buildContext();
    expect(model.getDataPoints()).toEqual([point]);
    expect([point.address(point.addressType.SERIES), model.series()[0].rIndex]).toEqual([0, 1]);
  });

  it('measures a feed, unless an end is given', () => {
    const model = createModel();
    // The lower end 1 is measured and the upper end 5 is taken as given. A feed that is not bound
    // has no range.
    expect([model.getRange('valueAxis', { max: 5 }), model.getRange('size')]).toEqual([
      [1, 5],
      null,
    ]);
  });

  it('has no own functions but the accessors of its results', () => {
    const model = createModel();
    const functions = Object.entries(model).filter(([, member]) => typeof member === 'function');
    expect(functions.map(([name]) => name)).toEqual(Object.keys(model._bindingResults));
  });

  it('gives series and legend items contexts that select their points', () => {
    const model = createModel();
    // The scale domains list the rows in order, so the first context stands for sales here and for
    // DE below.
    const color = { ...model.color!(), scale: { getDomain: () => model.color!().rowArray } };
    const land = {
      ...model.categoryAxis!(),
      scale: { getDomain: () => model.categoryAxis!().rowArray },
    };
    const contexts = [
      ContextBuilder.buildSeriesLineContext(
        { ...model._bindingResults, series: model.series() },
        1,
      ),
      ContextBuilder.getBindingContext(color)[0],
      ContextBuilder.getBindingContext(land)[0],
    ];
    expect(
      contexts.map((context) => shown(new DataSelector(context).getDataPoints(model))),
    ).toEqual([
      [3, BIG],
      [1, 2],
      [1, 3],
    ]);
  });
});

describe('selectors', () => {
  // A list selects what any of its entries selects, and "not" what none of them does. "max" wins
  // over "openmax", "or" over "and", and the text 'FALSE' from a function counts as a refusal.
  // Empty or unknown selectors select nothing.
  it.each<[unknown, unknown[]]>([
    [{ land: '2020' }, [2, BIG]],
    [{ MeasureNamesDimension: 'cost', land: { NOTEQUAL: 'DE' } }, [BIG]],
    [{ measureNames: ['cost', 'other'] }, [3, BIG]],
    [{ sales: { min: 1, openmax: 2 } }, [1]],
    [{ sales: { min: 1, openmax: 2, max: 2 } }, [1, 2]],
    [{ cost: { min: 10 } }, [BIG]],
    [{ goal: { max: 0 } }, [1, 3]],
    [
      [{ sales: 1 }, { cost: 3 }],
      [1, 3],
    ],
    [{ not: [{ sales: 1 }, { cost: '*' }] }, [2]],
    [{ or: { sales: 2 }, and: { sales: 1 } }, [2]],
    [
      { and: [{ land: 'DE' }, (context: { cost?: number }) => (context.cost ? 'yes' : 'FALSE')] },
      [3],
    ],
    [DataSelector.ALL, [1, 2, 3, BIG]],
    ...[{}, { not: [] }, { sales: { unknown: 1 } }, { constructor: '*' }, 'DE', null].map(
      (selector): [unknown, unknown[]] => [selector, []],
    ),
  ])('%j selects %j', (selector, expected) => {
    expect(shown(new DataSelector(selector).getDataPoints(createModel()))).toEqual(expected);
  });

  it('merges selectors', () => {
    const [sales, land] = [new DataSelector({ sales: '*' }), new DataSelector({ land: 'DE' })];
    // Sales covers 1 and 2, DE covers 1 and 3, so only 1 is in both.
    expect(shown(sales.merge(land, 'AND')!.getDataPoints(createModel()))).toEqual([1]);
    expect([sales.merge(land, 'xor'), new DataSelector().merge(land)]).toEqual([null, land]);
  });

  it('walks the points that are not ignored until it is told to stop', () => {
    const model = createModel();
    const visited: ModelDataPoint[] = [];

    model.getDataPoints()[0].ignore = true;
    new DataPointIterator(DataSelector.ALL, model).iterateDataPoints(
      (point) => visited.push(point) < 2,
    );
    expect(shown(visited)).toEqual([2, 3]);
  });
});
