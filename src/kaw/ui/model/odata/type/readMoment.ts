import readDate from '../../../core/date/readDate.ts';

/** The date of a service's text; an invalid one where cards and charts take that for none, as "03.04.2027". */
function readMoment(text: string): Date {
  return new Date(readDate(text, true).getTime());
}

export default readMoment;
