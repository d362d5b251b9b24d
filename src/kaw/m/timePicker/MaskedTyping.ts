/** Takes the keys of a time picker through its mask, where it has one. */
import type { ControlEvent } from '../../ui/events/ControlEvent.ts';
import Keys from '../../ui/events/KeyCodeTable.ts';
import type { TimePicker } from '../TimePicker.ts';
import { type MaskState, TimeMask } from './TimeMask.ts';

/** What people write beside a time, and what says nothing more: "14:30 Uhr", "kl. 14:30", "14.30 hod." */
const CLOCK_WORDS = /(^|[\s\d])(?:uhr|uur|kl|klo|pukul|hod|hodin|godz|h)(?!\p{L})\.?/giu;

/** Spreadsheets copy a quarter past eight as "08:15:00". */
const NO_SECONDS = /^(\d+:\d\d):00(?!\d)/;

/** Keys, or words of an input method, without any other editing between them. */
interface Run {
  /** Where they began. */
  from: MaskState;
  /** Those that have a place. */
  typed: string;
  /** What they have led to. */
  result: MaskState;
  /** The last one was a letter without a place, and the letters that follow belong to its word. */
  isInOtherWord?: boolean;
  /** Before the last key, where that was a slip or told the half of the day: Backspace takes back only that. */
  former?: Run;
  /** After such a Backspace: what it would have left of the time otherwise. */
  shortened?: MaskState;
}

export class MaskedTyping {
  private readonly field: TimePicker;
  private mask: TimeMask | undefined;
  /** The text before the next change by the user. */
  private shown = '';
  private run: Run | undefined;
  /** Whether a zero at the beginning was put there by the mask, and neither typed nor there before. */
  private hasOwnZero = false;
  /** The last change has only taken something away. */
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

  /** The user does something other than typing: the next key has nothing to do with those before. */
  endRun(): void {
    this.run = undefined;
  }

  onBlur(): void {
    this.endRun();
    this.hasOwnZero = false;
    this.field._show(this.getText());
  }

  /** Whoever has written the text. */
  noteShown(): void {
    this.shown = this.field.getDOMValue();
  }

  onKeyDown(event: ControlEvent): void {
    const { keyCode = 0 } = event;
    if (keyCode === Keys.BACKSPACE) {
      this.edit(
        event,
        (mask, state) => this.takeBack(mask, state) ?? this.remove(mask, state, 'backspace'),
      );
    } else if (keyCode === Keys.DELETE) {
      this.edit(event, (mask, state) => this.remove(mask, state, 'delete'));
    } else if (keyCode >= Keys.PAGE_UP && keyCode <= Keys.ARROW_DOWN) {
      this.endRun();
    }
  }

  onKeyPress(event: ControlEvent): void {
    const { key, ctrlKey, metaKey } = event;
    if (key?.length === 1 && !ctrlKey && !metaKey) {
      const isHeld = !!(event.originalEvent as KeyboardEvent).repeat;
      this.edit(event, (mask, state) => this.type(mask, state, key, isHeld));
    }
  }

  /** Afterwards the text alone would not tell what was pasted where: the two may share digits. */
  onPaste(event: ControlEvent): void {
    const copied = (event.originalEvent as ClipboardEvent).clipboardData?.getData('text');
    // without its word, "14–15 Uhr" would be a quarter past two
    const isSpan = /[-–—]\s*\d/.test(copied ?? '');
    const time = isSpan ? copied : copied?.replace(CLOCK_WORDS, '$1 ').trim();
    const hasSeconds = this.field._getPattern(true).includes('s');
    const pasted = hasSeconds ? time : time?.replace(NO_SECONDS, '$1');
    if (pasted) {
      this.edit(event, (mask, state) => readWhole(mask, pasted) ?? this.type(mask, state, pasted));
    }
    this.endRun();
  }

  /** The browser has changed the text: by cutting, dropping, undoing, or for an input method. */
  onInput(): void {
    const { field } = this;
    const mask = field.isComposingCharacter() ? undefined : this.getMask();
    const text = field.getDOMValue();
    const caret = field.getFocusInfo().selectionEnd;
    if (!mask || text === this.shown) {
      return;
    }
    const blank = { text: mask.blank, start: 0, end: 0 };
    const isInShape = this.shown.length === mask.blank.length && this.shown !== mask.blank;
    const { inserted, ...replaced } = findChange(this.shown, text, caret);
    const before = isInShape ? { text: this.shown, ...replaced } : blank;
    if (!inserted) {
      // keyboards on the screen send no key for Backspace
      const isOne = before.end - before.start === 1;
      const former = isOne ? this.takeBack(mask, { ...before, start: before.end }) : undefined;
      this.write(former ?? this.remove(mask, before, 'delete'));
      return;
    }
    // a whole time takes the place of all that was there
    const told = isCut(text.slice(0, caret), replaced) ? text.slice(0, caret) : inserted;
    const whole = isInShape ? readWhole(mask, told) : undefined;
    this.write(whole ?? this.type(mask, before, inserted) ?? before);
  }

  /** A key that is held down counts once where it has no place. */
  private type(
    mask: TimeMask,
    state: MaskState,
    key: string,
    isHeld = false,
  ): MaskState | undefined {
    const isDigit = /\p{Nd}/u.test(key);
    const known = this.findRun(state);
    // who sees 18:30 for "6:30pm" means 18:35 by Backspace and "5", a digit without any other place
    const shortened = isDigit && !mask.type(state, key) ? known?.shortened : undefined;
    const from = shortened ?? state;
    const run = known && !shortened ? known : { from, typed: '', result: from };
    const isLetter = /^\p{L}$/u.test(key);
    const typed = run.typed + key;
    const result = isLetter && run.isInOtherWord ? undefined : mask.type(run.from, typed);
    if (result) {
      this.run = { from: run.from, typed, result };
      this.hasOwnZero = run.from.start === 0 ? !typed.startsWith('0') : this.hasOwnZero;
      this.isCut = false;
    } else {
      this.run = { ...run, isInOtherWord: isLetter, shortened: undefined };
    }
    // what the mask has written already is right, and who types digits into a full field wants Backspace to make room
    const written = state.text.charAt(state.start - 1).toLowerCase();
    const isMeant = key.toLowerCase() === written || isDigit;
    const isInPlace = state.start === state.end && state.start === this.run.result.start;
    const former = isHeld ? run.former : run;
    this.run.former = isInPlace && !isMeant ? former : undefined;
    return result;
  }

  /** The keys that have led to a state, unless there was any other editing since. */
  private findRun(state: MaskState): Run | undefined {
    const { text, start, end } = this.run?.result ?? {};
    return text === state.text && start === state.start && end === state.end ? this.run : undefined;
  }

  /** The state before the last key, unless Backspace means the time itself. */
  private takeBack(mask: TimeMask, state: MaskState): MaskState | undefined {
    const run = this.findRun(state);
    if (!run?.former) {
      return undefined;
    }
    this.run = { ...run.former, shortened: mask.revert(run.shortened ?? state, 'backspace') };
    return this.run.result;
  }

  private remove(mask: TimeMask, state: MaskState, key: 'backspace' | 'delete'): MaskState {
    this.run = undefined;
    this.isCut = true;
    const left = mask.revert(state, key);
    const isOwnZeroLeft = this.hasOwnZero && left.text.startsWith(`0${mask.symbol}`);
    return isOwnZeroLeft ? mask.revert({ ...left, start: 0, end: 1 }, key) : left;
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
      field._bCheckDomValue = true;
      field._typedEntry.note();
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
    if (shown.length === mask.blank.length) {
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
function readWhole(mask: TimeMask, text: string): MaskState | undefined {
  if (text.length <= 2) {
    return undefined;
  }
  const state = mask.type({ text: mask.blank, start: 0, end: 0 }, text);
  return state && mask.isFull(state) ? state : undefined;
}

/** Of 14:15 over 10:00, only 4:15 seems to be new, but a change within a number may have begun before it. */
function isCut(text: string, { start, end }: { start: number; end: number }): boolean {
  const isWithinNumber = start > 0 && /^\d\d/.test(text.slice(start - 1));
  return isWithinNumber && start < end && /^\d\d(\D|(\d\d)+$)/.test(text);
}

/** What of a text was replaced, and by what. The caret stands behind the new part. */
function findChange(before: string, after: string, caret: number) {
  const rest = after.slice(caret);
  const end = before.endsWith(rest) ? before.length - rest.length : before.length;
  let start = 0;
  while (start < Math.min(end, caret) && before[start] === after[start]) {
    start += 1;
  }
  return { start, end, inserted: after.slice(start, caret) };
}
