import Device from '../../ui/Device.ts';

/** Closes the on-screen keyboard, by taking the focus from the field that has opened it. */
function closeKeyboard(): void {
  const focused = document.activeElement;
  if (!Device.system.desktop && focused?.matches('input, textarea')) {
    (focused as HTMLElement).blur();
  }
}

export default closeKeyboard;
