/*
 * Loads the popovers that show a person, and turns presses on chat, call and video controls into
 * links of the chat service. Loads pass through one queue for the whole module, and the popover on
 * the page is shared state too, so helpers replace each other's popover. loadContactPopover keeps
 * the address and settings on the helper; afterOpen has to run after it, since it looks the person
 * up by that address and swaps the first, nearly empty model for the full one.
 */
import IllustrationPool from '../../../../m/IllustrationPool.ts';
import URLHelper from '../../../../m/library/URLHelper.ts';
import type { Popover } from '../../../../m/Popover.ts';
import { BaseObject } from '../../../../ui/base/BaseObject.ts';
import { Fragment } from '../../../../ui/core/Fragment.ts';
import { JSONModel } from '../../../../ui/model/json/JSONModel.ts';
import FESRHelper from '../../../../ui/performance/trace/FESRHelper.ts';
import getText from '../util/getText.ts';
import contactDirectory, { type ContactProfile } from './contactDirectory.ts';
import badgeOf from './presence.ts';
import settings from './settings.ts';
import textModel from './textModel.ts';

const ILLUSTRATIONS = 'tnt';
const STEP = 'MST:ContactAction';

const ACTIONS = [
  { key: 'chat', icon: 'kaw-icon://discussion', text: 'CHAT_BUTTON_TOOLTIP' },
  { key: 'call', icon: 'kaw-icon://call', text: 'CALL_BUTTON_TOOLTIP' },
  { key: 'videoCall', icon: 'kaw-icon://video', text: 'VIDEOCALL_BUTTON_TOOLTIP' },
];

/** The fragments' elements have fixed ids, so a page has one popover at a time, and loads one at a time. */
let shown: Popover | undefined;
/**
 * The tail of the queue of loads. _load stores it with its failure caught, so a load that fails
 * does not stop the next one.
 */
let loading: Promise<unknown> = Promise.resolve();

interface PressEvent {
  getSource(): { data(key: string): string };
}

/** Shows people, and how to reach them in the chat service. */
export class ContactHelper extends BaseObject {
  private _email = '';
  private _parameters: unknown;
  private _isDirect = false;

  async getTeamsContactOptions() {
    return ACTIONS.map(({ key, icon, text }) => ({
      key,
      icon,
      tooltip: getText(text),
      fesrStepName: STEP,
      callBackHandler: (event: PressEvent) => this.handleMSTeamsPress(event),
    }));
  }

  /**
   * A failed lookup of the profile or the calendar rejects the result, whereas
   * getFullProfileByEmail carries on with an empty profile.
   */
  async getTeamsContactStatus(email: string) {
    const profile = await contactDirectory.fetchContact(email);
    const calendar = await contactDirectory.fetchContactCalendar(email);
    const { badgeIcon, badgeValueState, badgeTooltip } = this.determineContactStatus({
      ...profile,
      calendar,
    });
    return [
      {
        key: 'profileStatus',
        ...{ badgeIcon, badgeValueState, badgeTooltip },
        fesrStepName: STEP,
        calender: calendar,
      },
    ];
  }

  /**
   * Writes the badge fields into the object it is given and returns that same object. The callers
   * here pass a fresh copy, so the directory's own profile stays as it was.
   */
  determineContactStatus(profile: ContactProfile): ContactProfile {
    return Object.assign(profile, badgeOf(profile));
  }

  /** The pressed control names the person and the action in its custom data. */
  handleMSTeamsPress(event: PressEvent): void {
    const source = event.getSource();
    URLHelper.redirect(linkOf(source.data('type'), String(source.data('email'))), true);
  }

  /** The popover fills once it is open. */
  async loadContactPopover(email: string, parameters: unknown, isDirect = false): Promise<Popover> {
    const popover = await this._load('ContactPopover', { isUserExistsInTeams: true });
    // Set before the popover is handed back, so that a caller who then opens it has them in place
    // when afterOpen reads them.
    Object.assign(this, { _email: email, _parameters: parameters, _isDirect: isDirect });
    if (!IllustrationPool.getIllustrationSetMetadata(ILLUSTRATIONS)) {
      const setURI = kaw.ui.require.toUrl('kaw/tnt/themes/base/illustrations');
      IllustrationPool.registerIllustrationSet({ setFamily: ILLUSTRATIONS, setURI }, false);
    }
    return popover;
  }

  /**
   * The model has its data from the start, under mail and params, the names that afterOpen also
   * uses for a person whom the directory does not know.
   */
  loadMinimalContactPopover(email: string, parameters: unknown): Promise<Popover> {
    return this._load('MinimalContactPopover', { mail: email, params: parameters });
  }

  async afterOpen(): Promise<void> {
    // Remembered before the wait, because another load can replace the shared popover while the
    // profile is on its way.
    const popover = shown!;
    const profile = await this.getFullProfileByEmail(this._email);
    if (popover !== shown || popover.isDestroyed()) {
      return; // another person is shown by now, or nobody
    }
    // An empty mail means that the lookup failed or found no address. The address asked for is
    // then shown instead, with the caller's parameters.
    const data = profile.mail
      ? { ...profile, isUserExistsInTeams: true, isDirectCommunicationEnabled: this._isDirect }
      : {
          ...profile,
          isUserExistsInTeams: false,
          mail: this._email,
          params: this._parameters,
        };
    popover.setBusy(false);
    popover.setInitialFocus(profile.mail ? 'avatar' : 'mail');
    popover.setModel(new JSONModel(data), 'userData');
    FESRHelper.setSemanticStepname(popover, 'afterClose', 'MST:ContactDetails');
  }

  /**
   * Does not reject when the directory fails: the profile is then empty but for its badge, and
   * mail is an empty string, which afterOpen takes as an unknown person.
   */
  async getFullProfileByEmail(email: string): Promise<ContactProfile> {
    const profile = await contactDirectory.fetchContact(email).catch(() => ({}) as ContactProfile);
    return this.determineContactStatus({ ...profile, mail: profile.mail ?? '' });
  }

  /** For the fragments: an address can hold what would add recipients to the mail. */
  toMailLink(email?: string): string {
    return URLHelper.normalizeEmail(email);
  }

  /** Ends the popover that the page has, whoever has loaded it. */
  afterClose(): void {
    // Does nothing when there is no popover. Clearing the variable also makes an afterOpen that is
    // still waiting give up.
    shown?.destroy();
    shown = undefined;
  }

  private _load(fragment: string, data: object): Promise<Popover> {
    const name = `kaw.suite.ui.commons.collaboration.${fragment}`;
    const loaded = loading.then(async () => {
      // The old popover has to go before the fragment loads, or its fixed ids would be registered
      // twice.
      this.afterClose();
      const popover = (await Fragment.load({ name, controller: this })) as Popover;
      shown = popover;
      FESRHelper.setSemanticStepname(popover, 'afterClose', 'MST:ContactDetails');
      popover.setModel(new JSONModel(data), 'userData').setModel(textModel(), 'i18n');
      return popover;
    });
    // The caller still gets the rejection through loaded; only the queue forgets it.
    loading = loaded.catch(() => {});
    return loaded;
  }
}
export default ContactHelper;

function linkOf(type: string, email: string): string {
  // Special characters are encoded so that they stay within the users parameter: a plus sign
  // becomes %2B and an ampersand %26. Only the @ is put back as it was.
  const address = encodeURIComponent(email).replace(/%40/g, '@');
  const base = `${settings.contactLinkBase}/l`;
  switch (type) {
    case 'chat':
    case 'call':
      return `${base}/${type}/0/0?users=${address}`;
    case 'videoCall':
      return `${base}/call/0/0?users=${address}&withVideo=true`;
    default:
      return '';
  }
}
