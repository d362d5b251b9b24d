import uid from '../util/uid.ts';

/** Configuration values that one module sets at run time. */
export class MemoryConfigurationProvider {
  oConfig: Record<string, unknown> = Object.create(null);
  id = uid();

  getId(): string {
    return this.id;
  }

  get(key: string): unknown {
    return this.oConfig[key];
  }

  set(key: string, value: unknown): void {
    this.oConfig[key] = value;
  }
}

export default MemoryConfigurationProvider;
