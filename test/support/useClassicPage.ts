import { beforeEach, vi } from 'vitest';
import startEngine from '../../src/kaw/viz/classic/startEngine.ts';
import installTextMeasuring from '../../src/kaw/viz/host/installTextMeasuring.ts';

/**
 * Gives each test of the file the classic engine, time that only the test moves, and an element for its
 * charts.
 */
export function useClassicPage(): { container: HTMLElement } {
  const page = { container: document.body };

  beforeEach(() => {
    vi.useFakeTimers();
    startEngine();
    installTextMeasuring();
    page.container = document.body.appendChild(document.createElement('div'));
    return () => {
      vi.runAllTimers();
      vi.useRealTimers();
      page.container.remove();
    };
  });
  return page;
}
