/**
 * Records that say where a popup belongs. Anchors are two words; "begin" and "end" follow the
 * direction in which texts run. Offsets stand behind the words, or in a text of their own until the
 * record is made.
 */
import Log from '../../../base/Log.ts';
import type { PopupReference } from './Reference.ts';

/** Places a popup without an anchor: CSS sizes, or numbers of pixels. */
export interface AbsolutePlace {
  left?: string | number;
  right?: string | number;
  top: string | number;
}

/** What is absent or null counts as not given. */
type Given<Record> = { [Name in keyof Record]?: Record[Name] | null | undefined };

interface PopupPosition {
  /** The anchor of the popup, with offsets: "begin+10 top". */
  my: string;
  /** The anchor of the reference. */
  at: string | AbsolutePlace;
  of: PopupReference;
  /** Two numbers of pixels: "5 -3". */
  offset?: string | null;
  collision?: string | null;
  /** The area that bounds the popup. */
  within?: PopupReference;
}

const NO_OFFSET = '0 0';

const PopupPosition = {
  /** The defaults with what is given in their places. The offset moves into the anchor. */
  create(defaults: PopupPosition, given: Given<PopupPosition>): PopupPosition {
    const position = { ...defaults };
    for (const [name, value] of Object.entries(given)) {
      if (value !== undefined && value !== null) {
        position[name as 'my'] = value as string;
      }
    }

    // callers are told of wrong types, and not stopped
    const my = String(position.my);
    const offset = String(position.offset || NO_OFFSET);
    position.my = my;
    if (offset !== NO_OFFSET) {
      if (hasOffset(my)) {
        Log.warning(
          'offset used in my and in offset, the offset value will be ignored',
          'setPosition',
          'kaw.ui.core.Popup',
        );
      } else {
        const offsets = offset.split(' ');
        const words = my.split(' ');
        position.my = words.map((word, index) => word + signed(offsets[index])).join(' ');
      }
      position.offset = null;
    }
    return position;
  },

  /** The offsets of the anchor's words, with their signs; a word without one leaves a gap. */
  getOffsets({ my, offset }: PopupPosition): string[] {
    const offsets: string[] = [];
    if (hasOffset(my)) {
      for (const [index, word] of my.split(' ').entries()) {
        const start = word.search(/[-+]/);
        if (start >= 0) {
          offsets[index] = word.slice(start);
        }
      }
      return offsets;
    }
    return offset ? offset.split(' ') : offsets;
  },

  /**
   * The anchors in words for left and right. From right to left a shift away from where texts begin
   * turns round, as long as both anchors follow the text.
   */
  convertPositionRTL(my: string, at: string, isRTL: boolean): { my: string; at: string } {
    if (!isRTL) {
      const convert = (anchor: string) => anchor.replace('end', 'right').replace('begin', 'left');
      return { my: convert(my), at: convert(at) };
    }
    const convert = (anchor: string) => anchor.replace('begin', 'right').replace('end', 'left');
    const mirrored = followsText(my) && followsText(at) ? my.split(' ').map(mirror).join(' ') : my;
    return { my: convert(mirrored), at: convert(at) };
  },
};

function hasOffset(anchor: string): boolean {
  return /[-+]/.test(anchor);
}

function signed(offset = '0'): string {
  return /^[-+]/.test(offset) ? offset : `+${offset}`;
}

function followsText(anchor: string): boolean {
  return /begin|end/.test(anchor);
}

function mirror(word: string): string {
  if (!followsText(word)) {
    return word;
  }
  return word.includes('+') ? word.replace('+', '-') : word.replace('-', '+');
}

export default PopupPosition;
