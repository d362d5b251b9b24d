import LangManager from '../../../../framework/common/lang/LangManager.ts';
import type { Analysis } from '../../../../framework/common/semantic/styles.ts';
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import FiscalUtil from '../../../../framework/common/util/FiscalUtil.ts';
import type { InteractionService } from '../../../../framework/interaction/InteractionService.ts';
import TimeRange from '../selection/TimeRange.ts';
import TooltipUtils from './TooltipUtils.ts';
import type { DetailRequest, TimeTexts, TooltipRows, TooltipTarget } from './types.ts';

/** What a tooltip is to show, before it is formatted. */
const DetailRows = {
  /** A selected range goes before any point. Nothing for several points. */
  ofRequest(request: DetailRequest, service: InteractionService): TooltipRows | undefined {
    const { target = null, bLassoEnd } = request;

    if (service.getStatus('rangeSelection')) {
      return rangeRows(service, bLassoEnd);
    }
    return target === null ? undefined : DetailRows.ofPoint(target, service);
  },

  /** With the times marked as such. */
  ofPoint(target: TooltipTarget, service: InteractionService): TooltipRows {
    const rows = DetailRows.extract(target, service);
    const timeAxis = formattingAxis(service);

    for (const index of rows.timeDimensions ?? []) {
      Object.assign(rows[index], { bValueDate: true }, timeAxis && { timeAxis });
    }
    return rows;
  },

  /** As the chart's family answers; the rows are the caller's own. */
  extract(target: TooltipTarget, service: InteractionService): TooltipRows {
    return service.fireEvent('extractTooltipData', { target }).getStatus('tooltipData') ?? [];
  },

  /** What the style rules say of a drawn point. */
  analyze(target: DetailRequest['target'], service: InteractionService): Analysis | null {
    const node = typeof target === 'object' ? target : null;
    const context = DataGraphics.getContext(node);
    const addition = DataGraphics.getAdditionCtx(node) ?? {};
    const names = 'color,lineColor,lineType,pattern';

    try {
      return context
        ? service.getSemanticManager().analyzeDataPoint(names, context, true, addition)
        : null;
    } catch {
      // a chart whose plot takes no rules
      return null;
    }
  },
};

export default DetailRows;

/** The time axis, where it is to write the times. No date format can write fiscal ones. */
function formattingAxis(service: InteractionService): TimeTexts | null {
  const properties = service.getProperties();
  const formats = properties.get('tooltip.formatString');
  const axis = service.getModule('main.timeAxis');
  const hasOwnFormat = TooltipUtils.formatOfField(formats, TimeRange.fieldId(service));
  const applies =
    FiscalUtil.hasFiscalLevel(properties) ||
    (properties.get('tooltip.applyTimeAxisFormat') && !hasOwnFormat);

  // not the axis itself, since rows get copied
  return axis && applies ? { getFormatTimeValue: (time) => axis.getFormatTimeValue(time) } : null;
}

function rangeRows(service: InteractionService, isComplete?: boolean): TooltipRows {
  const domain = service.getStatus('rangeDomain');
  const shared = { id: TimeRange.fieldId(service), type: 'Dimension', bTimeRange: true } as const;
  const timeAxis = formattingAxis(service);
  const rows: TooltipRows = ['IDS_TIME_FROM', 'IDS_TIME_TO'].map((key, index) => ({
    ...shared,
    name: LangManager.get(key),
    value: domain?.[index],
    timeAxis,
  }));

  rows.timeDimensions = [0, 1];
  rows.rangeSelectionStage = isComplete ? 'lassoEnd' : 'inLasso';
  return rows;
}
