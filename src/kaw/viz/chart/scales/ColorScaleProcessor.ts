/** Says which scale a feed gets, and builds those of the colour feeds. */
import type { DataModel } from '../../framework/chartmodel/DataModel.ts';
import type { DimensionResult, Tuple } from '../../framework/chartmodel/types.ts';
import Constants from '../../framework/common/util/Constants.ts';
import type PropertyManager from '../../framework/property/PropertyManager.ts';
import type { ProcessorArguments, RoleTypeMap, ScaleOptions } from '../../framework/scale/types.ts';
import PropertyUtils from '../util/PropertyUtils.ts';
import { ColorScale, type RuntimeColorScale, type SharedColorScale } from './ColorScale.ts';
import MemberDomains from './MemberDomains.ts';

/** One palette, or one for each value axis. */
type Palettes = readonly string[] | readonly (readonly string[] | undefined)[];

/**
 * The order is that of the value axes: colorsFor picks index 0 for the first and index 1 for the
 * second.
 */
const axisPalettes = ['plotArea.primaryValuesColorPalette', 'plotArea.secondaryValuesColorPalette'];

const mapScaleRoleAndType: RoleTypeMap = (mapping, feeds, _model, name) => {
  const role = feeds[name]?.role ?? '';
  return { role: mapping.TO_OLD_SCALEROLE[role], type: mapping.TO_OLD_SCALETYPE[role], name };
};

/** Both colour feeds of a chart with two value axes share the role and the settings of "color". */
function mapColorScaleOfAxis(colorPaletteNum: number): RoleTypeMap {
  // Both feeds are filed under the name 'color', so only colorPaletteNum tells paletteOf which of
  // the two axes it serves.
  return (mapping, feeds, model) => ({
    ...mapScaleRoleAndType(mapping, feeds, model, 'color'),
    colorPaletteNum,
  });
}

function createColorScale(
  ...[result, name, settings, properties, options, model]: ProcessorArguments<DimensionResult>
): ColorScale {
  // The default is added only when absent, so a second colour scale under the same name keeps the
  // settings that are already there.
  if (!settings.getDefault(name)) {
    settings.add(name, { serializable: true, defaultValue: { feed: name, type: 'color' } });
  }
  const { colorId = 'color' } = options;
  const palette = paletteOf(settings, properties, options, model);

  return new ColorScale(domainOf(result, properties, options, model), palette, {
    metaData: result.metaData,
    colorId,
    sharedRuntimeColorScale: sharedScaleOf(settings.get('sharedRuntime'), colorId),
  });
}

function domainOf(
  { values, metaData, rowArray }: DimensionResult,
  properties: PropertyManager,
  options: ScaleOptions,
  model: DataModel,
): Tuple[] {
  // Here rows with equal members merge into one entry, whereas the other branch keeps one entry
  // for each row, duplicates included.
  if (options.seriesType === 'yy') {
    const depth = PropertyUtils.getBubbleDepth(properties, 'plotArea.colorDepth', values);
    const ignoresNoValue = Boolean(properties.get('legend.ignoreNoValue'));
    return MemberDomains.generateUniqueDomain(
      values,
      depth,
      metaData,
      rowArray,
      model,
      ignoresNoValue,
      'color',
    );
  }
  const empty = new Set(options.noValueIndex);
  // NoValueIndexes counts the rows of 'color2' on from those of 'color': with 3 rows in the first
  // feed, row 1 of the second is looked up as 4.
  const offset = options.colorId === 'color2' ? rowsOfFirstAxis(model) : 0;
  return rowArray.filter((_, row) => !empty.has(row + offset));
}

/** The user's wish goes before the template's, and of each a scale's before a property's. */
function paletteOf(
  settings: PropertyManager,
  properties: PropertyManager,
  { name, colorPaletteNum, customerColorPalette }: ScaleOptions,
  model: DataModel,
): readonly string[] {
  const axis = colorPaletteNum ?? 0;
  const ofProperties = (isOwn: boolean): (Palettes | undefined)[] => {
    const read = (path: string) =>
      properties.get<string[] | undefined>(path, isOwn ? 'value' : undefined, isOwn);
    // Without an axis number the empty list yields no colour, so the search moves on to the common
    // palette.
    return [
      colorPaletteNum === undefined ? [] : axisPalettes.map(read),
      read('plotArea.colorPalette'),
    ];
  };
  const ofScale = (layer: 'value' | 'templateValue') =>
    settings.get<{ palette?: Palettes } | undefined>(name, layer, true)?.palette;

  // The first candidate with a colour wins as a whole; palettes are not merged. The built-in one
  // stands last so that the search ends with a result, on which the non-null assertion below
  // relies.
  const candidates = [
    ofScale('value'),
    ...ofProperties(true),
    customerColorPalette,
    ofScale('templateValue'),
    ...ofProperties(false),
    Constants.COLOR.KAWColorSingleAxis,
  ];
  const skipped = axis === 0 ? 0 : rowsOfFirstAxis(model);
  return candidates
    .map((palettes) => colorsFor(palettes, axis, skipped))
    .find((colors) => colors.length > 0)!;
}

/** Of one palette for both axes, the second takes the colours that follow those of the first. */
function colorsFor(
  palettes: Palettes | undefined,
  axis: number,
  skipped: number,
): readonly string[] {
  const list: unknown[] = Array.isArray(palettes) ? palettes : [];
  // One nested list is enough to read the value as a palette per axis. An axis without its own
  // gets nothing here, so paletteOf tries the next candidate instead of borrowing from the other
  // axis.
  if (list.some(Array.isArray)) {
    return Array.isArray(list[axis]) ? list[axis] : [];
  }
  const colors = list.filter((color) => typeof color === 'string');
  // Rotates the list without shortening it: with 5 colours and 3 skipped, the order is 3, 4, 0, 1,
  // 2.
  return colors.map((_, index) => colors[(index + skipped) % colors.length]);
}

/**
 * Counts also the rows that are left out of the domain, as NoValueIndexes.ofColors does for its
 * offset. The two counts must agree, or domainOf drops the wrong rows.
 */
function rowsOfFirstAxis(model: DataModel): number {
  return model.color?.()?.rowArray?.length ?? 0;
}

/** Charts hand on their records as a list, with one entry for each colour feed. */
function sharedScaleOf(
  shared: SharedColorScale | (SharedColorScale & Partial<RuntimeColorScale>)[] | null | undefined,
  feed: string,
): SharedColorScale | null | undefined {
  if (!Array.isArray(shared)) {
    return shared;
  }
  const ofFeed = shared.filter((entry) => entry && (entry.feed ?? 'color') === feed);
  const mappings = ofFeed.flatMap((entry) => ('mappings' in entry ? entry.mappings : entry));
  // A single match is returned as the same object, several are joined into a new one in list
  // order, and no match gives undefined.
  return ofFeed.length > 1 ? { mappings } : ofFeed[0];
}

const ColorScaleProcessor = {
  mapScaleRoleAndType,
  mapFirstColorScale: mapColorScaleOfAxis(0),
  mapSecondColorScale: mapColorScaleOfAxis(1),
  createColorScale,
  sharedScaleOf,
};

export default ColorScaleProcessor;
