import type { Box } from '../../../chart/components/contracts.ts';
import TextUtils from '../../util/TextUtils.ts';
import type { Tag } from './types.ts';

export type TextDirection = 'Mixed' | 'Vertical' | 'Horizontal';

export interface TagLayoutSettings {
  width: number;
  height: number;
  /** The heaviest first. */
  data: Tag[];
  font: string;
  textDirection: TextDirection;
  /** So many of the first words may be cut. */
  numOfTruncation: number;
}

/** Settings read without an argument; with one they write, and answer the layout. */
export type TagLayout = {
  [Name in keyof TagLayoutSettings]: {
    (): TagLayoutSettings[Name];
    (value: TagLayoutSettings[Name]): TagLayout;
  };
} & {
  /** Places the words. */
  layout(): TagLayout;
};

const tagLayout = {
  /** A maker of layouts that place words in one way. */
  by(place: (settings: TagLayoutSettings) => void): () => TagLayout {
    return () => {
      const settings: TagLayoutSettings = {
        ...{ width: 300, height: 300, data: [], font: '' },
        ...{ textDirection: 'Mixed', numOfTruncation: 10 },
      };
      const accessors = Object.keys(settings).map((name) => [
        name,
        (...given: [unknown?]) => {
          if (given.length === 0) {
            return settings[name as keyof TagLayoutSettings];
          }
          Object.assign(settings, { [name]: given[0] });
          return layout;
        },
      ]);
      const layout: TagLayout = Object.assign(Object.fromEntries(accessors), {
        layout() {
          for (const tag of settings.data) {
            tag.word.val = tag.originalWord;
            tag.x = tag.y = tag.rotate = undefined;
            tag.width = tag.height = 0;
          }
          place(settings);
          return layout;
        },
      });
      return layout;
    };
  },

  /** Notes the size of the word, with a little room behind it, and answers its box. */
  measure(tag: Tag, { font }: TagLayoutSettings): Box {
    const box = textBox(`${tag.word.val}i`, tag, font);
    tag.width = box.width;
    tag.height = box.height;
    return box;
  },

  /** Whether there is room for the beginning of any word. */
  hasRoom(tag: Tag, length: number, { font }: TagLayoutSettings): boolean {
    return textBox(SHORTEST, tag, font).width <= length;
  },

  /** The box of the word within the length, for which it may be cut; nothing where it has no room. */
  fit(tag: Tag, index: number, length: number, settings: TagLayoutSettings): Box | null {
    const box = tagLayout.measure(tag, settings);

    if (box.width <= length) {
      return box;
    }
    if (index >= settings.numOfTruncation || !tagLayout.hasRoom(tag, length, settings)) {
      return null;
    }
    tagLayout.cut(tag, length, settings);
    const { width, ...cut } = tagLayout.measure(tag, settings);
    tag.width = Math.min(width, length);
    return { ...cut, width: tag.width };
  },

  cut(tag: Tag, length: number, { font }: TagLayoutSettings): void {
    const css = `font-size:${tag.fontSize}px;font-weight:normal;font-family:${font}`;
    tag.word.val = TextUtils.ellipsis(tag.originalWord, null, length, css);
  },
};

/** What is left at least of a word that is cut. */
const SHORTEST = 'MMM...';

function textBox(text: string, { fontSize }: Tag, font: string): Box {
  return TextUtils.fastMeasure(text, `${fontSize}px`, 'normal', font);
}

export default tagLayout;
