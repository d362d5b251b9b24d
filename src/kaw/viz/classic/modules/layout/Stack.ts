import type { ModuleWith } from '../contract.ts';
import type { Edge, PreferredSize } from './types.ts';
import withSettings, { type Accessors } from './withSettings.ts';

export interface StackItem {
  module: ModuleWith<'width' | 'height' | 'getPreferredSize'>;
  order?: number;
}

interface Settings {
  width: number;
  height: number;
  /** Where the stack stands in the free length: -1 at the start, 0 in the middle, 1 at the end. */
  gravity: number;
  /** Between the modules, in pixels. */
  spacing: number;
  /** Of the whole stack in the chart. */
  position: Edge;
  size: (item: StackItem) => PreferredSize;
  sort: (a: StackItem, b: StackItem) => number;
}

/**
 * Places modules one after another: side by side above and below a chart, one below the other beside it.
 */
export interface StackLayout extends Accessors<Settings, StackLayout> {
  /** Sizes the modules and answers where they stand, by their names. */
  (items: readonly StackItem[], alignment?: 'left'): Record<string, { x: number; y: number }>;
  properties(...given: unknown[]): StackLayout;
  data(...given: unknown[]): StackLayout;
}

function Stack(): StackLayout {
  const settings: Settings = {
    width: 0,
    height: 0,
    gravity: -1,
    spacing: 0,
    position: 'right',
    size: ({ module }) => module.getPreferredSize(),
    sort: (a, b) => (a.order ?? 0) - (b.order ?? 0),
  };
  const layout = (items: readonly StackItem[]) => stack(items.toSorted(settings.sort), settings);

  const self: StackLayout = withSettings<StackLayout, Settings>(
    Object.assign(layout, { properties: () => self, data: () => self }),
    settings,
  );
  return self;
}

function stack(items: readonly StackItem[], settings: Settings) {
  const { width, height, gravity, spacing, position } = settings;
  const isRow = position === 'top' || position === 'bottom';
  const lengths = shareLength(items, isRow, settings);
  const used = lengths.reduce((sum, length) => sum + length + spacing, -spacing);

  let start = (Math.max((isRow ? width : height) - used, 0) * (gravity + 1)) / 2;
  const places = items.map(({ module }, index) => {
    const place = isRow ? { x: start, y: 0 } : { x: 0, y: start };

    module.width(isRow ? lengths[index] : width);
    module.height(isRow ? height : lengths[index]);
    start += lengths[index] + spacing;
    return [module.alias!, place];
  });
  return Object.fromEntries(places);
}

/** Each module gets what it wants, as far as the least that the later ones need is left. */
function shareLength(items: readonly StackItem[], isRow: boolean, settings: Settings): number[] {
  const side = isRow ? 'Width' : 'Height';
  const sizes = items.map((item) => settings.size(item));
  let free = (isRow ? settings.width : settings.height) - settings.spacing * (items.length - 1);

  return sizes.map((size, index) => {
    const reserved = sizes.slice(index + 1).reduce((sum, later) => sum + later[`min${side}`], 0);
    const length = Math.max(Math.min(size[`max${side}`], free - reserved), 0);
    free -= length;
    return length;
  });
}

export default Stack;
