/*
 * Builds the handlers for mouse releases on legend items, axis labels, the plot and the axes, and
 * for context menus on axis labels, in a record keyed by trigger key. The legend and label
 * handlers find the data points that the element stands for, pass them to the interaction as one
 * selection, then bring the detail and the element's decoration in line with the outcome. The
 * other three answer to the right button alone and report a menu place with `tellOfMenu`. State
 * such as the selection mode, the last selection and dragging lives in the interaction, which is
 * asked anew at each event.
 */
import DataGraphics from '../../../../framework/common/util/DataGraphics.ts';
import pointerInUse from '../../../../framework/common/util/pointerInUse.ts';
import type { InputEvent, Trigger } from '../../../behaviors/contract.ts';
import type { SelectionContext } from '../../../data/types.ts';
import GlobalConstants from '../../../modules/GlobalConstants.ts';
import NodeSelection from '../../../svg/NodeSelection.ts';
import type Interaction from './Interaction.ts';
import InteractionHelper from './InteractionHelper.ts';
import selectionModes from './selectionModes.ts';

const { KEY } = GlobalConstants.TRIGGER;
const RIGHT_BUTTON = 2;

/** The items of legends and the labels of axes, which select all data points that they stand for. */
function seriesHandlers(interaction: Interaction) {
  // A release of the button also ends a drag and also comes from the right button, so both are
  // ruled out here. The selection mode has to allow several points, since one item can stand for
  // many.
  const isMeant = ({ data }: InputEvent, setting: 'legendSelection' | 'axisLabelSelection') =>
    interaction.properties().selectability[setting] &&
    selectionModes.allowsSeveral(interaction.selectionMode()) &&
    data.button !== RIGHT_BUTTON &&
    !interaction.isDragging();

  // The selection has to be processed first, because the branches after it ask for its outcome.
  // With the Ctrl key passed on, the points may have just been deselected.
  const select = (points: Element[], { data }: InputEvent, trigger: Trigger) => {
    interaction.processTargetsSelection(points, trigger, data.ctrlKey);
    // The first point answers for the whole series.
    if (interaction.isSelected(points[0])) {
      interaction.showSelection(data.point!);
    } else if (interaction._lastSelected.length > 0 && pointerInUse.isFinger()) {
      // Reached when these points are not selected but others still are: a finger then gets the
      // count, while other pointers have the detail hidden.
      interaction.showCount();
    } else {
      interaction.hideDetail('actionMode');
    }
  };

  return {
    [KEY.MOUSEUP_ON_LEGEND]: (event: InputEvent, trigger: Trigger) => {
      const item = event.data.currentTarget!;
      // The context can be bound to the item or to the element around it; without either the
      // release is ignored.
      const context = contextOf(item) ?? contextOf(item.parentElement);

      if (isMeant(event, 'legendSelection') && context && interaction._rootNode) {
        const points = interaction._rootNode.selectAll('.v-datapoint');
        select(InteractionHelper.findSeriesForLegend(context, points), event, trigger);
        interaction.runDecoration(
          pointerInUse.isFinger() ? 'unhighlightLegendItem' : 'highlightLegendItem',
          item,
        );
      }
    },

    [KEY.MOUSEUP_ON_AXIS_LABEL]: (event: InputEvent, trigger: Trigger) => {
      const label = event.data.currentTarget!;

      if (isMeant(event, 'axisLabelSelection')) {
        select(pointsOfLabel(label), event, trigger);
        interaction.runDecoration(
          pointerInUse.isFinger() ? 'unhoverOnAxisLabel' : 'defocusAxisLabel',
          label,
          interaction._selb_plots,
        );
      }
    },

    // the right button selects nothing, and tells where it was pressed

    [KEY.MOUSEUP_ON_PLOT]: ({ data }: InputEvent) => {
      // Releases of other buttons pass through here too, as the trigger covers the whole chart.
      if (data.button === RIGHT_BUTTON && isGround(data.target!)) {
        interaction.tellOfMenu('plot', [], data);
      }
    },

    [KEY.MOUSEUP_ON_AXIS]: ({ data }: InputEvent) => {
      const type = AXIS_TYPES.find(([name]) => data.currentTarget!.classList.contains(name))?.[1];

      // A press within an axis item is left to the context menu handler of the labels, which also
      // passes on their points.
      if (data.button === RIGHT_BUTTON && type && !data.target!.closest('.v-axis-item')) {
        interaction.tellOfMenu(type, [], data);
      }
    },

    [KEY.CONTEXTMENU_ON_AXIS_LABEL]: ({ data }: InputEvent) => {
      if (data.button === RIGHT_BUTTON) {
        interaction.tellOfMenu('axisLabel', pointsOfLabel(data.currentTarget!), data);
      }
    },
  };
}

/**
 * Pairs of a CSS class and the name that the menu is told, so "v-m-yAxis2" gives "yAxis2". The
 * first pair whose class the axis carries decides.
 */
const AXIS_TYPES = [
  ...['xAxis', 'xAxis2', 'yAxis', 'yAxis2', 'zAxis'].map((name) => [`v-m-${name}`, name]),
  ['v-valueaxis', 'valueaxis'],
];
const GROUNDS = ['v-areabg', 'v-lines', 'v-dataline'];
const GROUND_PARENTS = ['v-m-plot', 'v-m-main', 'v-datashapesgroup', 'v-geopath'];

/** Whether a part of the chart's main area is no data point, label or axis. */
function isGround({ classList, parentElement }: Element): boolean {
  // The part's own class or that of its direct parent is enough; ancestors further up are not
  // looked at.
  return (
    GROUNDS.some((name) => classList.contains(name)) ||
    GROUND_PARENTS.some((name) => parentElement?.classList.contains(name))
  );
}

function contextOf(node: Element | null): SelectionContext | undefined {
  return DataGraphics.getContext<{ ctx?: SelectionContext }>(node)?.ctx;
}

/** Those of the plot beside which the label stands. */
function pointsOfLabel(label: Element & { labelContexts?: SelectionContext[] }): Element[] {
  // Points are sought in the label's own plot, so equal labels of other plots select nothing
  // there. Without a plot the list is empty.
  const plot = InteractionHelper.findPlotNodeContainingNode(label);
  return plot
    ? InteractionHelper.findSeriesForLabel(
        label.labelContexts,
        NodeSelection.of(plot as SVGElement).selectAll('.v-datapoint'),
      )
    : [];
}

export default seriesHandlers;
