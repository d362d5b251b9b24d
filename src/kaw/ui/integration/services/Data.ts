import { Service } from './Service.ts';

export type DataChangedHandler = (event: { data: unknown }) => void;

/** The base of services that a data section takes its data from. */
export class Data extends Service {
  /** The handler is called whenever the service has new data. */
  attachDataChanged(_handler: DataChangedHandler, _parameters?: Record<string, unknown>): void {}

  detachDataChanged(_handler: DataChangedHandler): void {}

  getData(): Promise<unknown> {
    return Promise.resolve(false);
  }
}

export default Data;
