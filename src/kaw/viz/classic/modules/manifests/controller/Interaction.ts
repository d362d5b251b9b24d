/*
 * Describes the behavior module for what a user can do with a chart: select points, move a zoomed
 * chart and follow the mouse. Switches come from flag and the settings meant for code from hidden,
 * while the groups selectability and pan are written out. The events map is computed from pairs of
 * names and constants, and the result goes to Common with no further manifest.
 */
import Interaction from '../../../chart/elements/behaviors/Interaction.ts';
import Common from '../../../impls/Common.ts';
import type { PropertyDefinition } from '../../../manifests/types.ts';
import GlobalConstants from '../../GlobalConstants.ts';

/**
 * The default comes first and isExported is optional: flag(true, text) gives an exported switch,
 * flag(true, text, false) one that is not. Leaving out the third argument therefore exposes a new
 * switch, so pass false for one that should stay internal.
 */
const flag = (
  defaultValue: boolean,
  description: string,
  isExported = true,
): PropertyDefinition => ({
  supportedValueType: 'Boolean',
  defaultValue,
  isExported,
  description,
});

/** What applications set by code alone. */
const hidden = (description: string): PropertyDefinition => ({
  supportedValueType: 'Object',
  defaultValue: null,
  isExported: false,
  uncheck: true,
  description,
});

/**
 * The events become a plain map from name to desc, for example selectData to the desc of
 * Event.SelectData. The names are spelled out because they differ from the constants: deselectData
 * belongs to DeSelectData, and showTooltip to TooltipShow. The const assertion keeps each entry a
 * pair; without it the entries would widen to arrays of mixed type and desc could not be read from
 * the second element. By default a selection is 'inclusive', and click, lasso, axis labels and
 * legend can all make one, with no control key needed for the lasso.
 */
export default Common({
  module: [
    {
      id: 'kaw.viz.modules.controller.interaction',
      type: GlobalConstants.Type.Behavior,
      renderto: GlobalConstants.RenderTo.NONE,
      name: 'interaction',
      description: 'Settings for what the user can do with the chart.',
      properties: {
        selectability: {
          supportedValueType: 'Object',
          supportedValues: {
            mode: {
              supportedValueType: 'String',
              supportedValues: ['single', 'multiple', 'inclusive', 'exclusive', 'none'],
              defaultValue: 'inclusive',
              description: 'Set how data points are selected.',
            },
            plotStdSelection: flag(true, 'Set whether a click selects a data point.'),
            plotLassoSelection: flag(true, 'Set whether a lasso selects data points.'),
            axisLabelSelection: flag(true, 'Set whether the labels of axes select data points.'),
            legendSelection: flag(true, 'Set whether the items of the legend select data points.'),
            lassoWithCtrlKey: flag(false, 'Set whether the lasso needs the control key.', false),
          },
          description: 'Settings for the selection of data points.',
        },
        pan: {
          supportedValueType: 'Object',
          supportedValues: {
            enable: flag(true, 'Set whether a drag moves a zoomed chart.'),
            orientation: {
              supportedValueType: 'String',
              supportedValues: ['horizontal', 'vertical', 'both'],
              defaultValue: 'both',
              description: 'Set the directions in which it moves.',
            },
          },
          isExported: false,
          description: 'Settings for moving a zoomed chart.',
        },
        holdSelection: flag(false, 'Set whether a click on the ground keeps the selection.', false),
        supportLassoEvent: flag(true, 'Set whether a drag draws a lasso.', false),
        enableMouseMove: flag(true, 'Set whether the chart follows the mouse.', false),
        enableMouseOver: flag(true, 'Set whether the chart hears where the mouse enters.', false),
        enableMouseOut: flag(true, 'Set whether the chart hears where the mouse leaves.', false),
        extensionPoints: hidden('Set functions that take the place of steps.'),
        decorations: hidden('Set what the chart does for its interaction.'),
        triggers: hidden('Set more input to which the chart reacts.'),
        handlers: hidden('Set how the chart reacts to input.'),
      },
      events: Object.fromEntries(
        (
          [
            ['selectData', GlobalConstants.Event.SelectData],
            ['deselectData', GlobalConstants.Event.DeSelectData],
            ['showTooltip', GlobalConstants.Event.TooltipShow],
            ['hideTooltip', GlobalConstants.Event.TooltipHide],
          ] as const
        ).map(([name, { desc }]) => [name, desc]),
      ),
      configure: null,
      fn: Interaction,
    },
  ],
});
