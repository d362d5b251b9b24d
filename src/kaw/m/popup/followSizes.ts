import Reference from '../../ui/core/popup/Reference.ts';

/** Calls back after the sizes have changed, and once at first, until the returned function is called. */
function followSizes(elements: unknown[], onChange: () => void): () => void {
  let timer: number | undefined;
  const observer = new ResizeObserver(() => {
    window.clearTimeout(timer);
    timer = window.setTimeout(onChange, 0);
  });
  for (const element of elements.filter(Reference.isElement)) {
    observer.observe(element);
  }
  return () => {
    observer.disconnect();
    window.clearTimeout(timer);
  };
}

export default followSizes;
