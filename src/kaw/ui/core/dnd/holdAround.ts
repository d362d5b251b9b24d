import type { ControlEvent } from '../../events/ControlEvent.ts';

const DRAGGABLE = '[draggable="true"]';
const FIELDS = 'input, textarea, [contenteditable="true"]';
const HANDLES = '[role="slider"], [role="switch"]';

let held: Element[] = [];

/**
 * In a field the mouse marks a text, and on a slider it moves the handle: what is around them can't be
 * dragged until the key of the mouse is up again.
 */
function holdAround({ target, srcControl }: ControlEvent): void {
  release();
  if (target.matches(FIELDS) || hasHandle(srcControl?.getDomRef())) {
    let around = target.closest(DRAGGABLE);
    while (around) {
      held.push(around);
      around.setAttribute('draggable', 'false');
      around = around.closest(DRAGGABLE);
    }
    document.addEventListener('mouseup', release, { capture: true, once: true });
  }
}

export default holdAround;

function release(): void {
  for (const element of held) {
    element.setAttribute('draggable', 'true');
  }
  held = [];
}

function hasHandle(control: Element | null | undefined): boolean {
  return (
    !!control &&
    !control.matches(DRAGGABLE) &&
    (control.matches(HANDLES) || !!control.querySelector(HANDLES))
  );
}
