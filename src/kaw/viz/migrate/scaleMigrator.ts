import isPlainObject from '../../base/util/isPlainObject.ts';
import TypeUtils from '../framework/common/util/TypeUtils.ts';
import type { LevelOption, PropertyTree, ScaleDefinition } from '../framework/core/options.ts';
import type { ChartDocument, ScaleList } from './ChartDocument.ts';

/**
 * Older documents and the templates set colours, shapes and value ranges by properties of the plot
 * area; the engine keeps them as scales, one for each feed. This converts in both directions.
 */

type Members = Record<string, unknown>;

const VALUE_AXES = [
  { property: 'primaryScale', feed: 'valueAxis' },
  { property: 'secondaryScale', feed: 'valueAxis2' },
];
const COLOR_RANGE = ['startColor', 'endColor', 'legendValues', 'nullColor'];
const BULLET_COLORS = ['actualColor', 'additionalColor', 'forecastColor'];
const BULLET_TYPES: readonly unknown[] = [
  'info/bullet',
  'info/vertical_bullet',
  'info/timeseries_bullet',
];

const scaleMigrator = {
  /** A document that has no scales and yields none gets no list, so that an update keeps the chart's. */
  migrate(document: ChartDocument): ChartDocument {
    const { type } = document;
    const properties = scaleMigrator.ScalesPropsToChartProps(
      document.properties,
      document.scales,
      document.scalesOption,
      type,
    );
    if (properties) {
      document.properties = properties;
    }

    const given = document.scales ?? [];
    const scales = Array.isArray(given)
      ? scaleMigrator.ChartPropsToScalesProps(document.properties, [...given], type)
      : [];
    if (scales.length > 0) {
      document.scales = scales;
      if (BULLET_TYPES.includes(type)) {
        scaleMigrator.migrateBulletScales(scales);
      }
    }
    return document;
  },

  /** Appends the scales that the properties describe and the list lacks, and answers the list. */
  ChartPropsToScalesProps<Scales extends ScaleList | null | undefined>(
    properties: PropertyTree | null | undefined,
    scales: Scales,
    type?: string,
  ): Scales | ScaleDefinition[] {
    const list: ScaleList = scales ?? [];
    if (!properties) {
      return scales;
    }

    const plotArea: Members = isPlainObject(properties.plotArea) ? properties.plotArea : {};
    const lacks = (feed: string) => !findScale(list, feed);
    if (lacks('valueAxis') && lacks('valueAxis2')) {
      list.push(
        ...VALUE_AXES.flatMap(({ property, feed }) => toValueScale(feed, plotArea[property]) ?? []),
      );
    }
    const colorScale = lacks('color') && toColorScale(plotArea, type);
    if (colorScale) {
      list.push(colorScale);
    }
    if (lacks('shape') && TypeUtils.isExist(plotArea.shapePalette)) {
      list.push(toPaletteScale('shape', plotArea.shapePalette));
    }
    return list as Scales | ScaleDefinition[];
  },

  /**
   * Adds what the scales say to the properties, under names that are whole paths. Null where there
   * is nothing to add, unless the scales replace the user's.
   */
  ScalesPropsToChartProps(
    properties: PropertyTree | null | undefined,
    scales: Readonly<ScaleList> | null | undefined,
    option?: LevelOption | null,
    type?: string,
  ): PropertyTree | null {
    const settings = Object.entries(Array.isArray(scales) ? toPlotAreaSettings(scales, type) : {});
    if (settings.length === 0 && !(option?.level === 'user' && option.replace)) {
      return null;
    }
    return Object.assign(
      properties ?? {},
      Object.fromEntries(settings.map(([path, value]) => [`plotArea.${path}`, value])),
    );
  },

  /** The values of a bullet chart are its feed "actualValues". Changes the list. */
  migrateBulletScales(scales: ScaleList): void {
    const hasActualValues = findScale(scales, 'actualValues');
    for (let index = scales.length - 1; index >= 0; index--) {
      const scale = scales[index];
      if (scale?.feed === 'valueAxis' && hasActualValues) {
        scales.splice(index, 1);
      } else if (scale?.feed === 'valueAxis') {
        scale.feed = 'actualValues';
      }
    }
  },
};

function findScale(scales: ScaleList, feed: string): ScaleDefinition | null | undefined {
  return scales.find((scale) => scale?.feed === feed);
}

/** The members that are neither null nor missing; all, or the named ones. */
function existing(members: Members, names = Object.keys(members)): Members {
  return Object.fromEntries(
    names.map((name) => [name, members[name]]).filter(([, value]) => TypeUtils.isExist(value)),
  );
}

function toValueScale(feed: string, range: unknown): ScaleDefinition | undefined {
  if (!isPlainObject(range)) {
    return undefined;
  }
  const ends = range.fixedRange
    ? existing({ min: range.minValue, max: range.maxValue })
    : { min: 'auto', max: 'auto' };
  return Object.keys(ends).length > 0 ? { feed, type: 'linear', ...ends } : undefined;
}

function toColorScale(plotArea: Members, type: string | undefined): ScaleDefinition | undefined {
  const {
    colorPalette,
    primaryValuesColorPalette: primary,
    secondaryValuesColorPalette: secondary,
  } = plotArea;

  let colors: Members = {};
  if (type?.includes('dual') && TypeUtils.isExist(primary ?? secondary)) {
    colors = toPaletteScale('color', { primary, secondary });
  } else if (BULLET_TYPES.includes(type)) {
    const [actualColor, additionalColor] = Array.isArray(colorPalette) ? colorPalette : [];
    colors = {
      ...existing({ actualColor, additionalColor }),
      ...existing(plotArea, BULLET_COLORS),
    };
  } else if (TypeUtils.isExist(colorPalette)) {
    colors = toPaletteScale('color', colorPalette);
  }

  const members = { ...colors, ...existing(plotArea, COLOR_RANGE) };
  return Object.keys(members).length > 0 ? { feed: 'color', ...members } : undefined;
}

/** A record of two palettes becomes a list, in which the place of a missing one stays empty. */
function toPaletteScale(feed: string, value: unknown): ScaleDefinition {
  const palette = isPlainObject(value)
    ? Object.assign(
        [],
        value.primary ? { 0: value.primary } : {},
        value.secondary ? { 1: value.secondary } : {},
      )
    : value;
  return { feed, type: feed, palette };
}

function toPlotAreaSettings(scales: ScaleList, type: string | undefined): Members {
  const color = type === 'info/combinationEx' ? undefined : findScale(scales, 'color');
  const settings: Members = {
    ...(color && { ...toPaletteSettings(color.palette), ...existing(color, COLOR_RANGE) }),
    ...existing({ shapePalette: findScale(scales, 'shape')?.palette }),
  };

  for (const { property, feed } of VALUE_AXES) {
    const scale = findScale(scales, feed);
    if (scale) {
      settings[`${property}.minValue`] = scale.min;
      settings[`${property}.maxValue`] = scale.max;
      settings[`${property}.fixedRange`] = true;
    }
  }
  return settings;
}

function toPaletteSettings(palette: unknown): Members {
  if (!Array.isArray(palette)) {
    return {};
  }
  const [primary, secondary] = palette.map((entry) => (Array.isArray(entry) ? entry : undefined));
  return primary || secondary
    ? existing({ primaryValuesColorPalette: primary, secondaryValuesColorPalette: secondary })
    : { colorPalette: palette };
}

export default scaleMigrator;
