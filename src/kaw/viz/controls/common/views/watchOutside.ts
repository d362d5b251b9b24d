/**
 * Closes a pop-up at a press outside it, before the press reaches its target, and when the window loses
 * the focus. Answers how to stop watching.
 */
function watchOutside(isInside: (target: Node) => boolean, close: () => void): () => void {
  const onPress = ({ target }: MouseEvent) => {
    if (!isInside(target as Node)) {
      close();
    }
  };
  document.addEventListener('mousedown', onPress, true);
  window.addEventListener('blur', close);
  return () => {
    document.removeEventListener('mousedown', onPress, true);
    window.removeEventListener('blur', close);
  };
}

export default watchOutside;
