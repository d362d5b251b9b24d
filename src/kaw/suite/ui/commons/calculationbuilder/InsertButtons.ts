/*
 * Opens the insert button of a delimiter after a short rest of the pointer, and closes it when the
 * pointer leaves. A press opens the strip's dialog for the position in the delimiter's index
 * attribute. One timer serves all delimiters, so a new one cancels the one before.
 */
import type { ControlEvent } from '../../../../ui/events/ControlEvent.ts';
import type { CalculationBuilderExpression } from '../CalculationBuilderExpression.ts';

const DELIMITER = '.kawCalculationBuilderDelimiter';
const BUTTON = '.kawCalculationBuilderDelimiterNewButton';
/** The delimiter whose button shows; its neighbours make room for it. */
const OPEN_CLASS = 'kawCalculationBuilderDelimiterOpen';
const DELAY = 400;

/** The button between two tiles, which shows when the pointer rests there. */
export class InsertButtons {
  readonly #strip: CalculationBuilderExpression;
  #timer: number | undefined;

  constructor(strip: CalculationBuilderExpression) {
    this.#strip = strip;
  }

  enter({ target }: ControlEvent): void {
    const delimiter = target.closest(DELIMITER);
    if (delimiter && !delimiter.classList.contains(OPEN_CLASS) && this.#isFree()) {
      window.clearTimeout(this.#timer);
      this.#timer = window.setTimeout(() => delimiter.classList.add(OPEN_CLASS), DELAY);
    }
  }

  leave({ target, relatedTarget }: ControlEvent): void {
    const delimiter = target.closest(DELIMITER);
    // Moving between elements inside the same delimiter is not leaving it.
    if (delimiter && !delimiter.contains(relatedTarget as Node | null) && this.#isFree()) {
      this.reset();
    }
  }

  press({ target }: ControlEvent): void {
    const button = target.closest<HTMLElement>(BUTTON);
    if (button && this.#isFree()) {
      const delimiter = button.closest(DELIMITER)!;
      // The class is added at once below, so a waiting timer has nothing left to do.
      window.clearTimeout(this.#timer);
      this.#strip._deselect();
      delimiter.classList.add(OPEN_CLASS);
      this.#strip._openDialog({ opener: button, index: Number(delimiter.getAttribute('index')) });
    }
  }

  reset(): void {
    window.clearTimeout(this.#timer);
    for (const delimiter of this.#strip._getDelimiters()) {
      delimiter.classList.remove(OPEN_CLASS);
    }
  }

  /**
   * While the popover is open, leaving the delimiter does not close its button; ItemPopover calls
   * reset after it has closed.
   */
  #isFree(): boolean {
    const strip = this.#strip;
    return !strip._isReadOnly() && !strip._bDragging && !strip._popover.isOpen();
  }
}

export default InsertButtons;
