/** Calls where the pointer goes, wherever that is, until it is lifted. The answer ends it before. */
function followPointer(move: (event: MouseEvent) => void, end?: () => void): () => void {
  const stop = () => {
    window.removeEventListener('pointermove', move);
    for (const type of ENDS) {
      window.removeEventListener(type, finish);
    }
  };
  const finish = () => {
    stop();
    end?.();
  };

  window.addEventListener('pointermove', move);
  for (const type of ENDS) {
    window.addEventListener(type, finish);
  }
  return stop;
}

const ENDS = ['pointerup', 'pointercancel'];

export default followPointer;
