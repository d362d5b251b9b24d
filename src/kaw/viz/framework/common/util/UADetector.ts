import globalSettings from '../../core/globalSettings.ts';

/** What the user agent says of the platform. */

interface Browser {
  identity: string;
  /** Finds the browser in the user agent's text; its group is the version. */
  pattern: RegExp;
}

// The first that matches counts: later ones are named by the earlier ones too.
const BROWSERS: readonly Browser[] = [
  { identity: 'IE', pattern: /(?:MSIE |Trident\/.*rv:)([^;) ]*)/ },
  { identity: 'Chrome', pattern: /(?:Chrome|CriOS)\/([^;) ]*)/ },
  { identity: 'Firefox', pattern: /Firefox\/([^;) ]*)/ },
  { identity: 'Safari', pattern: /Version\/([^;) ]*).*Safari/ },
];

let known: { agent: string; identity?: string; version?: string } | undefined;

const UADetector = {
  isIE: (): boolean => browser().identity === 'IE',
  isIE11: (): boolean => UADetector.isIE() && browser().version === '11.0',
  isFirefox: (): boolean => browser().identity === 'Firefox',
  isSafari: (): boolean => browser().identity === 'Safari',
  version: (): string | undefined => browser().version,

  isIOS: (): boolean => /iPhone|iPad|iPod/.test(browser().agent),
  isWindowsPhone: (): boolean => /Windows Phone/.test(browser().agent),
  isWindowsSurface: (): boolean => /Windows NT.*Touch/.test(browser().agent),

  /** Whether this is a phone or tablet. The global setting `treatAsMobile`, "on" or "off", overrules. */
  isMobile(): boolean {
    const setting = globalSettings.get('treatAsMobile');
    if (setting === 'on' || setting === 'off') {
      return setting === 'on';
    }
    return (
      /Android|Mobile/.test(browser().agent) || UADetector.isIOS() || UADetector.isWindowsSurface()
    );
  },
};

function browser(): NonNullable<typeof known> {
  const agent = navigator.userAgent;

  if (known?.agent !== agent) {
    const found = BROWSERS.find(({ pattern }) => pattern.test(agent));
    known = { agent, identity: found?.identity, version: found?.pattern.exec(agent)?.[1] };
  }
  return known;
}

export default UADetector;
