/*
 * Checks how a container module builds its children from a configuration, hands them data and
 * properties, and passes their events on. Two kinds of module are registered before each test and
 * unregistered after it, because the registry is shared: one that records its calls, and a
 * container that runs the real build. `createBox` sets selections, data and configuration before
 * `build`, which puts them into its request. The tests then read the children's records or raise
 * events on the children by hand.
 */
import { afterEach, beforeEach, describe, expect, it } from 'vitest';
import BaseComposition from '../../../../../src/kaw/viz/classic/modules/BaseComposition.ts';
import modules from '../../../../../src/kaw/viz/classic/modules/Manifest.ts';
import createDispatcher from '../../../../../src/kaw/viz/classic/svg/createDispatcher.ts';
import NodeSelection from '../../../../../src/kaw/viz/classic/svg/NodeSelection.ts';
import modulebuilder from '../../../../../src/kaw/viz/classic/util/fn/modulebuilder.ts';
import type { ClassicModule } from '../../../../support/classicModule.ts';

/** Notes what it is told. */
class Plot {
  readonly events = createDispatcher('initialized', 'relayout');
  readonly calls: unknown[] = [];

  data(adapter: unknown) {
    this.calls.push(['data', adapter]);
  }

  properties(values: unknown) {
    // A copy is kept, so that a later change to the same object can't alter what was recorded.
    this.calls.push(['properties', structuredClone(values)]);
  }

  parent(selection: unknown) {
    this.calls.push(['parent', selection]);
  }

  dispatch() {
    return this.events;
  }

  render() {
    this.events.initialized();
  }
}

class Composition extends BaseComposition {
  /**
   * The children must exist before they are wired, and the properties go out last so that they
   * reach children that are already there.
   */
  build(props: Record<string, any>) {
    const request = { dataset: this._data, props, conf: this._config };
    this._modules = modulebuilder(request, this._selections, this._context!);
    this._wireChildren();
    return this.properties(props);
  }
}

describe('composition', () => {
  const conf = {
    configure: { propertyCategory: 'general' },
    modules: {
      plot: {
        id: 'test.plot',
        configure: { propertyCategory: 'plotArea', properties: { size: 1, color: 'red' } },
        data: { aa: [1], mg: [2] },
      },
      main: {
        id: 'test.box',
        configure: { propertyCategory: 'xyContainer', properties: { padding: 5 } },
      },
      legend: null,
      plain: { id: 'test.plot' },
    },
  };
  const adapter = { createDataAdapterForModule: (share: unknown) => ({ share }) };
  const parent = NodeSelection.of(document.createElement('div'));

  beforeEach(() => {
    const plot = { id: 'test.plot', type: 'CHART', fn: Plot };
    const properties = { padding: { defaultValue: 2 }, gap: { defaultValue: 8 } };
    modules.register(plot, { id: 'test.box', type: 'CONTAINER', properties, fn: Composition });
  });
  afterEach(() => {
    modules.unregister('test.plot');
    modules.unregister('test.box');
  });

  function createBox(props: Record<string, any>) {
    const box: ClassicModule = modules.get('test.box')!.execute({}, 'v-m-root');
    // Just `plot` gets a selection here, which is why `plain` is later told that its parent is
    // undefined.
    box._selections = { plot: parent };
    box.data(adapter);
    box.config(conf);
    box.build(props);
    return box;
  }

  it('gives each child its share of the data and of the properties', () => {
    const box = createBox({ plotArea: { size: 7 }, general: { gap: null } });
    const { plot, main, plain } = box.modules();

    expect(Object.keys(box.modules())).toEqual(['plot', 'main', 'plain']);
    expect(plot.alias).toBe('plot');
    // The first properties are the configured ones with the given ones on top: size 7 replaces 1,
    // and the colour stays red. The second set comes from the end of `build` and holds the given
    // values alone.
    expect(plot.calls).toEqual([
      ['data', { share: { aa: [1], mg: [2] } }],
      ['properties', { size: 7, color: 'red' }],
      ['parent', parent],
      ['properties', { size: 7 }],
    ]);
    expect(plain.calls.slice(1)).toEqual([
      ['properties', {}],
      ['parent', undefined],
    ]);
    // A nested container gets the whole set, not one category. The null for gap counts as a value
    // and is kept, while the missing padding becomes its default, 2. In its own category, 5 is
    // configured and 8 is the default.
    expect(main.properties()).toEqual({
      plotArea: { size: 7 },
      general: { gap: null, padding: 2 },
      xyContainer: { padding: 5, gap: 8 },
    });
    expect(box.properties().general).toEqual({ gap: null, padding: 2 });
  });

  it('is drawn when all children are, and passes on who asks for a new layout', () => {
    const box = createBox({});
    const { plot, main, plain } = box.modules();
    const calls: string[] = [];
    const asker = { name: 'chart' };
    box.dispatch().on('initialized.test', () => calls.push('initialized'));

    // One child is still undrawn after these two lines, so the container must stay silent until
    // `plain` is drawn as well.
    plot(parent);
    main.dispatch().initialized();
    expect(calls).toEqual([]);
    plain(parent);
    // Nobody has asked for a new layout yet, so this one adds no call. After `recharge` the same
    // event runs the function with its scope as `this`.
    plot.events.relayout();
    box.recharge({
      func(this: typeof asker) {
        calls.push(this.name);
      },
      scope: asker,
    });
    plot.events.relayout();
    expect(calls).toEqual(['initialized', 'chart']);

    box.destroy();
    box.destroy();
    plot.events.relayout();
    expect([calls.length, box.modules()]).toEqual([2, {}]);
  });
});
