/** An answer of the service, on its own or as a part of a batch. */
import type { FailedResponse } from '../helper/errors.ts';

export interface ServiceResponse extends FailedResponse {
  ok: boolean;
  responseText: string;
  headers: Record<string, string>;
}
