/*
 * Checks the parts of the controls that work on the definition of a chart: models shared between
 * connected controls, filters made from selected points, saved packages, changes of chart type and
 * drag tokens. The controls are started once before the tests. The year object serves several of
 * them as feed, player field and dragged item, while the dataset for the first filter test is
 * filled inside that test.
 */
import { beforeAll, describe, expect, it } from 'vitest';
import jQuery from '../../../../src/kaw/ui/dom/jQuery.ts';
import CrosstableDataset from '../../../../src/kaw/viz/api/data/CrosstableDataset.ts';
import type Event from '../../../../src/kaw/viz/controls/common/events/Event.ts';
import AnalysisObject from '../../../../src/kaw/viz/controls/common/feeds/AnalysisObject.ts';
import FeedItem from '../../../../src/kaw/viz/controls/common/feeds/FeedItem.ts';
import FilterHelper from '../../../../src/kaw/viz/controls/common/filter/FilterHelper.ts';
import ValueFilter from '../../../../src/kaw/viz/controls/common/filter/ValueFilter.ts';
import DragManager from '../../../../src/kaw/viz/controls/common/managers/DragManager.ts';
import ChartTypeUtil from '../../../../src/kaw/viz/controls/common/utils/ChartTypeUtil.ts';
import Serialization from '../../../../src/kaw/viz/controls/common/utils/Serialization.ts';
import Utils from '../../../../src/kaw/viz/controls/common/utils/Utils.ts';
import VizControlBase from '../../../../src/kaw/viz/controls/common/VizControlBase.ts';
import VizControlHost from '../../../../src/kaw/viz/controls/common/VizControlHost.ts';
import DropAction from '../../../../src/kaw/viz/controls/common/views/drag/DropAction.ts';
import type { ChartRequest } from '../../../../src/kaw/viz/controls/runtime/chartRequests.ts';
import RuntimeManager from '../../../../src/kaw/viz/controls/runtime/RuntimeManager.ts';
import VizProxy from '../../../../src/kaw/viz/controls/runtime/VizProxy.ts';
import startControls from '../../../../src/kaw/viz/controls/startControls.ts';

beforeAll(() => startControls());

const year = new AnalysisObject('year', 'Year', 'dimension');

describe('controls around one chart', () => {
  class Watcher extends VizControlBase {
    readonly seen: unknown[] = [];

    override _onVizModelChanged({ data }: { data: object }): void {
      // Fields of a subclass are set only after the constructor of its base has returned. The ?.
      // lets a notification during that constructor pass, where seen would still be undefined.
      this.seen?.push(Object.keys(data));
    }
  }

  it('share its definition while they are connected, and reach the chart through it', () => {
    const runtime = RuntimeManager.getRuntime();
    const chart = new VizControlBase(document.createElement('div'));
    const watcher = new Watcher(document.createElement('div'));
    const host = new VizControlHost(document.createElement('div'));
    // The child is tied to the host through vizUid, so connecting the host below also connects the
    // watcher.
    host._addChild(watcher, ['vizUid']);
    // The model has to be registered under its uid before connect, which is given nothing but that
    // uid.
    runtime.registerModel(chart.vizUid(), chart._vizModel());
    // No real chart exists here, so this listener plays its part. An answer written into the event
    // data becomes the return value of the proxy method, which works because the event is handled
    // before the call returns.
    chart._vizModel().addEventListener(VizProxy.EVENT, ({ data }: Event<ChartRequest>) => {
      data.answer = `${data.name} ${data.given}`;
    });

    host.connect(chart.vizUid());
    // The count is 3 while host and watcher are connected and 1 once the host is destroyed, so the
    // host has to give up the reference of its child together with its own.
    expect([(host as any).vizUid(), runtime._modelRefs[chart.vizUid()]]).toEqual([
      chart.vizUid(),
      3,
    ]);
    expect(watcher._vizProxy().setTitleText('Sales')).toBe('setTitleText Sales');

    // The clone equals the field already set and must not be announced again. With the change
    // after destroy, which no longer reaches the watcher, three calls leave one entry in seen.
    chart._vizModel().playerField(year).playerField(year.clone());
    host.destroy();
    chart._vizModel().playerField(null);
    expect(watcher.seen).toEqual([['sliceDimensionChanged']]);
    expect(runtime._modelRefs[chart.vizUid()]).toBe(1);
  });
});

describe('filters', () => {
  const dataset = new CrosstableDataset();
  const feeds = [new FeedItem('axisLabels', 'Dimension', [year])];
  const feeding = [{ feedId: 'axisLabels', binding: [{ type: 'analysisAxis', index: 1 }] }];
  // Takes positions on the first axis, not values: 1 means the second year. The filters passed in
  // are those already in force, on which the result builds.
  const filterBy = (members: number[], isExclude: boolean, filters: any[]) =>
    FilterHelper.getFilterItems(
      members.map((dii_a1) => ({ ctx: [{ dii_a1 }] })),
      isExclude,
      filters,
      feeds,
      dataset,
      feeding,
    );

  it('keep the selected members, the member 0 too, or leave them out', () => {
    // The first year is the number 0 at position 0, so code that tests either for truth would lose
    // it.
    dataset.data({
      analysisAxis: [{ index: 1, data: [{ name: 'Year', values: [0, 2025, 2026] }] }],
      measureValuesGroup: [{ index: 1, data: [{ name: 'Sum', values: [[1, 2, 3]] }] }],
    });
    // Position 1 is given twice but counted once, hence Year (2).
    const [kept] = filterBy([0, 1, 1], false, []);
    expect([kept.filterTitle(), kept.filterContent(), kept.isExcluded()]).toEqual([
      'Year (2)',
      '0, 2025',
      false,
    ]);
    // This also narrows kept itself from 0 and 2025 to 0. The next line depends on that: leaving
    // out 0 then leaves nothing, where 2025 would otherwise have remained.
    expect(filterBy([1], true, [kept])[0].filterContent()).toBe('0');
    expect(filterBy([0], true, [kept])).toEqual([]); // nothing would be left to keep

    const [excluding] = filterBy([2], true, []);
    // A filter that leaves members out grows instead: 2026 was there first, and 2025 is added
    // behind it.
    expect(filterBy([1], true, [excluding])[0].filterContent()).toBe('2026, 2025');
    expect(FilterHelper.fromJSON(JSON.parse(JSON.stringify(excluding)))).toEqual(excluding);
  });

  // of each selected point its country and year; Italy has no value in 2026
  it.each([
    ['a year', ['00', '10', '20'], { Year: '2025' }],
    ['a country', ['10', '11'], { Country: 'Spain' }],
    ['a year and a country', ['01', '11', '10'], { Country: 'Spain', Year: '2026' }],
    ['one of many points', ['00'], { Country: 'France', Year: '2025' }],
  ])('leave out %s, and no other members of its points', (_what, points, expected) => {
    const members = { Country: ['France', 'Spain', 'Italy'], Year: ['2025', '2026'] };
    const axes = Object.entries(members).map(([name, values], index) => ({
      index: index + 1,
      data: [{ name, values }],
    }));
    // A row for each year, a column for each country. The null matters for the third case: France
    // and Spain are the only points of 2026, so selecting these two covers the whole year.
    const values = [
      [1, 2, 3],
      [4, 5, null],
    ];
    const table = new CrosstableDataset();
    table.data({
      analysisAxis: axes,
      measureValuesGroup: [{ index: 1, data: [{ name: 'Sum', values }] }],
    });
    // Each point is a string of two digits taken apart by position: 01 is country 0 in year 1,
    // France in 2026. The context is a plain object here, while filterBy wraps it in a list; both
    // forms have to work.
    const filters = FilterHelper.getFilterItems(
      points.map(([a1, a2]) => ({ ctx: { dii_a1: Number(a1), dii_a2: Number(a2) } })),
      true,
      [],
      ['Country', 'Year'].map(
        (name) => new FeedItem(name, 'Dimension', [new AnalysisObject(name, name, 'dimension')]),
      ),
      table,
      axes.map(({ index, data }) => ({
        feedId: data[0].name,
        binding: [{ type: 'analysisAxis', index }],
      })),
    );
    const left = filters.map((filter) => [filter.id(), filter.filterContent()]);
    expect(Object.fromEntries(left)).toEqual(expected);
  });
});

describe('saved packages', () => {
  // The first version keeps type, feeds and filters in vizModel and the comments beside the chart.
  // The measure names are fed here but marked as not visible.
  const old = {
    version: '1.0',
    chart: {
      vizModel: {
        vizType: 'viz/bar',
        feedingItems: [
          FeedItem.toJSON(new FeedItem('axisLabels', 'Dimension', [year, AnalysisObject.genMND()])),
        ],
        filterItems: [new ValueFilter('year', 'Year').toJSON()],
        isMNDVisible: false,
      },
      vizInstance: { type: 'viz/bar', data: { type: 'Unknown' } },
    },
    comments: { text: 'Hello' },
  };

  it('of the first version are brought up to date, and named anew', () => {
    const saved = Serialization.migrate(old);
    expect(saved.vizFrame).toMatchObject({
      chart: { type: 'viz/bar', vizInstance: old.chart.vizInstance },
      annotation: old.comments,
    });
    // Labels are matched by id, so year gets its new name in the feeds and in the filters alike.
    Serialization.updateAnalysisObjectLabels(saved, [
      new AnalysisObject('year', 'Jahr', 'dimension'),
    ]);
    const [feed] = Serialization.getFeeds(saved);
    // Of the two objects fed, just the year is left, since the measure names were not visible.
    expect(feed.values().map((value: AnalysisObject) => value.name())).toEqual(['Jahr']);
    expect(Serialization.getFilters(saved)?.[0].filterName()).toBe('Jahr');
    expect(() => Serialization.emptyDataset(saved)).toThrow('unknown kind');
  });

  it('reach no prototype', () => {
    // The text has to be parsed: JSON.parse makes __proto__ an ordinary key, while in an object
    // literal it would set the prototype and there would be nothing to merge.
    const hostile = JSON.parse(
      '{"__proto__": {"bad": 1}, "a": {"constructor": {"prototype": {"bad": 1}}}}',
    );
    const merged = Utils.updateJSON({ a: 'text' }, hostile);
    // The second value looks at a fresh object, which would show bad if the shared prototype had
    // been changed. The text in a gives way to an object that lacks the constructor key.
    expect([merged.bad, ({} as any).bad, merged.a]).toEqual([undefined, undefined, {}]);
  });

  it('of a new chart hold placeholders', () => {
    const saved = Serialization.defaultIncompletePackage('viz/column');
    const { data } = saved.vizFrame.chart.vizInstance;
    expect([data.type, data.val.analysisAxis[0].data[0].isFake]).toEqual(['Crosstable', true]);
  });
});

it.each([
  ['viz/line', 'horizontal', undefined, 'viz/horizontal_line'],
  ['viz/100_area', 'horizontal', undefined, 'viz/100_horizontal_area'],
  ['viz/bar', 'vertical', undefined, 'viz/bar'],
  ['viz/area', undefined, 'full', 'viz/100_area'],
  ['viz/line', undefined, 'full', 'viz/line'],
])('%s set %s, %s becomes %s', (type, direction, stacking, expected) => {
  const settings = { direction, stacking };
  expect(ChartTypeUtil.updateType(type, settings)).toBe(expected);
  // The settings are used up even where the type stays as it was, as for a line set to full.
  // toEqual treats a key that is undefined like one that is missing.
  expect(settings).toEqual({ direction: undefined, stacking: undefined });
});

it('gives all who ask during a drag the same token', () => {
  const source = document.createElement('div');
  expect(DragManager.getDefaultHelper(source)).toBeNull();

  DragManager.enableDraggableFeeding(source, year);
  const moving = jQuery(DragManager.getDefaultHelper(source)!);
  const token = DragManager.instance().getAnalysisToken(moving)!;
  // Setting a default does not yet carry it out: the current action stays DENY until
  // playDefaultAction.
  expect(token.defaultAction(DropAction.AS_TRASH).currentAction()).toBe(DropAction.DENY);
  token.playDefaultAction();
  // Asking again must give the same object, or the action just played would be lost to the next
  // one who asks.
  expect(DragManager.instance().getAnalysisToken(moving)).toBe(token);
  expect([token.analysisObject, token.currentAction()]).toEqual([year, DropAction.AS_TRASH]);
});
