import PlainCssPlugin from '../../../viz/libs/CssPlugin.ts';

const POLL_TIME = 10;

/** The bundles' plug-in "css". It also serves a headless browser whose links do not report their load. */
export class CssPlugin extends PlainCssPlugin {
  static load(_name: string, _parent: unknown, done: (value: object) => void): void {
    done({});
  }

  protected override _append(link: HTMLLinkElement): void {
    super._append(link);
    if (!navigator.userAgent.includes('PhantomJS')) {
      return;
    }

    const timer = setInterval(() => {
      const sheet = Array.from(document.styleSheets).find(({ href }) => href === link.href);
      if (sheet || !link.onload) {
        clearInterval(timer);
      }
      if (sheet) {
        Object.defineProperty(link, 'sheet', { value: sheet });
        link.onload?.(new Event('load'));
      }
    }, POLL_TIME);
  }
}

export default CssPlugin;
