import Device from '../../../ui/Device.ts';
import dragByFinger from '../../../ui/dom/dragByFinger.ts';

/** For controls of others. Those here let a finger drag on every device, since tablets may call themselves desktops. */
const Utils = {
  /** Call it once for elements that have just become draggable or resizable. */
  _setupMobileDraggable(elements: JQuery): void {
    if (Device.browser.mobile) {
      dragByFinger(elements);
    }
  },
};

export default Utils;
