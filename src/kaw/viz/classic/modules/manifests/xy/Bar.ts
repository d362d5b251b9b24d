/*
 * Declares the bar plot, which adds image fills and formatting rules to what the shared bar
 * manifest holds.
 */
import classicPalettes from '../../../../resources/classicPalettes.ts';
import Common from '../../../impls/Common.ts';
import Bar from '../../bar.ts';
import BarBase from './BarBase.ts';
import plotSettings from './plotSettings.ts';

const { formatRules } = plotSettings;

/**
 * Tooltip, round corners and animation are left to BarBase, whose id is the base here. The image
 * palette defaults to a list of one image, and both image properties are marked as not exported.
 */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.bar',
        name: 'bar',
        base: 'kaw.viz.modules.xy.bar.base',
        properties: {
          imageFill: {
            supportedValueType: 'Boolean',
            defaultValue: false,
            isExported: false,
            description: 'Set whether bars are filled with images.',
          },
          imagePalette: {
            supportedValueType: 'StringArray',
            supportedValues: '',
            defaultValue: [classicPalettes.BAR_IMAGE],
            isExported: false,
            description: 'Set the addresses of the images, one for each series.',
          },
          formatRules,
        },
        fn: Bar,
      },
    ],
  },
  BarBase,
);
