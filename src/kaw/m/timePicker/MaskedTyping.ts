/** Takes the keys of a time picker through its mask, where it has one. */
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Keys from '../../ui/events/KeyCodeTable.ts';
import type { TimePicker } from '../TimePicker.ts';
import { type MaskState, TimeMask } from './TimeMask.ts';

/** What people write beside a time, and what says nothing more: "14:30 Uhr", "kl. 14:30", "14.30 hod.", "14.30 น." */
const CLOCK_WORDS =
  /(^|[\s\d])(?:um|uhr|uur|alle|ore|à|heures?|kl|klo|pukul|hod|hodin|godz|saat|hrs|เวลา|น|h)(?!\p{L})\.?/giu;

/** Spreadsheets copy a quarter past eight as "08:15:00". */
const NO_SECONDS = /^(\d+:\d\d):00(?!\d)/;

export class MaskedTyping {
  private readonly field: TimePicker;
  private mask: TimeMask | undefined;
  /** The text before the next change by the user. */
  private shown = '';
  /** Keys, or words of an input method, without any other editing between them: where they began, and what they have led to. */
  private run: { from: MaskState; typed: string; result: MaskState } | undefined;
  /** Whether a zero at the beginning was put there by the mask, and neither typed nor there before. */
  private hasOwnZero = false;
  /** The last key was a letter without a place, and the letters that follow belong to its word. */
  private isInOtherWord = false;
  /** The last change was by Backspace or Delete. */
  private isCut = false;

  constructor(field: TimePicker) {
    this.field = field;
  }

  getMask(): TimeMask | undefined {
    const { field } = this;
    if (!field._isMaskEnabled()) {
      return undefined;
    }
    const formatter = field._getFormatter(true);
    const symbol = field.getPlaceholderSymbol().charAt(0) || '_';
    if (this.mask?.formatter !== formatter || this.mask.symbol !== symbol) {
      this.mask = new TimeMask(formatter, symbol);
    }
    return this.mask;
  }

  /** The text in the input; a mask with nothing typed is none. */
  getText(): string {
    const text = this.field.getDOMValue();
    return text === this.getMask()?.blank ? '' : text;
  }

  /** An empty field shows the mask while it has the focus. */
  onFocus(): void {
    const mask = this.getMask();
    if (mask && this.field._isChangeable() && !this.field.getDOMValue()) {
      const caret = mask.nextEditable(0);
      this.field.setDOMValue(mask.blank);
      this.field.selectText(caret, caret);
    }
  }

  /** What the text tells when the user leaves it. */
  finish(text: string): string {
    return this.getMask()?.finish(text, this.isCut) ?? text;
  }

  onBlur(): void {
    this.run = undefined;
    this.hasOwnZero = false;
    this.isInOtherWord = false;
    this.field.setDOMValue(this.getText());
  }

  /** Whoever has written the text. */
  noteShown(): void {
    this.shown = this.field.getDOMValue();
  }

  onKeyDown(event: ControlEvent): void {
    if (event.keyCode === Keys.BACKSPACE || event.keyCode === Keys.DELETE) {
      const key = event.keyCode === Keys.DELETE ? 'delete' : 'backspace';
      this.run = undefined;
      this.isCut = true;
      this.edit(event, (mask, state) => {
        const left = mask.revert(state, key);
        const isOwnZeroLeft = this.hasOwnZero && left.text.startsWith(`0${mask.symbol}`);
        return isOwnZeroLeft ? mask.revert({ ...left, start: 0, end: 1 }, key) : left;
      });
    }
  }

  onKeyPress(event: ControlEvent): void {
    const { key, ctrlKey, metaKey } = event;
    if (key?.length === 1 && !ctrlKey && !metaKey) {
      this.edit(event, (mask, state) => this.type(mask, state, key));
    }
  }

  /** Afterwards the text alone would not tell what was pasted where: the two may share digits. */
  onPaste(event: ControlEvent): void {
    const copied = (event.originalEvent as ClipboardEvent).clipboardData?.getData('text');
    const pasted = copied && this.clean(copied);
    if (pasted) {
      this.edit(
        event,
        (mask, state) =>
          readWhole(mask, pasted) ?? this.type(mask, state, pasted) ?? keepUnread(copied),
      );
    }
  }

  /** The browser has changed the text: by cutting, dropping, undoing, or for an input method. */
  onInput({ originalEvent }: ControlEvent): void {
    const { field } = this;
    const mask = field.isComposingCharacter() ? undefined : this.getMask();
    const text = field.getDOMValue();
    const caret = field.getFocusInfo().selectionEnd;
    const { data } = originalEvent as InputEvent;
    if (!mask || text === this.shown) {
      return;
    }
    const blank = { text: mask.blank, start: 0, end: 0 };
    const isInShape = mask.hasShape(this.shown) && this.shown !== mask.blank;
    const { inserted, ...replaced } = findChange(this.shown, text, caret, data);
    const before = isInShape ? { text: this.shown, ...replaced } : blank;
    if (!inserted) {
      this.write(mask.revert(before, 'delete'));
      return;
    }
    // a whole time takes the place of all that was there
    const told = isLong(inserted) ? [...(data ? [] : [text.slice(0, caret)]), inserted] : [];
    const whole = told.map((each) => readWhole(mask, this.clean(each))).find(Boolean);
    const typed = told.length ? this.clean(inserted) : inserted;
    const next = isInShape && whole ? whole : this.type(mask, before, typed);
    this.write(next ?? whole ?? keepUnread(told[0]) ?? before);
  }

  /** A pasted or dictated time, without what says nothing more. */
  private clean(text: string): string {
    // without its word, "14–15 Uhr" would be a quarter past two
    const isSpan = /[-–—]\s*\d/.test(text);
    const time = isSpan ? text : text.replace(CLOCK_WORDS, '$1 ').trim();
    const hasSeconds = this.field._getPattern(true).includes('s');
    return hasSeconds ? time : time.replace(NO_SECONDS, '$1');
  }

  private type(mask: TimeMask, state: MaskState, key: string): MaskState | undefined {
    const { run } = this;
    const isLetter = /^\p{L}$/u.test(key);
    if (isLetter && this.isInOtherWord) {
      return undefined;
    }
    const isContinued =
      run &&
      state.start === state.end &&
      state.end === run.result.start &&
      state.text === run.result.text;
    // a click beside the text leaves the caret behind it, where no digit has a place: a new time begins
    const isAnew = state.start === mask.blank.length && mask.isFull(state) && /\p{Nd}/u.test(key);
    const begin = isAnew ? { ...state, start: 0 } : state;
    const from = isContinued ? run.from : begin;
    const typed = isContinued ? run.typed + key : key;
    if (from.start === 0) {
      this.hasOwnZero = !typed.startsWith('0');
    }
    const result = mask.type(from, typed, this.hasOwnZero);
    this.run = result ? { from, typed, result } : run;
    this.isInOtherWord = isLetter && !result;
    this.isCut &&= !result;
    return result;
  }

  private write({ text, start, end }: MaskState): void {
    this.field.setDOMValue(text);
    this.field.selectText(start, end);
  }

  private edit(
    event: ControlEvent,
    change: (mask: TimeMask, state: MaskState) => MaskState | undefined,
  ): void {
    const { field } = this;
    const mask = field._isChangeable() ? this.getMask() : undefined;
    if (!mask) {
      return;
    }
    event.preventDefault();
    const state = change(mask, this.readState(mask));
    if (state) {
      field._noteTyping();
      this.write(state);
      field._checkLiveChange();
    }
  }

  /** A text that was pasted or set by code may have to be brought into the mask's shape first. */
  private readState(mask: TimeMask): MaskState {
    const { field } = this;
    const shown = field.getDOMValue();
    const { selectionStart: start, selectionEnd: end } = field.getFocusInfo();
    // a click into an empty field leaves the caret behind the mask, where no key would count
    if (shown === mask.blank && start === shown.length) {
      return { text: shown, start: 0, end: 0 };
    }
    if (mask.hasShape(shown)) {
      return { text: shown, start, end };
    }
    const time = field._read(shown, true);
    if (!time) {
      return { text: mask.blank, start: 0, end: 0 };
    }
    const text = field._write(time, true);
    const moved = (position: number) =>
      position && Math.max(0, position + text.length - shown.length);
    return { text, start: moved(start), end: moved(end) };
  }
}

export default MaskedTyping;

/** Two digits are one number of a time, though the mask could make a whole one of them. */
const isLong = (text: string): boolean => text.length > 2;

function readWhole(mask: TimeMask, text: string): MaskState | undefined {
  if (!isLong(text)) {
    return undefined;
  }
  const state = mask.type({ text: mask.blank, start: 0, end: 0 }, text);
  return state && mask.isFull(state) ? state : undefined;
}

/** A text with a number that the mask can't read, as "14–15 Uhr", stays in view and is refused: its user takes it for entered. */
function keepUnread(text = ''): MaskState | undefined {
  const end = text.length;
  return isLong(text) && /\p{Nd}/u.test(text) ? { text, start: end, end } : undefined;
}

/**
 * What of a text was replaced, and by what. The caret stands behind the new part. Where the browser doesn't
 * tell that, only 4:15 seems to be new of 14:15 over 10:00.
 */
function findChange(before: string, after: string, caret: number, data?: string | null) {
  const rest = after.slice(caret);
  const end = before.endsWith(rest) ? before.length - rest.length : before.length;
  if (data && after.slice(0, caret).endsWith(data)) {
    return { start: caret - data.length, end, inserted: data };
  }
  let start = 0;
  while (start < Math.min(end, caret) && before[start] === after[start]) {
    start += 1;
  }
  return { start, end, inserted: after.slice(start, caret) };
}
