/*
 * Runs the chart control and the map builder against a small map library kept in memory. The fakes
 * are registered under global object paths, and the creation of a geomap is mocked so that it
 * hands out a fake map. Nothing moves on by itself: a test calls the callback of the login and
 * then that of the map to take a chart from signing in to a shown map. What the map was given
 * stays readable on the fakes, and the tests compare it with what chart and builder report.
 */
import { beforeAll, expect, it, onTestFinished, vi } from 'vitest';
import ObjectPath from '../../../../src/kaw/base/util/ObjectPath.ts';
import core from '../../../../src/kaw/viz/api/core.ts';
import Resource from '../../../../src/kaw/viz/api/env/Resource.ts';
import Chart from '../../../../src/kaw/viz/controls/chart/Chart.ts';
import FeedItem from '../../../../src/kaw/viz/controls/common/feeds/FeedItem.ts';
import MapBuilder from '../../../../src/kaw/viz/controls/mapbuilder/MapBuilder.ts';
import startControls from '../../../../src/kaw/viz/controls/startControls.ts';
import { platform } from '../../../support/platform.ts';
import { country, revenue, salesTable } from './fixtures.ts';

/** The least that a library for maps does, in place of the one that hosts load. */
class Layer {
  shown: unknown[] = [];
  isLegendVisible = true;

  /**
   * Reads and writes in one. A call without arguments changes nothing and returns the first
   * argument of the last call that had some; a call with arguments keeps the whole list, so that
   * tests can also check what came along with the data.
   */
  data(...given: unknown[]) {
    this.shown = given.length > 0 ? given : this.shown;
    return this.shown[0];
  }

  legendVisibility(isVisible: boolean) {
    this.isLegendVisible = isVisible;
  }
}

class GeoMap {
  /**
   * Holds the map constructed last. The control makes its maps itself, so this is how a test gets
   * hold of one; a second chart's map takes the place of the first.
   */
  static present: GeoMap;
  saved: any = { type: 'viz/geomap', baseMap: { id: 'esri' }, layers: [], vizs: [] };
  provider: any;
  layers: Layer[] = [];
  ready: (() => void) | undefined;
  private readonly handlers = new Map<string, (event: any) => void>();

  constructor() {
    GeoMap.present = this;
  }

  /**
   * Without a provider the present one stays, but the ready callback is replaced on each call, by
   * undefined if none is given.
   */
  baseMap(provider?: any, ready?: () => void) {
    this.provider = provider ?? this.provider;
    this.ready = ready;
    return this.provider;
  }

  /**
   * Layers are reused by their index, and new ones are made only where the saved list is longer. A
   * layer object therefore stays at its position when saved layers change places, and needs its
   * data anew.
   */
  fromJSON(saved: any) {
    this.saved = saved;
    this.layers = saved.layers.map(
      (_: unknown, index: number) => this.layers[index] ?? new Layer(),
    );
  }

  toJSON = () => this.saved;
  getLayers = () => this.layers;
  getLayer = (index: number) => this.layers[index];
  on = (name: string, handler: (event: any) => void) => this.handlers.set(name, handler);
  /**
   * Handlers are kept under their full name with the namespace, so "initialized" finds the one
   * registered as "initialized.chartview". Without such a handler nothing happens.
   */
  _fireEvent = (name: string) => this.handlers.get(`${name}.chartview`)?.({ data: name });
}

/**
 * Keeps the constructor arguments as they came, so that tests can compare the options of the base
 * map and the services laid over it.
 */
const Provider = class {
  static ARCGIS_SERVICE_TYPE_FEATURE = 'feature';
  given: any[];

  constructor(...given: any[]) {
    this.given = given;
  }

  toJSON = () => ({ options: this.given[0] });
};

const login = vi.fn();
const credential = vi.fn<() => object | null>(() => null);

beforeAll(() => startControls());

function loadLibrary(): void {
  // One mock serves both login and checkLoginStatus, so its last call holds the callback of
  // whichever of them was used last.
  ObjectPath.set('kaw.viz.geo', {
    basemap: {
      esri: { Provider, Authentication: { credential, login, checkLoginStatus: login } },
      zarn: { Provider },
    },
    LocationRepository: { useLocal() {} },
  });
  ObjectPath.set('esri.geometry.Extent', class {});
  // Each creation makes one fake map, and every call of action returns that same map, so state set
  // through one call is there for the next.
  vi.spyOn(core, 'createViz').mockImplementation(() => {
    const map = new GeoMap();
    return { action: () => map, size() {}, destroy() {} } as any;
  });
  // The path is global, so it is emptied again when the calling test ends; otherwise a later test
  // would find a library that it did not load.
  onTestFinished(() => {
    vi.restoreAllMocks();
    ObjectPath.set('kaw.viz.geo', undefined);
  });
}

function createMap() {
  const element = document.body.appendChild(document.createElement('div'));
  const [chart, builder] = [new Chart(element), new MapBuilder(document.createElement('div'))];
  // The builder is connected by the uid of the chart, so the chart has to exist first. The cleanup
  // goes the other way and destroys the builder before its chart.
  builder.connect(chart.vizUid());
  onTestFinished(() => {
    builder.destroy();
    chart.destroy();
    element.remove();
  });
  const text = () => element.querySelector('.viz-controls-chart-description')!.textContent;
  const layerTypes = () => builder.save().map(({ vizType }) => vizType);
  return { chart, builder, element, text, layerTypes };
}

it('says why there is no map when no library draws it', () => {
  vi.spyOn(console, 'error').mockReturnValue();
  const { chart, text } = createMap();
  chart.createViz({ type: 'viz/geomap' });
  expect([text(), chart.view()!.hasChartInstance()]).toEqual([
    'Charts of the type "viz/geomap" cannot be drawn here',
    false,
  ]);
});

it('signs the user in, and shows what waits for the map as soon as that is ready', () => {
  loadLibrary();
  const { chart, text, layerTypes } = createMap();
  chart.createViz({ type: 'viz/geomap' });
  expect(text()).toContain('Signing in');
  expect(login.mock.lastCall![0]).toEqual({ credential: {} });
  // The second argument of the login is its callback, and calling it stands for a finished
  // sign-in. Only the loading of the map remains after that.
  login.mock.lastCall![1]();
  expect([text(), GeoMap.present.provider.given]).toEqual([
    expect.stringContaining('Loading'),
    [{ basemap: 'topo' }],
  ]);

  // Both updates come before the map is ready. The later one replaces the earlier, so the chart
  // ends with the data of two values.
  const [early, late] = [[salesTable([1])], [salesTable([1, 2])]];
  chart.vizUpdate({ data: early }).vizUpdate({ data: late });
  GeoMap.present.ready!();
  expect([text(), layerTypes(), chart.vizData()]).toEqual(['', ['choropleth'], late]);
});

/**
 * The order matters: the library must be there before the chart asks for it, and the ready
 * callback exists only once a provider has been handed to baseMap, which follows the login.
 */
function openMap() {
  loadLibrary();
  const page = createMap();
  page.chart.createViz({ type: 'viz/geomap' });
  login.mock.lastCall![1]();
  GeoMap.present.ready!();
  return page;
}

it('follows the map builder layer by layer, and gives a loaded map back to it', () => {
  const { chart, builder } = openMap();
  const feeds = [
    new FeedItem('location', 'Dimension', [country]),
    new FeedItem('color', 'Measure', [revenue]),
  ];
  const tell = (layer: object) => builder._notifyModelChange({ mapBuilder: { layer } });
  const kinds = () => GeoMap.present.saved.vizs.map(({ id }: any) => id.split('.').at(-1));

  // The new section becomes the layer with index 1, which turns into a bubble and gets both feeds.
  // Moving it from 1 to 0 must take the feeds along, hence the lengths 2 and 0.
  builder._addVizSection();
  tell({ action: 'changeVizType', idx: 1, vizType: 'bubble' });
  chart._vizModel().feedingItems([[], feeds] as any);
  tell({ action: 'reorder', from: 1, to: 0 });
  expect([kinds(), chart.feeds().map((layer: any) => layer.length)]).toEqual([
    ['Bubble', 'Choropleth'],
    [2, 0],
  ]);
  const table = salesTable([1]);
  // Data goes to layers by position. There are three entries for two layers, so the last one finds
  // no layer and must be ignored.
  chart.vizUpdate({ data: [table, null, table], properties: { legend: { visible: false } } });
  expect(GeoMap.present.layers.map(({ shown }) => shown)).toEqual([
    [table, { location: 'country', color: 'revenue' }, true],
    [null, {}, true],
  ]);

  const saved = JSON.parse(JSON.stringify(chart.save()));
  builder._removeLayer(0);
  expect([kinds(), chart.feeds()]).toEqual([['Choropleth'], [[]]]);

  const other = createMap();
  other.chart.load(saved);
  // The second chart has not finished its sign-in here, yet saving it must already return the
  // loaded layers and not an empty map.
  expect(other.chart.save().vizInstance.layers).toEqual(saved.vizInstance.layers);
  login.mock.lastCall![1]();
  GeoMap.present._fireEvent('initialized');
  expect(other.layerTypes()).toEqual(['bubble', 'choropleth']);
  expect(other.chart.save().feedingItems).toEqual(saved.feedingItems);
});

it('lays a service of the user over the map', async () => {
  const { builder, element } = openMap();
  const panel = (name: string) =>
    element.querySelector<HTMLElement>(`.viz-controls-chart-map-${name}`)!;
  const choose = async () => {
    builder._notifyModelChange({ mapBuilder: { mapservice: { action: 'select' } } });
    await platform.flush();
  };
  // The answer reads this variable at the time of the request, so a new list assigned later is
  // what the next choice receives.
  let items: object[] = [];
  Resource.path('kaw.viz.geo.basemap.esri.serviceRoot', 'https://maps.example');
  // The user name a/b has to be encoded as a%2Fb, since its slash would otherwise split the path
  // into one more segment.
  platform.network.answer('POST https://maps.example/sharing/rest/content/users/a%2Fb', () => ({
    json: { items },
  }));
  credential.mockReturnValue({ username: 'a/b', accessToken: 'secret' });

  await choose();
  const shown = () =>
    ['no-service', 'service-selector'].filter((name) => panel(name).style.display !== 'none');
  expect(shown()).toEqual(['no-service']);
  items = [
    { id: 'roads', type: 'Feature Service', url: 'https://maps.example/roads', title: '<b>' },
    { id: 'text', type: 'Document' },
  ];
  await choose();
  expect(shown()).toEqual(['service-selector']);
  // Only the item that is a feature service gets a button, so no others are left, and a title that
  // looks like a tag must come out as plain text.
  const [service, ...others] = panel('service-selector').querySelectorAll('button');
  expect([service.textContent, others]).toEqual(['<b>', []]);
  service.click();
  expect(GeoMap.present.provider.given).toEqual([
    { extent: {}, basemap: 'topo' },
    [expect.objectContaining({ type: 'feature', url: 'https://maps.example/roads' })],
  ]);
  builder._notifyModelChange({ mapBuilder: { mapservice: { action: 'disable' } } });
  expect(GeoMap.present.provider.given).toEqual([{ basemap: 'topo' }]);
});
