import { format } from 'd3-format';

/** The number as a specifier such as ",.2f" has it; its plain text where that is none. */
function formatNumber(value: number, specifier: string): string {
  try {
    return format(specifier)(value);
  } catch {
    return String(value);
  }
}

export default formatNumber;
