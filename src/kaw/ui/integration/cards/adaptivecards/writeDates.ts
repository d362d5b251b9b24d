import { DateFormat } from '../../../core/format/DateFormat.ts';

/** As the renderer's own functions are written, which take language and zone from the browser. */
const MOMENT = String.raw`(\d{4}-\d\d-\d\dT\d\d:\d\d:\d\d(?:\.\d+)?(?:Z|[-+]\d\d:\d\d))`;
const DATE = new RegExp(String.raw`\{\{DATE\(${MOMENT}(?:, ?(COMPACT|SHORT|LONG))?\)\}\}`, 'g');
const TIME = new RegExp(String.raw`\{\{TIME\(${MOMENT}\)\}\}`, 'g');

const SKELETONS: Record<string, string> = {
  COMPACT: 'yMd',
  SHORT: 'yMMMEd',
  LONG: 'yMMMMEEEEd',
};

/** The text with what its functions DATE and TIME stand for, in the language and the zone of the page. */
function writeDates(text: string): string {
  return text
    .replace(DATE, (_, moment, style = 'COMPACT') => write(moment, SKELETONS[style]!))
    .replace(TIME, (_, moment) => write(moment, 'jm'));
}

export default writeDates;

function write(moment: string, format: string): string {
  return DateFormat.getDateTimeInstance({ format }).format(new Date(moment));
}
