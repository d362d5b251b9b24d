/*
 * Turns a list of log events into one string and states its content type. The plain and HTML forms
 * share the line that lineOf builds, whereas XML and JSON lay out the fields themselves. Each form
 * writes a level by its name, found through nameOf, and keeps no state between calls.
 */
import encodeXML from '../../../../base/security/encodeXML.ts';
import Level from './Level.ts';

/** The forms in which appenders write log events. */

export interface LogEvent {
  time: number;
  level: number;
  message: string;
  /** What the caller gave beside the message, usually a category. */
  extra?: unknown;
}

export interface Layout {
  readonly contentType: string;
  format(events: readonly LogEvent[]): string;
}

class DefaultLayout implements Layout {
  readonly contentType: string = 'text/plain';

  format(events: readonly LogEvent[]): string {
    return events.map(lineOf).join('\n');
  }
}

class HTMLLayout implements Layout {
  readonly contentType: string = 'text/html';

  format(events: readonly LogEvent[]): string {
    return events.map((event) => `<div>${encodeXML(lineOf(event))}</div>`).join('');
  }
}

class XMLLayout implements Layout {
  readonly contentType: string = 'text/xml';

  format(events: readonly LogEvent[]): string {
    // Unlike the other forms, this one leaves out extra.
    const elements = events.map(
      ({ time, level, message }) =>
        `<event time="${time}" level="${nameOf(level)}">${encodeXML(String(message))}</event>`,
    );
    return `<events>${elements.join('')}</events>`;
  }
}

class JSONLayout implements Layout {
  readonly contentType: string = 'application/json';

  format(events: readonly LogEvent[]): string {
    // The level comes after the spread so that its name replaces the number.
    return JSON.stringify(events.map((event) => ({ ...event, level: nameOf(event.level) })));
  }
}

function lineOf({ time, level, message, extra }: LogEvent): string {
  const category = extra === undefined ? '' : `[${extra}] `;
  return `${new Date(time).toISOString()} ${nameOf(level)} ${category}${message}`;
}

/**
 * Works because Level lists its keys in the order of their numbers, from 0 without a gap: 4 gives
 * "WARN".
 */
function nameOf(level: number): string {
  return Object.keys(Level)[level];
}

export default { DefaultLayout, HTMLLayout, XMLLayout, JSONLayout };
