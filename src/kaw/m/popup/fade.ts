import animation from '../shared/animation.ts';

/**
 * Brings the root of a popup to an opacity, for as long as the theme lets that take. The change waits
 * for the next turn, since a transition needs a state to start from. Without animations it is at once.
 */
function fade(root: HTMLElement, opacity: 0 | 1, done: () => void): void {
  if (!animation.isOn()) {
    done();
    return;
  }
  root.style.opacity = String(1 - opacity);
  window.setTimeout(() => {
    root.style.opacity = String(opacity);
    animation.whenEnded(root, done);
  }, 0);
}

export default fade;
