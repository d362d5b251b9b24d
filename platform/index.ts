import { type AndroidWorld, installAndroidAdapter } from '../src/boot/adapter/android.ts';
import { type IosWorld, installIosAdapter } from '../src/boot/adapter/ios.ts';
import { Clock } from './Clock.ts';
import type { DocumentWindow } from './document/services.ts';
import { createDocumentWindow } from './documentWindow.ts';
import { Network, type NetworkOptions } from './Network.ts';
import { createAndroidHost, createIosHost, type NativeEvent } from './nativeHost.ts';
import { publishWindow } from './publish.ts';
import { RequestFilters } from './RequestFilters.ts';
import { TextSizes } from './TextSizes.ts';

export interface PlatformOptions extends NetworkOptions {
  platform?: 'android' | 'ios';
  /**
   * "isolated" (default): the document is a realm of its own, for built files and `run`.
   * "shared": the document lives in Node's own realm, for unit tests and `publish`.
   */
  realm?: 'isolated' | 'shared';
  /** "real" (default), or "controlled": time stands still and moves by `clock.advance` only. */
  time?: 'real' | 'controlled';
  /** Where controlled time begins, in milliseconds since 1970. */
  now?: number;
  /** The width of every character in pixels, in place of a real font's. */
  characterWidth?: number;
  /** Where the console of the window writes to; by default Node's own. */
  console?: Console;
  html?: string;
  userAgent?: string;
  width?: number;
  height?: number;
}

export interface Platform {
  /** The document's window. */
  window: DocumentWindow;
  /** What scripts sent to the native app, oldest first. */
  events: NativeEvent[];
  clock: Clock;
  network: Network;
  /** Style overrides by theme parameter name. */
  customStyles: Record<string, string>;
  /** URLs that scripts opened in a new window. */
  openedUrls: string[];
  /** Runs all due timers, promise jobs and requests until nothing is left. */
  flush(): Promise<void>;
  /** Calls an operation that scripts exported, as the native app does, and answers its result. */
  call(operation: string, ...args: unknown[]): unknown;
  /** Runs a plain script in the document's global scope. */
  run(text: string, filename?: string): unknown;
  /**
   * Lets the window, its timers and the native objects stand on Node's global object. The function
   * that it answers takes them back and closes the platform.
   */
  publish(): () => void;
  resize(width: number, height: number): void;
  /** Stops all timers. */
  close(): void;
}

const devices = {
  android: {
    userAgent:
      'Mozilla/5.0 (Linux; Android 14; K) AppleWebKit/537.36 (KHTML, like Gecko) ' +
      'Chrome/131.0.0.0 Mobile Safari/537.36',
    navigatorPlatform: 'Linux armv81',
  },
  ios: {
    userAgent:
      'Mozilla/5.0 (iPhone; CPU iPhone OS 17_6 like Mac OS X) AppleWebKit/605.1.15 ' +
      '(KHTML, like Gecko) Version/17.6 Mobile/15E148 Safari/604.1',
    navigatorPlatform: 'iPhone',
  },
};

const emptyPage = '<!DOCTYPE html><html><head></head><body><div id="content"></div></body></html>';

/** The native app's stand-in: its global objects, and the document in which cards are built. */
export function createPlatform(options: PlatformOptions = {}): Platform {
  const { platform = 'android', realm = 'isolated', url = 'https://cards.example/' } = options;
  const clock = new Clock({ isControlled: options.time === 'controlled', now: options.now });
  const network = new Network({ ...options, url });
  const services = {
    clock,
    network,
    filters: new RequestFilters(network),
    textSizes: new TextSizes(options.characterWidth),
    events: [] as NativeEvent[],
    customStyles: {} as Record<string, string>,
    openedUrls: [] as string[],
  };
  const { window, run } = createDocumentWindow(
    {
      ...devices[platform],
      isIsolated: realm === 'isolated',
      html: emptyPage,
      width: 412,
      height: 915,
      ...definedOnly(options),
      url,
    },
    services,
  );

  // the adapter adds its functions to the world: the window itself, or what is published
  let world: Record<string, any> = window;
  const host =
    platform === 'android' ? createAndroidHost(services, () => world) : createIosHost(services);
  Object.assign(window, host.globals, { __exports: { window } });

  return {
    window,
    run,
    ...services,
    flush: () => clock.flush(),
    call: (operation, ...args) => host.call(operation, args),
    close: () => clock.close(),

    publish() {
      if (realm !== 'shared') {
        throw new Error(`Platform.publish: the window's realm is "${realm}", not "shared"`);
      }
      world = { ...host.globals, console };
      if (platform === 'android') {
        installAndroidAdapter(world as AndroidWorld);
      } else {
        installIosAdapter(world as IosWorld);
      }
      const { console: _joined, window: _self, ...globals } = world;
      const takeBack = publishWindow(window, { ...globals, __exports: { window: globalThis } });
      return () => {
        takeBack();
        clock.close();
      };
    },

    resize(width, height) {
      Object.assign(window, { innerWidth: width, innerHeight: height });
      window.dispatchEvent(new window.Event('resize'));
    },
  };
}

function definedOnly<T extends object>(options: T): Partial<T> {
  return Object.fromEntries(
    Object.entries(options).filter(([, value]) => value !== undefined),
  ) as Partial<T>;
}
