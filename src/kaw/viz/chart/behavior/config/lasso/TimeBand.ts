import FiscalUtil from '../../../../framework/common/util/FiscalUtil.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { Box } from '../../../components/contracts.ts';

/**
 * Turns the band of a range into its times, and back. Pixels are the chart's own, from its
 * left edge. Times are milliseconds, or the stamps of fiscal data.
 */

type Pair = [start: number, end: number];

const TimeBand = {
  /** Where the plot lies in the chart. */
  plotBox(service: InteractionService): Box | undefined {
    const plot = service.getBBox(service.BoxType.PLOT_BOUND_NODE);
    return plot ? service.toChart(plot) : undefined;
  },

  edgesOf(domain: readonly unknown[], service: InteractionService): Pair | undefined {
    const axis = axisOf(service);
    const { start, end } = TimeBand.boundsOf(domain, service);

    return axis && [axis.pixelOf(start), axis.pixelOf(end)];
  },

  /** Fiscal time has whole periods only: those whose places lie in the band. */
  domainOf({ x, width }: Box, service: InteractionService): Pair | undefined {
    const axis = axisOf(service);
    if (!axis) {
      return undefined;
    }
    const [start, end] = [axis.timeAt(x), axis.timeAt(x + width)];
    const stampOf = (quantity: number) =>
      Number(FiscalUtil.quantityToFiscal(quantity, fiscalSettingsOf(service)).fiscalString);

    return isFiscal(service)
      ? [stampOf(Math.ceil(start)), stampOf(Math.floor(end))]
      : [Math.round(start), Math.round(end)];
  },

  /** The times of a domain as the scale and the plot count them. */
  boundsOf(domain: readonly unknown[], service: InteractionService) {
    const [start, end] = domain.map((time) =>
      Number(
        isFiscal(service) ? FiscalUtil.fiscalToQuantity(time, fiscalSettingsOf(service)) : time,
      ),
    );
    return { start, end };
  },
};

function axisOf(service: InteractionService) {
  const plot = service.getModule('main.plot');
  const scale = service.getModule('main.timeAxis.axisBody')?.getScale();
  const left = TimeBand.plotBox(service)?.x;
  if (!plot || !scale || left === undefined) {
    return undefined;
  }
  const [first, last] = scale.getRange();
  // an axis without data has no times
  if (!Number.isFinite(scale.scale(scale.invert(first)))) {
    return undefined;
  }
  const origin = left + plot.getOffset().x;
  const length = plot.getRealSize().width / (last - first);

  return {
    pixelOf: (time: number) => origin + scale.scale(time) * length,
    timeAt: (pixel: number) => scale.invert((pixel - origin) / length),
  };
}

function isFiscal(service: InteractionService): boolean {
  return FiscalUtil.isFiscal(service.getDataModel()?._rawData);
}

function fiscalSettingsOf(service: InteractionService) {
  return FiscalUtil.extractFiscalObj(service.getProperties());
}

export default TimeBand;
