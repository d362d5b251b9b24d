import type { DocumentServices, DocumentWindow } from './services.ts';
import type { Transport } from './transport.ts';

/**
 * Loads and runs the script files that code puts into the document. Scripts that come as markup
 * never run, as in a browser.
 */
export function installScripts(
  window: DocumentWindow,
  { runScript }: DocumentServices,
  { send }: Transport,
): void {
  const { document } = window;
  const { createElement } = document;
  const waiting = new Set<Element>();

  document.createElement = function (this: Document, ...args: [string]) {
    const element = createElement.apply(this, args);
    if (element.localName === 'script') {
      waiting.add(element);
      // only while a script waits, since watching taxes every change of the document
      observer.observe(document, { childList: true, subtree: true });
    }
    return element;
  } as typeof createElement;

  async function load(script: HTMLScriptElement): Promise<void> {
    waiting.delete(script);
    if (waiting.size === 0) {
      observer.disconnect();
    }
    try {
      const response = await send({ method: 'GET', url: script.src, headers: {}, body: null });
      // where no server has answered, the app's service says 0
      if (response.status === 0 || response.status >= 400) {
        throw new Error(`${script.src} answered ${response.status}`);
      }
      runScript(new window.TextDecoder().decode(response.body), script.src);
    } catch {
      script.dispatchEvent(new window.Event('error'));
      return;
    }
    script.dispatchEvent(new window.Event('load'));
  }

  const observer = new window.MutationObserver((records) => {
    for (const node of records.flatMap(({ addedNodes }) => [...addedNodes])) {
      if (node instanceof window.Element) {
        const scripts = [node, ...node.getElementsByTagName('script')] as HTMLScriptElement[];
        scripts.filter((script) => waiting.has(script) && script.src).forEach(load);
      }
    }
  });
}
