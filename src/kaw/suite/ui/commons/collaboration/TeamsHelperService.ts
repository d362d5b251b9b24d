/*
 * Shares pages as chat links, tabs or cards through the chat service's own pages, and provides
 * popovers and actions for reaching people. share checks the address and picks one of three paths:
 * chat opens an empty window at once and sends it to its target later, while tab and card prepare
 * a link and end in _openTab. The provider configuration runs through all of it, deciding what is
 * offered and which page is opened. The SharePopover made here calls back into _shareAsChat and
 * _openTab, so both serve two kinds of caller.
 */
import Localization from '../../../../base/i18n/Localization.ts';
import Log from '../../../../base/Log.ts';
import isSafeUrl from '../../../../base/security/isSafeUrl.ts';
import URLListValidator from '../../../../base/security/URLListValidator.ts';
import URLHelper from '../../../../m/library/URLHelper.ts';
import MessageBox from '../../../../m/MessageBox.ts';
import type { Popover } from '../../../../m/Popover.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import Device from '../../../../ui/Device.ts';
import getText from '../util/getText.ts';
import {
  BaseHelperService,
  type ProviderConfig,
  type ShareData,
  type ShareOption,
} from './BaseHelperService.ts';
import CardShare, { type CardShareInfo } from './CardShare.ts';
import CollaborationHelper from './CollaborationHelper.ts';
import ContactHelper from './ContactHelper.ts';
import contactDirectory from './contactDirectory.ts';
import SharePopover, {
  type ConsumerOptions,
  type PopoverShareData,
  type ShareTargets,
} from './SharePopover.ts';
import settings from './settings.ts';
import shareUrls from './shareUrls.ts';

const CLASS = 'kaw.suite.ui.commons.collaboration.TeamsHelperService';

/**
 * Each flag is a name both in the tenant's configuration and in the caller's options, and each
 * kind ends the key that share compares. The order here is the order of the options returned.
 */
const OPTIONS = [
  {
    flag: 'isShareAsLinkEnabled',
    kind: 'CHAT',
    icon: 'kaw-icon://discussion',
    fesrStepName: 'MST:ShareAsLink',
  },
  {
    flag: 'isShareAsTabEnabled',
    kind: 'TAB',
    icon: 'kaw-icon://image-viewer',
    fesrStepName: 'MST:ShareAsTab',
  },
  {
    flag: 'isShareAsCardEnabled',
    kind: 'CARD',
    icon: 'kaw-icon://ui-notifications',
    fesrStepName: 'MST:ShareAsCard',
  },
] as const;

/** Shares pages and cards with the chat service, and reaches people there. */
export class TeamsHelperService extends BaseHelperService {
  private _contactHelper: ContactHelper | undefined;
  /**
   * Passing this so early works because the constructor of SharePopover only stores it.
   */
  private readonly _popover = new SharePopover(this);

  constructor(providerConfig?: ProviderConfig) {
    super(providerConfig);
  }

  // sharing

  /** What the tenant allows, less what the caller switches off. The chat service's pages need a desktop. */
  override getOptions(options: Record<string, unknown> = {}): ShareOption[] {
    // The tenant has to say X, while the caller can only take away: an option that is missing or
    // undefined stays offered, and just an explicit false removes it.
    const isOffered = ({ flag }: (typeof OPTIONS)[number]) =>
      this.getProviderConfig()[flag] === 'X' && options[flag] !== false;
    return OPTIONS.filter((option) => Device.system.desktop && isOffered(option)).map(
      ({ kind, icon, fesrStepName }) => ({
        key: `COLLABORATION_MSTEAMS_${kind}`,
        text: getText(`COLLABORATION_MSTEAMS_${kind}`),
        icon,
        fesrStepName,
      }),
    );
  }

  /**
   * The three paths are started and not awaited, so this returns before a tab or card is ready. An
   * unknown key does nothing.
   */
  override share({ key }: ShareOption, data: ShareData): void {
    if (!data.url) {
      Log.error('url is not supplied in object so terminating Click', null, CLASS);
    } else if (!URLListValidator.validate(data.url)) {
      Log.error('Invalid URL supplied', null, CLASS);
    } else if (key === 'COLLABORATION_MSTEAMS_CHAT') {
      this._shareAsChat(data);
    } else if (key === 'COLLABORATION_MSTEAMS_TAB') {
      this._shareAsTab(data);
    } else if (key === 'COLLABORATION_MSTEAMS_CARD') {
      this._shareAsCard(data);
    }
  }

  /** Cards can be stored for a share. */
  override isFeatureFlagEnabled(): boolean {
    return this.getProviderConfig().isShareAsCardEnabled === 'X';
  }

  /** The window opens with the press, or the browser would refuse it. */
  async _shareAsChat(data: ShareData): Promise<void> {
    const opened = window.open('', '_blank', settings.chatWindowFeatures);
    // The browser returns null when it blocks the window, and the share ends here.
    if (!opened) {
      return;
    }
    // Cuts the new page's way back to this one before it loads anything. The noopener feature
    // would do so too, but window.open would then return null and leave no window to steer.
    Object.assign(opened, { opener: null });
    // After a failure there is no target, so the empty window is closed below and does not stay
    // behind blank.
    const target = await this._chatTarget(data).catch((error) =>
      Log.error('The link cannot be shared', error, CLASS),
    );
    if (target) {
      opened.location.href = target;
    } else {
      opened.close();
    }
  }

  private async _chatTarget({
    url,
    appTitle = '',
    subTitle,
    minifyUrlForChat,
  }: ShareData): Promise<string | undefined> {
    // The title Orders with the subtitle Open gives "Orders: Open"; without a subtitle it is just
    // the title.
    const message = subTitle ? `${appTitle}: ${subTitle}` : appTitle;
    const link = minifyUrlForChat ? await this._minify(url) : url;
    // a title that was cut within an emoji ends in half a character, which has no encoding
    const text = encodeURIComponent(message.replace(/\p{Surrogate}/gu, '\ufffd'));
    // Encoded as a whole, so that an ampersand or hash within the link does not end the href
    // parameter.
    const href = encodeURIComponent(link);
    return this._pageWith('shareAsLinkUrl', `msgText=${text}&preview=false&href=${href}`);
  }

  async _shareAsTab({ url, appTitle, subTitle, minifyUrlForChat }: ShareData): Promise<void> {
    // The address is adapted for the tab before it is shortened, so that the short link stands for
    // the adapted page. The navigation mode is then added to the short link itself.
    let tabUrl = await this._modifyUrlForShareAsTab(url, 'MST:T');
    if (minifyUrlForChat) {
      tabUrl = await this._addNavmodeInUrl(await this._minify(tabUrl), 'explace');
    }
    this._openTab({ url: tabUrl, appTitle, subTitle, mode: 'tab' });
  }

  async _shareAsCard(data: ShareData): Promise<void> {
    // Without a card id, a manifest or the tenant's flag, the page is still shared, but with an
    // empty card. Its id and version are then undefined and drop out of the JSON that _openTab
    // writes.
    if (!data.cardId || !data.cardManifest || !this.isFeatureFlagEnabled()) {
      await this._updateUrl(data, {});
      return;
    }
    // Changes the caller's manifest, and has to come before the store so that the stored card
    // carries the text direction.
    data.cardManifest.rtl = Localization.getRTL();
    const stored = await CardShare.store(data);
    // When the store returns nothing, the share ends here and no page opens.
    if (stored) {
      await this._updateUrl(data, stored);
    }
  }

  /** A short link of a card has a second key, for the page as a tab. */
  async _updateUrl(data: ShareData, card: CardShareInfo): Promise<void> {
    const { url, minifyUrlForChat } = data;
    const opensTab = settings.sharesCardsAsTab && !!this.getProviderConfig().isShareAsTabEnabled;
    const toTab = async (link: string) =>
      this._addNavmodeInUrl(await this._modifyUrlForShareAsTab(link, 'MST:C'), 'inplace');
    let link = minifyUrlForChat ? await this._minify(url) : url;

    if (opensTab && minifyUrlForChat) {
      const tabUrl = await this._modifyUrlForShareAsTab(url, 'MST:C');
      // Takes what follows the parameter name: an address ending in kaw-url-hash=AB12 gives the
      // key AB12. If the hash was not shortened, the name is not found and key is undefined.
      const [, key] = (await CollaborationHelper.compactHash(tabUrl)).url.split('kaw-url-hash=');
      // A short link ending in kaw-url-hash=CD34 becomes one ending in kaw-url-hash=CD34,AB12,
      // page first and tab second. With no key, or a link that shortening left unchanged, the link
      // itself is turned into one for a tab.
      link = key && link !== url ? `${link},${key}` : await toTab(link);
    } else if (opensTab) {
      link = await toTab(link);
    }
    this._closeBusyDialogAndOpenTeamsDialog(link, data, card);
  }

  _closeBusyDialogAndOpenTeamsDialog(
    url: string,
    { appTitle, subTitle }: ShareData,
    { cardId, version }: CardShareInfo,
  ): void {
    // Comes first, so that the confirmation which _openTab may show does not meet the busy dialog.
    this._closeBusyDailog();
    this._openTab({ url, appTitle, subTitle, mode: 'card', cardId, version });
  }

  _closeBusyDailog(): void {
    CardShare.closeBusyDialog();
  }

  _modifyUrlForShareAsTab(url: string, step: string): Promise<string> {
    return shareUrls.forTab(url, step);
  }

  _addNavmodeInUrl(url: string, mode: string): Promise<string> {
    return shareUrls.withNavmode(url, mode);
  }

  _modifyUrlForNavigationContext(fullUrl: string, compactedUrl: string): Promise<string> {
    return shareUrls.withContext(fullUrl, compactedUrl);
  }

  async _getApplicationID(): Promise<string> {
    const url = await CollaborationHelper._getCurrentUrl();
    // Reads only the query before the hash: page?a=1#x?b=2 gives ?a=1. With no query there, the
    // parameters are empty and the id from the settings is used.
    const [, query] = /^[^#?]*(\?[^#]*)/.exec(url) ?? [];
    const id = new URLSearchParams(query).get('kaw-collaboration-xx-TeamsAppId');
    return id || settings.applicationId;
  }

  /** Hands the record to the chat service's page for tabs. */
  _openTab(subEntityId: Record<string, unknown>): void {
    const context = encodeURIComponent(JSON.stringify({ subEntityId }));
    const target = this._pageWith('shareAsTabUrl', `&context=${context}`);
    // While the press still counts, the page opens directly. Afterwards the browser would block
    // it, so the user is asked to press OK, which counts as a new press. Without a target nothing
    // opens.
    if (target && !isPressOver()) {
      URLHelper.redirect(target, true);
    } else if (target) {
      MessageBox.confirm(getText('COLLABORATION_READY'), {
        onClose: (action) => action === 'OK' && URLHelper.redirect(target, true),
      });
    }
  }

  /** The chat service's page, where the tenant's configuration names one that may be opened. */
  private _pageWith(name: 'shareAsLinkUrl' | 'shareAsTabUrl', query: string): string | undefined {
    const page = this.getProviderConfig()[name];
    if (!page) {
      Log.error(`The provider configuration has no ${name}`, null, CLASS);
    }
    // A question mark is added here, so the configured page must come without a query of its own.
    // Page P with the query a=1 gives P?a=1.
    return page && isSafeUrl(page) ? `${page}?${query}` : undefined;
  }

  /**
   * The full address is passed along with the short one, because withContext works from both.
   */
  private async _minify(url: string): Promise<string> {
    const compacted = await CollaborationHelper.compactHash(url);
    return this._modifyUrlForNavigationContext(url, compacted.url);
  }

  // the share popover

  getCollaborationPopover(
    options: ConsumerOptions | undefined,
    data: PopoverShareData,
    opener: Control,
    isLink: boolean,
    targets?: ShareTargets,
  ): void {
    this._popover.open(options, data, opener, isLink, targets);
  }

  // people

  override isContactsCollaborationSupported(): boolean {
    return this._isDirectCommunicationEnabled();
  }

  /** A popover with the person, as much as the directory tells. Rejected where there is none. */
  override async enableContactsCollaboration(
    email?: string,
    parameters?: unknown,
  ): Promise<Popover> {
    const isInChatService = await CollaborationHelper.isTeamsModeActive();
    const { value } = await contactDirectory.fetchServiceStatus();
    const isDirect = this._isDirectCommunicationEnabled();

    // The full popover needs an address and a first status entry that reads Active. This also
    // holds within the chat service, unlike the minimal one below.
    if (email && value?.[0]?.FetchContacts === 'Active') {
      return this._getContactHelper().loadContactPopover(email, parameters, isDirect || undefined);
    }
    // The minimal popover is for use outside the chat service, with direct communication enabled.
    // The rejection carries no reason, so a caller's handler receives undefined.
    if (isInChatService || !email || !isDirect) {
      return Promise.reject();
    }
    return this._getContactHelper().loadMinimalContactPopover(email, parameters);
  }

  override async getTeamsContactCollabOptions(): Promise<unknown> {
    const isInChatService = await CollaborationHelper.isTeamsModeActive();
    return isInChatService || !this._isDirectCommunicationEnabled()
      ? Promise.reject()
      : this._getContactHelper().getTeamsContactOptions();
  }

  private _getContactHelper(): ContactHelper {
    return (this._contactHelper ??= new ContactHelper());
  }

  private _isDirectCommunicationEnabled(): boolean {
    // This setting is compared with ENABLED, whereas the sharing flags use X.
    return this.getProviderConfig().isDirectCommunicationEnabled === 'ENABLED';
  }
}
export default TeamsHelperService;

/** A browser opens windows for a few seconds after a press. Storing a card can take longer. */
function isPressOver(): boolean {
  // A browser without userActivation gives undefined, which is not false, so the press is taken as
  // still going on and the page opens without a question.
  const { userActivation } = navigator as { userActivation?: { isActive: boolean } };
  return userActivation?.isActive === false;
}
