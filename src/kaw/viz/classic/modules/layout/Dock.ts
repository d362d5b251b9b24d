/*
 * Builds a layout that is a function with accessors on it. A call sorts a copy of the items, has
 * `dockSizes` size the modules, lets them react through `rewire`, and only then has `dockPlaces`
 * work out positions from the final sizes. Accessors and calls share one settings object, so a
 * changed setting counts from the next call on.
 */
import Constants from '../../util/Constants.ts';
import dockPlaces from './dockPlaces.ts';
import dockSizes from './dockSizes.ts';
import type { Bounds, DockItem, DockSettings } from './types.ts';
import withSettings, { type Accessors, type Convert, type SettingValue } from './withSettings.ts';

/**
 * Docks the modules of a container at its edges, one after another, each along all that those before it
 * have left. What remains is the centre's.
 */
export interface DockLayout extends Accessors<DockSettings, DockLayout> {
  /** Sizes the modules and answers where they stand, by their names. */
  (items: readonly DockItem[], policy?: string): Record<string, Bounds>;
  properties(...given: unknown[]): DockLayout;
  data(...given: unknown[]): DockLayout;
  destroy(): void;
}

const { APPROXIMATE, RELAYOUT } = Constants.LAYOUT_ADJUST_POLICY;

function Dock(): DockLayout {
  const settings = defaultSettings();

  const layout = (items: readonly DockItem[], policy?: string): Record<string, Bounds> => {
    if (!Array.isArray(items)) {
      return {};
    }
    const sorted = items.toSorted(settings.sort);
    // Looks the callback up at the time of the call, so after `destroy` it finds null and does
    // nothing.
    const rewire = () => settings.rewire.func?.call(settings.rewire.scope);

    dockSizes.give(sorted, settings);
    rewire();
    // Modules may ask for other sizes once they have been rewired. One policy therefore hands out
    // all sizes a second time, the other shifts lengths between modules step by step; without a
    // policy the first sizes stand.
    if (policy === RELAYOUT) {
      dockSizes.give(sorted, settings);
      rewire();
    } else if (policy === APPROXIMATE) {
      dockSizes.approximate(sorted, settings, rewire);
    }
    return dockPlaces(sorted, settings);
  };

  const self: DockLayout = withSettings<DockLayout, DockSettings>(
    Object.assign(layout, {
      properties: () => self,
      data: () => self,
      destroy() {
        settings.rewire = { func: null, scope: null };
      },
    }),
    settings,
    toSetting,
  );
  return self;
}

function defaultSettings(): DockSettings {
  return {
    sort: (a, b) => a - b,
    edge: ({ position }) => position!,
    value: ({ value }) => value,
    filter: () => undefined,
    size: (item) => item.size?.(),
    width: 0,
    height: 0,
    padding: Array(4).fill(2 * Constants.mappings.e2p(1)),
    hgap: 0,
    vgap: 0,
    tolerance: 1,
    rewire: { func: null, scope: null },
  };
}

/**
 * A single padding value is spread over all four edges, so 4 becomes [4, 4, 4, 4], while a list is
 * converted entry by entry.
 */
function toSetting(name: string, value: SettingValue, toPixels?: Convert) {
  if (name === 'padding') {
    return Array.isArray(value) ? value.map(toPixels ?? Number) : Array(4).fill(value);
  }
  return toPixels && (name === 'hgap' || name === 'vgap') ? toPixels(value) : value;
}

export default Dock;
