/** The launchpad around this page, as far as it takes part in sharing. It is there or not: nothing here loads it. */
import type { IntentParameters, ShellHash } from '../../../../hubtop/utils/UrlParsing.ts';

export interface AppState {
  getKey(): string;
  setData(data: unknown): void;
  getData(): unknown;
  save(): Promise<unknown>;
}

/**
 * The index signature lets further members be reached by a computed name; they come as unknown and
 * must be narrowed before use.
 */
interface AppStateService {
  createEmptyAppState(component?: unknown, isTransient?: boolean): AppState;
  getAppState(key: string): Promise<AppState>;
  [configuration: string]: unknown;
}

interface UrlParsingService {
  /**
   * Undefined where the hash cannot be read, so callers check the result before they use its
   * parts.
   */
  parseShellHash(hash: string): ShellHash | undefined;
  parseParameters(query: string): Record<string, string[]>;
  /**
   * Takes looser parameters than parsing gives: shareUrls adds plain strings to the parsed ones
   * before it builds the hash again.
   */
  constructShellHash(hash: Omit<ShellHash, 'params'> & { params: IntentParameters }): string;
}

export interface MessageBroker {
  connect(clientId: string): Promise<unknown>;
  subscribe(
    clientId: string,
    channels: { channelId: string; version: string }[],
    onMessage: (sender: string, channel: string, name: string, data?: string) => void,
    onConnection: () => void,
  ): Promise<unknown>;
  publish(
    channel: string,
    sender: string,
    messageId: string,
    name: string,
    targets: string[],
    data?: string,
  ): Promise<unknown>;
  disconnect(clientId: string): unknown;
}

interface Services {
  AppState: AppStateService;
  URLParsing: UrlParsingService;
  NavTargetResolution: { resolveHashFragment(hash: string): Promise<unknown> };
  MessageBroker: MessageBroker;
}

export interface ShellContainer {
  inAppRuntime(): boolean;
  getQMBUrlAsync(withHash: true): Promise<string>;
  /**
   * The name decides the type of the answer: "URLParsing" promises an UrlParsingService. A new
   * service needs an entry in Services first.
   */
  getServiceAsync<Name extends keyof Services>(name: Name): Promise<Services[Name]>;
}

/**
 * Looked up anew at each call and not kept, so a container that arrives later is still found.
 * Callers must reckon with undefined, as in shell()?.getServiceAsync.
 */
function shell(): ShellContainer | undefined {
  return kaw.ui.require('kaw/hubtop/Container' as string) as ShellContainer | undefined;
}

export default shell;
