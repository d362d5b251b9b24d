/** Shows the gallery's page in Chromium. A test fails when its page logs an error or misses a file. */
import { join } from 'node:path';
import { type Browser, chromium, type Locator, type Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, expect } from 'vitest';
import { findChromium } from '../../tools/chromium.ts';
import { type Gallery, serveGallery } from '../../tools/gallery/serveGallery.ts';

export interface Showing {
  /** Their names; all of them by default. */
  cards?: string[];
  theme?: string;
  width?: number;
  /** Further members of the address's query. */
  query?: Record<string, string>;
  /** The browser's name for itself, by which a device counts as a phone or a tablet. */
  userAgent?: string;
  /** A device counts as a phone only with a touch screen. */
  hasTouch?: boolean;
}

export const HEIGHT = 800;

const root = join(import.meta.dirname, '../..');

/** The runtime asks for these in case they exist: texts for a locale, and a component's bundle. */
const OPTIONAL_FILES = /\/(i18n_\w+\.properties|Component-preload\.js)$/;

let browser: Browser;
let gallery: Gallery;
let faults: string[] = [];

/** The arguments are further ones of the browser. */
export function useGallery(...args: string[]): void {
  beforeAll(async () => {
    gallery = await serveGallery(join(root, 'dist'));
    browser = await chromium.launch({
      executablePath: findChromium(),
      args: ['--disable-gpu', '--disable-quic', ...args],
    });
  });
  afterEach(async () => {
    const found = [...faults];
    await Promise.all(browser.contexts().map((context) => context.close()));
    faults = [];
    expect(found).toEqual([]);
  });
  afterAll(async () => {
    await browser?.close();
    gallery?.close();
  });
}

/** Settles when the theme is in force and every card is ready. */
export async function show({
  cards,
  theme = 'kaw_pellam',
  width = 480,
  query,
  userAgent,
  hasTouch,
}: Showing): Promise<Page> {
  const viewport = { width, height: HEIGHT };
  const context = { viewport, userAgent, hasTouch, locale: 'en-US', timezoneId: 'UTC' };
  const page = await browser.newPage(context);
  const search = new URLSearchParams({
    'kaw-ui-theme': theme,
    ...(cards && { cards: cards.join() }),
    ...query,
  });

  page.setDefaultTimeout(60_000);
  collectFaults(page);
  // all cards at once take a busy machine longer than any other step
  const timeout = 300_000;
  await page.goto(`${gallery.url}?${search}`, { timeout });
  await page.waitForSelector('main[aria-busy="false"]', { state: 'attached', timeout });
  return page;
}

/** For the whole page the window is made as high as that, since a frame outside of it is not painted. */
export async function screenshot(page: Page, name: string, fullPage = false): Promise<void> {
  if (fullPage) {
    const height = await page.evaluate(() => document.documentElement.scrollHeight);
    await page.setViewportSize({ ...page.viewportSize()!, height });
  }
  await page.evaluate(() => document.fonts.ready);
  await page.screenshot({ path: join(root, `images/browser/${name}.png`) });
}

/** How many sheets of paper the page takes. */
export async function countSheets(page: Page): Promise<number> {
  const paper = (await page.pdf()).toString('latin1');
  return paper.match(/\/Type\s*\/Page\b/g)!.length;
}

/** The edges of an element in the window; of its successor where the page has just drawn it anew. */
export async function boxOf(locator: Locator): Promise<DOMRect> {
  let box: DOMRect | false;
  do {
    box = await locator.evaluate(
      (element) => element.isConnected && element.getBoundingClientRect().toJSON(),
    );
  } while (!box);
  return box;
}

/** With one finger, in pixels of the window. */
export async function swipe(
  page: Page,
  from: { x: number; y: number },
  { x = 0, y = 0 }: { x?: number; y?: number },
): Promise<void> {
  const devtools = await page.context().newCDPSession(page);
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...parts: number[]) => {
    const touchPoints = parts.map((part) => ({ x: from.x + x * part, y: from.y + y * part }));
    return devtools.send('Input.dispatchTouchEvent', { type, touchPoints });
  };
  await send('touchStart', 0);
  await send('touchMove', 0.5);
  // some things only move when the finger has rested for a moment
  await page.waitForTimeout(150);
  await send('touchMove', 0.8);
  await send('touchMove', 1);
  await send('touchEnd');
}

export function holdsFocus(locator: Locator): Promise<boolean> {
  return locator.evaluate((element) => element.contains(document.activeElement));
}

function collectFaults(page: Page): void {
  page.on('pageerror', (error) => faults.push(error.stack ?? error.message));
  page.on('requestfailed', (request) => {
    // a request that the runtime has called off is no fault
    if (request.failure()?.errorText !== 'net::ERR_ABORTED') {
      faults.push(`${request.url()}: ${request.failure()?.errorText}`);
    }
  });
  // the console also tells of each answer with the status of an error
  page.on('console', (message) => {
    const { url } = message.location();
    if (message.type() === 'error' && !OPTIONAL_FILES.test(url)) {
      faults.push(`${url}: ${message.text()}`);
    }
  });
}
