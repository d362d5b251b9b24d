import Device from '../../../ui/Device.ts';
import dragByFinger from '../../../ui/dom/dragByFinger.ts';

/** What several business controls do with elements that are dragged. */
const Utils = {
  /** Call it once for elements that have just become draggable or resizable. */
  _setupMobileDraggable(elements: JQuery): void {
    if (Device.browser.mobile) {
      dragByFinger(elements);
    }
  },
};

export default Utils;
