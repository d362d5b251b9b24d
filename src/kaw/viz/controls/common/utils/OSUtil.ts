/** Tests of the browser that the controls run in. */
const OSUtil = {
  isWebkit: (): boolean => hasStyle('WebkitBoxAlign'),
  isIE: (): boolean => 'XDomainRequest' in window,
  isChrome: (): boolean => 'chrome' in window,
  isFirefox: (): boolean => hasStyle('MozBoxAlign') && navigator.product === 'Gecko',
  isJavaFx: (): boolean => /javafx\//i.test(navigator.userAgent),
  // Chrome has the WebKit style as well, so it has to be ruled out by its global.
  isSafari: (): boolean => OSUtil.isWebkit() && !OSUtil.isChrome(),
  isSafariMobile: (): boolean => 'standalone' in navigator && OSUtil.isSafari(),
};

function hasStyle(name: string): boolean {
  // Reads the document on each call, so that loading the module needs no browser.
  return name in document.documentElement.style;
}

export default OSUtil;
