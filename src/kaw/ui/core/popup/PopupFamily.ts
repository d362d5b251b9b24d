/**
 * What counts as part of a popup although it stands elsewhere in the document: popups that were opened
 * from inside, extra content, and external content. The first two are its children. Child popups close
 * with it and stay above it.
 */
import uid from '../../../base/util/uid.ts';
import containsOrEquals from '../../dom/containsOrEquals.ts';
import { Element as ControlElement, type EventDelegate, type FocusInfo } from '../Element.ts';
import type { Popup } from '../Popup.ts';
import ExternalContent from './ExternalContent.ts';
import PopupMessages from './PopupMessages.ts';
import Reference from './Reference.ts';
import Stacking from './Stacking.ts';

export type ExtraContent = ControlElement | Element | string;

/** A focus info that is about to be applied to an element. */
export interface FocusInfoExtension {
  info: FocusInfo;
  element: Element;
}

export class PopupFamily {
  /** Ids of elements of the document, and popup ids. */
  childIds: string[] = [];
  /** The popup from which this one was opened. */
  parentId: string | undefined;

  private readonly _popup: Popup;
  /** What looks after extra content that is rendered anew. */
  private _delegates: { id: string; delegate: EventDelegate }[] = [];
  private _endMessages: (() => void) | undefined;

  constructor(popup: Popup) {
    this._popup = popup;
  }

  addChild(id: string): void {
    if (!this.childIds.includes(id)) {
      this.childIds.push(id);
    }
  }

  removeChild(id: string): void {
    this.childIds = this.childIds.filter((other) => other !== id);
  }

  /** The extra content that is in the document. Child popups look after their focus themselves. */
  getExtraElements(): HTMLElement[] {
    return this.childIds
      .flatMap((id) => document.getElementById(id) ?? [])
      .filter((element) => !element.hasAttribute(Reference.POPUP_ATTRIBUTE));
  }

  /** Calls `onElement` for each element that the new content has, also when it is rendered anew. */
  addExtraContent(
    content: readonly ExtraContent[],
    onElement: (element: Element | null) => void,
  ): void {
    for (const item of content) {
      const id = getExtraId(item);
      if (this.childIds.includes(id)) {
        continue;
      }
      this.addChild(id);
      onElement(document.getElementById(id));
      if (item instanceof ControlElement) {
        const onAfterRendering = () => onElement(item.getDomRef());
        const delegate = { canSkipRendering: true, onAfterRendering };
        item.addDelegate(delegate);
        this._delegates.push({ id, delegate });
      }
    }
  }

  dropExtraContent(): void {
    for (const { id, delegate } of this._delegates.splice(0)) {
      ControlElement.getElementById(id)?.removeDelegate(delegate);
    }
  }

  /** Answers messages from now on, and joins the popup around the reference. */
  join(reference: unknown): void {
    const { _sPopupId } = this._popup;
    const parentId = Reference.getParentPopupId(reference as HTMLElement);

    this._endMessages = PopupMessages.listen(this._popup);
    this.parentId = parentId === _sPopupId ? undefined : parentId;
    if (this.parentId) {
      PopupMessages.send('addChildPopups', this.parentId, { ids: this._getOwnIds() });
    }
  }

  leave(): void {
    this._endMessages?.();
    this._endMessages = undefined;
    if (this.parentId) {
      PopupMessages.send('removeChildPopups', this.parentId, { ids: this._getOwnIds() });
    }
  }

  private _getOwnIds(): string[] {
    const { oContent, _sPopupId } = this._popup;
    const contentId = Reference.isElement(oContent) ? oContent.id : oContent?.getId();
    return contentId ? [contentId, _sPopupId] : [_sPopupId];
  }

  getParent(): Popup | undefined {
    return [...Stacking.openPopups].find(({ _sPopupId }) => _sPopupId === this.parentId);
  }

  closeChildren(): void {
    for (const id of [...this.childIds]) {
      PopupMessages.send('closePopup', id);
    }
  }

  raiseChildren(): void {
    for (const id of [...this.childIds]) {
      PopupMessages.send('increaseZIndex', id, { isFromParentPopup: true });
    }
  }

  contains(element: Element): boolean {
    return (
      this.childIds.some(
        (id) =>
          containsOrEquals(document.getElementById(id), element) ||
          PopupMessages.send('contains', id, { domRef: element }).contains,
      ) || ExternalContent.contains(element)
    );
  }

  /** Whether a child popup has taken care of the focus info. */
  extendFocusInfo(extension: FocusInfoExtension): boolean {
    return this.childIds.some(
      (id) => PopupMessages.send('extendFocusInfo', id, { ...extension }).extended,
    );
  }
}

function getExtraId(item: ExtraContent): string {
  if (typeof item === 'string') {
    return item;
  }
  if (item instanceof ControlElement) {
    return item.getId();
  }
  item.id ||= uid();
  return item.id;
}

export default PopupFamily;
