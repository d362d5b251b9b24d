/** Whether the runtime serves a design tool, which shows components without running their code. */
import config from '../../base/config.ts';

const DesignTime = {
  isDesignModeEnabled(): boolean {
    return readSwitch('kawUiXxDesignMode');
  },

  isControllerCodeDeactivationSuppressed(): boolean {
    return readSwitch('kawUiXxSuppressDeactivationOfControllerCode');
  },

  isControllerCodeDeactivated(): boolean {
    return DesignTime.isDesignModeEnabled() && !DesignTime.isControllerCodeDeactivationSuppressed();
  },
};
export default DesignTime;

function readSwitch(
  name: 'kawUiXxDesignMode' | 'kawUiXxSuppressDeactivationOfControllerCode',
): boolean {
  return config.get({ name, type: config.Type.Boolean, external: true, freeze: true });
}
