import type { NetworkRequest, NetworkResponse } from '../Network.ts';
import type { Font, TextSize } from '../TextSizes.ts';

/** What the document asks of the native app around it. */
export interface DocumentServices {
  isTimeControlled: boolean;
  /** Milliseconds since 1970. */
  now(): number;
  /** Calls back once after a delay, and answers what stops the timer. */
  startTimer(delay: number, fire: () => void): () => void;
  /** Runs a task after the current one and its promise jobs. */
  queueTask(task: () => void): void;
  send(request: NetworkRequest): Promise<NetworkResponse>;
  sendSync(request: NetworkRequest): NetworkResponse;
  measureText(text: string, font: Font): TextSize;
  runScript(text: string, url: string): void;
  openUrl(url: string): void;
  /** The bytes of a Blob of this document. */
  readBlob(blob: Blob): Uint8Array;
  createFileList(files: File[]): FileList;
}

export type DocumentWindow = Window & typeof globalThis;
