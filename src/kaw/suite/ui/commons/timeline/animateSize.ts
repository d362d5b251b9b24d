import animation from '../../../../m/shared/animation.ts';

export interface SizeChange {
  dimension: 'width' | 'height';
  /** In pixels. */
  from: number;
  to: number;
  /** In milliseconds. */
  duration: number;
}

/** Lets an element grow or shrink, and then leaves its size to its content again. Where no size is known, it ends at once. */
function animateSize(element: HTMLElement, change: SizeChange, done: () => void): void {
  const { dimension, from, to, duration } = change;
  if (from === to) {
    done();
    return;
  }
  const { style } = element;

  Object.assign(style, { [dimension]: `${from}px`, overflow: 'hidden' });
  // a transition starts from the size that was last measured
  element.getBoundingClientRect();
  Object.assign(style, { [dimension]: `${to}px`, transitionDuration: `${duration}ms` });
  animation.whenEnded(element, () => {
    Object.assign(style, { [dimension]: '', overflow: '', transitionDuration: '' });
    done();
  });
}

export default animateSize;
