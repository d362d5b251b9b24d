/*
 * Checks how the feeds of a chart carry over when its type changes: through the model, to another
 * type and back, and through the service, from every registered type to every one. The same four
 * analysis objects are the input in both cases.
 */
import { beforeAll, describe, expect, it } from 'vitest';
import Viz from '../../../../src/kaw/viz/classic/api/manifest/Viz.ts';
import AnalysisObject from '../../../../src/kaw/viz/controls/common/feeds/AnalysisObject.ts';
import type FeedItem from '../../../../src/kaw/viz/controls/common/feeds/FeedItem.ts';
import FeedUtils from '../../../../src/kaw/viz/controls/common/feeds/FeedUtils.ts';
import BVRService from '../../../../src/kaw/viz/controls/common/services/BVRService.ts';
import VizModel from '../../../../src/kaw/viz/controls/runtime/VizModel.ts';
import startControls from '../../../../src/kaw/viz/controls/startControls.ts';

const dimension = (id: string) => new AnalysisObject(id, id, 'dimension');
const measure = (id: string) => new AnalysisObject(id, id, 'measure');
const OBJECTS = [dimension('Country'), dimension('Year'), measure('Revenue'), measure('Cost')];

/**
 * Maps the id of each feed to the ids it holds. Empty feeds are left out, so they make no
 * difference when two states are compared.
 */
const idsOn = (feeds: FeedItem[]) =>
  Object.fromEntries(
    feeds
      .filter((feed) => feed.hasValues())
      .map((feed) => [feed.id(), feed.values().map((value) => value.id())]),
  );

beforeAll(() => startControls());

describe('the definition of a chart', () => {
  // Collects events from the call onwards, so the changes that set up the model beforehand are not
  // counted.
  const record = (model: VizModel) => {
    const events: object[] = [];
    model.addEventListener(VizModel.PropertiesChangedEvent, ({ data }) => events.push(data));
    return events;
  };

  it('gives back what a type on the way had no room for', () => {
    const model = new VizModel().type('viz/column');
    model.feedingItems(BVRService.suggestFeeds('viz/column', OBJECTS).feeds);
    const before = idsOn(model.feedingItems());
    const events = record(model);

    // Each switch has to announce itself, so there are two events although the type ends where it
    // began.
    model.type('viz/bar').type('viz/column');
    expect(idsOn(model.feedingItems())).toEqual(before);
    expect(events).toMatchObject([{ vizTypeChanged: true }, { vizTypeChanged: true }]);
  });
});

it('feeds every type within its limits, from every other', () => {
  const types = Viz.get().map(({ id }) => id);
  // Faults are gathered instead of asserted at once, so one run names all pairs that fail.
  const faults: string[] = [];

  for (const from of types) {
    const { feeds } = BVRService.suggestFeeds(from, OBJECTS);
    for (const to of types) {
      const next = BVRService.switchFeeds(to, from, feeds).feeds;
      const ids = next.flatMap((feed) => feed.values().map((value) => value.id()));
      // A feed id that the target type does not define has no definition to read a limit from, so
      // the test then fails with an error.
      const isWithin = next.every((feed) => {
        const definition = FeedUtils.definitionOf(FeedUtils.getManifestFeedsMap(to), feed.id())!;
        const count = FeedUtils.countDataContainers(feed.values());
        return count <= FeedUtils.limitOf(definition.max);
      });
      // An object may sit in one feed only. With a duplicate the set of ids is smaller than the
      // list, for example 3 against 4.
      if (new Set(ids).size < ids.length || !isWithin || FeedUtils.countAAOfFeeds(next) > 2) {
        faults.push(`${from} to ${to}: ${JSON.stringify(idsOn(next))}`);
      }
    }
  }
  // With an empty list of types the loops would find no fault and prove nothing.
  expect(types.length).toBeGreaterThan(3);
  expect(faults).toEqual([]);
});
