/**
 * The session that a server keeps for its client between requests. Pings keep it alive for half an hour
 * after the last response that has named it.
 */
import Log from '../../../../../../base/Log.ts';
import longestDelay from '../../../../../../base/util/longestDelay.ts';
import type { ServiceResponse } from './ServiceResponse.ts';

const LIFETIME = 30 * 60 * 1000;
const SHORTEST_TIMEOUT = 60;
/** How long a ping comes before the session would end, in seconds. */
const MARGIN = 5;
const COMPONENT = 'kaw.ui.model.odata.v4.lib._Requestor';

type Ping = (headers: Record<string, string>) => Promise<ServiceResponse>;

export class ServerSession {
  /** 0 without pings. */
  iSessionTimer: ReturnType<typeof setInterval> | 0 = 0;
  private readonly headers: Record<string, string | undefined>;
  private readonly ping: Ping;

  /** The headers of all requests are told of the session. */
  constructor(headers: Record<string, string | undefined>, ping: Ping) {
    this.headers = headers;
    this.ping = ping;
  }

  hasSession(): boolean {
    return !!this.headers['KAW-ContextId'];
  }

  /** As a response tells it; without an id the session is over. */
  setSessionContext(contextId: string | null, timeoutHeader: string | null): void {
    const timeout = /^\d+$/.test(timeoutHeader ?? '') ? Number(timeoutHeader) : 0;
    const deadline = Date.now() + LIFETIME;

    this.clearSessionContext();
    if (!contextId) {
      return;
    }
    this.headers['KAW-ContextId'] = contextId;
    if (timeout >= SHORTEST_TIMEOUT) {
      this.iSessionTimer = setInterval(
        () => void this.keepAlive(contextId, deadline),
        Math.min((timeout - MARGIN) * 1000, longestDelay),
      );
    } else if (timeoutHeader !== null) {
      Log.warning('Unsupported KAW-Http-Session-Timeout header', timeoutHeader, COMPONENT);
    }
  }

  clearSessionContext(_isLost?: boolean): void {
    delete this.headers['KAW-ContextId'];
    clearInterval(this.iSessionTimer || undefined);
    this.iSessionTimer = 0;
  }

  private async keepAlive(contextId: string, deadline: number): Promise<void> {
    if (Date.now() >= deadline) {
      this.clearSessionContext(true);
      return;
    }
    const response = await this.ping({ 'KAW-ContextId': contextId });
    const isGone = !response.ok && response.getResponseHeader('KAW-Err-Id') === 'QRTENOSESSION';
    if (isGone && this.headers['KAW-ContextId'] === contextId) {
      Log.error('Session not found on server', undefined, COMPONENT);
      this.clearSessionContext(true);
    }
  }
}
export default ServerSession;
