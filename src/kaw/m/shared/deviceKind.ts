/** What fields ask of the device. Phones get dialogs where others get popovers. */
import Device from '../../ui/Device.ts';

const deviceKind = {
  isPhone: (): boolean => !!Device.system.phone,
  /** Not one that also has mouse and keyboard. */
  isTablet: (): boolean => !!Device.system.tablet && !Device.system.combi,
  isDesktop: (): boolean => !!Device.system.desktop,
};

export default deviceKind;
