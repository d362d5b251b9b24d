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
  /** Scrolls to the element and hovers it; false where the chart draws none of this id. */
  put(service: InteractionService, zone: FocusZone, id: ElementId, key: KeyPress): boolean {
    KeyboardFocus.clear(service);
    zone.reveal(id, key.direction);
    const element = zone.find(id);
    if (!element) {
      return false;
    }

    service.setStatus('tabOrder', zone.number);
    ScreenReaderUtil.setInteractiveScreenReaderDesc(service, element);
    KeyboardFocus.fire(service, 'hover', element, key);
    // after the hover, which notes a data point of its own and must not measure the mark
    zone.remember(element, id);
    for (const marked of markedWith(service, zone, element)) {
      FocusMark.draw(service, marked);
    }
    return true;
  },

  /** Tries the ids one after another; false where none of them is drawn. */
  putOnFirstDrawn(
    service: InteractionService,
    zone: FocusZone,
    first: FoundId,
    following: (id: ElementId) => FoundId,
    key: KeyPress,
  ): boolean {
    for (let id = first; id !== null && id !== undefined; id = following(id)) {
      if (KeyboardFocus.put(service, zone, id, key)) {
        return true;
      }
    }
    return false;
  },

  clear(service: InteractionService): void {
    const point = service.getStatus('keyArrowHoveredDataPoint');

    FocusMark.remove(service, true);
    // the group of a tree map is no data point
    if (point?.classList.contains('v-datapoint')) {
      service.fireEvent('unhoverOnDataPoint', { targets: point });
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

function markedWith(service: InteractionService, zone: FocusZone, element: Element): Element[] {
  return zone.number === Zones.DATA_POINTS ? BehaviorUtil.getGroupOf(element, service) : [element];
}

export default KeyboardFocus;
