import type { DocumentWindow } from './services.ts';

/** Without layout, the text that an element shows is the text that it holds. */
export function installInnerText({ HTMLElement }: DocumentWindow): void {
  Object.defineProperty(HTMLElement.prototype, 'innerText', {
    configurable: true,
    get(this: HTMLElement) {
      return this.textContent;
    },
    set(this: HTMLElement, text: string) {
      this.textContent = text;
    },
  });
}
