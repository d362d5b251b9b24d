import detect, {
  type Browser,
  type NavigatorInfo,
  type OperatingSystem,
  type System,
} from './device/detect.ts';
import media from './device/media.ts';
import windowSize from './device/windowSize.ts';

/**
 * What the framework knows about the device: operating system, browser, kind of device, abilities, the
 * window's size and orientation. Read the flags when they are needed: they can change.
 */

interface Support {
  /** Touch input. */
  touch: boolean;
  /** Events when the device is turned. */
  orientation: boolean;
  /** Media queries, and listeners for their changes. */
  matchmedia: boolean;
  matchmedialistener: boolean;
}

interface DeviceSystem extends OperatingSystem {
  /** The operating system, with what the navigator tells only when it is asked. */
  getPlatformInfo(): Promise<DeviceSystem>;
}

let navigatorInfo: NavigatorInfo;
let refinedSystem: DeviceSystem | undefined;

const Device = {
  // set by the detection below
  os: {} as DeviceSystem,
  browser: {} as Browser,
  system: {} as System,
  support: {} as Support,

  media,
  orientation: windowSize.orientation,
  resize: windowSize.resize,

  /**
   * Detects everything again for another navigator, whose members replace those of the present one.
   * Without arguments the window's own navigator counts again.
   */
  _setCustomNavigator(navigator?: Partial<NavigatorInfo> | null, touch?: boolean): void {
    if (navigator) {
      navigatorInfo = { ...navigatorInfo, userAgentData: undefined, ...navigator };
      detectDevice(!!touch);
    } else {
      navigatorInfo = readNavigator();
      detectDevice(hasTouch());
    }
  },
};

function detectDevice(touch: boolean): void {
  refinedSystem = undefined;
  const os = detect.operatingSystem(navigatorInfo);

  Device.os = { ...os, getPlatformInfo };
  Device.support = detectSupport(touch);
  Device.browser = detect.browser(navigatorInfo, os);
  Device.system = detect.system(navigatorInfo, os, Device.browser, touch);
  markRootElement();
  windowSize.detectOrientation();
}

function readNavigator(): NavigatorInfo {
  const { userAgent, platform, userAgentData, standalone } = window.navigator as NavigatorInfo;
  return { userAgent, platform, userAgentData, standalone };
}

function hasTouch(): boolean {
  return 'ontouchstart' in window || window.navigator.maxTouchPoints > 0;
}

function detectSupport(touch: boolean): Support {
  const query = window.matchMedia?.('all');

  return {
    touch,
    orientation: 'orientation' in window && 'onorientationchange' in window,
    matchmedia: !!query,
    matchmedialistener: !!(query?.addEventListener ?? query?.addListener),
  };
}

/** Style sheets go by the classes kaw-phone, kaw-tablet, kaw-desktop and kaw-combi. */
function markRootElement(): void {
  const { classList } = document.documentElement;

  for (const type of Object.values(Device.system.SYSTEMTYPE)) {
    classList.toggle(`kaw-${type}`, Device.system[type]);
  }
}

async function getPlatformInfo(): Promise<DeviceSystem> {
  const asked = navigatorInfo;

  if (!refinedSystem && asked.userAgentData?.getHighEntropyValues) {
    const os = await detect.refinedSystem(asked.userAgentData, Device.os);
    // meanwhile another navigator may have been set
    if (asked === navigatorInfo) {
      refinedSystem = { ...os, getPlatformInfo };
      Device.os = refinedSystem;
    }
  }
  return Device.os;
}

navigatorInfo = readNavigator();
windowSize.start(Device);
detectDevice(hasTouch());
media.initRangeSet();

export default Device;
