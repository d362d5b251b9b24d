/** The links below an entry: its replies and its custom actions. */
import { Link } from '../../../../m/Link.ts';
import type { List } from '../../../../m/List.ts';
import { Text } from '../../../../m/Text.ts';
import { VBox } from '../../../../m/VBox.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import type { Context } from '../../../../ui/model/Context.ts';
import idOf from '../../../../ui/model/idOf.ts';
import type { Model } from '../../../../ui/model/Model.ts';
import { EntryPlace } from '../../../../ui/model/support/EntryPlace.ts';
import type { TimelineItem } from '../TimelineItem.ts';
import marks from '../timeline/marks.ts';
import getText from '../util/getText.ts';

interface CustomReply extends Control {
  openBy?(opener: Control): unknown;
}

export class SocialBar {
  private readonly item: TimelineItem;
  /** Stays known after it has moved into the popover. */
  private replies: List | null = null;
  private actionLinks: Link[] = [];
  /** By which `leaveFormerRecord` tells records apart. */
  private record: unknown;
  /** Of the record in JSON or XML data, since its replies were last opened. */
  private place: EntryPlace | undefined;

  constructor(item: TimelineItem) {
    this.item = item;
  }

  isShown(): boolean {
    const timeline = this.item._getTimeline();
    return !!timeline && (timeline.getEnableSocial() || this.item.getCustomAction().length > 0);
  }

  update(): void {
    const { item } = this;
    if (!this.isShown()) {
      return;
    }
    this.leaveFormerRecord();
    const bar = item._objects.getObject('SocialBar');
    bar.removeAllContent();
    for (const link of this.actionLinks) {
      link.destroy();
    }
    this.actionLinks = item.getCustomAction().map((action) => {
      const [key, value] = [action.getKey(), String(action.getValue() ?? '')];
      const linkObj: Link = new Link({
        press: () => item.fireCustomActionClicked({ key, value, linkObj }),
      });
      return linkObj.setText(value).addStyleClass(marks.of('ItemActionLink'));
    });

    const replyLinks = item._getTimeline()?.getEnableSocial() ? [this.getReplyLink()] : [];
    for (const link of [...replyLinks, ...this.actionLinks]) {
      bar.addContent(link);
    }
  }

  /** Listeners may still set the reply list. */
  openReplies(): void {
    const { item } = this;
    const link = item._objects.getObject('ReplyLink');
    const custom: CustomReply | null = item.getCustomReply();
    custom?.openBy?.(link);
    item.fireReplyListOpen();
    if (custom) {
      return;
    }

    const context = contextOf(item);
    const model = EntryPlace.asPlacing(context?.getModel());
    this.place = model && new EntryPlace(context!.getPath(), model);
    const popover = item._objects.getObject('ReplyPop');
    const list = item.getReplyList();
    if (!popover.getParent()) {
      // a bound list needs the entry's models
      item.addDependent(popover);
    }
    if (list) {
      if (this.replies?.getParent() === popover && this.replies !== list) {
        this.replies.destroy();
      }
      item.setAggregation('replyList', null, true);
      popover.addContent(list);
      this.replies = list;
    }
    popover.addContent(item._objects.getObject('ReplyInputArea')).openBy(link);
  }

  /** Whether there is a text that was not sent. It outlives the popover, which also closes unasked. */
  isWriting(): boolean {
    const { _objects: objects } = this.item;
    return (
      objects.isObjectInitialized('ReplyInputArea') &&
      !!objects.getObject('ReplyInputArea').getValue()
    );
  }

  /** The record to which somebody is writing, also where the filters no longer find it. */
  findWritten(model?: Model): Context | undefined {
    const placing = EntryPlace.asPlacing(model);
    const path = placing && this.isWriting() ? this.place?.find(placing) : undefined;
    return path ? placing!.getContext(path) : undefined;
  }

  /** Others may have deleted the entry. Its user can still copy what was written to it. */
  giveBackText(): void {
    if (!this.isWriting()) {
      return;
    }
    const input = this.item._objects.getObject('ReplyInputArea');
    const message = new Text({ text: getText('TIMELINE_REPLY_NOT_SENT') });
    // it has the focus, so that who is still typing doesn't press a button
    const initialFocus = input.clone().setEditable(false);
    input.setValue('');
    const content = new VBox({ items: [message, initialFocus] });
    kaw.ui.requireSync('kaw/m/MessageBox').warning(content, { initialFocus });
  }

  /** Who has only read the replies may close them with the same button. */
  postReply(): void {
    const objects = this.item._objects;
    const input = objects.getObject('ReplyInputArea');
    const value = input.getValue();
    input.setValue('');
    if (value.trim()) {
      this.item.fireReplyPost({ value });
    }
    objects.getObject('ReplyPop')?.close();
  }

  /** A binding may give the entry another record, for which a reply to the former one is not meant. */
  private leaveFormerRecord(): void {
    const { item } = this;
    const record = idOfRecord(item) ?? [item.getUserName(), item.getDateTime()].join();
    if (record !== this.record && item._objects.isObjectInitialized('ReplyPop')) {
      item._objects.getObject('ReplyPop').close();
      this.giveBackText();
    }
    this.record = record;
  }

  private getReplyLink(): Link {
    const { item } = this;
    const link = item._objects.getObject('ReplyLink');
    const count =
      Math.max(0, item.getReplyCount()) || (item.getReplyList() ?? this.replies)?.getItems().length;
    const text = getText('TIMELINE_REPLY');
    return link.setText(count ? `${text} (${count})` : text);
  }
}

export default SocialBar;

/** Others may change all else while somebody writes a reply, as the time at which a train is expected. */
function idOfRecord(item: TimelineItem): unknown {
  const context = contextOf(item);
  // only in data from a service does the path name the record
  return EntryPlace.asPlacing(context?.getModel())
    ? idOf(context!.getObject())
    : context?.getPath();
}

function contextOf(item: TimelineItem): Context | null | undefined {
  const info = item._getTimeline()?.getBindingInfo('content');
  return info && item.getBindingContext(info.model);
}
