/*
 * Lets axis labels act for the data points behind them. Hover and click first check that the label
 * may select, then ask AxisLabels for its targets and pass these on as a highlight request or to
 * selectGroup. Labels of categories and of time take separate ways, because only the former have
 * an axis to look up and only the latter have upper rows to recolour. The shadow of the label is
 * handled by LabelShadows, and cleanAxisHoverEffect takes back shadow, colours and focus mark
 * together.
 */
import Constants from '../../../../framework/common/util/Constants.ts';
import NameColorUtils from '../../../../framework/common/util/NameColorUtils.ts';
import type { LogicalEvent, NoData } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import AxisLabels from '../axis/AxisLabels.ts';
import LabelShadows from '../axis/LabelShadows.ts';
import FocusMark from '../keyboard/FocusMark.ts';
import selectGroup from '../selectGroup.ts';

declare module '../../../../framework/interaction/events.ts' {
  interface InteractionEvents {
    cleanAxisHoverEffect: NoData;
  }
}

const { ITEM } = Constants.CSS.CLASS.AXIS;

/** A label of a category or of a period highlights its data points, and selects them when clicked. */
export class AxisBehaviorHandler {
  hoverOnAxisLabel({ data }: LogicalEvent<'hover'>, service: InteractionService): void {
    const label = data.currentTarget!;
    // False while a range is being selected, and undefined for a label that does not select;
    // either way the hover does nothing.
    const axis = !service.getStatus('rangeSelection') && selectingAxisOf(label, service);

    if (axis) {
      // The former highlight ends before this label gets its shadow and its own points are
      // highlighted.
      service.fireEvent('processUnhighlight');
      LabelShadows.hover(label, axis, service, data.byKeyboard);
      service.fireEvent('processHighlight', {
        targets: AxisLabels.categoryTargets(label, service),
      });
    }
  }

  hoverOnTimeAxisLabel({ data }: LogicalEvent<'hover'>, service: InteractionService): void {
    const label = data.currentTarget!;

    if (!service.getStatus('rangeSelection') && AxisLabels.maySelect(service)) {
      service.fireEvent('processUnhighlight');
      LabelShadows.hover(label, 'timeAxis', service, data.byKeyboard);
      // A label without the attribute passes null, not undefined, so it does not recolour the
      // whole row: only texts that lack the attribute too would match.
      paintUpperLabels('color', service, label.getAttribute('timelabel-id'));
      service.fireEvent('processHighlight', { targets: AxisLabels.timeTargets(label, service) });
    }
  }

  /** Also runs over data points, whose own hover must last. */
  hoverOnNonAxisLabel(_event: LogicalEvent<'hover'>, service: InteractionService): void {
    // Without a shaded label there is no highlight from an axis to end, so a hover that belongs to
    // a data point is left alone.
    if (service.getStatus('shadedAxisLabel')) {
      service.fireEvent('processUnhighlight');
    }
  }

  cleanAxisHoverEffect(_event: LogicalEvent, service: InteractionService): void {
    LabelShadows.clear(service);
    paintUpperLabels('parentColor', service);
    removeFocusMark(service);
  }

  clickOnAxisLabel({ data }: LogicalEvent<'click'>, service: InteractionService): void {
    const label = data.currentTarget!;

    if (selectingAxisOf(label, service)) {
      // The feed of the axis is the key of the context, so the receiver can tell which axis was
      // clicked.
      const ctx = { [AxisLabels.feedOf(label)]: AxisLabels.contextOf(label) };
      selectGroup({ ctx, targets: AxisLabels.categoryTargets(label, service) }, data, service);
    }
  }

  clickOnTimeAxisLabel({ data }: LogicalEvent<'click'>, service: InteractionService): void {
    if (AxisLabels.maySelect(service)) {
      selectGroup({ targets: AxisLabels.timeTargets(data.currentTarget!, service) }, data, service);
    }
  }

  downOnAxisLabel({ data }: LogicalEvent<'down'>, service: InteractionService): void {
    const axis = selectingAxisOf(data.currentTarget!, service);

    if (axis) {
      LabelShadows.press(data.currentTarget!, axis, service);
    }
  }

  upOnAxisLabel({ data }: LogicalEvent<'up'>, service: InteractionService): void {
    const axis = selectingAxisOf(data.currentTarget!, service);

    if (axis) {
      LabelShadows.release(data.currentTarget!, axis, service);
    }
  }
}

/** The path of the properties of the label's axis; nothing while the label does not select. */
function selectingAxisOf(label: Element, service: InteractionService): string | undefined {
  // A label without the item class is taken for one of the time axis, which has its own check for
  // selectability.
  if (!label.classList.contains(ITEM)) {
    return AxisLabels.maySelect(service) ? 'timeAxis' : undefined;
  }
  if (!AxisLabels.maySelectCategory(service)) {
    return undefined;
  }
  return service._getRenderType().includes('radar')
    ? 'plotArea.polarAxis'
    : AxisLabels.feedOf(label);
}

/** All texts of the upper rows of a time axis, or the one of this id. */
function paintUpperLabels(
  setting: 'color' | 'parentColor',
  service: InteractionService,
  id?: string | null,
): void {
  // One upper item is enough to find the axis, whose texts are then searched as a whole. Without
  // such an item the list is empty and nothing is painted.
  const [item] = service.getNodes(service.NodeType.TIMEAXIS_ITEM_UPPERLEVEL, false);
  const texts = item?.closest('.v-axis')?.querySelectorAll('.v-label-upperLevel') ?? [];
  const style = service.getProperties().get<Record<string, string | null>>('timeAxis.label.style');

  for (const text of texts) {
    if (id === undefined || text.getAttribute('timelabel-id') === id) {
      // A missing 'parentColor' falls back to 'color', and a missing 'color' to black.
      const fillColor = NameColorUtils.convertColor(style[setting] ?? style.color ?? '#000000');
      text.setAttribute('fill', service.getEffectManager().register({ fillColor }));
    }
  }
}

/** Marks may also stand for selected points: for those of several, and for one that has no size. */
function removeFocusMark(service: InteractionService): void {
  const { MAIN_NODE, PLOT_NODE } = service.NodeType;
  const holder = service.getNodes(MAIN_NODE, false)[0] ?? service.getNodes(PLOT_NODE, false)[0];
  const marks = [...(holder?.querySelectorAll('.v-m-highlight') ?? [])];
  const selected = service.getStatus('selectedDataPoints')?.length ?? 0;
  const last = marks.at(-1);

  // With nothing selected, the last mark goes. With one point selected, a sole mark goes unless it
  // is of a zero point; if there are two marks, both stay. With several points selected, no mark
  // is touched.
  if (selected === 0 || (selected === 1 && marks.length === 1 && !FocusMark.isOfZero(marks[0]))) {
    last?.remove();
  }
}

export default AxisBehaviorHandler;
