/*
 * Builds `ResizeObserver` and `IntersectionObserver` for one window, both calling back from queued
 * tasks. The first measures its targets after a resize of the window or a change of certain
 * attributes, and reports those whose size differs from the last one noted. The second reports
 * once for each call of `observe`, and its answer is whether the target is attached.
 */
import type { DocumentServices, DocumentWindow } from './services.ts';

/** Observers of sizes and visibility. Where nothing is laid out, what is attached is visible. */
export function createObservers(window: DocumentWindow, { queueTask }: DocumentServices) {
  class ResizeObserver {
    private readonly callback: ResizeObserverCallback;
    private readonly sizes = new Map<Element, string>();
    /**
     * The arrow looks up `check` only when a mutation comes; the field itself is assigned after
     * this one.
     */
    private readonly mutations = new window.MutationObserver(() => this.check());
    private isChecking = false;

    constructor(callback: ResizeObserverCallback) {
      this.callback = callback;
    }

    observe(target: Element): void {
      if (this.sizes.size === 0) {
        window.addEventListener('resize', this.check);
      }
      // Starting from zero makes the first check report any target that has a size, and stay
      // silent about one of 0 by 0. Observing a target again resets it.
      this.sizes.set(target, '0 0');
      this.mutations.observe(target, { attributeFilter: ['style', 'width', 'height'] });
      this.check();
    }

    unobserve(target: Element): void {
      // A mutation observer can't let go of a single target, so this one stays watched until the
      // last is gone. Its changes may cause a check, but no report.
      this.sizes.delete(target);
      if (this.sizes.size === 0) {
        this.disconnect();
      }
    }

    disconnect(): void {
      this.sizes.clear();
      this.mutations.disconnect();
      window.removeEventListener('resize', this.check);
    }

    /**
     * An arrow in a field is one function with a fixed `this`, which adding and removing the
     * listener both need. Triggers that come before the task runs share a single report.
     */
    private readonly check = (): void => {
      if (!this.isChecking) {
        this.isChecking = true;
        queueTask(() => {
          // Cleared before reporting, so that changes made by the callback can queue the next
          // check.
          this.isChecking = false;
          this.report();
        });
      }
    };

    private report(): void {
      const entries: any[] = [];
      // After a disconnect the map is empty, and a task still waiting calls nobody.
      for (const [target, last] of this.sizes) {
        const { width, height } = target.getBoundingClientRect();
        const size = `${width} ${height}`;
        if (size !== last) {
          this.sizes.set(target, size);
          // Content and border box share one size, as padding and borders aren't told apart.
          const box = [{ inlineSize: width, blockSize: height }];
          const contentRect = new window.DOMRect(0, 0, width, height);
          entries.push({ target, contentRect, contentBoxSize: box, borderBoxSize: box });
        }
      }
      if (entries.length > 0) {
        this.callback(entries, this as any);
      }
    }
  }

  class IntersectionObserver {
    private readonly callback: IntersectionObserverCallback;
    private readonly targets = new Set<Element>();

    constructor(callback: IntersectionObserverCallback) {
      this.callback = callback;
    }

    observe(target: Element): void {
      this.targets.add(target);
      queueTask(() => {
        // The target may have been dropped while the task was waiting.
        if (this.targets.has(target)) {
          const isIntersecting = target.isConnected;
          const intersectionRatio = isIntersecting ? 1 : 0;
          const boundingClientRect = target.getBoundingClientRect();
          const entry = { target, isIntersecting, intersectionRatio, boundingClientRect };
          this.callback([entry as IntersectionObserverEntry], this as any);
        }
      });
    }

    unobserve(target: Element): void {
      this.targets.delete(target);
    }

    disconnect(): void {
      this.targets.clear();
    }

    takeRecords(): [] {
      // Entries go straight to the callback, so none are ever pending.
      return [];
    }
  }

  return { ResizeObserver, IntersectionObserver };
}
