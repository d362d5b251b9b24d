import moveToDay from '../../../util/form/moveToDay.ts';

interface Source {
  /** Of the input. */
  type?: unknown;
  /** The function by which its template writes the former value, if it does. */
  writer?: string;
}

const DAY = /^\d{4}-\d\d-\d\d$/;
const TIME = /^\d\d:\d\d$/;
const MOMENT = /^\d{4}-\d\d-\d\dT\d\d:\d\d/;

/**
 * What the data is to have where an input has sent that text: a moment keeps its time when its day changes, and where
 * there is no value yet, the input tells its kind. Nothing where the template could not write that.
 */
function toDataKind(text: unknown, former: unknown, { type, writer }: Source): unknown {
  // that function writes universal time, and an input of its own the time of the page
  const isUniversal = writer === 'formatDateTime';
  if (typeof text !== 'string' || (!text && !isUniversal)) {
    return text;
  }
  if ((former ?? '') === '') {
    return writer ? undefined : toKindOfInput(text, type);
  }
  const moment = former instanceof Date ? former.toJSON() : String(former);
  if (MOMENT.test(moment) && DAY.test(text)) {
    return isUniversal ? text + moment.slice(10) : moveToDay(moment, text);
  }
  if (isUniversal) {
    const isTime = MOMENT.test(moment) && TIME.test(text);
    return isTime ? moment.slice(0, 11) + text + moment.slice(16) : undefined;
  }
  return TIME.test(text) && /^\d\d:\d\d:/.test(moment) ? text + moment.slice(5) : text;
}

export default toDataKind;

function toKindOfInput(text: string, type: unknown): unknown {
  if (type === 'Input.Toggle' && /^(true|false)$/.test(text)) {
    return text === 'true';
  }
  return type === 'Input.Number' ? Number(text) : text;
}
