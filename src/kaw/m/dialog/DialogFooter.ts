/** The toolbar that shows the buttons of a dialog, and which of them the user has pressed last. */
import type { Control } from '../../ui/core/Control.ts';
import type { EventDelegate } from '../../ui/core/Element.ts';
import { InvisibleText } from '../../ui/core/InvisibleText.ts';
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Keys from '../../ui/events/KeyCodeTable.ts';
import { AssociativeOverflowToolbar } from '../AssociativeOverflowToolbar.ts';
import { Button } from '../Button.ts';
import type { Dialog } from '../Dialog.ts';
import { ToolbarSpacer } from '../ToolbarSpacer.ts';

/**
 * Decides what stands at the foot of the dialog and remembers which of the begin and end buttons
 * was used last. `update()` brings both in line with the dialog: it moves the listeners to the
 * current begin and end button, then fills the toolbar, which is built once, when buttons first
 * need it. `get()` only reads that state, so the toolbar appears there after an `update()` with
 * buttons. Nothing in here sets `closeTrigger` back to null.
 */
export class DialogFooter {
  /** The begin or the end button, when one of them has been used since the dialog opened. */
  closeTrigger: Button | null = null;

  private readonly dialog: Dialog;
  private own: { toolbar: AssociativeOverflowToolbar; spacer: ToolbarSpacer } | undefined;
  private watched: Button[] = [];
  private readonly delegate: EventDelegate;

  constructor(dialog: Dialog) {
    this.dialog = dialog;
    const footer = this;
    // `this` is the pressed button, because `watch` passes it along with the delegate. Escape is
    // left out since it does not press the button that has the focus; other keys count, even Tab.
    function record(this: Button, event: ControlEvent): void {
      if (event.which !== Keys.ESCAPE) {
        footer.closeTrigger = this;
      }
    }
    this.delegate = { ontap: record, onkeydown: record, onkeyup: record, canSkipRendering: true };
  }

  /** The application's footer, else the toolbar if it has buttons to show. */
  get(): Control | undefined {
    const hasButtons = this.dialog.getButtons().length > 0;
    return this.dialog.getFooter() ?? (hasButtons ? this.own?.toolbar : undefined);
  }

  update(): void {
    const { dialog } = this;
    const buttons = dialog.getButtons();
    // Comes before the early return, so that the two buttons are also followed when the
    // application has its own footer.
    this.watch([dialog.getBeginButton(), dialog.getEndButton()].filter((button) => !!button));
    if (dialog.getFooter() || buttons.length === 0) {
      this.own?.toolbar.removeAllContent();
      return;
    }

    const { toolbar, spacer } = this.getOwn();
    const wanted = [spacer, ...buttons];
    const shown = toolbar.getContent();
    // Compares identity and order, so an unchanged toolbar is left alone. Spacer, A, B against
    // spacer, B, A differs at index 1 and is filled anew.
    if (
      shown.length !== wanted.length ||
      wanted.some((control, index) => control !== shown[index])
    ) {
      toolbar.removeAllContent();
      for (const control of wanted) {
        toolbar.addContent(control);
      }
    }
  }

  /** The one that confirms, if the user could press it. */
  findPositiveButton(): Button | undefined {
    // An application's footer hides the buttons, so only its content is searched, even if no
    // button in it qualifies.
    const candidates = this.dialog.getFooter()?.getContent() ?? this.dialog.getButtons();
    return candidates
      .filter((control) => control instanceof Button)
      .find(
        (button) => button._isPressable() && ['Accept', 'Emphasized'].includes(button.getType()),
      );
  }

  destroy(): void {
    this.watch([]);
  }

  /**
   * The old buttons must let go of the delegate before the list is replaced, or a button that was
   * swapped out would go on setting `closeTrigger`.
   */
  private watch(buttons: Button[]): void {
    for (const button of this.watched) {
      button.removeDelegate(this.delegate);
    }
    this.watched = buttons;
    for (const button of buttons) {
      button.addDelegate(this.delegate, true, button);
    }
  }

  private getOwn(): { toolbar: AssociativeOverflowToolbar; spacer: ToolbarSpacer } {
    if (!this.own) {
      const toolbar = new AssociativeOverflowToolbar(this.dialog.getId('footer'));
      const label = InvisibleText.getStaticId('kaw.m', 'ARIA_LABEL_TOOLBAR_FOOTER_ACTIONS');
      this.own = { toolbar, spacer: new ToolbarSpacer() };
      toolbar.addStyleClass('kawMTBNoBorders').addDependent(this.own.spacer);
      if (label) {
        toolbar.addAriaLabelledBy(label);
      }
      this.dialog.setAggregation('_toolbar', toolbar, true);
    }
    return this.own;
  }
}

export default DialogFooter;
