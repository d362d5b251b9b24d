/*
 * Settles on one palette, records it in the plot's properties and hands it to the scale with the
 * rows that need shapes. Those rows come from the feed's row list, or for the series type 'yy'
 * from its values.
 */
import type { DimensionResult, Tuple } from '../../framework/chartmodel/types.ts';
import Constants from '../../framework/common/util/Constants.ts';
import type { ProcessorArguments } from '../../framework/scale/types.ts';
import PropertyUtils from '../util/PropertyUtils.ts';
import MemberDomains from './MemberDomains.ts';
import ShapeScale from './ShapeScale.ts';

type Arguments = ProcessorArguments<DimensionResult>;

const PALETTE = 'plotArea.shapePalette';

/** Builds the scale of the shape feed. The plot's property shows the palette that is in effect. */
function ShapeScaleProcessor(...args: Arguments): ShapeScale {
  // The first list with entries wins, so an empty palette in the settings falls through to the
  // next source. The assertion at the end holds only while the last source, the constant, is a
  // list with entries.
  const [, name, settings, properties] = args;
  const palette = [
    settings.get<{ palette?: string[] } | undefined>(name, 'value', true)?.palette,
    properties.get<string[] | undefined>(PALETTE, 'value', true),
    settings.get<{ palette?: string[] } | undefined>(name)?.palette,
    Constants.SHAPE,
  ].find((shapes) => Array.isArray(shapes) && shapes.length > 0)!;

  if (!settings.getDefault(name)) {
    const defaultValue = { feed: name, type: 'shape', palette: Constants.SHAPE };
    settings.add(name, { serializable: true, defaultValue });
  }
  properties.add(PALETTE, { defaultValue: palette, serializable: false });
  return new ShapeScale(domainOf(...args), palette);
}

function domainOf(
  ...[{ values, metaData, rowArray }, , , properties, options, model]: Arguments
): Tuple[] {
  // The copy keeps the scale's domain apart from the row list of the feed.
  if (options.seriesType !== 'yy') {
    return [...rowArray];
  }
  return MemberDomains.generateUniqueDomain(
    values,
    PropertyUtils.getBubbleDepth(properties, 'plotArea.shapeDepth', values),
    metaData,
    rowArray,
    model,
    Boolean(properties.get('legend.ignoreNoValue')),
    'shape',
  );
}

export default ShapeScaleProcessor;
