/*
 * Declares the bullet plot, which takes the shared bar manifest but swaps in its own feeds, a
 * two-colour palette for the primary values, a three-colour one for the reference values, and a
 * style for the target line.
 */
import BulletFeeds from '../../../feeds/Bullet.ts';
import Common from '../../../impls/Common.ts';
import Bullet from '../../bullet.ts';
import BarBase from './BarBase.ts';

/**
 * An entry that holds only this flag, without type or default. Three properties share this one
 * object, so a change to it reaches all three.
 */
const hidden = { isExported: false };

/**
 * The entry animation: null stands against the animation settings that BarBase declares under the
 * same name.
 */
export default Common(
  {
    module: [
      {
        id: 'kaw.viz.modules.bullet',
        name: 'bullet',
        base: 'kaw.viz.modules.xy.bar.base',
        properties: {
          isRoundCorner: hidden,
          animation: null,
          colorPalette: {
            supportedValueType: 'StringArray',
            supportedValues: '',
            defaultValue: ['#2479BC', '#d6d6d6'],
            description: 'Set the colors of the primary values.',
          },
          primaryValuesColorPalette: hidden,
          secondaryValuesColorPalette: hidden,
          referenceValuesColorPalette: {
            supportedValueType: 'StringArray',
            supportedValues: '',
            defaultValue: ['#FCDCDA', '#FEECDA', '#DDF3E4'],
            isExported: true,
            description: 'Set the colors of the reference values.',
          },
        },
        feeds: { id: 'bullet' },
        css: {
          '.v-target': {
            description: 'Define the style for the target line in bullet',
            value: { stroke: '#333333' },
          },
        },
        fn: Bullet,
      },
    ],
  },
  BulletFeeds,
  BarBase,
);
