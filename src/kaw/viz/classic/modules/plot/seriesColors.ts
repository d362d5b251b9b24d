import type { PropertyTree } from '../../../framework/core/options.ts';
import type { SeriesGroups } from '../../data/handler/splitMeasureValuesGroups.ts';

/** The colours of bars and lines, one for each series. A palette that is too short starts over. */
const seriesColors = {
  /** First those of the first value axis, then those of the second, which has a palette of its own. */
  inDrawingOrder({ MG1, MG2 }: SeriesGroups, properties: PropertyTree): string[] {
    const { colorPalette, primaryValuesColorPalette, secondaryValuesColorPalette } = properties;
    const palettes = [MG2 ? primaryValuesColorPalette : colorPalette, secondaryValuesColorPalette];

    return [MG1, MG2 ?? []].flatMap((series, axis) =>
      series.map((_, index) => palettes[axis][index % palettes[axis].length]),
    );
  },

  /** The legend has the measures of both axes side by side for each member, if their names are inside. */
  inLegendOrder<T>(ofSeries: readonly T[], groups: SeriesGroups): T[] {
    const { MG1, MG2 = [], MG1Number, MG2Number = 0, MNDOnColor, MNDInner } = groups;

    if (!MNDOnColor || !MNDInner || MG2Number === 0) {
      return [...ofSeries];
    }
    const [first, second] = [ofSeries.slice(0, MG1.length), ofSeries.slice(MG1.length)];
    return Array.from({ length: MG2.length / MG2Number }, (_, member) => [
      ...first.slice(member * MG1Number, (member + 1) * MG1Number),
      ...second.slice(member * MG2Number, (member + 1) * MG2Number),
    ]).flat();
  },
};

export default seriesColors;
