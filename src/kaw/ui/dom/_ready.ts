let ready: Promise<void> | undefined;

/** Resolves once the content of the document has been loaded. */
function whenReady(): Promise<void> {
  ready ??= new Promise((resolve) => {
    if (document.readyState === 'loading') {
      document.addEventListener('DOMContentLoaded', () => resolve(), { once: true });
    } else {
      resolve();
    }
  });
  return ready;
}

export default whenReady;
