import Device from '../Device.ts';

/**
 * Whether the focus on an element brings an on-screen keyboard. It would cover a page or a dialog before
 * the user has read it.
 */
function opensKeyboard(element: Element | null | undefined): boolean {
  return !Device.system.desktop && !!element?.matches('input, textarea, select');
}

export default opensKeyboard;
