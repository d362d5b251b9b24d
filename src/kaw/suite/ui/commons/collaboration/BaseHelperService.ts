import type { Popover } from '../../../../m/Popover.ts';
import { BaseObject } from '../../../../ui/base/BaseObject.ts';

/** What the launchpad knows of the chat service. Flags are texts, "X" for yes. */
export interface ProviderConfig {
  isShareAsLinkEnabled?: string;
  isShareAsTabEnabled?: string;
  isShareAsCardEnabled?: string;
  isDirectCommunicationEnabled?: string;
  applicationId?: string;
  tenantId?: string;
  shareAsLinkUrl?: string;
  shareAsTabUrl?: string;
  [member: string]: unknown;
}

export interface ShareOption {
  key: string;
  text?: string;
  icon?: string;
  fesrStepName?: string;
}

/** What an application shares. */
export interface ShareData {
  url: string;
  appTitle?: string;
  subTitle?: string;
  /** The launchpad is to make the address short. */
  minifyUrlForChat?: boolean;
  cardId?: string;
  // biome-ignore lint/suspicious/noExplicitAny: a manifest as its author wrote it
  cardManifest?: Record<string, any>;
}

/** Shares pages and finds people. Without a provider there is nothing to share with. */
export class BaseHelperService extends BaseObject {
  private readonly _providerConfig: ProviderConfig;

  constructor(providerConfig: ProviderConfig = {}) {
    super();
    this._providerConfig = providerConfig;
  }

  getProviderConfig(): ProviderConfig {
    return this._providerConfig;
  }

  getOptions(_options?: ProviderConfig): ShareOption[] {
    return [];
  }

  share(_option: ShareOption, _data: ShareData): void {}

  isContactsCollaborationSupported(): boolean {
    return false;
  }

  async enableContactsCollaboration(
    _email?: string,
    _parameters?: unknown,
  ): Promise<Popover | undefined> {
    return undefined;
  }

  async getTeamsContactCollabOptions(): Promise<unknown> {
    return {};
  }

  isFeatureFlagEnabled(): boolean {
    return false;
  }
}
export default BaseHelperService;
