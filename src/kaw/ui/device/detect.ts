import log from './log.ts';

/** Reads from the navigator's texts what kind of device and browser this is. */

/** What the detection knows about a navigator. */
export interface NavigatorInfo {
  userAgent: string;
  platform?: string;
  userAgentData?: UserAgentData;
  standalone?: boolean;
}

export interface UserAgentData {
  platform: string;
  getHighEntropyValues?(hints: string[]): Promise<{ platform: string; platformVersion: string }>;
}

const OS = {
  WINDOWS: 'win',
  MACINTOSH: 'mac',
  LINUX: 'linux',
  IOS: 'iOS',
  ANDROID: 'Android',
} as const;

export type OSKey = keyof typeof OS;

export interface OperatingSystem extends Partial<Record<Lowercase<OSKey>, boolean>> {
  OS: typeof OS;
  /** Absent when nothing was detected. */
  name?: (typeof OS)[OSKey];
  versionStr: string;
  /** The version text as a number; -1 when it is empty. */
  version: number;
}

const BROWSER = {
  CHROME: 'cr',
  SAFARI: 'sf',
  FIREFOX: 'ff',
  EDGE: 'ed',
  INTERNET_EXPLORER: 'ie',
  ANDROID: 'an',
} as const;

type BrowserKey = keyof typeof BROWSER;

export interface Browser extends Partial<Record<Lowercase<BrowserKey>, boolean>> {
  BROWSER: typeof BROWSER;
  name?: (typeof BROWSER)[BrowserKey];
  versionStr: string;
  version: number;
  /** Whether it runs on a mobile system. */
  mobile: boolean;
  /** The engines. */
  webkit: boolean;
  mozilla: boolean;
  msie: boolean;
  /** Whether it shows the page without its own controls, as an app. */
  fullscreen: boolean;
}

const SYSTEMTYPE = {
  TABLET: 'tablet',
  PHONE: 'phone',
  DESKTOP: 'desktop',
  COMBI: 'combi',
} as const;

export type SystemType = (typeof SYSTEMTYPE)[keyof typeof SYSTEMTYPE];

export interface System extends Record<SystemType, boolean> {
  SYSTEMTYPE: typeof SYSTEMTYPE;
}

const detect = {
  operatingSystem(navigator: NavigatorInfo): OperatingSystem {
    const found = mobileSystem(navigator.userAgent) ?? desktopSystem(navigator);

    if (!found) {
      log('info', 'OS detection returned no result');
      return { OS, versionStr: '', version: -1 };
    }
    return describeSystem(...found);
  },

  /** Asks the navigator for what its texts no longer tell, such as the newest Windows versions. */
  async refinedSystem(data: UserAgentData, current: OperatingSystem): Promise<OperatingSystem> {
    const { platform, platformVersion } = await data.getHighEntropyValues!(['platformVersion']);
    const key = (platform === 'macOS' ? 'MACINTOSH' : platform.toUpperCase()) as OSKey;
    if (!Object.hasOwn(OS, key)) {
      return current;
    }
    const refined = describeSystem(key, platformVersion);

    if (key !== 'WINDOWS') {
      return refined;
    }
    if (refined.version >= 13) {
      return describeSystem(key, '11');
    }
    return describeSystem(key, refined.version > 0 ? '10' : current.versionStr);
  },

  browser(navigator: NavigatorInfo, os: OperatingSystem): Browser {
    const { userAgent } = navigator;
    const [key, versionStr = ''] = browserName(userAgent, os);
    const browser: Browser = {
      BROWSER,
      versionStr,
      version: toNumber(versionStr),
      mobile: !!os.ios || !!os.android || /Mobi/.test(userAgent),
      webkit: /AppleWebKit/.test(userAgent) && key !== 'EDGE',
      mozilla: key === 'FIREFOX',
      msie: key === 'INTERNET_EXPLORER',
      fullscreen: !!navigator.standalone,
    };

    if (key) {
      browser.name = BROWSER[key];
      browser[key.toLowerCase() as Lowercase<BrowserKey>] = true;
    }
    return browser;
  },

  system(
    { userAgent }: NavigatorInfo,
    os: OperatingSystem,
    browser: Browser,
    touch: boolean,
  ): System {
    const isDesktopSystem = !!(os.windows || os.macintosh || os.linux);
    const tablet = isTablet();
    const phone = touch && !tablet;
    const desktop = isDesktopSystem || (!tablet && !phone);

    return { SYSTEMTYPE, tablet, phone, desktop, combi: desktop && tablet };

    function isTablet(): boolean {
      if (os.ios) {
        return /ipad/i.test(userAgent);
      }
      if (isDesktopSystem) {
        return touch;
      }
      // phones call themselves mobile
      return touch
        ? !!browser.chrome && !!os.android && !/Mobile Safari\/[.\d]+/.test(userAgent)
        : !!os.android && !/mobile/i.test(userAgent);
    }
  },
};

// operating system

type Found = [key: OSKey, version: string];

function mobileSystem(userAgent: string): Found | undefined {
  const [text = '', name = '', version = ''] =
    userAgent.match(/\([a-zA-Z ]+; (?:U; ?)?(\D+)([\d._]+).*\)\D*[\d.]+/) ?? [];

  if (/iPhone|iPad|iPod/.test(text)) {
    return ['IOS', version.replaceAll('_', '.')];
  }
  if (name.includes('Android')) {
    return ['ANDROID', version];
  }
  const firefox = userAgent.match(/\(Android\s?(\d[.\d]*)?;.*Firefox\/\d/);
  return firefox ? ['ANDROID', firefox[1] ?? ''] : undefined;
}

function desktopSystem({ platform = '', userAgent }: NavigatorInfo): Found | undefined {
  if (platform.includes('Win')) {
    return ['WINDOWS', windowsVersion(userAgent)];
  }
  if (platform.includes('Mac')) {
    return ['MACINTOSH', ''];
  }
  return platform.includes('Linux') ? ['LINUX', ''] : undefined;
}

/** The name under which the version was sold; its internal number differs. */
function windowsVersion(userAgent: string): string {
  const [, major = '', minor] = userAgent.match(/Windows NT (\d+)\.(\d+)/) ?? [];

  if (major !== '6') {
    return major;
  }
  return ['', '7'][Number(minor)] ?? '8';
}

function describeSystem(key: OSKey, versionStr: string): OperatingSystem {
  return {
    OS,
    name: OS[key],
    versionStr,
    version: toNumber(versionStr),
    [key.toLowerCase()]: true,
  };
}

// browser

/** The first match counts, since most browsers also name those that they want to be taken for. */
const BROWSERS: readonly [BrowserKey, RegExp][] = [
  ['INTERNET_EXPLORER', /(?:MSIE |Trident\/.*rv:)(\d+\.\d+)/],
  ['EDGE', /Edge\/(\d+\.\d+)/],
  ['FIREFOX', /(?:Firefox|FxiOS)\/(\d+\.\d+)/],
  ['CHROME', /(?:Chrome|CriOS)\/(\d+\.\d+)/],
  ['ANDROID', /Android.*Version\/(\d+\.\d+)/],
  ['SAFARI', /Version\/(\d+\.\d+).*Safari/],
];

function browserName(
  userAgent: string,
  os: OperatingSystem,
): [key?: BrowserKey, versionStr?: string] {
  for (const [key, pattern] of BROWSERS) {
    const match = userAgent.match(pattern);
    if (match) {
      return [key, match[1]];
    }
  }
  // apps show pages with the system's own browser, which then leaves out its name
  return os.ios ? ['SAFARI', os.versionStr] : [];
}

function toNumber(version: string): number {
  return version ? Number.parseFloat(version) : -1;
}

export default detect;
