/*
 * Hands the configuration found in the component data to the service container when the component
 * starts. Without a configuration it logs an error and does nothing else. With one, it also looks
 * in the current address for a page to go on to after a sign-in, and leaves the decision whether
 * to go there to the page object.
 */
import Log from '../../../../../../base/Log.ts';
import { declareClass } from '../../../../../../ui/base/declareClass.ts';
import { Component as UIComponent } from '../../../../../../ui/core/Component.ts';
import type { ProviderConfig } from '../../BaseHelperService.ts';
import CollaborationHelper from '../../CollaborationHelper.ts';
import page from '../../page.ts';
import ServiceContainer from '../../ServiceContainer.ts';

const CLASS = 'kaw.suite.ui.commons.collaboration.qmbplugins.msplugin.Component';

/**
 * The properties that sound like switches are strings as well, so a plain truth test would take
 * "false" for true.
 */
const text = { type: 'string' } as const;

/** The launchpad's plugin for the chat service: it brings the tenant's configuration. */
export class Component extends UIComponent {
  static {
    declareClass(this, CLASS, {
      metadata: {
        manifest: 'json',
        library: 'kaw.suite.ui.commons',
        properties: {
          isShareAsLinkEnabled: text,
          isShareAsTabEnabled: text,
          isShareAsCardEnabled: text,
          applicationId: text,
          tenantId: text,
          isDirectCommunicationEnabled: text,
        },
      },
    });
  }

  override init(): void {
    const config = this._loadPluginConfigData();
    if (!config) {
      Log.error(
        'Collaboration configuration for Microsoft Teams Integration could not be loaded.',
        null,
        CLASS,
      );
      return;
    }
    // Not awaited: the collaboration type is set without waiting for the address, and the function
    // catches its own errors, so no rejection is left unhandled.
    goOnAfterSignIn();
    ServiceContainer.setCollaborationType('COLLABORATION_MSTEAMS', config);
  }

  _loadPluginConfigData(): ProviderConfig | undefined {
    return this.getComponentData()?.config;
  }
}
export default Component;

/** The page to which a sign-in with the chat service leads stands in the address. */
async function goOnAfterSignIn(): Promise<void> {
  try {
    const url = new URL(await CollaborationHelper._getCurrentUrl(), document.URL);
    const target = url.searchParams.get('kaw-collaboration-authEndUrl');
    if (target) {
      // A relative target is resolved against the current address. Malformed escapes throw and end
      // in the log below; a target of another origin is turned down by the page object, and this
      // page stays.
      page.replace(new URL(decodeURIComponent(target), url).href);
    }
  } catch (error) {
    Log.error('Error while redirecting to auth end url', error, CLASS);
  }
}
