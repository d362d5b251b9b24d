/** Small functions that the graph and its elements share. */

let timer: ReturnType<typeof setTimeout> | null = null;

const Utils = {
  /** What precedes the name of a semantic colour in the class that colours a part of an element. */
  SEMANTIC_CLASS_NAME: {
    BACKGROUND: 'backgroundSemanticColor',
    BORDER: 'borderSemanticColor',
    TEXT: 'textSemanticColor',
    FILL: 'fillSemanticColor',
    STROKE: 'strokeSemanticColor',
  },

  find<Item>(
    list: Item[],
    accepts: (item: Item, index: number, list: Item[]) => unknown,
    receiver?: unknown,
  ): Item | undefined {
    return list.find(accepts, receiver);
  },

  /** A longer text loses its end, and says so. */
  trimText(text: string, maxLength: number): string {
    return text && text.length > maxLength ? `${text.slice(0, maxLength)} ... ` : text;
  },

  /**
   * Drops the calls that come within `interval` milliseconds after one that was let through. All
   * throttled functions wait for each other, so a function may be wrapped anew for each call.
   */
  throttle<Arguments extends unknown[]>(
    action: (...args: Arguments) => void,
    interval: number,
  ): (...args: Arguments) => void {
    return (...args) => {
      if (timer === null) {
        timer = setTimeout(() => {
          timer = null;
        }, interval);
        action(...args);
      }
    };
  },
};

export default Utils;
