/*
 * Runs a shop's script in a child process and learns its port from what it prints. The platform's
 * network is then wrapped: requests below the shop's URL are recorded and really sent, and others
 * go on to the send that was there before, so several shops can be started in turn.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { vi } from 'vitest';
import { sendHttp } from '../../platform/http.ts';
import { platform } from './platform.ts';

export interface Shop {
  /** Of the service. */
  url: string;
  stop(): void;
}

/** Starts the shop for a test file, and lets requests out to it. */
export function startShop(): Promise<Shop> {
  return startServer('test/support/shopServer.ts', '/Shop.svc');
}

export async function startServer(script: string, path: string): Promise<Shop> {
  // The paths are relative, so tests must run from the root of the project.
  const server = spawn(process.execPath, ['--import', './tools/typescript.mjs', script]);
  const port = await readPort(server);
  const url = `http://127.0.0.1:${port}${path}`;
  const { network } = platform;
  const send = network.send.bind(network);

  network.send = async (request) => {
    if (!request.url.startsWith(url)) {
      return send(request);
    }
    network.requests.push({ ...request, isSync: false });
    return sendHttp(request);
  };
  return { url, stop: () => server.kill() };
}

function readPort({ stdout, stderr }: ChildProcess): Promise<string> {
  let errors = '';
  stderr?.on('data', (text) => {
    errors += text;
  });
  return new Promise((resolve, reject) => {
    stdout?.on('data', (text) => {
      const [, port] = /listening (\d+)/.exec(String(text)) ?? [];
      if (port) {
        resolve(port);
      }
    });
    // The output also ends when the shop is stopped, but a promise that is already resolved
    // ignores the rejection.
    stdout?.on('end', () => reject(new Error(`The shop has not started: ${errors}`)));
  });
}

/** Waits until the condition holds; requests take real time. */
export function until(condition: () => unknown): Promise<unknown> {
  return vi.waitUntil(condition, { interval: 5 });
}
