import { vi } from 'vitest';
import { platform } from './platform.ts';

/**
 * Holds requests and their answers back until the test lets them through, in any order. So a test runs
 * in the same way each time, however late an answer comes.
 */
export class HeldNetwork {
  /** How many of twenty requests get lost or fail. */
  trouble = 0;
  /** Whether the server may have got a change of which the client hears nothing. */
  losesAnswers = true;
  /** Whether some failures are pages for people that come as a success, such as one to log in. */
  sendsPages = false;

  private readonly held: (() => void)[] = [];
  private readonly random: (below: number) => number;

  constructor(random: (below: number) => number) {
    this.random = random;
    const { network } = platform;
    const send = network.send.bind(network);

    vi.spyOn(network, 'send').mockImplementation(async (request) => {
      await this.hold();
      const isSafe = request.url.includes('$metadata');
      if (!isSafe && random(20) < this.trouble) {
        if (random(2)) {
          throw new Error('The connection is lost');
        }
        const { url } = request;
        if (this.sendsPages && random(2)) {
          const headers = { 'content-type': random(2) ? 'text/html' : 'text/plain' };
          return {
            url,
            status: 200,
            statusText: 'OK',
            headers,
            body: new TextEncoder().encode('Log in'),
          };
        }
        return { url, status: 500, statusText: '', headers: {}, body: new Uint8Array() };
      }
      const answer = await send(request);
      await this.hold();
      // what is created twice can't be told from two creations
      const isCreation = /\/[A-Z]\w+$/.test(request.url) || String(request.body).includes('POST ');
      if (this.losesAnswers && !isSafe && !isCreation && random(40) < this.trouble) {
        throw new Error('The answer is lost');
      }
      return answer;
    });
  }

  /** Whether nobody waits for an answer. */
  get isQuiet(): boolean {
    return this.held.length === 0;
  }

  async letThrough(count: number): Promise<void> {
    await settle();
    for (let index = 0; index < count && this.held.length; index++) {
      this.held.splice(this.random(this.held.length), 1)[0]();
      await settle();
    }
  }

  finish(): Promise<void> {
    return this.letThrough(1000);
  }

  private hold(): Promise<void> {
    return new Promise((resolve) => this.held.push(resolve));
  }
}

/** Runs what is due, while the network stands still. */
async function settle(): Promise<void> {
  for (let turn = 0; turn < 3; turn++) {
    await new Promise((resolve) => setTimeout(resolve, 1));
    await new Promise((resolve) => setImmediate(resolve));
  }
}
