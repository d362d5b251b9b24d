/*
 * A number field that can be typed into or stepped by buttons, arrow keys and the wheel. All of
 * these end in setValue, which formats the value within the limits, shows it and tells the
 * listeners, while updateUI shows it silently. Holding a button or key repeats the step through
 * one timer, which _start sets going and _stop ends.
 */
import type { Label } from '../../../../m/Label.ts';
import { TextField } from '../../../../ui/commons/TextField.ts';
import CSSConst from '../../common/constants/CSSConst.ts';
import UIControl from '../../common/UIControl.ts';
import className from '../../common/utils/className.ts';
import createPart from '../../common/utils/createPart.ts';
import OwnedParts from '../utils/OwnedParts.ts';
import formatSpinValue, { type SpinLimits } from './formatSpinValue.ts';
import SpinEvent from './SpinEvent.ts';

interface Options extends Partial<SpinLimits> {
  step?: number;
  value?: string | number;
  /** It says what the number is. */
  label?: Label;
}

const { PROPERTYEDITOR_PREFIX: EDITOR } = CSSConst;
const SPIN = `${EDITOR}spin`;
const FIRST_DELAY = 500;
const LEAST_DELAY = 20;
const ARROWS: Readonly<Record<string, number>> = { ArrowUp: 1, ArrowDown: -1 };

/** A field for a number, which buttons, arrow keys and the mouse wheel step up and down. */
export class Spin extends UIControl<SpinEvent> {
  static {
    className(this, 'kaw.viz.controls.propertyeditor.spin.Spin');
  }

  private readonly _options: SpinLimits & { step: number };
  private readonly _parts = new OwnedParts();
  private readonly _field: TextField;
  private _timer: ReturnType<typeof setTimeout> | undefined;
  private _delay = 0;

  constructor(element: HTMLElement | JQuery<HTMLElement>, options: Options = {}) {
    super(element);
    const { value = 0, label, ...limits } = options;
    this._options = { step: 1, decimals: 0, ...limits };
    // The first value is shown as given; formatting begins with the first change.
    this._field = new TextField({ width: '100%', value: String(value) });
    label?.setLabelFor(this._field);
    // Typed text takes the same way as a step, so it is formatted and announced too.
    this._field.attachChange(() => this.setValue(this._field.getValue()));
    this._build();
  }

  getValue(): string {
    return this._field.getValue();
  }

  setValue(value: unknown): void {
    const text = this._show(value);
    // When formatting leaves an empty text, the field shows it but no event goes out.
    if (text) {
      this._dispatchEvent(new SpinEvent(SpinEvent.CHANGED, this, { value: text }));
    }
  }

  /** Shows the value without telling of it. */
  updateUI(value: unknown): void {
    this._show(value);
  }

  override destroy(): void {
    // The timer has to end first, or a pending step would still run on the destroyed control.
    this._stop();
    this._parts.destroy();
    super.destroy();
  }

  private _show(value: unknown): string {
    const text = formatSpinValue(value, this._options);
    this._field.setValue(text);
    return text;
  }

  private _build(): void {
    const spin$ = createPart(SPIN).appendTo(this._dom$);
    const input$ = createPart(`${SPIN}-input`).appendTo(spin$);
    this._parts.place(this._field, input$);
    // A held key sends keydown again and again; _start ignores the repeats while its timer runs.
    // Other keys have no entry in ARROWS and do nothing.
    input$.on('keydown', ({ key }) => ARROWS[key!] && this._start(ARROWS[key!]));
    input$.on('keyup', () => this._stop());
    input$.on('keypress', (event) => this._filterKey(event));
    input$.on('wheel', (event) => this._turn(event.originalEvent as WheelEvent));

    for (const [name, direction] of Object.entries({ up: 1, down: -1 })) {
      const button$ = createPart(`${SPIN}-${name}Button`).appendTo(spin$);
      createPart(`${EDITOR}icon`).addClass(`${SPIN}-${name}Button-content`).appendTo(button$);
      button$.on('mousedown', (event) => {
        // Keeps the press from moving the focus or selecting text.
        event.preventDefault();
        this._start(direction);
      });
      // Leaving counts as letting go, because a mouseup outside the button would not reach it and
      // the steps would go on.
      button$.on('mouseup mouseleave', () => this._stop());
    }
  }

  /** Steps at once, and then faster and faster until it is stopped. */
  private _start(direction: number): void {
    if (this._timer === undefined) {
      this._delay = FIRST_DELAY;
      this._step(direction);
    }
  }

  private _step(direction: number): void {
    // An empty or unreadable field counts as 0, so the first step up from it gives one step.
    this.setValue((Number(this.getValue()) || 0) + direction * this._options.step);
    if (!this._dom) {
      return; // a listener has closed the editor
    }
    // The delay shrinks before it is used: the first repeat comes after 400 ms, then 320, 256, 204
    // and so on, down to 20.
    this._delay = Math.max(LEAST_DELAY, Math.floor(this._delay * 0.8));
    this._timer = setTimeout(() => this._step(direction), this._delay);
  }

  private _stop(): void {
    clearTimeout(this._timer);
    this._timer = undefined;
  }

  /** Only over the field itself, where the page does not scroll meanwhile. */
  private _turn(event: WheelEvent): void {
    if ((event.target as Element).tagName === 'INPUT') {
      event.preventDefault();
      // Starting and stopping at once makes a single step for each turn of the wheel, upwards when
      // deltaY is negative.
      this._start(event.deltaY < 0 ? 1 : -1);
      this._stop();
    }
  }

  /** The field itself takes what is in it when Enter is pressed. */
  private _filterKey(event: JQuery.KeyPressEvent): void {
    // Without a minimum, negative numbers are possible, so -1 stands in to let the minus sign
    // through.
    const { min = -1, decimals } = this._options;
    const { key, altKey, ctrlKey, metaKey } = event;
    const isPart =
      /^(\d|Enter)$/.test(key) || (key === '-' && min < 0) || (key === '.' && decimals > 0);

    // Combinations with Alt, Ctrl or Meta pass, so that shortcuts such as copying still work.
    if (!isPart && !altKey && !ctrlKey && !metaKey) {
      event.preventDefault();
    }
  }
}
export default Spin;
