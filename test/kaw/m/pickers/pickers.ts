/** What the tests of date and time fields share: a zone far west of the machine's, late on 31 December 2023. */
import { afterEach, beforeEach, vi } from 'vitest';
import Localization from '../../../../src/kaw/base/i18n/Localization.ts';
import type { InputBase } from '../../../../src/kaw/m/InputBase.ts';
import type { EventProvider } from '../../../../src/kaw/ui/base/EventProvider.ts';
import { ZT5Date } from '../../../../src/kaw/ui/core/date/ZT5Date.ts';
import { key, press } from '../../../support/gestures.ts';
import { settle } from '../fields/fields.ts';

beforeEach(() => {
  Localization.setTimezone('America/Los_Angeles');
  Localization.setLanguage('en-US');
  setNow('2023-12-31T22:30:15');
});

afterEach(() => {
  vi.useRealTimers();
});

export function setNow(wallClock: string): void {
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.setSystemTime(at(wallClock).getTime());
}

/** In the configured zone; a day alone is its midnight. */
export const at = (wallClock: string): Date =>
  ZT5Date.getInstance(wallClock.includes('T') ? wallClock : `${wallClock}T00:00:00`);

/** What the clocks of the configured zone show, as "2023-12-31 22:30". */
export const wall = (date: Date | null | undefined) =>
  date?.toLocaleString('sv', { timeZone: Localization.getTimezone() }).slice(0, -3);

/** Formats put narrow and thin blanks into their texts. */
export const plain = (text: string | null | undefined) => text?.replace(/\s/g, ' ');

/** Replaces the text of a field, and commits it. */
export function enter(field: InputBase, text: string): void {
  field.focus();
  field.setDOMValue(text);
  key('ENTER');
}

export async function click(target: Parameters<typeof press>[0]): Promise<void> {
  press(target);
  await settle();
}

export const day = (yyyyMMdd: string) => document.querySelector(`[data-kaw-day="${yyyyMMdd}"]`);

/** Each change as its value and whether that is valid. */
export function changesOf(field: EventProvider): [unknown, boolean][] {
  const log: [unknown, boolean][] = [];
  field.attachEvent('change', (event) =>
    log.push([event.getParameter('value'), event.getParameter('valid')]),
  );
  return log;
}
