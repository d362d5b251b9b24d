/*
 * Describes three sorts of fields: visibility as a plain property, fonts as property and renderer
 * parameter at once, and texts and icons as renderer parameters only.
 */
import propFields, { type PropConfig } from './propFields.ts';

const { dataLabel } = propFields.renderers;

/** Of data labels. */
const DataLabelPropConfig = {
  instance: (): PropConfig => ({
    dataLabelVisible: { vizPath: 'plotArea.dataLabel.visible' },
    ...propFields.font('plotArea.dataLabel.style', { renderer: dataLabel }),
    ...propFields.parameters(dataLabel, [
      'textVisible',
      'iconVisible',
      'iconSVG',
      'iconColor',
      'iconSize',
    ]),
  }),
};

export default DataLabelPropConfig;
