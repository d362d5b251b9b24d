/** A tap on a label of a select brings it the focus, as it does by itself for an input element. */
import type { Control } from '../../ui/core/Control.ts';

export class SelectLabels {
  private readonly select: Control;
  private labels: Control[] = [];

  constructor(select: Control) {
    this.select = select;
  }

  /** In place of the former ones. */
  listenTo(labels: Control[]): void {
    for (const label of this.labels) {
      label.removeDelegate(this);
    }
    this.labels = labels;
    for (const label of labels) {
      label.addDelegate(this);
    }
  }

  /** Not where the user has selected the label's text. */
  ontap(): void {
    if (window.getSelection()?.type !== 'Range') {
      this.select.focus();
    }
  }
}

export default SelectLabels;
