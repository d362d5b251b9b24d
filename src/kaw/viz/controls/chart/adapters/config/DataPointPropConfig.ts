/*
 * Gathers the fields of several chart types in one config, each tied to its own renderer. The two
 * centre fonts are plain properties, and their prefixes keep one from overwriting the other.
 */
import propFields, { type PropConfig } from './propFields.ts';

const { barShape, lineMarker, pieSlice, stackDecorator } = propFields.renderers;
const highlight = 'plotArea.highlight';

/** Of bars, slices and the markers of lines. */
const DataPointPropConfig = {
  instance: (): PropConfig => ({
    'line.iconSVG': propFields.parameter(lineMarker, 'iconSVG'),
    'line.iconColor': propFields.parameter(lineMarker, 'iconColor'),
    'line.iconSize': propFields.parameter(lineMarker, 'iconSize'),
    ...propFields.parameters(barShape, ['dataPointShape', 'dataPointShapeFill']),
    ...propFields.parameters(stackDecorator, ['stackShape']),
    ...propFields.parameters(pieSlice, ['sliceShape', 'sliceShapeFill']),
    ...propFields.font(`${highlight}.centerName.style`, { before: 'centerName.' }),
    ...propFields.font(`${highlight}.centerValue.style`, { before: 'centerValue.' }),
  }),
};

export default DataPointPropConfig;
