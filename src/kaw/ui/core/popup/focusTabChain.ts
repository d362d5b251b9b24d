/**
 * Lets the Tab key go round inside a dialog. Two elements that show nothing stand before and after
 * everything else: who reaches one of them is sent on to the other end.
 */
import Log from '../../../base/Log.ts';
import type { Control } from '../Control.ts';
import { Element as ControlElement } from '../Element.ts';

export interface TabChainSettings {
  /** The focus event. */
  event: { target: { id?: string } };
  /** The control that owns the chain. */
  that: Control;
  $FocusablesContent: ArrayLike<HTMLElement> | null | undefined;
  $FocusablesFooter: ArrayLike<HTMLElement> | null | undefined;
  /** Ids of the elements before and after the chain. */
  firstFocusable: string;
  lastFocusable: string;
}

function focusTabChain(settings: TabChainSettings): void {
  const { event, that, $FocusablesContent: content, $FocusablesFooter: footer } = settings;
  if (!content || !footer || content.length + footer.length === 0) {
    return;
  }
  const log = (text: string) => Log.debug(text, '', that.getMetadata().getName());

  let target: HTMLElement;
  if (event.target.id === settings.firstFocusable) {
    log('First dummy focus element was focused');
    log(`Last ${footer.length > 0 ? 'footer' : 'content'} element will be focused`);
    target = footer.length > 0 ? footer[footer.length - 1] : content[content.length - 1];
  } else if (event.target.id === settings.lastFocusable) {
    log('Last dummy focus element was focues');
    log(`First ${content.length > 0 ? 'content' : 'footer'} element will be focused`);
    target = content.length > 0 ? content[0] : footer[0];
  } else {
    return;
  }

  setTimeout(() => {
    const control = ControlElement.getElementById(target.id);
    if (control) {
      log(`Focus will be handled by ${control.getMetadata().getName()}`);
      control.focus();
    } else {
      log('oFocusDomRef will be focused');
      target.focus();
    }
  }, 0);
}

export default focusTabChain;
