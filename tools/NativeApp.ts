import type { Platform } from '../platform/index.ts';
import type { NativeEvents } from '../src/kaw/bridge/contract.ts';

/** A resolved manifest as the app reads it: JSON of any shape. */
export type ReceivedManifest = Record<string, any>;

/** Uses a started runtime as the native app does: by its exported operations and its events alone. */
export class NativeApp {
  readonly platform: Platform;

  constructor(platform: Platform) {
    this.platform = platform;
  }

  /** Calls an operation, and waits until the runtime has nothing left to do. */
  async call(operation: string, ...args: unknown[]): Promise<unknown> {
    const result = this.platform.call(operation, ...args);
    await this.platform.flush();
    return result;
  }

  /** The payloads of all events of that name, oldest first. */
  received<Name extends keyof NativeEvents>(name: Name): NativeEvents[Name][] {
    return this.platform.events
      .filter((event) => event.name === name)
      .map(({ payload }) => payload as NativeEvents[Name]);
  }

  /** The image of a card whose data is at hand. Rejects with what the app is told in its place. */
  async imageOf(
    cardId: string,
    size: number[],
    scheme = 'light',
    styles?: object,
  ): Promise<string> {
    const key = `image ${this.platform.events.length}`;
    await this.call('generateSvg', cardId, ...size, scheme, key, styles);

    const answers = [...this.received('updatedSVG'), ...this.received('errorSVG')];
    const answer = answers.find((event) => event.key === key) ?? { message: 'No answer has come' };
    if ('message' in answer) {
      throw new Error(answer.message);
    }
    return answer.svg;
  }

  /** The latest manifest that has come for a card. */
  manifestOf(cardId: string): ReceivedManifest | undefined {
    const update = this.received('updatedManifest').findLast((event) => event.cardId === cardId);
    return update && JSON.parse(update.manifest);
  }
}
