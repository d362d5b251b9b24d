/*
 * Keeps one provider configuration and one service for the page and hands that service to
 * applications. setCollaborationType stores a configuration and chooses the service from it;
 * getServiceAsync returns the chosen service or, in an in-app runtime that has none yet, first
 * asks the message consumer for a configuration. Without a configuration a plain BaseHelperService
 * is returned but not kept, so one that arrives later still takes effect.
 */
import Log from '../../../../base/Log.ts';
import { Element } from '../../../../ui/core/Element.ts';
import CollaborationMessageBroker from '../windowmessages/CollaborationMessageBroker.ts';
import CollaborationMessageConsumer from '../windowmessages/CollaborationMessageConsumer.ts';
import { BaseHelperService, type ProviderConfig } from './BaseHelperService.ts';
import CollaborationHelper from './CollaborationHelper.ts';
import QuorvelService from './QuorvelService.ts';
import settings from './settings.ts';
import shell from './shell.ts';
import TeamsHelperService from './TeamsHelperService.ts';

const CLASS = 'kaw.suite.ui.commons.collaboration.ServiceContainer';
const ATTEMPTS = 10;

/** Empty where no provider is configured. */
export interface ProviderConfiguration {
  sProvider?: string;
  oProviderConfig?: ProviderConfig;
}

type Service = Promise<BaseHelperService | undefined>;

let configuration: ProviderConfiguration | undefined;
/**
 * Unset until a configuration has led to a choice. The promise itself can hold undefined, for a
 * provider that is not known here.
 */
let service: Service | undefined;

/** Gives applications the service with which they share pages and find people. */
const ServiceContainer = {
  async getServiceAsync(): Service {
    if (!service && shell()?.inAppRuntime()) {
      configuration = await CollaborationMessageConsumer.getProviderConfiguration();
    }
    // The variable is read again after the wait, so a service chosen in the meantime is returned
    // and not replaced.
    return service ?? chooseService();
  },

  async getCollaborationServices() {
    return {
      oTeamsHelperService: await ServiceContainer.getServiceAsync(),
      oQuorvelHelperService: new QuorvelService(),
    };
  },

  /** Within the chat service its own chat serves, so the launchpad's buttons for that go. */
  async hidePluginsInMSTeams(): Promise<void> {
    try {
      if (await CollaborationHelper.isTeamsModeActive()) {
        hideWhenThere(['chatButton', settings.assistantId]);
      }
    } catch (error) {
      Log.error('Error hiding the plugins in MS Teams', error, CLASS);
    }
  },

  setCollaborationType(sProvider: string, oProviderConfig: ProviderConfig): void {
    Log.info('Collaboration properties are now configured', null, CLASS);
    // Not awaited: it catches its own errors, and the service need not wait for the buttons.
    ServiceContainer.hidePluginsInMSTeams();
    configuration = { sProvider, oProviderConfig };
    chooseService();
    CollaborationMessageBroker.startInstance(configuration);
  },
};

/** One of a provider is kept. */
function chooseService(): Service {
  // An empty object counts as no configuration. Nothing is stored on this path, so the next call
  // looks again.
  if (!configuration || Object.keys(configuration).length === 0) {
    Log.info('Collaboration provider is not activated on the tenant', null, CLASS);
    return Promise.resolve(new BaseHelperService({}));
  }
  const { sProvider, oProviderConfig } = configuration;
  const chosen =
    sProvider === 'COLLABORATION_MSTEAMS' ? new TeamsHelperService(oProviderConfig) : undefined;
  // Replaces any earlier service. For another provider name the stored promise resolves to
  // undefined, and it still counts as a choice, so the configuration is not fetched again.
  service = Promise.resolve(chosen);
  return service;
}

/** The launchpad makes its buttons in its own time. */
function hideWhenThere(ids: readonly string[]): void {
  let open = [...ids];
  let attempts = 0;

  // Looks once a second and drops each id it has hidden. If both are hidden on the third tick, the
  // timer ends there; otherwise it looks ten times and ends on the eleventh tick without looking.
  const timer = setInterval(() => {
    attempts++;
    if (attempts <= ATTEMPTS) {
      open = open.filter((id) => !hide(id));
    }
    if (attempts > ATTEMPTS || open.length === 0) {
      clearInterval(timer);
    }
  }, 1000);
}

/**
 * True only if the element was visible and has now been hidden. One that is absent or invisible
 * stays on the list, so it is still caught if it shows up during a later attempt.
 */
function hide(id: string): boolean {
  const element = Element.getElementById(id) as
    | { getVisible?(): boolean; setVisible(isVisible: boolean): void }
    | undefined;
  const isShown = element?.getVisible?.() === true;
  if (isShown) {
    element.setVisible(false);
  }
  return isShown;
}

export default ServiceContainer;
