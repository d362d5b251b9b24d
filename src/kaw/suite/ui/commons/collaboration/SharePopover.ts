/*
 * Offers chat, mail and Quorvel as buttons in a popover, with a line to copy the address when a
 * link is shared. open works out the entries from the device, the tenant's configuration and the
 * caller's switches, then mails at once or builds the popover. A pressed button closes the popover
 * and passes its entry to _shareData, which hands the content to the mail program, the
 * QuorvelService or back to the TeamsHelperService that owns this object.
 */
import Log from '../../../../base/Log.ts';
import { Button } from '../../../../m/Button.ts';
import { FlexBox } from '../../../../m/FlexBox.ts';
import URLHelper from '../../../../m/library/URLHelper.ts';
import { MessageStrip } from '../../../../m/MessageStrip.ts';
import { Popover } from '../../../../m/Popover.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import Device from '../../../../ui/Device.ts';
import getText from '../util/getText.ts';
import QuorvelService from './QuorvelService.ts';
import type { TeamsHelperService } from './TeamsHelperService.ts';

export interface ConsumerOptions {
  isShareAsLinkEnabled?: boolean;
}

export interface ShareTargets {
  shareToTeams?: boolean;
  shareToEmail?: boolean;
  shareToQuorvel?: boolean;
}

export interface PopoverShareData {
  /** A link, or the text of a message. */
  data: string;
  title?: string;
  showPreview?: boolean;
  /**
   * When missing, layout and style classes are those of Horizontal, but the narrower buttons for
   * three entries need the value to be set.
   */
  sFormat?: 'Horizontal' | 'Vertical';
}

type TargetKey = 'TEAMS' | 'MAIL' | 'QUORVEL';

interface TargetEntry {
  key: `COLLABORATION_POPOVER_${TargetKey}`;
  text: string;
  icon: string;
}

const CLASS = 'kaw.suite.ui.commons.collaboration.TeamsHelperService';

/**
 * The middle part of each button's style class. The Record type makes the compiler ask for an
 * entry here when a target key is added.
 */
const BUTTON_CLASSES: Readonly<Record<TargetEntry['key'], string>> = {
  COLLABORATION_POPOVER_TEAMS: 'MSTeams',
  COLLABORATION_POPOVER_MAIL: 'Email',
  COLLABORATION_POPOVER_QUORVEL: 'Quorvel',
};

/** Offers the ways in which a link or a message can be shared. */
export class SharePopover {
  private readonly _service: TeamsHelperService;
  private _quorvel = new QuorvelService();
  /**
   * Kept so that a button can close it and the next open can destroy it.
   */
  private _popover: Popover | undefined;

  constructor(service: TeamsHelperService) {
    this._service = service;
  }

  /** A message that can only be mailed is mailed at once. */
  open(
    options: ConsumerOptions = {},
    data: PopoverShareData,
    opener: Control,
    isLink: boolean,
    targets: ShareTargets = {},
  ): void {
    if (!data.data?.trim()) {
      Log.error('Popover cannnot be opened without data', null, CLASS);
      return;
    }
    const entries = this._entries(options, targets);
    // A link gets the popover even if mail is the only entry, because the line for copying it is a
    // second choice.
    if (entries.length === 1 && entries[0].key === 'COLLABORATION_POPOVER_MAIL' && !isLink) {
      this._shareData(data, entries[0], isLink);
    } else {
      this._popover?.destroy();
      this._popover = this._getPopover(data, entries, isLink);
      this._popover.openBy(opener);
    }
  }

  private _entries(
    { isShareAsLinkEnabled = true }: ConsumerOptions,
    { shareToTeams = true, shareToEmail = true, shareToQuorvel = false }: ShareTargets,
  ): TargetEntry[] {
    const entries: TargetEntry[] = [];
    const add = (key: TargetKey, icon: string, text = getText(`COLLABORATION_POPOVER_${key}`)) =>
      entries.push({ key: `COLLABORATION_POPOVER_${key}`, text, icon });
    const isEnabled = this._service.getProviderConfig().isShareAsLinkEnabled === 'X';

    // Only the first reason that applies is logged: on a phone the message is about the device,
    // even if the consumer has switched the option off as well.
    if (!Device.system.desktop) {
      Log.info('Share as Chat option is not supported in Phone and Tablet', null, CLASS);
    } else if (!isShareAsLinkEnabled) {
      Log.info('Consumer disable Share as Chat option', null, CLASS);
    } else if (!isEnabled || !shareToTeams) {
      Log.info('Share as Chat option is not enabled in the tenant', null, CLASS);
    } else {
      add('TEAMS', 'kaw-icon://discussion');
    }
    if (shareToEmail) {
      add('MAIL', 'kaw-icon://email');
    }
    this._quorvel = new QuorvelService();
    const option = this._quorvel.getOptions();
    // Needs both: getOptions returns null off the desktop or without the plugin, and
    // shareToQuorvel is off unless the caller sets it.
    if (option && shareToQuorvel) {
      add('QUORVEL', option.icon, option.text);
    }
    return entries;
  }

  _getPopover(data: PopoverShareData, entries: TargetEntry[], isLink: boolean): Popover {
    const popover = new Popover({
      showHeader: false,
      content: this._getPopoverContent(data, entries, isLink),
    });
    // The popover destroys itself once closed, so each opening builds a new one.
    return popover.attachAfterClose(() => popover.destroy());
  }

  _getPopoverContent(data: PopoverShareData, entries: TargetEntry[], isLink: boolean): FlexBox {
    const { sFormat } = data;
    const isVertical = sFormat === 'Vertical';
    const column = new FlexBox({ direction: 'Column' });
    const row = new FlexBox({
      direction: isVertical ? 'Column' : 'Row',
      justifyContent: 'SpaceAround',
      height: isVertical ? heightOf(entries.length) : '110px',
    }).addStyleClass('kawUiTinyMarginEnd');
    if (isVertical) {
      row.addStyleClass('kawUiSmallMarginBottom');
    }

    for (const entry of entries) {
      const { key, text, icon } = entry;
      // Three buttons of 120px take 360px, the same as two of 180px, so the row does not grow with
      // the third.
      const width = sFormat === 'Horizontal' && entries.length === 3 ? '120px' : '180px';
      const press = () => {
        // data and entry are held by this function, so the share does not depend on the popover
        // that is being closed.
        this._popover?.close();
        this._shareData(data, entry, isLink);
      };
      // For mail without a format this gives kawSuiteUiCollaborationBarEmailButtonHorizontal.
      const look = `kawSuiteUiCollaborationBar${BUTTON_CLASSES[key]}Button${sFormat ?? 'Horizontal'}`;
      row.addItem(
        new Button({ text, icon, width, press })
          .addStyleClass('kawUiTinyMarginTop')
          .addStyleClass('kawUiTinyMarginBegin')
          .addStyleClass(look),
      );
    }
    if (entries.length > 0) {
      column.addItem(row);
    } else {
      // The row was not added to the column, so destroying the popover would not reach it. It has
      // to be destroyed here.
      row.destroy();
    }
    if (isLink) {
      column.addItem(this._copyLine(data, isVertical));
    }
    return column;
  }

  private _copyLine({ data }: PopoverShareData, isVertical: boolean): FlexBox {
    const line = new FlexBox({
      justifyContent: isVertical ? 'Center' : 'SpaceBetween',
      alignItems: 'Center',
    })
      .addStyleClass('kawUiTinyMarginBeginEnd')
      .addStyleClass('kawUiTinyMarginTopBottom');

    if (!isVertical) {
      const text = getText('COLLABORATION_POPOVER_MSGSTRIP');
      line
        .addStyleClass('kawSuiteUiCollaborationBarMsgStripHBox')
        .addItem(
          new MessageStrip({ text, showIcon: true })
            .addStyleClass('kawUiTinyMarginBeginEnd')
            .addStyleClass('kawSuiteCollaborationBarMsgStrip'),
        );
    }
    return line.addItem(
      new Button({
        text: getText('COLLABORATION_POPOVER_COPYURL_BUTTON'),
        ...(isVertical && { width: '150px' }),
        press: () => this._writeToClipBoard(data),
      }).addStyleClass('kawUiTinyMarginBeginEnd'),
    );
  }

  _shareData(
    { data, title = '', showPreview = true }: PopoverShareData,
    { key }: TargetEntry,
    isLink: boolean,
  ): void {
    if (key === 'COLLABORATION_POPOVER_MAIL') {
      // The recipient is left open for the user to fill in. A title of blanks counts as no
      // subject, while any other title is passed on untrimmed.
      URLHelper.triggerEmail(undefined, title.trim() ? title : undefined, data);
    } else if (key === 'COLLABORATION_POPOVER_QUORVEL') {
      this._quorvel.triggerH2HChat(title, data);
    } else if (isLink) {
      // Has to be called straight from the press, with no wait before it, because _shareAsChat
      // opens its window in the same turn.
      this._service._shareAsChat({
        url: data,
        appTitle: title,
        subTitle: '',
        minifyUrlForChat: true,
      });
    } else {
      // A message has no address to share, so its text travels within the record for the tab page,
      // marked by the mode summary.
      this._service._openTab({ appTitle: title, mode: 'summary', message: data, showPreview });
    }
  }

  /**
   * Also covers a browser that offers no clipboard on this page: the access then throws within the
   * try and is logged like a refused write.
   */
  async _writeToClipBoard(text: string): Promise<void> {
    try {
      await navigator.clipboard.writeText(text);
    } catch (error) {
      Log.error('The link could not be copied', error, CLASS);
    }
  }
}
export default SharePopover;

/**
 * One entry gives 80px, two give 150px and three give 200px.
 */
function heightOf(count: number): string {
  return count > 1 ? `${50 * count + 50}px` : '80px';
}
