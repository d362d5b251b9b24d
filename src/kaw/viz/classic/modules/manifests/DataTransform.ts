/*
 * Describes two independent ways to reduce data, binning and sampling, each with its own switch
 * and both off by default. The groups are built as constants and put together in the module at the
 * end, which also names the class that does the work.
 */
import Common from '../../impls/Common.ts';
import DataTransform from '../datatransform/DataTransform.ts';
import GlobalConstants from '../GlobalConstants.ts';

/** Declares the module that reduces a chart's data. It draws nothing. */

const autoBinning = {
  supportedValueType: 'Object',
  supportedValues: {
    enable: {
      supportedValueType: 'Boolean',
      defaultValue: false,
      description: 'Set whether data auto-binning is enabled.',
    },
    binNumber: {
      supportedValueType: 'PositiveInt',
      defaultValue: 10,
      description: 'Set the bin number.',
    },
  },
  description: 'Settings for the auto-binning algorithm',
  isExported: true,
};

/**
 * Nested in the sampling settings below. The defaults of 3 rows and 3 columns make 9 cells.
 */
const grid = {
  supportedValueType: 'Object',
  supportedValues: {
    row: {
      supportedValueType: 'PositiveInt',
      defaultValue: 3,
      description: 'Set the number of rows in the grid.',
    },
    column: {
      supportedValueType: 'PositiveInt',
      defaultValue: 3,
      description: 'Set the number of columns in the grid.',
    },
  },
};

/**
 * Two conditions count: sampling must be enabled, and the data must have more points than
 * numberPrecondition. With the default, 3000 points are left as they are and 3001 are sampled.
 */
const dataSampling = {
  supportedValueType: 'Object',
  supportedValues: {
    enable: {
      supportedValueType: 'Boolean',
      defaultValue: false,
      description: 'Set whether data sampling is enabled.',
    },
    sizeFactor: {
      supportedValueType: 'PositiveInt',
      defaultValue: 1,
      description: 'Set the data point percentage in the original dataset',
    },
    numberPrecondition: {
      supportedValueType: 'PositiveInt',
      defaultValue: 3000,
      description: 'If the data point is larger than this value, data sampling is triggered.',
    },
    grid,
  },
  description: 'Settings for the data sampling algorithm',
  isExported: true,
};

/**
 * A controller with nothing to render to, hence neither styles nor events here.
 */
export default Common({
  module: [
    {
      id: 'kaw.viz.modules.datatransform',
      type: GlobalConstants.Type.Controller,
      name: 'dataTransform',
      renderto: GlobalConstants.RenderTo.NONE,
      properties: { autoBinning, dataSampling },
      configure: null,
      fn: DataTransform,
    },
  ],
});
