import type { DataContext } from '../../../framework/chartmodel/types.ts';
import type { EffectManager } from '../../../framework/common/effect/EffectManager.ts';
import type { SeriesStyle } from '../../../framework/common/semantic/styles.ts';
import Constants from '../../../framework/common/util/Constants.ts';
import NameColorUtils from '../../../framework/common/util/NameColorUtils.ts';
import TimeUtil from '../../../framework/common/util/TimeUtil.ts';
import type { ChartData } from '../../views/ChartData.ts';
import Linear from './algorithm/Linear.ts';
import TrendSeries from './TrendSeries.ts';
import type { TrendLine, TrendLineLook, TrendLineSettings } from './types.ts';

export interface SeriesRules {
  rules?: { dataContext?: DataContext | DataContext[]; properties?: SeriesStyle }[];
}

export interface FitOptions {
  /** How points without a value are treated. */
  invalidity?: string;
  /** The unit of a forecast over time, on the clock of universal time or of the configured zone. */
  timeLevel?: string;
  utc?: boolean;
}

type Settings = TrendLineSettings | null | undefined;

/** How much lighter than its series a line without a colour of its own is, in per cent. */
const LIGHTENING = 15;

/** Reads the settings of trend lines. Both answers have an entry for each line: null where it fails. */
const Parser = {
  basic(
    settings: Settings,
    data: ChartData,
    { invalidity, timeLevel, utc }: FitOptions = {},
  ): (TrendLine | null)[] {
    return TrendSeries.choose(settings, data).map((chosen) => {
      const raw = chosen ? TrendSeries.rawPoints(chosen, data, invalidity) : [];
      const fx = Linear.validate(raw) && Linear.compute(raw);
      if (!chosen || !fx) {
        return null;
      }
      const { setting, seriesId, items } = chosen;
      const asked = Number(setting.forecast) || Number(settings?.defaultStyle?.forecast);
      const forecast = Number.isFinite(asked) ? Math.max(Math.floor(asked), 0) : 0;
      const level = TrendSeries.seriesAxisHasTime(items) ? timeLevel : undefined;
      const last = raw[raw.length - 1].x;

      for (let period = 1; period <= forecast; period++) {
        const x = level
          ? (TimeUtil.getNperiodByTimeLevel(level, last, period, utc) ?? last)
          : last + period;
        raw.push({ x, y: fx(x) });
      }
      const series = items.filter((item) => item !== undefined);
      return { seriesId, seriesContext: setting.seriesContext ?? null, series, raw, fx, forecast };
    });
  },

  /** A line's own setting goes before the rule of its series, and that before the default style. */
  color(
    settings: Settings,
    data: ChartData,
    seriesStyle: SeriesRules | null | undefined,
    effects: EffectManager,
  ): (TrendLineLook | null)[] {
    const defaults = settings?.defaultStyle ?? {};

    return TrendSeries.choose(settings, data).map((chosen) => {
      const item = chosen?.items.find(Boolean);
      if (!chosen || !item) {
        return null;
      }
      const { seriesContext = null, displayName, ...own } = chosen.setting;
      const rule = seriesStyle?.rules?.find(({ dataContext }) =>
        TrendSeries.isSameContext([dataContext].flat()[0], seriesContext),
      )?.properties?.line;
      const colorBind = item.color2 ?? item.color;
      const seriesColor = (item.color2 ? data.color2 : data.color)?.scale?.scale(colorBind);
      const fillColor =
        [own.color, rule?.color, defaults.color].find(NameColorUtils.isCssColor) ??
        effects.lighten(NameColorUtils.convertColor(seriesColor), LIGHTENING);
      const size = own.size || rule?.width || defaults.size || 1;
      const style = {
        stroke: effects.register({ fillColor }),
        'stroke-width': size,
        ...dashesOf(own.type || defaults.type, size),
      };
      return { text: displayName, style, colorBind, seriesContext };
    });
  },
};

function dashesOf(type: string | null | undefined, size: number): Record<string, string> {
  if (type === 'solid' || type === Constants.LINE_TYPE.SOLID) {
    return {};
  }
  return type === Constants.LINE_TYPE.DASHED
    ? { 'stroke-dasharray': Constants.LINE_DASH_TYPE_ARRAY }
    : { 'stroke-dasharray': `1, ${2 * size}`, 'stroke-linecap': 'round' };
}

export default Parser;
