export interface ScrollbarSize {
  width: number;
  height: number;
}

const DEFAULT_KEY = '#DEFAULT';

/** Known sizes by style class. A size of 0 only says that there is no layout yet: it isn't kept. */
const sizes = new Map<string, ScrollbarSize>();

/**
 * The space that scroll bars take, in pixels. They may look different inside a style class. With
 * `force` the size is measured afresh.
 */
function getScrollbarSize(styleClass?: string | null, force?: boolean): ScrollbarSize;
function getScrollbarSize(force: boolean): ScrollbarSize;
function getScrollbarSize(first?: string | boolean | null, force?: boolean): ScrollbarSize {
  if (typeof first === 'boolean') {
    return getScrollbarSize(null, first);
  }

  const key = first || DEFAULT_KEY;
  if (force) {
    if (first) {
      sizes.delete(key);
    } else {
      sizes.clear();
    }
  }

  const known = sizes.get(key);
  if (known) {
    return known;
  }
  if (!document.body) {
    return { width: 0, height: 0 };
  }

  const size = measure(first);
  if (size.width && size.height) {
    sizes.set(key, size);
  }
  return size;
}

function measure(styleClass: string | null | undefined): ScrollbarSize {
  const outer = document.createElement('div');
  Object.assign(outer.style, {
    visibility: 'hidden',
    height: '0',
    width: '0',
    overflow: 'hidden',
  });
  if (styleClass) {
    outer.className = styleClass;
  }
  const inner = document.createElement('div');
  inner.style.cssText =
    'visibility:visible;position:absolute;height:100px;width:100px;overflow:scroll;opacity:0;';
  outer.append(inner);

  document.body.prepend(outer);
  const size = {
    width: inner.offsetWidth - inner.scrollWidth,
    height: inner.offsetHeight - inner.scrollHeight,
  };
  outer.remove();
  return size;
}

export default getScrollbarSize;
