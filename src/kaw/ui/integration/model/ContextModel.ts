/**
 * The model "context", whose values the host supplies. A value reads as null until the host has
 * answered; the bindings follow then, and "change" is fired.
 */
import Log from '../../../base/Log.ts';
import attempt from '../../../base/util/attempt.ts';
import { declareClass } from '../../base/declareClass.ts';
import { JSONModel } from '../../model/json/JSONModel.ts';
import type { MaybeContext } from '../../model/Model.ts';
import type { Host } from '../Host.ts';
import Utils from '../util/Utils.ts';

/** A question to the host that is still open. */
interface HostRequest {
  ended: Promise<void>;
  end(): void;
}

const COMPONENT = 'kaw.ui.integration.model.ContextModel';
const TIMEOUT = 10_000;

export class ContextModel extends JSONModel {
  static {
    declareClass(this, 'kaw.ui.integration.model.ContextModel');
  }

  declare _host: Host | undefined;
  /** By path; null where the host has failed. */
  declare _hostValues: Map<string, unknown>;
  declare _requests: Map<string, HostRequest>;

  constructor(data?: object | string | null) {
    super(data);
    this._hostValues = new Map();
    this._requests = new Map();
  }

  setHost(host: Host | undefined): void {
    this._host = host;
    this.resetHostProperties();
  }

  override getProperty(path = '', context?: MaybeContext): unknown {
    const resolvedPath = this.resolve(path, context) ?? `/${path}`;
    if (!this._host?.getContextValue) {
      return super.getProperty(resolvedPath);
    }
    if (this._hostValues.has(resolvedPath)) {
      return this._hostValues.get(resolvedPath);
    }
    if (!this._requests.has(resolvedPath)) {
      this._askHost(this._host, resolvedPath);
    }
    return null;
  }

  /** Forgets what the host has said, and what it is still going to say. */
  resetHostProperties(): void {
    this._hostValues.clear();
    for (const request of [...this._requests.values()]) {
      request.end();
    }
  }

  /** Settles when the values that have been asked for so far are there, or given up. */
  async waitForPendingProperties(): Promise<void> {
    await Promise.all([...this._requests.values()].map(({ ended }) => ended));
  }

  override destroy(): void {
    this.setHost(undefined);
    super.destroy();
  }

  _askHost(host: Host, path: string): void {
    let markEnded: () => void;
    const request: HostRequest = {
      ended: new Promise((resolve) => (markEnded = resolve)),
      end: () => {
        clearTimeout(timer);
        this._requests.delete(path);
        markEnded();
      },
    };
    const isOpen = () => this._requests.get(path) === request;
    const answer = (value: unknown) => {
      if (isOpen()) {
        request.end();
        this._keep(path, value);
      }
    };
    const fail = (reason: unknown) => {
      if (isOpen()) {
        answer(null);
        const message = `Path ${path} could not be resolved. Reason: ${Utils.messageOf(reason)}`;
        Log.error(message, null, COMPONENT);
      }
    };

    const timer = setTimeout(() => fail(`No answer within ${TIMEOUT} ms.`), TIMEOUT);
    this._requests.set(path, request);
    new Promise((resolve) => resolve(host.getContextValue?.(path.slice(1)))).then(answer, fail);
  }

  _keep(path: string, value: unknown): void {
    this._hostValues.set(path, value);
    this._bDataChanged = true;
    attempt(() => this.checkUpdate(), `A binding to ${path} has failed`, COMPONENT);
  }
}

export default ContextModel;
