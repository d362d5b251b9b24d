import { join } from 'node:path';
import {
  MessageChannel,
  type MessagePort,
  receiveMessageOnPort,
  Worker,
} from 'node:worker_threads';
import type { NetworkRequest, NetworkResponse } from './Network.ts';

type Reply = { response: NetworkResponse } | { error: string };

/**
 * Real requests run in a thread of their own. This one can then stand still until an answer comes,
 * and it doesn't matter that its global objects may be those of a document.
 */
export async function sendHttp(request: NetworkRequest): Promise<NetworkResponse> {
  const { port } = post(request);
  const reply = await new Promise<Reply>((resolve) => port.once('message', resolve));
  port.close();
  return open(reply);
}

export function sendHttpSync(request: NetworkRequest): NetworkResponse {
  const { port, isDone } = post(request);
  Atomics.wait(isDone, 0, 0);
  const reply: Reply = receiveMessageOnPort(port)!.message;
  port.close();
  return open(reply);
}

function open(reply: Reply): NetworkResponse {
  if ('error' in reply) {
    throw new Error(reply.error);
  }
  return reply.response;
}

let worker: Worker | undefined;

function post(request: NetworkRequest): { port: MessagePort; isDone: Int32Array } {
  if (!worker) {
    worker = new Worker(join(import.meta.dirname, 'httpThread.mjs'));
    worker.unref();
  }
  const { port1, port2 } = new MessageChannel();
  const isDone = new Int32Array(new SharedArrayBuffer(4));
  worker.postMessage({ request, isDone, port: port2 }, [port2]);
  return { port: port1, isDone };
}
