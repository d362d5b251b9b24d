/*
 * Checks how chart types and drawing modules are registered, derived from each other, combined and
 * turned into working functions. Before each test both registries are emptied and refilled with
 * the same container and plot, so a test adds only the chart type it is about and reads it back
 * through the registry. Feeds and properties declared on the modules are then expected to surface
 * on the chart type, changed by its own settings. The later tests skip chart types and call
 * modules directly, or look at the public registry of feeds.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import Viz from '../../../../src/kaw/viz/classic/api/manifest/Viz.ts';
import Feed from '../../../../src/kaw/viz/classic/extapi/manifest/Feed.ts';
import publicRegistry from '../../../../src/kaw/viz/classic/manifests/publicRegistry.ts';
import type { VizManifest } from '../../../../src/kaw/viz/classic/manifests/types.ts';
import chartTypes from '../../../../src/kaw/viz/classic/manifests/Viz.ts';
import BaseComposition from '../../../../src/kaw/viz/classic/modules/BaseComposition.ts';
import modules from '../../../../src/kaw/viz/classic/modules/Manifest.ts';
import ignite from '../../../../src/kaw/viz/classic/util/ignite.ts';
import LangManager from '../../../../src/kaw/viz/framework/common/lang/LangManager.ts';
import Logger from '../../../../src/kaw/viz/framework/common/log/Logger.ts';
import oo from '../../../../src/kaw/viz/framework/common/util/oo.ts';
import type { ClassicModule } from '../../../support/classicModule.ts';

/**
 * Keeps what it is asked to draw in a list instead of drawing it, so that a test can compare the
 * selections afterwards.
 */
class Plot {
  selections: unknown[] = [];
  private _width = 0;

  /**
   * Reads without an argument and writes with one. Writing returns the object itself, which is
   * what lets a module built on it be chained. Passing undefined counts as reading.
   */
  width(value?: number): number | this {
    if (value === undefined) {
      return this._width;
    }
    this._width = value;
    return this;
  }

  render(selection: unknown): void {
    this.selections.push(selection);
  }
}

/**
 * Builds a new property definition on each call, so no two properties or expectations share an
 * object.
 */
const number = (defaultValue: number) => ({ supportedValueType: 'Number', defaultValue });

beforeEach(() => {
  for (const category of [chartTypes, modules]) {
    for (const { id } of category.getManifest()) {
      category.unregister(id);
    }
  }
  // Feeds are given once as a list and once as a single object, and both forms have to work. The
  // plot names its feeds only by the id of a set, while the container spells its feed out in full.
  modules.register(
    {
      id: 'grid',
      type: 'CONTAINER',
      fn: Plot,
      feeds: [{ id: 'multiplier', type: 'Dimension', min: 1, max: 1, aaIndex: 1, acceptMND: 0 }],
    },
    {
      id: 'plot',
      type: 'CHART',
      fn: Plot,
      feeds: { id: 'xy' },
      properties: {
        gap: number(1),
        secret: { ...number(2), isExported: false },
        free: { ...number(3), isExported: false, uncheck: true },
        frame: {
          supportedValueType: 'Object',
          supportedValues: {
            size: number(4),
            color: { supportedValueType: 'String', defaultValue: 'red' },
          },
        },
      },
    },
  );
});

/**
 * Returns what the registry hands out for the id, not the manifest that was passed in. The
 * manifest is spread after the id, so an id inside it would win over the parameter.
 */
function register(type: Partial<VizManifest>, id = 'viz/test') {
  publicRegistry.feeds.get('xy');
  chartTypes.register({ id, ...type });
  return chartTypes.get(id)!;
}

const grid = { id: 'grid', modules: { plot: { id: 'plot' } } };
const idsOf = (feeds: { id: string }[]) => feeds.map(({ id }) => id);

describe('a chart type', () => {
  it('derives from another without what was worked out for that', () => {
    register({
      name: 'IDS_BARCHART',
      feeds: { secondaryValues: null },
      modules: { root: grid },
      dependencies: {
        attributes: [{ sourceModule: 'a', source: 'b', targetModule: 'c', target: 'd' }],
      },
    });
    // Asking the base for its feeds before the other type exists matters: a result kept on the
    // base and then inherited would make the last expectation fail.
    chartTypes.get('viz/test')!.allFeeds();
    const derived = register(
      {
        base: 'viz/test',
        feeds: { regionColor: { max: 0 }, own: { id: 'own', type: 'Measure', min: 1, max: 1 } },
        dependencies: { attributes: [null] },
      },
      'viz/derived',
    );

    // The texts are replaced only after the derived type was fetched, so its name can match only
    // if it is looked up at the moment of reading.
    vi.spyOn(LangManager, 'get').mockImplementation((key) => `<${key}>`);
    expect(derived.name).toBe('<IDS_BARCHART>');
    // A null in the derived list takes the place of the base's entry at the same position, instead
    // of being merged with it or ignored.
    expect(derived.dependencies!.attributes).toEqual([null]);
    // Four feeds are left: secondaryValues went with the null inherited from the base, regionColor
    // with its maximum of 0, and the type's own feed comes last.
    expect(idsOf(derived.allFeeds())).toEqual(['multiplier', 'axisLabels', 'primaryValues', 'own']);
  });

  it.each([
    ['its base is missing', { base: 'viz/none' }, '"viz/none" cannot be found'],
    ['it derives from itself in the end', { base: 'viz/test' }, 'derive from each other'],
  ])('is refused by name where %s, and costs the others nothing', (_reason, derived, text) => {
    const errors = vi.spyOn(Logger, 'error').mockImplementation(() => {});
    // The first type hangs on the second, so in both rows neither can be resolved. With "viz/test"
    // as the second one's base, the two form a circle.
    chartTypes.register({ id: 'viz/test', base: 'viz/derived' }, { id: 'viz/derived', ...derived });
    chartTypes.register({ id: 'viz/good' });

    expect(idsOf(chartTypes.getManifest())).toEqual(['viz/good']);
    expect(errors).toHaveBeenCalledWith(expect.stringContaining(text));
    // A refused type is left out of the list quietly, but asking for it by id throws with the same
    // reason that was logged.
    expect(() => chartTypes.get('viz/derived')).toThrow(text);
    // The setup unregisters only what getManifest lists, and refused types are not in that list.
    // Without this loop they would stay registered for the tests that follow.
    for (const id of ['viz/test', 'viz/derived']) {
      chartTypes.unregister(id);
    }
  });

  it('places the feeds of a plot behind those of its container', () => {
    const feeds = register({ modules: { root: grid } }).allFeeds(true);

    // The container's feed holds aaIndex 1 and acceptMND 0, so the plot's count on from there:
    // axisLabels gets 2 and 1, regionColor 3 and 2. The list itself isn't sorted by these numbers.
    expect(feeds.map(({ id, aaIndex, acceptMND }) => [id, aaIndex, acceptMND])).toEqual([
      ['multiplier', 1, 0],
      ['regionColor', 3, 2],
      ['axisLabels', 2, 1],
      ['primaryValues', undefined, undefined],
      ['secondaryValues', undefined, undefined],
    ]);
    expect(feeds[1].name).toBe('Legend Color');
  });

  it('offers the properties of its modules as it has changed them', () => {
    // Covers each way a setting can meet a definition: a plain new value, a value for a name the
    // module doesn't declare, a nested value, and an override of the definition itself. The null
    // entry stands for a module that is switched off and must be skipped.
    const type = register({
      modules: {
        root: {
          id: 'grid',
          modules: {
            none: null,
            plot: {
              id: 'plot',
              configure: {
                propertyCategory: 'plotArea',
                properties: { gap: 10, secret: 20, unknown: 1, frame: { size: 40 } },
                propertiesOverride: {
                  secret: { isExported: true },
                  frame: { color: { isExported: false } },
                },
              },
            },
          },
        },
      },
    });
    const { plotArea } = type.allProperties();

    // The unknown setting is dropped. Being exported decides what is offered: secret appears
    // because the override exports it, and color disappears because the override hides it. The
    // property free stays although it isn't exported, since it is marked with uncheck.
    expect(plotArea).toEqual({
      gap: { name: 'gap', ...number(10) },
      secret: { name: 'secret', ...number(20), isExported: true },
      free: { name: 'free', ...number(3), isExported: false, uncheck: true },
      frame: {
        name: 'frame',
        supportedValueType: 'Object',
        supportedValues: {
          size: { name: 'size', ...number(40) },
        },
      },
    });
    // The comparison above passes without listing this path, so it must not become an enumerable
    // property of the category.
    expect(plotArea.moduleRefPath).toBe('root.plot');
    expect(type.getChartPropCate()).toBe('plotArea');
    // The module's own defaults have to stay as registered, because other chart types may use the
    // same module. Changing gap to 10 for one type leaves it at 1 here.
    expect(modules.get('plot')!.props()).toEqual({
      gap: 1,
      secret: 2,
      free: 3,
      frame: { size: 4, color: 'red' },
    });
  });

  it('accepts a feeding that names all feeds, each with as many items as it takes', () => {
    register({ feeds: { secondaryValues: null }, modules: { root: { id: 'plot' } } });
    // Only the number of items counts here, so each binding is filled with one and the same empty
    // object.
    const feeding = (...counts: [string, number][]) =>
      counts.map(([feedId, count]) => ({ feedId, binding: Array(count).fill({}) }));
    const needed: [string, number][] = [
      ['axisLabels', 1],
      ['primaryValues', 1],
    ];
    const accepts = (...more: [string, number][]) =>
      Viz.feedAcceptable('viz/test', feeding(...needed, ...more));

    // Leaving regionColor out is refused, although naming it with no items is fine. Three items
    // are more than it takes.
    expect([accepts(), accepts(['regionColor', 0]), accepts(['regionColor', 3])]).toEqual([
      false,
      true,
      false,
    ]);
    // The chart type removed secondaryValues, so a feeding that names it is refused even though
    // the feeds that are left are all filled properly.
    expect(accepts(['regionColor', 0], ['secondaryValues', 1])).toBe(false);
    // Unlike a lookup in the registry, the question about an unknown type is answered with false
    // and doesn't throw.
    expect(Viz.feedAcceptable('viz/none', [])).toBe(false);
  });
});

describe('a module', () => {
  it('is a function that draws, and lends its operations to listeners', () => {
    const plot = ignite<ClassicModule>('plot', {}, 'v-m-plot');
    // Taken off the module on purpose: the call below has no receiver, so the operation must
    // already be bound to its module.
    const { width } = plot;

    expect(width(5)).toBe(plot);
    // Plot defines neither setWidth nor getWidth. Both are derived from width and share its value,
    // which is why the two ways of reading give 7.
    expect(plot.setWidth(7)).toBe(plot);
    expect([plot.width(), plot.getWidth()]).toEqual([7, 7]);
    plot.alias = 'main';
    plot('selection');
    expect([plot.alias, plot.selections]).toEqual(['main', ['selection']]);
    // The module is a function and still passes as an instance of its class, so checks by class go
    // on working.
    expect(plot).toBeInstanceOf(Plot);
  });

  it('may come from an outside function or class', () => {
    const drawn = () => {};
    function Outside(this: any, ...args: unknown[]) {
      (Outside as any).superclass.constructor.apply(this, args);
    }
    // Has to run before a module is created from Outside, whose body reaches its parent's
    // constructor through the superclass property.
    oo.extend(Outside, BaseComposition);
    Outside.prototype.getPreferredSize = function () {
      return [this.chartType(), this.properties()];
    };
    // Three forms of function are told apart: an arrow function and a plain factory are called and
    // their result is used as it is, while a function with a class behind it is instantiated.
    modules.register(
      { id: 'arrow', fn: () => drawn },
      {
        id: 'factory',
        fn: function factory() {
          return drawn;
        } as never,
      },
      { id: 'constructor', fn: Outside as never },
    );

    expect([ignite<ClassicModule>('arrow'), ignite<ClassicModule>('factory')]).toEqual([
      drawn,
      drawn,
    ]);
    const { getPreferredSize } = ignite<ClassicModule>('constructor').chartType('viz/bar');
    // Shows that the unbound operation still reaches both the chart type set just before and the
    // inherited properties, which are empty by default.
    expect(getPreferredSize()).toEqual(['viz/bar', {}]);
  });

  it('is refused when nobody has registered it', () => {
    vi.spyOn(Logger, 'error').mockImplementation(() => {});
    expect(() => ignite<ClassicModule>('gone')).toThrow(
      '"gone" cannot be found in the category "module"',
    );
  });
});

it("finds the engine's own sets of feeds through the public registry, and warns of a wrong id", () => {
  const warn = vi.spyOn(Logger, 'warn').mockImplementation(() => {});

  expect(publicRegistry.feeds.get('network')!.feedsMap.link).toMatchObject({ minStackedDims: 2 });
  // A number is no valid id, so the call changes nothing and returns nothing, leaving the single
  // warning as its only trace.
  expect(Feed.unregister(7 as never)).toBeUndefined();
  expect(warn).toHaveBeenCalledOnce();
});
