/** The handles of an area that can be resized, by their position. */
import jQuery from '../../../../../ui/dom/interactions.ts';

const POSITIONS = ['nw', 'ne', 'sw', 'se', 'n', 's', 'w', 'e'] as const;

export type HandlePosition = (typeof POSITIONS)[number];

const resizeHandles = {
  POSITIONS,

  /** For the library that drags them: the handles right in the area, or in the part of this name. */
  find(area: HTMLElement, part?: string): Record<string, JQuery> {
    const parent = part
      ? jQuery(area).children(`.kawSuiteUiCommonsImageEditor${part}`)
      : jQuery(area);
    return Object.fromEntries(
      POSITIONS.map((position) => [position, parent.children(`.ui-resizable-${position}`)]),
    );
  },
};
export default resizeHandles;
