import jQuery from '../../../../ui/dom/jQuery.ts';
import holdTab from './holdTab.ts';

interface Modal {
  dialog$: JQuery<HTMLElement>;
  /** Keeps the mouse from the page below. */
  blockLayer$: JQuery<HTMLElement>;
  /** Told by Escape. */
  close(): void;
}

/** Lays a dialog over the page, which keeps the keyboard until it ends. Answers how to end it. */
function openModal({ dialog$, blockLayer$, close }: Modal): () => void {
  jQuery(document.body).append(blockLayer$, dialog$);
  // a press beside the dialog would take the focus from it, and Escape with that
  blockLayer$[0].onmousedown = (event) => event.preventDefault();
  const releaseTab = holdTab(dialog$[0], close);
  return () => {
    releaseTab();
    blockLayer$.detach();
    dialog$.detach();
  };
}

export default openModal;
