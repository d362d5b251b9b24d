import deepEqual from '../../../../base/util/deepEqual.ts';
import type InteractionService from '../../../framework/interaction/InteractionService.ts';
import type { Point, Size } from '../contracts.ts';
import type { ValueOffset } from '../plotareas/plotStatuses.ts';

/**
 * Keeps a plot's zoom and scroll position in the statuses of the interaction, which outlive the plot,
 * and puts them back after a drawing. A customized chart keeps nothing.
 */

declare module '../../../framework/interaction/events.ts' {
  interface InteractionStatuses {
    /** Only the sides that were zoomed. */
    'plot.realsize': Partial<Size>;
    'plot.scroll.pixel': Point;
    'plot.scroll.value': ValueOffset | undefined;
    /** The window of the settings, as the behaviours last saw it. */
    'plotArea.window': unknown;
  }
}

const ZOOM = 'plot.transform.scale';
const OFFSET_IN_VALUE = 'plot.offsetInValue';
const WINDOW = 'plotArea.window';

const size = {
  key: 'plot.realsize' as const,

  save(service: InteractionService): void {
    const plot = service.getModule('main.plot');
    if (!plot || isCustomized(service)) {
      return;
    }
    const { width, height } = plot.getRealSize();
    const zoom = service.getStatusManager().get<Point | null>(ZOOM);

    service.setStatus(size.key, {
      ...(zoom?.x !== 1 && { width }),
      ...(zoom?.y !== 1 && { height }),
    });
  },

  /** The plot gets its former length, as far as its limits allow; a resized chart has no limits. */
  load(service: InteractionService): void {
    const saved = service.getStatus(size.key);
    const container = service.getModule('main');
    const visible = service.getModule('main.plot')?.getSize();
    if (!saved || !container || !visible?.width || !visible.height || isCustomized(service)) {
      return;
    }
    const status = service.getStatusManager();
    const limits = status.get('sizeChanged') ? undefined : container.getZoomer().limits();
    const ratioOf = (key: 'x' | 'y', side: keyof Size) =>
      Math.max(1, Math.min((saved[side] ?? 0) / visible[side], limits?.[key].max || Infinity));

    status.set(ZOOM, { x: ratioOf('x', 'width'), y: ratioOf('y', 'height') });
  },

  clear(service: InteractionService): void {
    service.removeStatus(size.key);
  },
};

const scroll = {
  key: 'plot.scroll' as const,

  save(service: InteractionService): void {
    const plot = service.getModule('main.plot');

    if (plot && !isCustomized(service)) {
      service.setStatus('plot.scroll.pixel', plot.getOffset());
      service.setStatus('plot.scroll.value', service.getStatusManager().get(OFFSET_IN_VALUE));
    }
  },

  /** Along an axis of values the same values come back into view, wherever they lie now. */
  load(service: InteractionService): void {
    const pixels = service.getStatus('plot.scroll.pixel');
    const values = service.getStatus('plot.scroll.value');
    const container = service.getModule('main');

    if (pixels && container && !isCustomized(service)) {
      container.scroll(pixels);
      if (values) {
        service.getStatusManager().set(OFFSET_IN_VALUE, values);
      }
    }
  },

  clear(service: InteractionService): void {
    service.removeStatus('plot.scroll.pixel');
    service.removeStatus('plot.scroll.value');
  },
};

const PlotGeometryKeeper = {
  size,
  scroll,

  /** Whether the window of the settings is another than the one that the behaviours last saw. */
  hasRangeChange(service: InteractionService): boolean {
    return !deepEqual(
      service.getStatus(WINDOW) ?? {},
      service.getStatusManager().get(WINDOW) ?? {},
    );
  },

  /** The values at the left and at the upper edge of what is visible; null without a scale. */
  offsetInValue(
    { h, v }: Partial<Record<'h' | 'v', { invert(share: number): number } | null>>,
    offset: Point,
    { width, height }: Size,
  ): ValueOffset {
    return {
      x: h?.invert(-offset.x / width) ?? null,
      y: v?.invert((height + offset.y) / height) ?? null,
    };
  },
};

function isCustomized(service: InteractionService): boolean {
  return Boolean(service.getStatusManager().get('hasCustomization'));
}

export default PlotGeometryKeeper;
