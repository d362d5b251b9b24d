/*
 * Writes the markup of a dialog through the render manager, from the opening tag to the closing
 * one. `render` puts the classes and accessibility state on the root and then writes the parts in
 * their order on screen: header, sub-header, content, footer. Two focus sentinels enclose these
 * parts, so whatever is to lie within the focus ring has to be written between them.
 */
import type { RendererInterface } from '../ui/core/rendering/RendererInterface.ts';
import type { Dialog } from './Dialog.ts';
import focusRing from './popup/focusRing.ts';
import renderBar from './popup/renderBar.ts';
import singleContent from './popup/singleContent.ts';
import getText from './shared/getText.ts';
import writeTooltip from './shared/writeTooltip.ts';

const DialogRenderer = {
  apiVersion: 2,

  render(rm: RendererInterface, dialog: Dialog): void {
    const state = dialog.getState();
    const isAlert = state === 'Error' || state === 'Warning';
    // An error or a warning overrides the role that is set on the dialog; the `role` property
    // counts only in the other states.
    const role = isAlert ? 'alertdialog' : dialog.getProperty('role');
    rm.openStart('div', dialog).class('kawMDialog').attr('tabindex', -1);
    rm.class(dialog.getType() === 'Message' ? 'kawMMessageDialog' : '');
    rm.class(state === 'None' ? '' : `kawMDialog${state}`);
    rm.class(singleContent.scrollsByItself(dialog.getContent()) ? 'kawMDialogFilled' : '');
    rm.accessibilityState(dialog, { role, modal: true });
    writeTooltip(rm, dialog);
    rm.openEnd();

    focusRing.renderSentinel(rm, dialog.getId('firstfe'));
    renderHeader(rm, dialog);
    renderBar(rm, dialog.getSubHeader(), 'subheader', 'kawMDialogSubHeader');
    renderContent(rm, dialog);
    renderBar(rm, dialog._footer.get(), 'footer', 'kawMDialogFooter');
    rm.renderControl(dialog.getAggregation('_valueState'));
    if (dialog.getResizable()) {
      rm.openStart('span', dialog.getId('resizeHandle')).class('kawMDialogResizeHandle');
      rm.openEnd().close('span');
    }
    focusRing.renderSentinel(rm, dialog.getId('lastfe'));
    rm.close('div');
  },
};

/** The header takes the focus where arrow keys can move the dialog or change its size. */
function renderHeader(rm: RendererInterface, dialog: Dialog): void {
  // Without a header control nothing is written, not even the hint, so the dialog then has no tab
  // stop here.
  const header = dialog._header.get();
  if (!header) {
    return;
  }
  const hintId = dialog.getId('ariaDescribedbyText');
  const abilities = [dialog.getDraggable() && 'DRAGGABLE', dialog.getResizable() && 'RESIZABLE'];
  // Becomes the end of a text key: draggable alone gives "DRAGGABLE", both give
  // "DRAGGABLE_RESIZABLE", and neither gives an empty string, which leaves out the tab stop and
  // the hint.
  const hint = abilities.filter(Boolean).join('_');

  rm.openStart('div').class('kawMDialogHeader').openEnd();
  rm.openStart('div', dialog.getId('titleGroup')).class('kawMDialogTitleGroup');
  if (hint) {
    rm.attr('tabindex', 0).accessibilityState({ role: 'group', describedby: hintId });
  }
  rm.openEnd();
  renderBar(rm, header, 'header', 'kawMDialogTitleBar');
  if (hint) {
    // `describedby` above names this id, so the attribute and this span must stay under the same
    // condition.
    rm.openStart('span', hintId).class('kawUiInvisibleText').openEnd();
    rm.text(getText(`DIALOG_HEADER_ARIA_DESCRIBEDBY_${hint}`)).close('span');
  }
  rm.close('div').close('div');
}

function renderContent(rm: RendererInterface, dialog: Dialog): void {
  rm.openStart('section', dialog.getId('cont')).class('kawMDialogSection').openEnd();
  rm.openStart('div', dialog.getId('scroll')).class('kawMDialogScroll').openEnd();
  rm.openStart('div', dialog.getId('scrollCont')).class('kawMDialogScrollCont').openEnd();
  for (const control of dialog.getContent()) {
    rm.renderControl(control);
  }
  rm.close('div').close('div').close('section');
}

export default DialogRenderer;
