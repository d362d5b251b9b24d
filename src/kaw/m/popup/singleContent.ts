/** Finds the one control that fills a popover or a dialog. Views around it don't count. */
import type { Control } from '../../ui/core/Control.ts';

interface View extends Control {
  getContent(): Control[];
}

const SCROLLING_CLASSES = [
  'kaw.m.NavContainer',
  'kaw.m.Page',
  'kaw.m.ScrollContainer',
  'kaw.m.SplitContainer',
  'kaw.m.MultiInput',
  'kaw.m.SimpleFixFlex',
];

const singleContent = {
  /** The only control, if it is of one of the classes. */
  find(content: Control[], classNames: string | string[]): Control | undefined {
    if (content.length !== 1) {
      return undefined;
    }
    const [only] = content;
    if (only.isA('kaw.ui.core.mvc.View')) {
      return singleContent.find((only as View).getContent(), classNames);
    }
    return only.isA(classNames) ? only : undefined;
  },

  scrollsByItself(content: Control[]): boolean {
    return !!singleContent.find(content, SCROLLING_CLASSES);
  },
};

export default singleContent;
