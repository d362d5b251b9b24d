import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import type { Direction, ElementId } from '../../../components/accessibility/types.ts';
import BehaviorUtil from '../BehaviorUtil.ts';
import ScreenReaderUtil from '../ScreenReaderUtil.ts';
import FocusMark from './FocusMark.ts';
import type { FocusZone, FoundId } from './FocusZone.ts';
import pointOfFocus from './pointOfFocus.ts';
import Zones from './Zones.ts';

export interface KeyPress {
  /** None for a key that is no arrow. */
  direction?: Direction;
  ctrlKey: boolean;
}

const ELEMENTS = [
  'keyArrowHoveredDataPoint',
  'keyArrowHoveredCategoryLabel',
  'keyArrowHoveredCategory2Label',
  'keyArrowHoveredTimeLabel',
  'keyArrowHoveredLegendLabel',
] as const;
const IDS = [
  'hoveredDataPointId',
  'hoveredCategoryLabelId',
  'hoveredCategory2LabelId',
  'hoveredTimeLabelId',
  'hoveredLegendLabelId',
  'hoveredRadarLabelId',
] as const;

const OUTSIDE = { x: -1, y: -1 };

/** Puts the focus on an element and takes it off. The pointer's behaviours see it as a hover. */
const KeyboardFocus = {
  /**
   * Scrolls to the element and hovers it. Where the chart draws none of this id, the following ids are
   * tried; false where none of them is drawn either.
   */
  put(
    service: InteractionService,
    zone: FocusZone,
    first: FoundId,
    key: KeyPress,
    following?: (id: ElementId) => FoundId,
  ): boolean {
    if (first !== null && first !== undefined) {
      KeyboardFocus.clear(service);
    }
    for (let id = first; id !== null && id !== undefined; id = following?.(id)) {
      zone.reveal(id, key.direction);
      const element = zone.find(id);

      if (element) {
        service.setStatus('tabOrder', zone.number);
        ScreenReaderUtil.setInteractiveScreenReaderDesc(service, element);
        KeyboardFocus.fire(service, 'hover', element, key);
        // after the hover, which notes a data point of its own and must not measure the mark
        mark(service, zone, element, id);
        return true;
      }
    }
    return false;
  },

  /** Shows and names the focus on what is drawn now. An element that has stayed is not read again. */
  restore(service: InteractionService, zone: FocusZone): void {
    const element = zone.focusedElement();

    FocusMark.remove(service, true);
    if (!element) {
      ScreenReaderUtil.clearInteractiveScreenReaderDesc(service);
      return;
    }
    if (element !== service.getStatus('describedElement')) {
      ScreenReaderUtil.setInteractiveScreenReaderDesc(service, element);
    }
    mark(service, zone, element, zone.focusedId()!);
  },

  /** Also ends the pointer's hover, since only one data point is known to be hovered. */
  clear(service: InteractionService): void {
    const hovered = [
      service.getStatus('keyArrowHoveredDataPoint'),
      service.getStatus('hoveringDataPoint'),
    ];

    FocusMark.remove(service, true);
    for (const point of new Set(hovered)) {
      // the group of a tree map is no data point
      if (point?.classList.contains('v-datapoint')) {
        service.fireEvent('unhoverOnDataPoint', { targets: point });
      }
    }
    service.fireEvent('processUnhighlight');
    for (const name of [...ELEMENTS, ...IDS]) {
      service.setStatus(name, null);
    }
    ScreenReaderUtil.clearInteractiveScreenReaderDesc(service);
  },

  /** As when the pointer leaves the chart. */
  leave(service: InteractionService): void {
    KeyboardFocus.clear(service);
    service.fireEvent('hover', {
      target: service._rootNode.node,
      point: OUTSIDE,
      byKeyboard: true,
    });
    service.removeStatus('tabOrder');
  },

  /** Lets go of the elements, and tells no other behaviour. */
  forget(service: InteractionService): void {
    FocusMark.remove(service, true);
    ScreenReaderUtil.clearInteractiveScreenReaderDesc(service);
    for (const name of [...ELEMENTS, 'tabOrder', 'hoveredTimeLabelId'] as const) {
      service.removeStatus(name);
    }
  },

  /** Only a hover tells that it comes from the keyboard: a press looks as the pointer's does. */
  fire(
    service: InteractionService,
    name: 'hover' | 'click' | 'down' | 'up',
    target: Element,
    { ctrlKey }: KeyPress,
  ): void {
    const point = pointOfFocus(
      service,
      target,
      service.getStatus('tabOrder') === Zones.DATA_POINTS,
    );
    const root = service.getBBox(service.BoxType.ROOT_NODE) ?? { x: 0, y: 0 };
    const ratio = service.getTransformScaleRatio();
    const pointToChart = { x: (point.x - root.x) / ratio.x, y: (point.y - root.y) / ratio.y };

    service.fireEvent(name, { target, point, pointToChart, ctrlKey, byKeyboard: name === 'hover' });
  },
};

function mark(service: InteractionService, zone: FocusZone, element: Element, id: ElementId): void {
  const isPoint = zone.number === Zones.DATA_POINTS;

  zone.remember(element, id);
  for (const marked of isPoint ? BehaviorUtil.getGroupOf(element, service) : [element]) {
    FocusMark.draw(service, marked);
  }
}

export default KeyboardFocus;
