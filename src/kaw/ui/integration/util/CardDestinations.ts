/** Puts URLs in place of "{{destinations.name}}": those of the host, else the manifest's defaults. */
import isPlainObject from '../../../base/util/isPlainObject.ts';
import type { Host } from '../Host.ts';
import type { DestinationDefinition } from '../manifest.ts';
import type { Card } from '../widgets/Card.ts';

export interface DestinationsSettings {
  host: Host | undefined;
  card: Card;
  manifestConfig: Record<string, DestinationDefinition> | undefined;
}

/** The slash after a placeholder is taken along, so that it isn't doubled. */
const PLACEHOLDER = /\{\{destinations\.([^{}]+)\}\}(\/?)/g;

export class CardDestinations {
  /** The URLs that the host has given. Data can have filled the defaults. */
  readonly ofHost: string[] = [];
  private host: Host | undefined;
  private readonly card: Card;
  private readonly definitions: Map<string, DestinationDefinition>;
  private readonly urls = new Map<string, Promise<string>>();

  constructor({ host, card, manifestConfig }: DestinationsSettings) {
    this.host = host;
    this.card = card;
    this.definitions = new Map(Object.entries(manifestConfig ?? {}));
  }

  setHost(host: Host | undefined): void {
    this.host = host;
    this.urls.clear();
  }

  /**
   * The value with its destinations resolved; the given one is not changed. Rejects when one has no
   * URL. A manifest inside the value that declares destinations resolves its own.
   */
  async process<Value>(value: Value): Promise<Value> {
    const keys = new Set<string>();
    mapTexts(value, (text) => {
      for (const [, key] of text.matchAll(PLACEHOLDER)) {
        keys.add(key);
      }
      return text;
    });
    if (keys.size === 0) {
      return value;
    }

    const urls = new Map(
      await Promise.all([...keys].map(async (key) => [key, await this.getUrl(key)] as const)),
    );
    return mapTexts(value, (text) =>
      text.replace(PLACEHOLDER, (_, key: string, slash: string) =>
        slash ? `${urls.get(key)!.replace(/\/$/, '')}/` : urls.get(key)!,
      ),
    ) as Value;
  }

  /** The host is asked once for each destination, and again after a failure. */
  getUrl(key: string): Promise<string> {
    let url = this.urls.get(key);
    if (!url) {
      url = this.resolve(key);
      this.urls.set(key, url);
      url.catch(() => this.urls.delete(key));
    }
    return url;
  }

  destroy(): void {
    this.setHost(undefined);
  }

  private async resolve(key: string): Promise<string> {
    const definition = this.definitions.get(key);
    if (!definition) {
      throw new Error(`Configuration for destination '${key}' was not found in the manifest.`);
    }
    const { name = key, defaultUrl } = definition;
    const given = await this.host?.resolveDestination?.(name, this.card);
    if (given) {
      this.ofHost.push(given);
    }
    const url = given || defaultUrl;
    if (!url) {
      throw new Error(`Destination '${key}' is unknown to the host and has no defaultUrl.`);
    }
    return url;
  }
}

export default CardDestinations;

function mapTexts(value: unknown, map: (text: string) => string, isRoot = true): unknown {
  if (typeof value === 'string') {
    return value.includes('{{destinations.') ? map(value) : value;
  }
  if (Array.isArray(value)) {
    return value.map((element) => mapTexts(element, map, false));
  }
  if (!isPlainObject(value) || (!isRoot && value['kaw.card']?.configuration?.destinations)) {
    return value;
  }
  return Object.fromEntries(
    Object.entries(value).map(([key, member]) => [key, mapTexts(member, map, false)]),
  );
}
