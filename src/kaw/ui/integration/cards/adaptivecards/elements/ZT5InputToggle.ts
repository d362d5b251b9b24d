/*
 * Draws a toggle as a single check box and translates its state into `valueOn` or `valueOff`.
 * Before rendering the value is undefined, not `valueOff`.
 */
import AdaptiveCards from '../../../thirdparty/adaptivecards.ts';
import overwrites from '../overwrites/inputsGeneralOverwrites.ts';

/** "Input.Toggle". */
export class ZT5InputToggle extends AdaptiveCards.ToggleInput {
  static {
    overwrites.install(this, 'aria-labelledby');
  }

  private box?: HTMLElementTagNameMap['zt5-checkbox'];

  override get value(): string | undefined {
    return this.box && (this.box.checked ? this.valueOn : this.valueOff);
  }

  override focus(): void {
    this.box?.focus();
  }

  override isDirty(): boolean {
    // The rendering here replaces that of ToggleInput without calling it, so the test comes from
    // the base class Input instead.
    return AdaptiveCards.Input.prototype.isDirty.call(this);
  }

  protected override internalRender(): HTMLElement {
    const box = (this.box = document.createElement('zt5-checkbox'));

    box.text = this.title ?? '';
    box.wrappingType = this.wrap ? 'Normal' : 'None';
    box.checked = this.defaultValue === this.valueOn;
    return overwrites.connect(this, box, 'change');
  }
}

export default ZT5InputToggle;
