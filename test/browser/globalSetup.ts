/*
 * Hands Chromium's provision to the shared tool before the tests run.
 */
import { provideChromium } from '../../tools/chromium.ts';

export function setup(): void {
  provideChromium();
}
