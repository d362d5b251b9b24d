import type { Size } from '../../../../ui/dom/Geometry.ts';
import Analyzer from '../../base/utils/log/Analyzer.ts';
import type { SizedModule } from '../contract.ts';
import type { DockItem, DockSettings } from './types.ts';

/** Sizes that depend on each other may never settle. */
const MOST_ROUNDS = 32;

/** Sizes the modules that are docked at the edges of a container. */
const dockSizes = {
  /** By what each asks for, and what those before it have left. One that does not fit gets nothing. */
  give(items: readonly DockItem[], settings: DockSettings): void {
    const [top, right, bottom, left] = settings.padding;
    const rest = {
      width: settings.width - left - right,
      height: settings.height - top - bottom,
    };

    for (const item of items) {
      const label = `Render:drawing-layout-calculation-formatValue-${item.module.alias}`;
      Analyzer.profile(label, () => giveSize(item, rest, settings));
    }
  },

  /**
   * Brings each module to the size for which it asks now, by taking from the later ones or giving to
   * them. Each of these in turn bears half of what is still missing.
   */
  approximate(items: readonly DockItem[], settings: DockSettings, rewire: () => void): void {
    const present = items.filter(({ acceptable }) => acceptable);

    for (const [index, item] of present.entries()) {
      const others = present.slice(index + 1);

      for (let round = 0; round < MOST_ROUNDS; round++) {
        const isSettled = Math.abs(missingLength(item, settings)) < settings.tolerance;
        if (isSettled || !others.map((other) => exchange(item, other, settings)).some(Boolean)) {
          break;
        }
        rewire();
      }
    }
  },
};

/** Takes the item's share from the rest. */
function giveSize(item: DockItem, rest: Size, settings: DockSettings): void {
  const { module } = item;
  const edge = settings.edge(item);
  const wanted = wantedSize(item, settings);

  item.acceptable = fits(item, wanted, rest, settings) || isLoneSizeLegend(module);
  if (!item.acceptable) {
    module.width(0);
    module.height(0);
  } else if (edge === 'center') {
    module.size({ width: Math.max(rest.width, 0), height: Math.max(rest.height, 0) });
    rest.width = 0;
    rest.height = 0;
  } else if (edge === 'left' || edge === 'right') {
    module.width(wanted.width!);
    module.height(Math.max(rest.height, 0));
    rest.width -= wanted.width! + settings.vgap;
  } else if (edge === 'top' || edge === 'bottom') {
    module.width(Math.max(rest.width, 0));
    module.height(wanted.height!);
    rest.height -= wanted.height! + settings.hgap;
  }
}

function fits(item: DockItem, wanted: Partial<Size>, rest: Size, settings: DockSettings): boolean {
  if (wanted.width === 0 || wanted.height === 0) {
    return false;
  }
  if (settings.edge(item) === 'center') {
    return true;
  }
  const { width = 0, height = 0 } = limitOf(item, 'min', settings);
  return (
    width <= Math.min(wanted.width!, rest.width) && height <= Math.min(wanted.height!, rest.height)
  );
}

/** A size legend is cut rather than left out. */
function isLoneSizeLegend(module: SizedModule): boolean {
  const names = module.alias === 'legends' ? Object.keys(module.modules?.() ?? {}) : [];
  return names.length === 1 && names[0] === 'sizeLegend';
}

function wantedSize(item: DockItem, settings: DockSettings): Partial<Size> {
  const least = limitOf(item, 'min', settings);
  const most = limitOf(item, 'max', settings);
  const larger = (a?: number, b?: number) =>
    a === undefined || b === undefined ? undefined : Math.max(a, b);

  return { width: larger(least.width, most.width), height: larger(least.height, most.height) };
}

function limitOf(item: DockItem, end: 'min' | 'max', settings: DockSettings): Partial<Size> {
  const size = settings.size(item);
  const result = { width: size?.[`${end}Width`], height: size?.[`${end}Height`] };
  const { width, height } = settings;
  const filter = settings.filter(item);

  return filter ? filter({ edge: settings.edge(item), result, size: { width, height } }) : result;
}

/** Answers whether anything has changed. */
function exchange(item: DockItem, other: DockItem, settings: DockSettings): boolean {
  const side = sideOf(item, settings)!;
  const length = item.module[side]();
  const share = Math.min(missingLength(item, settings) / 2, other.module[side]());

  item.module[side](length + share);
  other.module[side](other.module[side]() - share);
  return share !== 0;
}

/** How much longer the module would be; always 0 in the centre. */
function missingLength(item: DockItem, settings: DockSettings): number {
  const side = sideOf(item, settings);
  return side ? limitOf(item, 'max', settings)[side]! - item.module[side]() : 0;
}

function sideOf(item: DockItem, settings: DockSettings): 'width' | 'height' | undefined {
  switch (settings.edge(item)) {
    case 'left':
    case 'right':
      return 'width';
    case 'top':
    case 'bottom':
      return 'height';
    default:
      return undefined;
  }
}

export default dockSizes;
