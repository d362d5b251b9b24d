/** Lists the states of the picture, from the newest down to the original, and leads back to each. */
import { Button } from '../../../../../m/Button.ts';
import { List } from '../../../../../m/List.ts';
import { Popover } from '../../../../../m/Popover.ts';
import { StandardListItem } from '../../../../../m/StandardListItem.ts';
import type { Context } from '../../../../../ui/model/Context.ts';
import getText from '../../util/getText.ts';
import { FilterHistoryItem } from '../FilterHistoryItem.ts';
import { FlipHistoryItem } from '../FlipHistoryItem.ts';
import type { HistoryItem } from '../HistoryItem.ts';
import { SizedHistoryItem, type SizeValues } from '../history/SizedHistoryItem.ts';
import type { ImageEditorContainer } from '../ImageEditorContainer.ts';
import { ResizeHistoryItem } from '../ResizeHistoryItem.ts';
import { RotateHistoryItem } from '../RotateHistoryItem.ts';
import icons from './icons.ts';

/** Stands for the picture without any edit. */
export interface NoChange {
  noChange: 'NoChange';
}

interface Texts {
  title: string;
  description: string;
  icon: string;
}

const historyPopover = {
  create(container: ImageEditorContainer): Popover {
    const list = new List({
      mode: 'SingleSelectMaster',
      items: { path: '/history', factory: (id, context) => createItem(container, id, context) },
      itemPress: (event) => {
        const { listItem } = event.getParameters();
        // The list is bound to /history without sorting, so an item's position is also its index
        // in the history.
        container._jumpToHistory(list.indexOfItem(listItem!));
      },
    });
    // The type is written out because the close button's handler refers to the constant within its
    // own initializer, which would defeat inference.
    const popover: Popover = new Popover({
      title: {
        path: '/history',
        // The original isn't an edit and doesn't count: three entries give "2".
        formatter: (history: unknown[]) =>
          getText('IMGEDITOR_HISTORY_TITLE', [String(history.length - 1)]),
      },
      placement: 'PreferredBottomOrFlip',
      contentWidth: '20rem',
      content: list,
      endButton: new Button({
        text: getText('IMGEDITOR_HISTORY_CLOSE'),
        press: () => popover.close(),
      }),
      // Items can take the focus only once they are rendered, so this waits until the popover is
      // open. If the index has no item, nothing is selected.
      afterOpen: () => {
        const item = list.getItems()[container._model.getProperty('/historyIndex')];
        if (item) {
          list.setSelectedItem(item);
          item.focus();
        }
      },
    });
    container.addDependent(popover.setModel(container._model));
    return popover;
  },
};

function createItem(
  container: ImageEditorContainer,
  id: string,
  context: Context,
): StandardListItem {
  const entry = context.getObject() as HistoryItem | NoChange;
  // Found by identity, so the entry must be the very object in the array. The position is read
  // once, when the item is made, and the selection then follows /historyIndex by comparing with
  // it.
  const position = container._model.getProperty('/history').indexOf(entry);
  return new StandardListItem(id, {
    ...textsOf(entry),
    type: 'Active',
    selected: {
      path: '/historyIndex',
      mode: 'OneWay',
      formatter: (index: number) => index === position,
    },
  });
}

function textsOf(entry: HistoryItem | NoChange): Texts {
  if (entry instanceof RotateHistoryItem) {
    const description = String(entry.getDegrees());
    return { title: getText('IMGEDITOR_ROTATE'), description, icon: icons.TRANSFORM };
  }
  // Has to stay ahead of the SizedHistoryItem test below, which titles whatever reaches it as a
  // crop. A resize entry that is sized as well would otherwise get the wrong title and icon.
  if (entry instanceof ResizeHistoryItem) {
    const description = sizesOf(entry);
    return { title: getText('IMGEDITOR_RESIZE'), description, icon: icons.TRANSFORM };
  }
  if (entry instanceof FlipHistoryItem) {
    return textsOfFlip(entry);
  }
  if (entry instanceof FilterHistoryItem) {
    // The title is the filter's own name with a capital, 'sepia' becoming 'Sepia', and isn't
    // looked up as a text.
    const title = entry.getType().replace(/^./, (first) => first.toUpperCase());
    return { title, description: String(entry.getValue()), icon: icons.FILTER };
  }
  if (entry instanceof SizedHistoryItem) {
    return { title: getText('IMGEDITOR_CROP'), description: sizesOf(entry), icon: icons.CROP };
  }
  // Reached by the NoChange entry, and by an entry that none of the classes above matches.
  return {
    title: getText('IMGEDITOR_HISTORY_ORIGINAL'),
    description: getText('IMGEDITOR_HISTORY_ORIGINAL_TEXT'),
    icon: icons.RESET,
  };
}

function textsOfFlip(entry: FlipHistoryItem): Texts {
  // True for vertical alone. An entry with both directions gets the text for BOTH but the
  // horizontal icon, and one without any direction is described as HORIZONTAL.
  const isVertical = entry.getVertical() && !entry.getHorizontal();
  const isBoth = entry.getVertical() && entry.getHorizontal();
  const way = isBoth ? 'BOTH' : isVertical ? 'VERTICAL' : 'HORIZONTAL';
  return {
    title: getText('IMGEDITOR_FLIP'),
    description: getText(`IMGEDITOR_FLIP_${way}`),
    icon: isVertical ? icons.FLIPVERTICAL : icons.FLIPHORIZONTAL,
  };
}

function sizesOf(entry: SizedHistoryItem<SizeValues>): string {
  // A change from 800 x 600 to 400 x 300 fills the text with "800 x 600" and "400 x 300", the old
  // size first.
  const old = `${entry.getOldWidth()} x ${entry.getOldHeight()}`;
  return getText('IMGEDITOR_HISTORY_TEXT', [old, `${entry.getWidth()} x ${entry.getHeight()}`]);
}

export default historyPopover;
